/*
 * Shows who takes part in a fight while it loads, and how far each one is. Show hangs the window
 * into Loading; OnStarted fills in map, mode and colours and loads the two row templates.
 * SetPlayerInfo waits for both templates, then adds a row per seat to list, which OnFrame goes
 * through to move the bars. Beside it ShowBack waits 30 seconds, then either sends a forced start
 * or leads out of the fight, depending on whether the player himself is in the scene.
 */
#include "lobby/LoadProcess.h"

#include "core/LiveForEver.h"
#include "core/UtilTool.h"
#include "data/ArtResource.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/flow/FightController.h"
#include "lobby/RoomInfoUI.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ChangeSprite.h"
#include "ui/Loading.h"
#include "ui/RTTManager.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<LoadProcessMono> view;
const Screens::Is screen("LoadProcess", [](int) { LoadProcess::Show(); });

constexpr double LongestWait = 30;  // seconds
constexpr const char* ItemBundles[] = {"loadprocessitem", "loadprocessitemright"};
// Place of the first row on the left and on the right; NextRow is added for each further one.
constexpr Vec2 FirstRow[] = {{-87, -30}, {22.5f, -65}};
constexpr Vec2 NextRow{-36, -80};
constexpr float Outside = 400;        // units that a row slides in from
constexpr float OthersUntil = 0.95f;  // how far the bars of others creep by themselves

bool IsBrawl() { return GameCache::RoomInfo->IsDaLuanDouMode(); }

Colour ColourOf(const RoomUserInfo& seat) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (IsBrawl()) return TeamColours::GetDLDQxColor(seat.Loc()).ToColor();
  // Odd places are on the left, even ones on the right; in a brawl the colour goes by the place
  // itself.
  return (seat.Loc() % 2 ? room.LeftColor : room.RightColor).ToColor();
}

void ShowProgress(UIWrapper& row, float progress) {
  row["filled"]->SetFillAmount(progress);
  // Cut off, not rounded: 0.996 shows as 99%.
  row["filledVal"]->SetText(Format("{}%", static_cast<int>(progress * 100)));
}

}  // namespace

void LoadProcess::Show() {
  Open("loadprocess", [](LoadProcess& window) {
    if (!Loading::Instance) return window.Close();  // the fight has begun already
    window.Object().SetParent(Loading::Instance->Object(), Keep::Local);
    window.Object().GetRect()->Fill();
  });
}

void LoadProcess::OnStarted() {
  OpenAnimation();
  SetMap();
  SetModel();
  SetBackGround();
  View->Vs->SetShow(!IsBrawl());
  for (int side = 0; side < 2; ++side)
    AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
        *this, ItemBundles[side],
        [this, side](const Asset& item) {
          items[side] = item;
          // Counted down on failure too, or SetPlayerInfo would wait forever for a template that
          // never comes.
          --itemsOnTheirWay;
        },
        [this] { --itemsOnTheirWay; });
  Run(SetPlayerInfo());
  Run(ShowBack());
}

void LoadProcess::OpenAnimation(std::function<void()> callBack) {
  const Ref<SceneObject> top = View->Top->Object();
  Tween::MoveLocalY(top, top->LocalPosition().y, 1).From(top->LocalPosition().y + 100);
  OpenByFade(0.6f, std::move(callBack));
}

void LoadProcess::SetMap() {
  const GameMap* const map = GameCache::Map.Find(GameCache::RoomInfo->mapId);
  if (!map) return;
  if (const auto picture = UIService::GetUISprite(ArtUrl(map->Revealmap))) View->TopMapTextture->SetSprite(picture);
  View->TopMapName->SetText(map->Name);
}

void LoadProcess::SetModel() {
  const auto style = static_cast<int>(GameCache::RoomInfo->MFightStyle());
  View->TopModelName->Set(BattlePatternData::Of(style).TodaysName());
  const char* const goal = GameCache::RoomInfo->Rules().goal;
  View->Goal->Set(goal ? goal : "");
}

void LoadProcess::SetBackGround() {
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  // In a brawl both halves take the player's own colour; without a seat of his own the two side
  // colours are used.
  const bool brawl = IsBrawl() && self;
  View->BackBackGroundLeft->SetImageColor(brawl ? ColourOf(*self) : GameCache::RoomInfo->LeftColor.ToColor());
  View->BackBackGroundRight->SetImageColor(brawl ? ColourOf(*self) : GameCache::RoomInfo->RightColor.ToColor());
}

