// What the owner of a room decides, and the ways into other windows.
#include "core/Debuger.h"
#include "data/CmdRoom.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/device/device.h"
#include "lobby/MapListUI.h"
#include "lobby/ModelSelect.h"
#include "lobby/RoomInfoUI.h"
#include "lobby/RoomName.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "social/InviteTool.h"
#include "ui/Msg.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/TipUI.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

constexpr size_t BrawlSeats = 6;

void Send(int operation, Json request) {
  ServerAPI::RoomCmdOpr(operation, std::move(request), [](const Reply&) {});
}

// Shows the refusal itself, so a caller only has to return when this is false.
bool OnlyOwner(const char* refusal = "您不是房主") {
  if (GameCache::RoomInfo->IsRoomOwner()) return true;
  TipUI::Show(refusal);
  return false;
}

// Whether he was told of chips, and whether his level is enough for them.
bool KnowsChips() { return PrefsService::GetFuncOpen(OpenFuncType::符文); }
bool MayHaveChips() { return FunctionOpenData::IsEnoughToOpenFun(FunctionType::符文); }

}  // namespace

// Only connects the buttons. ShowTools, ChangeLayout and SetOwnerChangeNum decide which of them
// can be seen, and handlers such as OnClickMode and OnClickMap check for themselves whether he is
// the owner.
void RoomInfoUI::BindSettings() {
  View->ModeBtn->BindClick([this] { OnClickMode(); });
  View->MapBtn->BindClick([this] { OnClickMap(); });
  View->WenhaoBtn->BindClick([this] { OnClickWenhao(); });
  View->InviteBtn->BindClick([this] { OnClickInvite(); });
  View->BagBtn->BindClick(OnClickBag);
  View->ChatBtn->BindClick([] { Screens::OpenChat(IsUGC() ? ChatType::世界频道 : ChatType::房间); });
  View->LeftBtnBtn->BindClick([this] { ChangeSide(true); });
  View->RightBtnBtn->BindClick([this] { ChangeSide(false); });

  View->InputRoomNameBtn->BindClick([this] { OpenNamePanel(); });
  for (const Ref<UIWrapper>& close : {View->ChangeRoomPassword_Close, View->ChangeRoomPassword_Back})
    close->BindClick([this] { View->ChangeRoomPassword->Hide(); });
  // ShowPassword shows this node while the password is switched off, so a click on it explains
  // what to tick first.
  View->ChangeRoomPassword_NoClick->BindClick([] { Msg::ShowMsgErr("请先勾选房间密码!"); });
  View->ChangeRoomPassword_Sure->BindClick([this] { SendName(); });
  View->RuneBtn->BindClick([this] {
    // Refused only when neither holds: having been told of chips, or having the level for them, is
    // enough here.
    if (!KnowsChips() && !MayHaveChips())
      return Msg::ShowMsgColor("9级开启芯片系统！", {{"9", 6}, {"级开启芯片系统！", 1}});
    View->RuneSelect->IsShow() ? View->RuneSelect->Hide() : OnClickRune();
  });
  View->RuneCloseBtn->BindClick([this] { View->RuneSelect->Hide(); });
  // The number is copied while binding, so the items must have theirs before this runs.
  for (const Ref<RoomInfoPlayerNumManagerItemMono>& item : View->numItems)
    item->UIItem().BindClick([this, num = item->num] { SendChangeNum(num); });

  View->Toggle_Password->changed.Add(*this, [this](bool on) { ShowPassword(on); });
}

void RoomInfoUI::ShowTools() {
  const bool squad = Kind().begins == RoomScreen::Begin::Match, brawl = Type() == RoomInfoUIType::大乱斗;
  View->InviteBtn->SetShow(!squad);
  View->BagBtn->SetShow(!squad);
  // A brawl is stricter than the click on the button: there both conditions must hold before it is
  // shown at all.
  View->RuneBtn->SetShow(!IsUGC() && (!brawl || (KnowsChips() && MayHaveChips())));
}

void RoomInfoUI::ClosePanels() {
  View->RuneSelect->Hide();
  if (ModelSelect::Instance) ModelSelect::Instance->Close();
  View->ChangeRoomPassword->Hide();
}

// Fight style and map

