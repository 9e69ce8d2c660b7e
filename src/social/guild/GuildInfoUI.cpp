/*
 * Shows the player's guild in three tabs, mostly from GameCache::MyGuild; the members online and
 * the log are asked from the server. Refresh runs when a tab opens and when a change of the guild
 * is announced. It redraws what depends on the guild, or closes the window and opens the list of
 * guilds if the player is in none. The player's post, found by Job, decides which buttons show,
 * whether the bulletin can be edited and what a click on a member offers. The static helpers turn
 * posts, times away and log entries into text or choices.
 */
#include "social/guild/GuildInfoUI.h"

#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/GuildRows.h"
#include "data/Role.h"
#include "data/Take.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/PlayerMenu.h"
#include "social/guild/GuildDialogs.h"
#include "social/guild/GuildListUI.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/Tabs.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<GuildNumItemMono> member;
const RegisterComponent<LogItemMono> event;
const RegisterComponent<GuildInfoUIMono> view;
const Screens::Is screen("GuildInfoUI", [](int) { GuildInfoUI::Show(); });

// A lower number is a higher post, so Job() <= Deputy means leader or deputy. Newest stands in
// when the player isn't in the member list.
constexpr int Leader = 1, Deputy = 2, Newest = 4;

struct LogLine {
  int type;
  const char* text;
};
// {0} and {1} are filled from fields 2 and 3 of a log entry. GetLogStr searches by type, so the
// order here doesn't matter.
constexpr LogLine Events[] = {
    {41, "<color=#A9EB7BFF>{0}</color>加入了战队"},
    {42, "<color=#A9EB7BFF>{0}</color>退出了战队"},
    {43, "<color=#A9EB7BFF>{0}</color>被<color=yellow>{1}</color>踢出战队"},
    {44, "<color=#A9EB7BFF>{0}</color>被提升为副队长"},
    {45, "<color=#A9EB7BFF>{0}</color>转让为队长给<color=yellow>{1}</color>"},
    {46, "<color=#A9EB7BFF>{0}</color>自动转让为队长给<color=yellow>{1}</color>"},
};

// "2026.12.25   20:30"
std::string LogTime(std::string_view text) {
  using namespace std::chrono;
  const std::optional<DateTime> time = TimeAction::Parse(text);
  // A time that can't be parsed leaves the label empty, and the event beside it is still shown.
  if (!time) return "";
  const year_month_day date(floor<days>(*time));
  // What is left after taking off the start of the day is the time of day; the seconds aren't
  // shown.
  const hh_mm_ss clock(*time - floor<days>(*time));
  return Format("{}.{:D2}.{:D2}   {:D2}:{:D2}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                static_cast<unsigned>(date.day()), clock.hours().count(), clock.minutes().count());
}

}  // namespace

std::string GuildInfoUI::GetJob(int job) {
  const GuildJob* const row = GameCache::GuildJobS.Find(job);
  // A post without a row in the table is called a plain member.
  return row ? row->Name : "成员";
}

// Goes through the abilities in the table row of the player's own post and turns each into a menu
// choice, in the table's order. One that has no pair in Actions yields no choice.
std::vector<PlayerChoice> GuildInfoUI::GetAbility(int job, int targetJob) {
  using A = PlayerAction;
  constexpr std::pair<JobAblilityType, A> Actions[] = {{JobAblilityType::查看信息, A::查看信息},
                                                       {JobAblilityType::私聊, A::私聊},
                                                       {JobAblilityType::设置职位, A::设置职位},
                                                       {JobAblilityType::踢出战队, A::踢出战队},
                                                       {JobAblilityType::转让队长, A::转让队长}};
  const GuildJob* const row = GameCache::GuildJobS.Find(job);
  // Without a row for the post, looking and private chat are still offered.
  if (!row) return {{A::查看信息}, {A::私聊}};
  std::vector<PlayerChoice> choices;
  for (const GuildJobAblility& ability : row->JobAblility) {
    const bool isPost = ability.type == static_cast<int>(JobAblilityType::设置职位);
    // An ability to set a post names that post in param. It is left out if the member already
    // holds the post or the table doesn't know it: with abilities for posts 2, 3 and 4, a member
    // of post 3 is offered 2 and 4.
    if (isPost && (ability.param == targetJob || !GameCache::GuildJobS.Find(ability.param))) continue;
    for (const auto& [type, action] : Actions)
      if (ability.type == static_cast<int>(type)) choices.push_back({action, ability.param});
  }
  return choices;
}

// Whole units, rounded down: 3599 seconds are 59 minutes, 7200 are 2 hours and 90000 are 1 day.
// Less than a minute, or a negative time from clocks that disagree, reads as 1 minute.
std::string GuildInfoUI::GetOfflineTimeFormatedString(int64_t seconds) {
  constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;
  if (seconds < Hour) return Format("{}分钟前", std::max<int64_t>(1, seconds / Minute));
  return seconds < Day ? Format("{}小时前", seconds / Hour) : Format("{}天前", seconds / Day);
}

