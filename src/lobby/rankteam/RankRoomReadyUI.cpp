/*
 * Shows the team before a rank match and lets its members talk, invite, change weapons, get ready
 * and leave. OnStarted() puts the panels outside and slides them in; LoadUIInfo() then binds the
 * controls and draws the team. From there Change() does the work: at each change of the team it
 * tells the chat what is different, redraws the cards, and closes the window when the team is
 * gone. Leave() therefore only asks the server and doesn't close anything itself.
 */
#include "lobby/rankteam/RankRoomReadyUI.h"

#include "core/Debuger.h"
#include "data/ActivityRows.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/Skill.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/skills/SkillServers.h"
#include "lobby/rankteam/StepModelSelectUI.h"
#include "lobby/rankteam/ZhanJieSaiRoomController.h"
#include "net/ServerAPI.h"
#include "social/chat/ChatList.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {

const RegisterComponent<RankerMono> card;
const RegisterComponent<RankRoomReadyUIMono> view;

constexpr float SlideSeconds = 0.3f;

// As the chat calls them; one without a name is told by its number.
ENUM(ArmsWeaponType, None = 0, 龙卷风 = 6, 机枪 = 10101, 狙击枪, 刷子, 泡泡枪, 加特林, 榴弹炮, 笔刷)
std::string KindOf(const Item& weapon) {
  // The enum counts on from 10101, so 10102 gives 狙击枪; a number that it doesn't have, such as 5,
  // gives "5".
  const std::string_view name = EnumName(static_cast<ArmsWeaponType>(weapon.Subtype2));
  return name.empty() ? std::to_string(weapon.Subtype2) : std::string(name);
}

// Gives a null sprite for a skill that isn't in the table.
std::shared_ptr<Sprite> SkillIcon(int skill) {
  const Skill* const row = SkillServers::GetSkillByID(skill);
  return row ? UIService::GetUISprite(ArtUrl(row->SkillIcon)) : nullptr;
}

}  // namespace

// Cards

static void ShowSide(const RankerMono& card) {
  card.Info->SetShow(!card.back);
  card.Weapon->SetShow(card.back);
}

void RankRoomReadyUI::UpdateInfo(RankerMono& card, const TeamItemData& member) {
  // Must come before `cid` is overwritten. A card that passes to another member starts on its
  // front, while the same member's card keeps its side when the team is redrawn.
  if (card.cid != member.Gid) card.back = false;
  card.cid = member.Gid;
  card.Add->Hide();
  card.Object().SetActive(true);
  card.Info_Name->Set(Plain(member.baseinfo.name));
  card.Info_StepImg->SetShow(member.baseinfo.step > 0);
  card.Info_StepImg->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(member.baseinfo.step)));
  card.Info_Ready->SetShow(member.Ready);
  UITool::DrawHead(card.Info_Icon, CharacterLook::Of(member.baseinfo, member));
  if (const Item* const item = Item::GetItemByID(member.WeaponId)) {
    card.Weapon_wicon->SetSprite(UIService::GetUISprite(ArtUrl(item->Icon)));
    card.Weapon_sicon->SetSprite(SkillIcon(item->SkillID3));
    card.Weapon_ficon->SetSprite(SkillIcon(item->SkillID2));
  }
  // `member` is copied into the handler, because the team's list may have changed by the time of
  // the click.
  card.UIItem().BindClick([this, &card, member] { DoRotation(card, member); });
  ShowSide(card);
}

void RankRoomReadyUI::DoRotation(RankerMono& card, const TeamItemData& member) {
  Debuger::Log("rInfo.weapon{}", member.WeaponId);
  // At 90 degrees the card is seen edge on, so the sides are swapped there unnoticed; then it is
  // put flat again at once, without a second turn. The weapon's number serves only for the log.
  Tween::RotateLocal(card.Object(), {90, 0, 0}, 0.25f).Then([&card] {
    card.back = !card.back;
    ShowSide(card);
    card.Object().SetLocalEuler({0, 0, 0});
  });
}