void RoomInfoUI::OnClickMode() {
  // The kind's own modes come first, then, if it allows any mode, each style whose rules put it in
  // the menu. With nothing to choose from, the click ends without even a refusal.
  std::vector<FightStyle> styles = Kind().modes;
  if (Kind().anyMode)
    for (const FightRules& rules : FightRules::All())
      if (rules.menu) styles.push_back(rules.style);
  if (styles.empty() || !OnlyOwner(Kind().begins == RoomScreen::Begin::Match ? "您不是队长" : "您不是房主")) return;
  ModelSelect::Show(
      *View->ModeBtn, styles, GameCache::RoomInfo->MFightStyle(),
      [](FightStyle style) {
        // Six members may change to a brawl, seven may not. Returning false then leaves the list
        // open for another choice.
        const bool fits = !FightRules::Of(style).brawl || GameCache::RoomInfo->RoomUserList.size() <= BrawlSeats;
        if (!fits) Msg::ShowMsgColor("人数多于6人", {{"人数多于", 1}, {"6", 6}, {"人", 1}});
        // The choice comes later than the click that opened the list, so the room is looked up
        // again here instead of being captured.
        if (fits && Instance) Instance->ChangeMode(style);
        return fits;
      },
      Kind().anyMode);
}

void RoomInfoUI::ChangeMode(FightStyle currentFightStyle) {
  constexpr int Mode = 3;
  Json request = Json::Of({{"model", static_cast<int>(currentFightStyle)}});
  const bool squad = Kind().begins == RoomScreen::Begin::Match;
  // Ordinary rooms send the mode as a room command. Squads and rooms that ask by name go through
  // ModifyGameRoom, where tp tells the changes apart: 3 here, 1 for the name in SendName.
  if (!squad && !Kind().asksByName) return Send(CmdRoom::ChangeRoomInfo, std::move(request));
  if (squad || IsUGC()) request.Set("rt", static_cast<int>(Type()));
  FightLinkUtil::Send("ModifyGameRoom", request.Set("tp", Mode), {});
}

void RoomInfoUI::OnClickMap() {
  using Begin = RoomScreen::Begin;
  const bool testing = GameCache::runModel == RunModel::内部测试;
  // A squad may choose its map only in the internal test mode, whereas rooms started by their
  // owner always may.
  const bool mayAsk = Kind().begins == Begin::Owner || (Kind().begins == Begin::Match && testing);
  if (!mayAsk || !OnlyOwner()) return;
  if (!IsUGC()) return MapListUI::Show();
  // Players' maps are searched for by the room's present fight style, so this list opens only when
  // the reply is there; the other rooms open theirs at once.
  const Json request = Json::Of({{"type", static_cast<int>(GameCache::RoomInfo->MFightStyle())}});
  FightLinkUtil::Send("SearchUgcMap", request, {*this, [](const Reply& reply) {
                                                  if (reply) MapListUI::Show(0, reply.json, MapListUI::PlayersMaps);
                                                }});
}

void RoomInfoUI::OnClickWenhao() {
  constexpr int AnyFight = 103;
  const RoomInfo& room = *GameCache::RoomInfo;
  const auto row = std::ranges::find(GameCache::Ruleread, static_cast<int>(room.MFightStyle()), &Ruleread::Type);
  const int help = room.Rules().help;
  // The help named by the style's rules wins, then the row found for the style in the table, and
  // the general page 103 is the last resort. The iterator is compared with end() before it is
  // read.
  RuleTishiUI::Show(help ? help : row != GameCache::Ruleread.end() ? row->ID : AnyFight);
}

void RoomInfoUI::OnClickBag() { Screens::Open("BagUI3"); }

// Members

void RoomInfoUI::OnClickInvite() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // A full room is refused before either way of inviting is tried.
  if (static_cast<int>(room.RoomUserList.size()) >= room.PersonLimit) return Msg::ShowMsgErr("房间人数已满！");
  if (IsUGC()) return InviteTool::SendInviteToChat();
  Screens::Open("CustomInviteFriendUI", static_cast<int>(Kind().invites));
}

void RoomInfoUI::ChangeSide(bool toLeft) {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  if (!self || self->IsLeftGroup == toLeft) return;
  // The button's side only decides whether to ask at all. The request carries no wished side: by
  // name it is empty, and as a command it holds the parity of his present seat, 1 from seat 3 and
  // 0 from seat 4.
  Kind().asksByName ? FightLinkUtil::Send("ChangeGroup", Json::Of({}), {})
                    : ServerAPI::RoomCmdOpr(CmdRoom::ChangeCamp, Json::Of({{"group", self->Loc() % 2}}));
}

// Name and password

void RoomInfoUI::OpenNamePanel() {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (!room.IsRoomOwner()) return;
  View->ChangeRoomPassword->Show();
  View->InputRoomName->Set(room.name);
  View->Toggle_Password->Set(room.isPasswordRoom);
  // Called directly, so that the password field fits the room even if setting the switch reports
  // no change.
  ShowPassword(room.isPasswordRoom);
}

