/*
 * Lets a player without a guild browse, search and apply, and shows the card of a single guild,
 * which the ranking opens too. The list and the card share applied, the IDs of guilds with an open
 * application. Applying adds to it and announces a change of the guild; the list then redraws its
 * rows and the card its button. If the player has a guild when a change is announced, the list
 * gives way to the guild's window, and a card not opened from the ranking closes.
 */
#include "social/guild/GuildListUI.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/GuildRows.h"
#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "social/guild/CreatGuildUI.h"
#include "social/guild/GuildInfoUI.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<GuildListItemMono> row;
const RegisterComponent<GuidListUIMono> view;
const RegisterComponent<CheckGuildInfoUIMono> card;
const Screens::Is screen("GuildListUI", [](int) { GuildListUI::Show(); });

// Replaced with each list that arrives and added to by Apply in between. An ID may occur twice, as
// HasApplied just asks whether there is one.
std::vector<int> applied;  // guilds that haven't answered yet

}  // namespace

// Uses the first entry of the level's list, a fraction: 0.5 is shown as 50 percent. An unknown
// level or an empty list counts as 0.
std::string GuildTool::Bonus(int level, bool money) {
  const GuildLevel* const row = GameCache::GuildLevelS.Find(level);
  const std::vector<float> none, &list = !row ? none : money ? row->Money_addList : row->Exp_addList;
  return Format("+{}%", FloatText(list.empty() ? 0 : list[0] * 100));
}

void GuildTool::Apply(int guild) {
  ServerAPI::GuildOpGetJoinGuild(guild, Says("申请成功！", {SocketLogic::Make(), [guild](const Reply&) {
                                                              // Added before the announcement, because the windows
                                                              // that hear it ask HasApplied.
                                                              applied.push_back(guild);
                                                              GameDelegateMgr::CallGuildInfoChange();
                                                            }}));
}

bool GuildTool::HasApplied(int guild) { return std::ranges::count(applied, guild) > 0; }

void GuildListUI::Show() { Open("guildlist", {}, {.once = true}); }

void GuildListUI::OnStarted() {
  OpenAnimation();
  View->CloseBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->Creat->BindClick([] { CreatGuildUI::Show(); });
  View->InfoScrollViewViewportContent->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    Fill(*item->Get<GuildListItemMono>(), guildList[static_cast<size_t>(index)]);
  });
  const auto search = [this] {
    // A name of nothing but blanks starts no search; the whole list comes back when editing ends
    // with an empty field.
    if (const std::string name(Trim(View->WindowInputField->text)); !name.empty()) AskList(name);
  };
  View->InputFieldsearch->BindClick(search);
  View->WindowInputField->entered.Add(*this, search);
  View->WindowInputField->ended.Add(*this, [this](const std::string& text) {
    if (text.empty()) AskList({});
  });
  GameDelegateMgr::RegGuildInfoChange(*this, [this] {
    // Still without a guild, so it may be an application that changed: the rows are redrawn from
    // the list at hand.
    if (GameCache::MyGuild->ID < 1) return View->InfoScrollViewViewportContent->Refresh();
    Close();
    GuildInfoUI::Show();
  });
  AskList({});
}

// An empty name asks for the general list, any other for a search. Both replies are read in the
// same way.
void GuildListUI::AskList(const std::string& name) {
  const auto ask = [name](OnReply done) {
    name.empty() ? ServerAPI::GuildOpGetGuildList(done) : ServerAPI::GuildOpGetSearchGuildList(name, done);
  };
  View->mEmpty->GetOrAdd<EmptyList>()->Ask(ask, [this, name](const Json& reply) {
    guildList.clear();
    // The reply says for each guild whether an application is open, so older knowledge is dropped.
    // This must be complete before Init, since Fill looks at it.
    applied.clear();
    for (const Json& entry : ListUnder(reply, "guildlist")) {
      guildList.emplace_back().RefreshData(entry);
      if (entry["applied"].Int()) applied.push_back(entry["id"].Int());
    }
    View->InfoScrollViewViewportContent->Init(static_cast<int>(guildList.size()));
    View->mEmpty->SetActive(guildList.empty());
    if (guildList.empty() && !name.empty()) Msg::ShowMsgErr("搜索不到您查找的战队，请确认输入正确！");
  });
}

void GuildListUI::Fill(GuildListItemMono& row, const Guild& guild) {
  const bool isApplied = GuildTool::HasApplied(guild.ID);
  row.Name->Set(Plain(guild.Name));
  row.Grade->Set(std::to_string(guild.Grade));
  row.Num->Set(Format("{}/{}", guild.NowNumber, guild.MaxNumber));
  row.Leader->Set(Plain(guild.Leader));
  // Both are set each time, as the item may have shown another guild before.
  row.Join->SetShow(!isApplied);
  row.Ysq->SetShow(isApplied);
  row.Join->BindClick([id = guild.ID] { GuildTool::Apply(id); });
  row.UIItem().BindClick([guild] { CheckGuildInfoUI::Show(guild, false); });
}

// The card

void CheckGuildInfoUI::Show(const Guild& guild, bool isTop) {
  // Copies the guild itself, although the parameter is a reference, so the window doesn't depend
  // on the caller's object.
  Open("checkguildinfo", [=](CheckGuildInfoUI& window) {
    window.guildData = guild;
    window.isTop = isTop;
  });
}

void CheckGuildInfoUI::OnStarted() {
  const Guild& guild = guildData;
  View->InfoNameText->Set(Plain(guild.Name));
  View->InfoGradeText->Set(std::to_string(guild.Grade));
  View->InfoLeaderText->Set(Plain(guild.Leader));
  View->InfoAuditMethodText->Set(guild.AuditMethod == 1 ? "自动加入" : "人工审批");
  View->InfoGuildIDText->Set(std::to_string(guild.ID));
  View->InfoNumText->Set(Format("{}/{}", guild.NowNumber, guild.MaxNumber));
  View->InfoTimeText->Set(guild.Ctime);
  View->InfoRankText->Set(std::to_string(guild.Rank));
  View->Desc_desc->Set(Plain(guild.Desc));
  View->AddExpText->Set(GuildTool::Bonus(guild.Grade, false));
  View->AddGoldText->Set(GuildTool::Bonus(guild.Grade, true));
  View->CloseBtn->BindClick([this] { Close(); });
  // Applies just when the card came from the list and no application is open; otherwise the button
  // closes the card. After applying the card stays, and Refresh changes the button's text.
  View->Apply->BindClick(
      [this] { isTop || GuildTool::HasApplied(guildData.ID) ? Close() : GuildTool::Apply(guildData.ID); });
  GameDelegateMgr::RegGuildInfoChange(*this, [this] { Refresh(); });
  Refresh();
}

void CheckGuildInfoUI::Refresh() {
  // A card from the ranking is exempt, since members of a guild look at those as well.
  if (!isTop && GameCache::MyGuild->ID > 0) return Close();  // he is in one now
  View->ApplyText->Set(isTop ? "确定" : GuildTool::HasApplied(guildData.ID) ? "审核中" : "申请加入");
}