static void OfferInvitation(RankerMono& card) {
  // With 0 here, UpdateInfo() sees a different member when somebody takes this card, and turns it
  // to the front.
  card.cid = 0;
  card.Info->Hide();
  card.Weapon->Hide();
  card.Add->Show();
  card.Object().SetActive(true);
  const auto invite = [] { Screens::Open("CustomInviteFriendUI", static_cast<int>(RoomMatchType::战阶赛)); };
  // The plus and the whole card do the same; the card's binding also takes the place of the
  // turning that a former member's card had.
  card.Add->BindClick(invite);
  card.UIItem().BindClick(invite);
}

// The room

void RankRoomReadyUI::Show(std::function<void()> shown) {
  Open("rankroomready", [shown = std::move(shown)](RankRoomReadyUI& window) { window.shown = shown; }, {.once = true});
}

// He and the camera come to their places, also back from the bag.
void RankRoomReadyUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  if (ZhanJieSaiRoomController::Instance) ZhanJieSaiRoomController::Instance->SetViewPos();
}

void RankRoomReadyUI::OnStarted() {
  View->Title->Set(GameCache::TeamInfos->ttp == TeamMatchType::More ? "组队战阶赛" : "单人战阶赛");
  // Know() has to run before Wait(). It records where the panels stand now, and Wait() then moves
  // them: the other way round, TopLeft's place for the friends' list would be 290 too far to the
  // left.
  forFriends.Know({{View->TopLeft, {-250, 0, 0}}, {View->ButtomCenter, {0, -200, 0}}});
  panels.Wait({{View->TopLeft, {-290, 0, 0}}, {View->ButtomCenter, {0, -200, 0}}, {View->TopRight, {250, 0, 0}}});
  // The buttons are bound when the slide is over, so a click during it does nothing.
  After(1, [this] { panels.In(SlideSeconds, [this] { LoadUIInfo(); }); });
  SetInfo();
  // Runs straight away, without waiting for the slide; ZhanJieSaiRoomController passes
  // Loading::Finish here.
  if (shown) shown();
}

void RankRoomReadyUI::LoadUIInfo() {
  const bool several = GameCache::TeamInfos->ttp == TeamMatchType::More;
  View->BackBtn->BindClick([this] { Leave(); });
  View->ChangeBtn->BindClick([] { Screens::Open("BagUI3"); });
  View->ChatBtn->BindClick([] { Screens::OpenChat(ChatType::匹配队伍); });
  View->ChatContent->Begin(ChatType::匹配队伍, false);
  Debuger::Log("Count{}", GameCache::TeamInfos->UserList.size());
  View->ChatInputField->ended.Add(*this, [this](const std::string& text) { SendMessage(text); });
  std::vector<Ref<UIWrapper>> locked{View->ChangeBtn, View->StateBtn};
  for (const Ref<RankerMono>& card : View->cards) locked.push_back(card->Add);
  room.Bind({.go = View->StateBtn,
             .start = View->startImg,
             .ready = View->readyImg,
             .cancel = View->readyingImg,
             .matching = View->MarryingImg,
             .clock = View->MarryTime,
             .time = View->MarryTime_time,
             .stop = View->MarryTime_close,
             .locked = locked,
             .hidden = {View->BackBtn},
             .several = several});
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { Change(); });
  // The registration reports later changes only, so the team that is already there is drawn by
  // hand. If it was lost during the slide, this call closes the window.
  Change();
}

// The record says how many wins in a row there were; the server's settings what they bring.
void RankRoomReadyUI::SetInfo() {
  constexpr int StreakBonus = 10;
  const int streak = RankRecord::Of(GameCache::TeamInfos->ttp).now;
  Debuger::LogError("当前连胜 + {}", streak);
  // With a streak of 3 the marks 0, 1 and 2 are lit; a streak longer than the list lights them
  // all.
  for (size_t i = 0; i < View->winList.size(); ++i) View->winList[i]->SetShow(static_cast<int>(i) < streak);
  int reached = 0;
  float bonus = 0;
  // The setting is a list of "wins,bonus" pairs, the bonus in hundredths of a percent. The pair
  // with the most wins that the streak reaches counts, whatever their order: with "2,500;5,1000" a
  // streak of 4 takes the first and shows 5.00%. Without a setting or a fitting pair it stays
  // 0.00%.
  if (const Config* const setting = GameCache::Config.Find(StreakBonus))
    for (const std::string_view pair : Split(setting->context, ";")) {
      const std::vector<std::string_view> parts = Split(pair, ",");
      const int wins = ToInt(parts[0]);
      if (parts.size() > 1 && wins > reached && wins <= streak) reached = wins, bonus = ToFloat(parts[1]) / 100;
    }
  View->Rewardvalue->Set(Format("{:F2}%", bonus));
}

