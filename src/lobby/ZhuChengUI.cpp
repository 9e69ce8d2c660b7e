/*
 * Runs the lobby window: binds its buttons, shows hints to beginners and introduces newly opened
 * functions. On start it first decides where the player belongs, which may be a room he was in,
 * and then sets up buttons and effects. IsClear tells whether something lies over the lobby, and
 * Introduce waits for that before it shows a guide. Two developer entries build a local battle
 * royale room and go straight into it.
 */
#include "lobby/ZhuChengUI.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/device/device.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/hud/ContinuityKillInfoUI.h"
#include "lobby/FightGameList.h"
#include "lobby/GuildFightListUI.h"
#include "lobby/LobbyBar.h"
#include "lobby/RoomScreens.h"
#include "lobby/TouchRotate.h"
#include "lobby/ZhuchengController2D.h"
#include "lobby/ZhuchengPlayerManager2D.h"
#include "lobby/marry/FightModeSelUI.h"
#include "net/ServerAPI.h"
#include "net/SocketLogic.h"
#include "net/ZOBRSDKManager.h"
#include "ui/BulletinBoardUI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Loading.h"
#include "ui/Msg.h"
#include "ui/NewGuiderUI.h"
#include "ui/Screens.h"
#include "ui/SystemAnnouncementShow.h"
#include "ui/TishiSelectUI.h"
#include "ui/UITool.h"

namespace {
const RegisterComponent<ZhuChengUIMono> view;
// The comparison is there to give the constant a value; what counts is the assignment, which lets
// the bulletin board ask whether this lobby exists.
const bool noticesWait =
    (BulletinBoardUI::isLobbyOpen = [] { return static_cast<bool>(ZhuChengUI::Instance); }) != nullptr;

// Not a window: opening this name through Screens plays the advert.
const Screens::Is advert("VideoAD", [](int) { ZOBRSDKManager::Instance->ShowVideoAD(); });

}  // namespace

void ZhuChengUI::Show() { Open("zhuchengnew", {}, {.once = true}); }

void ZhuChengUI::OnEnabled() {
  UISingletonMono::OnEnabled();
  ZhuchengController2D::Uncover();
}

void ZhuChengUI::OnDisabled() {
  ZhuchengController2D::Cover();
  UISingletonMono::OnDisabled();
}

void ZhuChengUI::OnStarted() {
  OpenByFade(0.3f);
  // The check is passed in as a function and is asked just when the player is still in a room.
  LeaveOrBackToRoom(CheckLeaveRoomToGuide);
  ContinuityKillInfoUI::Forget();
  (*Window())["Logout"]->BindClick([] {
    TishiSelectUI::Warn(
        "要返回登录界面吗？", [] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); }, {}, "返回登录", "留下");
  });
  View->mJJCImg->SetShow(FunctionOpenData::IsEnoughToOpenFun(FunctionType::竞技场));
  View->mJJCBtn->BindClick([] {
    NewGuiderUI::Forget(FunctionType::竞技场);
    MapAction::EnterMatchScene();
  });
  // Returns the effect so that ShowEffect can switch it later. It may be null, hence the checks
  // before each use.
  const auto sparks = [](const Ref<SceneObject>& button, Vec3 place) {
    return EffectRecoveryManager::ShowOn(button, EffectRecoveryManager::GetEffectObject("JJC_Icon_Effect"), place);
  };
  JJCEff = sparks(View->mJJCBtn->Object(), {-46, -2, -2});
  mOnLineGiftEffect = sparks(Object().Find("RightTop/Gift"), {0, 9, -2});
  if (mOnLineGiftEffect) mOnLineGiftEffect->SetIndex(0);  // behind the time
  // Has to follow the creation of both effects, since it sets their visibility, and precede the
  // test of the finger below, which reads what it has set.
  ShowEffect(true);
  if (View->mJJCFinger->ActiveSelf()) {
    // Endless, so it is started just for those who see the finger.
    Tween::Scale(View->mJJCBtn->Object(), 1.05f, 0.6f).Loops(-1, Loop::BackAndForth);
    Tween::Scale(View->mJJCFinger, 0.8f, 0.6f).Loops(-1, Loop::BackAndForth);
  }
  BindRows();
  View->mModeBtn->SetShow(GameCache::GameUserInfo->answersByName);  // or nothing would come of a choice there
  View->mModeBtn->BindClick(FightModeSelUI::Show);
  View->mRoomBtn->BindClick([] { FightGameList::Show(false); });
  View->mTurn->OnTurned.Add(*this, [](float degrees) {
    // Asked at each turn, because the manager may not exist when the finger drags.
    if (ZhuchengPlayerManager2D::Instance) ZhuchengPlayerManager2D::Instance->RotateCamera(degrees);
  });
}