// Takes the fields of an entry already split at the semicolons. "time;43;A;B" finds type 43 and
// puts A and B into its text. Missing names become empty, and a missing or unknown type gives an
// empty line.
std::string GuildInfoUI::GetLogStr(const std::vector<std::string_view>& infoS) {
  const int type = infoS.size() > 1 ? ToInt(infoS[1]) : 0;
  const auto known = std::ranges::find(Events, type, &LogLine::type);
  const auto name = [&](size_t i) { return i < infoS.size() ? Plain(infoS[i]) : std::string(); };
  return known == std::end(Events) ? "" : Format(known->text, name(2), name(3));
}

void GuildNumItemMono::Fill(const GuildMember& member) {
  Name->Set(Plain(member.Name));
  Leader->Set(GuildInfoUI::GetJob(member.Job));
  Grade->Set(std::to_string(member.Level));
  AllNum->Set(std::to_string(member.Deed));
  // Num and State are optional fields of the row, so they are set through UITool and not directly
  // like the others.
  UITool::SetLabText(Num, std::to_string(member.DeedWeek));
  // The stamps are in milliseconds, and the helper wants seconds.
  const int64_t away = (TimeAction::GetTimestamp(TimeAction::GetCurSysTime()) - member.LastLoginTime) / 1000;
  UITool::SetLabText(State, member.Online == 1 ? "在线" : GuildInfoUI::GetOfflineTimeFormatedString(away));
}

// Searches the cached member list on each call, so a changed post counts at the next Refresh. A
// player who isn't in it gets Newest, and so neither the applications button nor an editable
// bulletin.
int GuildInfoUI::Job() const {
  const std::vector<GuildMember>& members = GameCache::MyGuild->GuildMemberList;
  const auto own = std::ranges::find(members, Role::OwnId(), &GuildMember::ID);
  return own == members.end() ? Newest : own->Job;
}

void GuildInfoUI::Show() { Open("guildinfo", {}, {.once = true}); }

void GuildInfoUI::OnStarted() {
  OpenAnimation();
  Slides(View->mMenutf->Object(), {0, -100});
  View->CloseBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->InfoNeiRongOprBtn->BindClick([] { GuildOprApplyUI::Show(); });
  View->InfoNeiRongRankBtn->BindClick([] { GuildRankTopUI::Show(); });
  View->mOfferBtn->BindClick([] { GuildOfferUI::Show(); });
  View->mShopBtn->BindClick([] { Screens::Open("GuildShopUI"); });
  View->mFightBtn->BindClick([] { Screens::Open("GuildFightListUI"); });
  View->NumberInfoLeave->BindClick([this] { Leave(); });
  View->InfoDescInputField2->ended.Add(*this, [this](const std::string& text) { SendBulletin(text); });
  View->InfoScrollViewViewportContent->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    GuildMember one;
    // OnlineList keeps the raw entries of the reply, so each is turned into a member when its row
    // is filled.
    one.RefreshData(OnlineList[static_cast<size_t>(index)]);
    item->Get<GuildNumItemMono>()->Fill(one);
  });
  View->NumberInfoScrollViewViewportConten->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    const GuildMember& one = GameCache::MyGuild->GuildMemberList[static_cast<size_t>(index)];
    item->Get<GuildNumItemMono>()->Fill(one);
    // The member is copied into the handler, as the cached list may have changed by the time of
    // the click.
    item->GetOrAdd<UIWrapper>()->BindClick([this, one] { ClickMember(one); });
  });
  View->LogScrollViewViewportContent->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    // Needs a name of its own: the fields are views into this string and are read until the row is
    // filled.
    const std::string info = vLogJArray[static_cast<size_t>(index)]["info"].String();
    const auto fields = Split(info, ";");
    LogItemMono& row = *item->Get<LogItemMono>();
    row.Time->Set(LogTime(fields[0]));
    row.State->Set(GetLogStr(fields));
  });
  GameDelegateMgr::RegGuildInfoChange(*this, [this] { Refresh(); });
  View->mTabs->Open([this](int tab) {
    type = static_cast<InfoUIMenuType>(tab);
    // type has to be set first, because Refresh draws by it.
    Refresh();
    // Asked when the tab is opened and not in Refresh, so a change of the guild doesn't reload the
    // log.
    if (type == InfoUIMenuType::战队日志) AskLog();
  });
}

void GuildInfoUI::Refresh() {
  const Guild& guild = *GameCache::MyGuild;
  if (guild.ID < 1) {
    // isMember is set further down, once a guild has been seen, so opening the window without a
    // guild gives no message. leaves keeps it quiet after the player's own wish to go.
    if (isMember && !leaves) Msg::ShowMsgErr("你已离开战队");  // without having wanted it
    Close();
    return GuildListUI::Show();
  }
  isMember = true;
  const bool isLeader = Job() == Leader, isAlone = guild.NowNumber <= 1;
  View->InfoNeiRongOprBtn->SetShow(Job() <= Deputy);
  // A leader with others in the guild gets no button. Alone, he can dissolve it; other members can
  // leave at any time.
  View->NumberInfoLeave->SetShow(!isLeader || isAlone);
  (*View->NumberInfoLeave)["Text"]->SetText(isLeader ? "解散战队" : "退出战队");
  if (type == InfoUIMenuType::战队信息) {
    ShowInfo();
    AskOnline();
  }
  if (type == InfoUIMenuType::成员列表)
    View->NumberInfoScrollViewViewportConten->Init(static_cast<int>(guild.GuildMemberList.size()));
}

