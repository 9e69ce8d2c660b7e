/*
 * Shows the room of a found match and leads it into the fight. ShowAs opens the window once and
 * redraws an open one; pushes from the server come through RoomChange, which stores the maps and
 * then redraws or closes. A redraw goes through the virtual methods that brawl rooms replace and
 * ends at the countdown, which the first redraw starts. That routine runs outside the window and
 * at zero lets the owner's client ask for the fight. What is shown of the room is read from
 * GameCache::RoomInfo.
 */
#include "lobby/marry/FightMarryRoomUI.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/CharacterRecords.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/hud/ScreenChatUI.h"
#include "figures/EquipsController.h"
#include "lobby/OutTimeItems.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<FightMarryRoomUIMono> view;
// Both callbacks given to OpenWindow reset this. Left set, it would make ShowAs return early
// whenever no window exists.
bool IsCreating = false;  // the window is on its way

constexpr int Choose = 2;  // of what one can do with a page of chips

bool IsFirstOfDay() {
  const std::vector<int>& day = GameCache::RoomMode;
  return !day.empty() && day[0] == static_cast<int>(GameCache::RoomInfo->MFightStyle());
}

// Of which one is played.
std::pair<int&, int&> Maps() {
  // The pair holds references into GameCache, so ShowMaps reads the stored ids through it and
  // RoomChange writes them.
  if (IsFirstOfDay()) return {GameCache::RoomPro1_Map1, GameCache::RoomPro1_Map2};
  return {GameCache::RoomPro2_Map1, GameCache::RoomPro2_Map2};
}

}  // namespace

void FightMarryRoomUI::Show(std::function<void()> LoadedCallBack) {
  ShowAs(ComponentTypeOf<FightMarryRoomUI>(), "fightmarryroomui", std::move(LoadedCallBack));
}

void FightMarryRoomUI::ShowAs(const ComponentType& kind, const char* bundle, std::function<void()> LoadedCallBack) {
  ScreenChatUI::FlyOver();
  LiveForEver::Instance->NameAndTitles->SetActive(false);
  if (Instance) {
    Instance->Window()->SetShow(true);
    return Instance->Change();
  }
  // The first call finds false and goes on; a second one during loading finds true and stops, so
  // two windows can't be opened.
  if (std::exchange(IsCreating, true)) return;
  const auto arrived = [LoadedCallBack = std::move(LoadedCallBack)](UILogic&) {
    IsCreating = false;
    if (LoadedCallBack) LoadedCallBack();
  };
  OpenWindow(bundle, kind, arrived, [] { IsCreating = false; }, {});
}

void FightMarryRoomUI::RoomChange(const Json& push) {
  const std::string maps = push["maps"].String();
  // Assigning to the pair writes through its references: "3,7" sets the first map to 3 and the
  // second to 7. With any other count of ids the old ones stay.
  if (const auto ids = Split(maps, ","); ids.size() == 2) Maps() = std::pair(ToInt(ids[0]), ToInt(ids[1]));
  if (!Instance) return;
  // Instance is set here, so Show only redraws. Change is virtual, so this serves an open brawl
  // room too.
  GameCache::RoomInfo->GetSelfInfo() ? Show() : Instance->Close();
}

void FightMarryRoomUI::OnCreated() {
  UISingletonMono::OnCreated();
  InitPosAndRotation();
  CreatePlatform();
  // Remembered so that OnDestroyed can switch the same camera on again; until then the scene
  // behind isn't drawn by it.
  covered = Camera::Main();
  if (covered) covered->SetEnabled(false);
}

void FightMarryRoomUI::OnStarted() {
  BindButtons();
  View->ListRunes();
  ShowMaps();
  Change();
  OutTimeItems::Tell(*this, [this] { Change(); });
}

void FightMarryRoomUI::OnDestroyed() {
  DestroyPlatform();
  if (covered) covered->SetEnabled(true);
  UISingletonMono::OnDestroyed();
}

void FightMarryRoomUI::BindButtons() {
  View->InputRoomName->editable = false;
  View->RuneSelect->Hide();
  View->RuneCloseBtn->BindClick([this] { View->RuneSelect->Hide(); });
  View->RuneBtn->BindClick([this] { OnClickRune(); });
  View->BagBtn->BindClick(OnClickBag);
  View->ChatBtn->BindClick([] { Screens::OpenChat(ChatType::房间); });
}

void FightMarryRoomUI::OnClickBag() { Screens::Open("BagUI3"); }