// The finger and the match button's sparks need v and a level of 10 or less; the gift's sparks
// follow v alone.
void ZhuChengUI::ShowEffect(bool v) {
  constexpr int Beginner = 10;  // level
  const bool leads = v && GameCache::GameUserInfo->roleInfo->level <= Beginner;
  View->mJJCFinger->SetActive(leads);
  if (JJCEff) JJCEff->SetActive(leads);
  if (mOnLineGiftEffect) mOnLineGiftEffect->SetActive(v);
}

void ZhuChengUI::BindRows() {
  LobbyBar::BindSlide(View->mBottomLeftTrf, View->mHideBtn, View->mShowBtn, 650, 0.5f);
  LobbyBar::BindSlide(View->mListBg, View->mInBtn, View->mOutBtn, 290, 0.3f);
}

// Short ways for developers, unless they type.
void ZhuChengUI::UpdateKey() {
  // The lambdas capture nothing, so they fit the same plain pointer as the member functions, which
  // must be static for that.
  constexpr struct {
    char key;
    void (*go)();
  } Ways[] = {{'b', [] { Screens::Open("ShootingRange"); }},
              {'v', [] { MapAction::EnterTestScene(601, 10001, 5, FightStyle::占地); }},
              {'u', EneterDaTaoSha},
              {'m', TestEneterDaTaoSha},
              {'c', [] { ZOBRSDKManager::Instance->DoLogoutBackLogin(); }}};
  // Without the log switched on the keys do nothing, and while someone types a letter stays a
  // letter.
  if (!Debuger::EnableLog || Keys::Writing()) return;
  // Stops at the first key found, so two keys pressed in the same frame start one way, the upper
  // in the table.
  for (const auto& way : Ways)
    if (Keys::WentDown(way.key)) return way.go();
}

// Where bombs fall, and what lies about: by numbers of places.
static RoomInfo& MakeRoyale(std::string_view items) {
  // A reference, not a copy: what the callers set afterwards goes into the same room.
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::大逃杀, RoomMatchType::大逃杀);
  room.SetDtsBombardmentStr("2402,2403,2404,2406,2408,2410");
  room.SetDtsMapItemStr(items);
  return room;
}

void ZhuChengUI::EneterDaTaoSha() {
  constexpr int Robots = 7, Teams = 2;
  RoomInfo& room = MakeRoyale(
      "1,2402,1,5,5,100011:100010:1007001:20040:1007002;2,2402,1,1,0,20019:100004#5:1007003:10004:30007:40005:60008;"
      "3,2404,1,3,0,100005:902:1004403");
  room.state = RoomStatus::匹配成功进入房间;
  room.AddSelf();
  room.AddRobots(Robots);
  // Comes after the player and robots are seated, or their seats would get no team. Seats
  // alternate: place 3 gets team 2, place 4 gets team 1. The colour follows the team.
  for (const RoomInfo::Seat& seat : room.RoomUserList) seat->teamNumber = seat->teamColorIdx = seat->Loc() % Teams + 1;
  MapAction::EnterDaTaoSha();
}

// Differs from EneterDaTaoSha in that the room is already in battle, holds the player alone and
// starts him with items in hand.
void ZhuChengUI::TestEneterDaTaoSha() {
  constexpr int Grenade = 212001, Helmet = 21000;
  RoomInfo& room = MakeRoyale(
      "1,2402,1,5,30,1007001:20040:1007002;2,2402,1,1,0,20019:100004#5:1007003:10004:30007:40005:60008;"
      "3,2404,1,3,0,100005:902:1004403");
  room.DtsNarrowID = room.DtsItemPlan = 3;
  room.state = RoomStatus::战斗;
  room.mapId = 2402;
  RoomUserInfo& own = room.AddSelf();
  own.isCaptain = true;
  own.teamNumber = own.teamColorIdx = own.Loc() % 2 + 1;
  // Items of an earlier try would otherwise stay in the list.
  GameCache::DTSItemList.clear();
  int16_t index = -100;  // beyond those that every seat begins with
  for (const int id : {Helmet, Grenade, Grenade, Grenade, Grenade}) {
    // Dereferenced at once, so an id added to this list must have a row in the item table.
    const Item& row = *Item::GetItemByID(id);
    // Lowered before use: the helmet gets -101 and the four grenades -102 to -105. Each needs its
    // own index, as the list is keyed by it and equal ones would overwrite each other.
    --index;
    GameCache::DTSItemList[index] = {.Index = index,
                                     .ItemId = id,
                                     .Effect = true,
                                     .HP = 100,
                                     .MaxHP = 100,
                                     .Holder = static_cast<uint8_t>(own.Loc()),
                                     .Equiped = id == Helmet,
                                     .ItemType = row.Type,
                                     .ItemType1 = row.Subtype1};
  }
  MapAction::TestEnterDaTaoSha();
}