void GuildInfoUI::ShowInfo() {
  const Guild& guild = *GameCache::MyGuild;
  const GuildLevel* const row = GameCache::GuildLevelS.Find(guild.Grade);
  // A level without a row counts as needing 100. For the bar the divisor is at least 1, so a need
  // of 0 doesn't divide by zero; 50 of 200 fills a quarter.
  const int need = row ? row->LevelUpExp : 100;
  View->InfoNameText->Set(Plain(guild.Name));
  View->InfoGradeInfo_grade->Set(std::to_string(guild.Grade));
  View->InfoGradeInfo_gradeexp_exp->SetFill(static_cast<float>(guild.GradeExp) / static_cast<float>(std::max(1, need)));
  View->InfoGradeInfo_gradeexp_Text->Set(Format("{}/{}", guild.GradeExp, need));
  View->InfoTeamIdText->Set(std::to_string(guild.ID));
  View->InfoTeamLeaderText->Set(Plain(guild.Leader));
  View->InfoTeamNUmText->Set(Format("{}/{}", guild.NowNumber, guild.MaxNumber));
  View->InfoTeamRankText->Set(std::to_string(guild.Rank));
  View->NowUp_exp->Set(GuildTool::Bonus(guild.Grade, false));
  View->NowUp_money->Set(GuildTool::Bonus(guild.Grade, true));
  InputField& bulletin = *View->InfoDescInputField2;
  bulletin.editable = Job() <= Deputy;
  if (!bulletin.Focused()) bulletin.Set(guild.Desc);  // nor what is being written
}

void GuildInfoUI::AskOnline() {
  ServerAPI::GuildOpOnLineMember({*this, [this](const Reply& reply) {
                                    // On failure the previous list stays.
                                    if (!reply) return;
                                    OnlineList = ListUnder(reply.json, "onlinelist");
                                    View->InfoScrollViewViewportContent->Init(static_cast<int>(OnlineList.size()));
                                  }});
}

void GuildInfoUI::AskLog() {
  View->mEmpty->GetOrAdd<EmptyList>()->Ask(
      [](OnReply done) { ServerAPI::GuildOpGetMsg(done); },
      [this](const Json& reply) {
        // Stored before Init, since the item callback reads its entries from here.
        vLogJArray = ListUnder(reply, "loglist");
        View->LogScrollViewViewportContent->Init(static_cast<int>(vLogJArray.size()));
        View->mEmpty->SetActive(vLogJArray.empty());
      });
}

void GuildInfoUI::ClickMember(const GuildMember& member) {
  RoleFriend player;
  // The menu takes a friend, so the member's id and name are put into one.
  player.FriendID = member.ID;
  player.baseinfo.name = member.Name;
  std::vector<PlayerChoice> choices = GetAbility(Job(), member.Job);
  for (PlayerChoice& choice : choices) {
    choice.stays = true;
    // The player's own row keeps its choices, but each carries a refusal.
    if (member.ID == Role::OwnId()) choice.refusal = "不能对自己操作！";
  }
  PlayerMenu::Show(player, choices, [](const Reply&) {
    if (PlayerMenu::Instance) PlayerMenu::Instance->Close();
  });
}

void GuildInfoUI::Leave() {
  // Decided once, so the request fits the question that was answered even if the post changes in
  // between.
  const bool dismiss = Job() == Leader;
  TishiSelectUI::Warn(dismiss ? "你确定要解散战队？" : "你确定要退出战队？", [dismiss, window = Ref(this)] {
    // Set before the request goes out, so the Refresh that follows the loss of the guild already
    // sees it.
    if (window) window->leaves = true;
    dismiss ? ServerAPI::GuildOpCloseGuild(Says("解散成功！")) : ServerAPI::GuildOpLeaveGuild(Says("退出成功！"));
  });
}

// A refused one doesn't stay.
void GuildInfoUI::SendBulletin(const std::string& text) {
  // An empty bulletin isn't sent; the field goes back to the cached one.
  if (text.empty()) return View->InfoDescInputField2->Set(GameCache::MyGuild->Desc);
  ServerAPI::GuildOpEditAd(text, {*this, [this, text](const Reply& reply) {
                                    // The cache changes on success alone, and the field is then
                                    // set from it: an accepted text stays, a refused one gives way
                                    // to the old. A field being edited again is left alone.
                                    if (reply) GameCache::MyGuild->Desc = text;
                                    if (!View->InfoDescInputField2->Focused())
                                      View->InfoDescInputField2->Set(GameCache::MyGuild->Desc);
                                  }});
}