void FightMarryRoomUI::ShowMaps() {
  const auto [first, second] = Maps();
  Debuger::Log("Pro{}:--map1_ID{}map2_ID{}", IsFirstOfDay() ? 1 : 2, first, second);
  for (const auto& [icon, id] : {std::pair(View->MapIcon1, first), {View->MapIcon2, second}}) {
    // An id without a row in the map table hides its icon, rather than leaving an old picture
    // there.
    const GameMap* const map = GameCache::Map.Find(id);
    icon->Object().SetActive(map != nullptr);
    if (map) icon->SetSprite(UIService::GetUISprite(ArtUrl(map->Revealmap)));
  }
}

void FightMarryRoomUI::Change() {
  SetBgColor();
  RoomUserShow();
  View->InputRoomName->Set(GameCache::RoomInfo->name);
  View->RoomNameIDText->Set(std::to_string(GameCache::RoomInfo->grid));
  TimeCountDown();
}

// The stage

void FightMarryRoomUI::CreatePlatform() {
  RoomStage::CreatePlatform("RoomInfoPlatform", -1000, *View);
  ShowStage();
}

void FightMarryRoomUI::ShowStage() {
  constexpr float PixelsPerUnit = 1024 / 960.0f;
  // An interface of 960 by 640 units gets a texture of 1024 by 682 pixels; the fraction of 682.67
  // is cut off.
  const Vec2 pixels = Interface::Size() * PixelsPerUnit;
  cam->target = Texture::MakeTarget(Truncate(pixels.x), Truncate(pixels.y));
  View->PlatformImg->SetTexture(cam->target);
}

void FightMarryRoomUI::SetBgColor() {
  RoomStage::SetBgColor(*View, GameCache::RoomInfo->LeftColor.ToColor(), GameCache::RoomInfo->RightColor.ToColor());
}

Colour FightMarryRoomUI::GetSelfColor(const RoomUserInfo& rInfo) const {
  return (rInfo.IsLeftGroup ? GameCache::RoomInfo->LeftColor : GameCache::RoomInfo->RightColor).ToColor();
}

const std::vector<Ref<RoomInfoUserInfoMono>>& FightMarryRoomUI::Plates() const {
  // The cast holds only for this class's own view. A subclass with another view type must override
  // Plates, as the brawl room does.
  return static_cast<FightMarryRoomUIMono&>(*View).userInfo;
}

// Who has gone stays on the stage, without a name.
void FightMarryRoomUI::RoomUserShow() {
  // All plates are hidden first, so that only those of players still in the list come back.
  for (const Ref<RoomInfoUserInfoMono>& plate : Plates()) plate->Object().SetActive(false);
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList) {
    constexpr float OwnerAside = 10;
    // Keyed by role, so a newer seat replaces the older one of the same player. The shared pointer
    // keeps the data of somebody who has left the list.
    standing[seat->gid] = seat;
    // Seats count from 1. Seat 0 would wrap to a huge index and be skipped here, though its player
    // still gets a figure.
    const size_t index = static_cast<size_t>(seat->Loc() - 1);
    if (index >= Plates().size()) continue;
    Plates()[index]->SetUserInfo(*seat, GetSelfColor(*seat), OwnerAside);
    if (seat->isOwner) Plates()[index]->InfoReady->Show();
  }
  // Both vectors are filled in one pass and must keep the same order, since the index of a figure
  // is used to find its seat.
  std::vector<MemberFigures::Member> looks;
  std::vector<RoomInfo::Seat> seats;
  for (const auto& [gid, seat] : standing) {
    looks.push_back({gid, CharacterLook::Of(*seat).In(GetSelfColor(*seat))});
    seats.push_back(seat);
  }
  members.Show(looks, [&](size_t index, SceneObject& figure, bool) { UpdateInfo(figure, *seats[index]); });
}

void FightMarryRoomUI::UpdateInfo(SceneObject& playerObj, const RoomUserInfo& rInfo) {
  playerObj.Get<EquipsController>()->ChangeColorOfWeapon(GetSelfColor(rInfo));
  StandOnSide(playerObj, rInfo);
}

// The way to the fight

void FightMarryRoomUI::TimeCountDown() {
  // After the first tick `_coolTimes` is 19 and later redraws stop here. Within the first second
  // it is still 20, and `isCountDownStart` keeps a second routine from starting.
  if (_coolTimes < CoolTimes) return;
  View->HeartBeat(CoolTimes);
  if (!std::exchange(isCountDownStart, true)) LiveForEver::Instance->Run(CountDownStart(this));
}