bool ZhuChengUI::IsAlone() const { return IsClear(Object()); }

// Clear means that the lobby is active, nothing loads, no guide is open and no active window has a
// higher index under the same parent. Messages and announcements don't count, as they would hold
// up an introduction without need.
bool ZhuChengUI::IsClear(const SceneObject& lobby) {
  return lobby.Active() && !Loading::Instance && !NewGuiderUI::IsOpen() &&
         std::ranges::none_of(GameCache::UIParent->Children(), [&](const SceneObject* window) {
           return window->Index() > lobby.Index() && window->Active() && window->Get<UILogic>() &&
                  !window->Get<Msg>() && !window->Get<SystemAnnouncementShow>();
         });
}

Routine ZhuChengUI::Introduce(FunctionType opened) {
  // A back button that shows means its row is slid away; the click brings the row out before the
  // bar looks for the button.
  for (const Ref<UIWrapper>& back : {View->mShowBtn, View->mOutBtn})
    if (back->IsShow()) back->Click();  // its button may be in there
  co_await Get<LobbyBar>()->Introduce(opened);
  // The player may have opened a window meanwhile, so the guide waits until the lobby is clear
  // again.
  co_await Until([this] { return IsAlone(); });
  NewGuiderUI::ShowFunction(opened);
}

// Who comes from the fight of a custom room or of a guild's squad is there again, with the windows that lead there
// below; who built or tried a map, at his maps.
void ZhuChengUI::LeaveOrBackToRoom(bool (*isGuideWaiting)()) {
  const RoomInfo& room = *GameCache::RoomInfo;
  // A grid of 0 means no room. A room whose state is still 匹配成功进入房间 doesn't count as one to return
  // to.
  const bool isIn = room.grid && room.state != RoomStatus::匹配成功进入房间;
  if (isIn && isGuideWaiting()) {
    // The room is cleaned when the reply comes, while loading finishes at once without waiting for
    // it.
    ServerAPI::LeaveGameRoom([](const Reply&) {
      Debuger::LogError("离开房间");
      LiveForEver::Instance->NameAndTitles->SetActive(true);
      GameCache::RoomInfo->Clean();
    });
    Loading::Finish();
  } else if (isIn && room.MRoomMatchType == RoomMatchType::自定义 && room.Rules().brawl) {
    // Brawls are custom rooms too, so this branch has to stand before the plain custom one, which
    // would otherwise take them.
    LuanDouGameList::Show(room.MFightStyle());
    // Finish is handed to the room window instead of being called here, as in the two branches
    // below.
    LuanDouRoomInfoUI::Show(Loading::Finish);
  } else if (isIn && room.MRoomMatchType == RoomMatchType::自定义) {
    FightGameList::Show(false);
    RoomInfoUI::Show(Loading::Finish);
  } else if (isIn && room.MRoomMatchType == RoomMatchType::战队赛) {
    UITool::GetGotoByFunctionType(FunctionType::战队);
    GuildFightListUI::Show();
    GuildTeamUI::Show(Loading::Finish);
  } else {
    if (isIn && room.MRoomMatchType == RoomMatchType::匹配赛) Debuger::Log("---匹配赛结束后回主城---");
    // Taking the name also clears it, so the window reopens on this return and not on the next.
    // The earlier branches leave the name as it is.
    if (const char* const window = std::exchange(Screens::back, nullptr)) {
      FightGameList::Show(false);
      Screens::Open(window);
    }
    Loading::Finish();
  }
}

// What his level has opened is shown here first.
bool ZhuChengUI::CheckLeaveRoomToGuide() {
  // True if a function still waits to be introduced or a guide was missed; LeaveOrBackToRoom then
  // leaves the room instead of reopening it.
  return FunctionOpenData::Next() != FunctionType::None || NewGuiderUI::Missed();
}