void RoomInfoUI::ShowPassword(bool on) {
  // SendName takes the password from this field whatever the switch says. Hiding the field alone
  // would therefore still send the old password after switching off.
  View->InputRoomPassword->Set(on ? GameCache::RoomInfo->RoomPassword : "");
  View->InputRoomPassword->Object().SetActive(on);
  View->ChangeRoomPassword_NoClick->SetShow(!on);
}

void RoomInfoUI::SendName() {
  constexpr int Name = 1;
  const std::string name(Trim(View->InputRoomName->text)), password(Trim(View->InputRoomPassword->text));
  if (Kind().asksByName && View->InputRoomName->text.empty()) return Msg::ShowMsgErr("名字不能为空！！");
  // The typed name was copied above, so Accept still judges that one, while the field already
  // shows the room's present name again.
  if (!RoomName::Fits(name)) View->InputRoomName->Set(GameCache::RoomInfo->name);
  if (!RoomName::Accept(name, View->Toggle_Password->on, password)) return;
  // Rooms that ask by name need two messages, one for the name and one for the password; the
  // others put both into this one.
  Json change = Json::Of({{"pw", password}});
  if (Kind().asksByName)
    FightLinkUtil::Send("ModifyGameRoom", Json::Of({{"tp", Name}, {"name", name}}), {});
  else
    change.Set("roomName", name);
  Send(CmdRoom::ChangeRoomInfo, std::move(change));
  View->ChangeRoomPassword->Hide();
}

// Chips

void RoomInfoUI::OnClickRune() {
  const std::vector<CharacterRunePage> crpRuneList = View->ListRunes();
  View->RuneSelect->Show();
  // The pages and the used number are captured by value, because a row may be filled or clicked
  // after this method has returned. The filler has to be set before Init, which gives the number
  // of rows.
  View->RuneContent->SetOnInitializeItem(
      [this, crpRuneList, used = RoomMono::UsedRunePage()](const Ref<SceneObject>& node, int index) {
        const CharacterRunePage& page = crpRuneList[static_cast<size_t>(index)];
        const RoomRuneItemMono& row = *node->Get<RoomRuneItemMono>();
        row.RuneName->Set(Plain(page.PageName));
        row.SelectImg->SetActive(page.Page == used);
        node->GetOrAdd<UIWrapper>()->BindClick([this, index, number = page.Page] {
          Debuger::Log("i:{}--Page:{}", index, number);
          ChangeRune(number);
        });
      });
  View->RuneContent->Init(static_cast<int>(crpRuneList.size()));
}

void RoomInfoUI::ChangeRune(int page) {
  const Json request = Json::Of({{"page", page}, {"tp", 2}, {"name", ""}, {"gid", Role::OwnId()}});
  FightLinkUtil::Send("ChangeRunePageName", request, [](const Reply&) {});  // which one counts is pushed
  View->RuneSelect->Hide();
}

// The number of players, where a server lets the owner choose it

void RoomInfoUI::SetOwnerChangeNum() {
  const RoomInfo& room = *GameCache::RoomInfo;
  const bool custom = Type() == RoomInfoUIType::Custom;
  const bool brawl = room.IsDaLuanDouMode();
  View->PlayerNumberMenager->SetShow(custom && room.IsRoomOwner() && !brawl);
  if (!custom) return;
  const int usable = static_cast<int>(room.canUseLocList.size()), fits = brawl ? static_cast<int>(BrawlSeats) : 8;
  // exchange stores the present mode and yields the last one, so seats are corrected only when the
  // mode changes: entering a brawl with 8 usable seats asks for 6, leaving it with 6 asks for 8.
  // Without this, each refresh would undo the number the owner has picked.
  if (std::exchange(wasBrawl, brawl) != brawl && room.IsRoomOwner() && usable != fits) SendChangeNum(fits);
  for (const Ref<RoomInfoPlayerNumManagerItemMono>& item : View->numItems) {
    item->seletedImage->SetShow(item->num == usable);
    // The number in force cannot be clicked, so it is not asked for again.
    item->UIItem().SetButtonEnable(item->num != usable);
  }
  // Pads have to exist before the update can open or close them.
  CreateFuHuodian();
  UpdateFuhuodian();
}

void RoomInfoUI::SendChangeNum(int num) {
  FightLinkUtil::Send("SelectNum", Json::Of({{"numType", num}}), {*this, [this](const Reply& reply) {
                                                                    if (reply) Change();
                                                                  }});
}