// Static, with a Ref in place of `this`, because LiveForEver runs it and the window may be
// destroyed during a wait. So the Ref is tested after each wait before it is used.
Routine FightMarryRoomUI::CountDownStart(Ref<FightMarryRoomUI> room) {
  do {
    co_await Seconds(1);
    // Once the loading screen is up the fight is coming, and the countdown has nothing left to do.
    if (Loading::Instance) co_return;
    if (!room) {
      Debuger::Log("结束进入战斗");
      co_return;
    }
    // Zero is not passed to HeartBeat: from 20 the ticks give 19 down to 1, and the twentieth ends
    // the loop.
    if (--room->_coolTimes > 0) room->View->HeartBeat(room->_coolTimes);
  } while (room->_coolTimes > 0);
  Debuger::LogError("倒计时0");
  // Every client counts down, but only the owner's sends the start, so it is asked for once.
  if (GameCache::RoomInfo->IsRoomOwner()) room->DoStartGame();
  // Nobody is kept in a room whose fight doesn't come.
  constexpr double Patience = 15;
  co_await Seconds(Patience);
  // Tested again because the window may have closed, or loading begun, during the 15 seconds.
  if (room && !Loading::Instance) room->Leave();
}

void FightMarryRoomUI::DoStartGame() {
  constexpr int Starts = 2;
  // Two steps: the others are told to start only after the server has accepted the first message.
  FightLinkUtil::Send("ReadyBeginGame", Json::Of({{"tp", Starts}}), [](const Reply& reply) {
    Debuger::Log("RoomOwnerStart DataForward{}", reply ? "" : "False");
    if (!reply) return;
    std::string members;
    for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList)
      members += (members.empty() ? "" : ",") + std::to_string(seat->gid);
    // With roles 12 and 15 in the room this sends "start:12,15". The list is read when the reply
    // arrives, not when the button of time ran out.
    FightLinkUtil::Send("d", Json::Of({{"info", "start:" + members}}), {});
  });
}

void FightMarryRoomUI::Leave() {
  // The reply is ignored: the room is cleaned and closed here whatever the server answers.
  ServerAPI::LeaveGameRoom([](const Reply&) {});
  GameCache::RoomInfo->Clean();
  // Undoes the hiding done in ShowAs.
  LiveForEver::Instance->NameAndTitles->SetActive(true);
  Close();
}

// Chips

void FightMarryRoomUI::OnClickRune() {
  const std::vector<CharacterRunePage> crpRuneList = View->ListRunes();
  // Either check is enough to open the chips; the message appears only when both fail.
  if (!PrefsService::GetFuncOpen(OpenFuncType::符文) && !FunctionOpenData::IsEnoughToOpenFun(FunctionType::符文))
    return Msg::ShowMsgColor("9级开启芯片系统！", {{"9", 6}, {"级开启芯片系统！", 1}});
  if (View->RuneSelect->IsShow()) return View->RuneSelect->Hide();
  View->RuneContent->Clean();
  View->RuneSelect->Show();
  const auto count = static_cast<float>(crpRuneList.size());
  Rect& background = *View->RuneSelectBg;
  // The background grows with the list: three pages give a height of 370 and a y of -140, one page
  // 170 and -190.
  background.SetAnchoredPosition({background.AnchoredPosition().x, count * 25 - 215});
  background.SetHeight(count * 100 + 70);
  // The list is captured by value, since the bundle may arrive after this method has returned.
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *this, "roomruneitem", [this, crpRuneList](const std::shared_ptr<SceneObject>& source) {
        for (const CharacterRunePage& page : crpRuneList) {
          const RoomRuneItemMono& item =
              *SceneObject::Copy(*source, View->RuneContent->Object())->Get<RoomRuneItemMono>();
          item.RuneName->Set(Plain(page.PageName));
          item.SelectImg->SetActive(page.Page == RoomMono::UsedRunePage());
          // Number and name are copied, because the click comes long after the loop variable is
          // gone.
          item.UIItem().BindClick([this, number = page.Page, name = page.PageName] {
            ChangeRune(number, name);
            View->RuneSelect->Hide();
          });
        }
      });
}

void FightMarryRoomUI::ChangeRune(int page, const std::string& pageName) {
  FightLinkUtil::Send("ChangeRunePageName", Json::Of({{"page", page}, {"tp", Choose}, {"name", ""}}),
                      {*this, [this, pageName](const Reply& reply) {
                         // The label changes only on success, so a refused choice leaves the
                         // former name standing.
                         if (reply) View->RuneTypeCnText->Set(Plain(pageName));
                       }});
}