Routine LoadProcess::SetPlayerInfo() {
  co_await Until([this] { return itemsOnTheirWay == 0; });
  // Needs both templates; with one missing no rows are shown at all.
  if (!items[0] || !items[1]) co_return;
  int rows[2] = {0, 0};
  const RoomInfo::Seats& seats = GameCache::RoomInfo->RoomUserList;
  for (size_t i = 0; i < seats.size(); ++i) {  // somebody may leave meanwhile
    const RoomInfo::Seat seat = seats[i];
    const int side = seat->Loc() % 2 ? 0 : 1;
    AddRow(*seat, *items[side], rows[side]++);
    co_await Seconds(0.1);
  }
}

void LoadProcess::AddRow(const RoomUserInfo& seat, const SceneObject& source, int place) {
  const int side = seat.Loc() % 2 ? 0 : 1;
  const Ref<UIWrapper> column = side == 0 ? View->LeftViewportContent : View->RightViewportContent;
  const Ref<UIWrapper> row = SceneObject::Copy(source, column->Object())->GetOrAdd<UIWrapper>();
  // The third row on the left, place 2, ends at x = -87 - 72 = -159 and y = -30 - 160 = -190.
  const Vec2 target = FirstRow[side] + NextRow * static_cast<float>(place);
  row->Object().SetLocalPosition({target.x + (side == 0 ? -Outside : Outside), target.y, 0});
  // Later rows take a little longer: 0.55 seconds for place 0, 0.7 for place 3.
  Tween::MoveLocalX(row->Object(), target.x, 0.5f + 0.05f * static_cast<float>(place + 1)).Ease(OutBack);
  if (side == 1) (*row)["icon"]->Object().SetLocalEuler({0, 180, 0});

  (*row)["name"]->SetText(Plain(seat.name));
  (*row)["name"]->SetTextColor(ColourOf(seat));
  (*row)["name"]->Get<Text>()->outline = UIService::OutlineOf(ColourOf(seat));
  const FunctionType ranks = FunctionType::战阶;
  const bool hasRanks = PrefsService::GetGuiderFuncOpen(ranks) && FunctionOpenData::IsEnoughToOpenFun(ranks);
  (*row)["grade"]->SetShow(hasRanks && seat.step != 0);
  if (hasRanks) {
    // Counts backwards: step 1 takes sprite 8, step 9 sprite 0.
    if (const Ref<ChangeSprite> badge = (*row)["Color"]->Get<ChangeSprite>()) badge->ChangeSprites(9 - seat.step);
    if (seat.step) (*row)["grade"]->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(seat.step)));
  }
  // Starts the bar at 0, from which OnFrame reads the progress of others back.
  ShowProgress(*row, 0);
  RTTManager::ShowHead((*row)["icon"], CharacterLook::Of(seat).In(FightController::GetSelfColor(seat)));
  list[seat.gid] = row;
}

void LoadProcess::OnFrame() {
  for (const auto& [id, row] : list) {
    if (!row) continue;
    const RoomInfo::Seat seat = GameCache::RoomInfo->GetRoomUser(id, RoomInfo::InLobby);
    // A seat that is gone counts as in, so its bar goes to full and its warning is hidden.
    const bool isIn = !seat || seat->isInScene == 1;
    if (isIn) (*row)["WarnBg"]->Hide();
    float progress = 1;
    // The own bar follows the real loading while Loading exists. For others the fill of the bar
    // serves as the memory from frame to frame.
    if (!isIn && id == Role::OwnId() && Loading::Instance)
      progress = Loading::Instance->process;
    else if (!isIn)
      progress = (*row)["filled"]->fillAmount();
    if (!isIn && id != Role::OwnId() && progress < OthersUntil)
      progress += Time::Delta() / static_cast<float>(UtilTool::randomNumber(2, 8));
    ShowProgress(*row, progress);
  }
}

Routine LoadProcess::ShowBack() {
  co_await Seconds(LongestWait);
  const RoomInfo::Seat self = GameCache::RoomInfo->GetSelfInfo();
  if (self && self->isInScene == 1) {
    RoomInfoUI::SendForceStart();
    co_return;
  }
  TishiSelectUI::ShowOK("因为网络或其他原因，未能加入到战斗中", [] { GameCache::LeaveFight(); });
  // Who only closes it can't go on here either.
  co_await Until([] { return static_cast<bool>(TishiSelectUI::Instance); });
  // The wait above is for the window to appear; without it this one would end at once, before
  // there was a window to close.
  co_await Until([] { return !TishiSelectUI::Instance; });
  GameCache::LeaveFight();
}

void LoadProcess::OnDestroyed() {
  // Gives back both bundles asked for in OnStarted; the manager itself may be gone already when
  // the window is destroyed.
  for (const char* const bundle : ItemBundles)
    if (AssetBundleLoaderMgr::Instance) AssetBundleLoaderMgr::Instance->UnLoadAssetBundle(bundle);
  UISingletonMono::OnDestroyed();
}