// A record that was cleared has no mode any more: what counts is whether there is a team.
void RankRoomReadyUI::Change() {
  const TeamInfo& team = *GameCache::TeamInfos;
  if (team.Tid < 1) {
    // The way in is opened again if it isn't there any more, so that closing this window leaves
    // the player with something to go on from.
    if (!StepModelSelectUI::Instance) StepModelSelectUI::Show();
    return Close();
  }
  const bool several = team.ttp == TeamMatchType::More;  // who is alone needs no card
  if (several) TellMembers();
  // Members take the first cards, the owner gets one invitation after them, and the rest are
  // hidden. With four cards and a team of two, the owner sees two members, an invitation and no
  // fourth card; the other member sees just the two.
  for (size_t i = 0; i < View->cards.size(); ++i) {
    if (several && i < team.UserList.size())
      UpdateInfo(*View->cards[i], team.UserList[i]);
    else if (several && i == team.UserList.size() && team.IsRoomOwner())
      OfferInvitation(*View->cards[i]);
    else
      View->cards[i]->Object().SetActive(false);
  }
}

// Compares the team with `members`, which holds the state at the last call, and brings that up to
// date on the way. On the first call everybody is new, so each teammate is announced, but not the
// player himself.
void RankRoomReadyUI::TellMembers() {
  const std::vector<TeamItemData>& team = GameCache::TeamInfos->UserList;
  std::erase_if(members, [&](const auto& entry) {
    const bool left = !std::ranges::count(team, entry.first, &TeamItemData::Gid);
    // The name comes from the record, since the team's list no longer has this member.
    if (left) View->ChatContent->Tell(entry.second.name + "离开了。");
    return left;
  });
  for (const TeamItemData& member : team) {
    // emplace() leaves an existing entry alone, so `known` still has the weapon of the last call.
    const auto [known, isNew] = members.emplace(member.Gid, Known{member.baseinfo.name, member.WeaponId});
    if (isNew && member.Gid != Role::OwnId()) View->ChatContent->Tell(member.baseinfo.name + "加入战场");
    // Stores the new weapon and compares the old one with it. A change from 5 to 7 is told once;
    // at the next call 7 meets 7 and nothing is said.
    if (isNew || std::exchange(known->second.weapon, member.WeaponId) == member.WeaponId) continue;
    if (const Item* const weapon = Item::GetItemByID(member.WeaponId))
      View->ChatContent->Tell(Format("{}更换了武器为{}", member.baseinfo.name, KindOf(*weapon)));
  }
}

void RankRoomReadyUI::SendMessage(const std::string& typed) {
  constexpr auto Team = static_cast<int>(ChatType::匹配队伍);
  const std::string text(Trim(typed));
  // Input of blanks alone is not sent. The field is cleared only when the server has accepted the
  // text, so after a failure it is still there to send again.
  if (text.empty()) return;
  ServerAPI::ChatOp(Json::Of({{"tp", Team}, {"msg", text}}), {*this, [this](const Reply& reply) {
                                                                if (reply) View->ChatInputField->Set("");
                                                              }});
}

void RankRoomReadyUI::Leave() {
  // Further presses are ignored from the first one until the server's reply, which covers the
  // slide as well as the request. If the server refuses, the panels come back and the button works
  // again.
  if (std::exchange(leaves, true)) return;
  constexpr int Present = 1;  // the servers know its number
  panels.Out(SlideSeconds, [this] {
    ServerAPI::TeamOPLeaveTeam(Present, {*this, [this](const Reply& reply) {
                                           leaves = false;
                                           if (!reply) panels.In(SlideSeconds);
                                         }});
  });
}

void RankRoomReadyUI::FriendCloseAnimator(std::function<void()> done) const {
  // TopRight isn't among these panels and stays visible beside the list, whereas Leave() moves it
  // out too.
  forFriends.Out(SlideSeconds, std::move(done));
}
void RankRoomReadyUI::FriendOpenAnimator(std::function<void()> done) const {
  forFriends.In(SlideSeconds, std::move(done));
}
