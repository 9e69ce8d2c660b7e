/*
 * Opens the minimap over the whole screen and turns a tap on it into a super jump. FlyCDDown earns
 * the jumps: FlyCD counts down by the second, and each time it runs out flyCount rises by one. A
 * tap reaches FlyClick as a point of the map camera's view, is followed as a ray down to the
 * ground, and ends in Jump if all checks pass. Grow moves the map between corner and full size,
 * while OnFrame makes the button pulse as long as a jump is ready.
 */
#include "fight/hud/FlyUIController.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/FightController.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/MapView.h"
#include "ui/AudioManager.h"
#include "ui/TipUI.h"

static const RegisterComponent<FlyUIController> registered;

namespace {

constexpr float OpenSeconds = 0.5f, CloseSeconds = 0.2f;
constexpr int LastMinute = 60;

}  // namespace

void FlyUIController::OnStarted() {
  Instance = this;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own) MaxFlyCD = static_cast<int>(own->PlayerInfo->property.getBigJumpCd());
  MiniMap = FightingUI::Instance->UIMiniMap;
  FlyBtn = (*MiniMap)["FlyEmpty/FlyButton"];
  MiniImg = (*MiniMap)["MiniImg"];
  MapImg = (*MiniImg)["MapImg"];
  ImageCamera = SceneObject::FindActive("ImgCamera");
  if (ImageCamera) {
    _originSize = ImageCamera->Get<Camera>()->orthographicSize;
    Run(WaitForFightCon());
  }
  // In tower push neither the button nor the picture gets a handler, so the map can't be opened
  // from here.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::推塔) {
    FlyBtn->Hide();
  } else {
    FlyBtn->BindClick([this] { FlyBtnClock(); });
    MapImg->Object().GetOrAdd<MapView>()->tapped.Add(*this, [this](Vec2 place) {
      // The tap is measured from the picture's centre, the viewport from its corner. On a picture
      // 960 wide, x = 240 gives 240 / 960 + 0.5 = 0.75.
      if (_isOpenMiniMap) return FlyClick(place / MapImg->Object().GetRect()->Size() + 0.5f);
      AudioManager::PlayAudio(AudioName::点击);
      const Ref<PlayerControllerManager> flier = GameCache::MainPlayer();
      if (!flier || !flier->flyController->IsFly) OpenMiniMap();
    });
  }
  FlyBtnTween = Tween::Scale((*FlyBtn)["Image"]->Object(), 1.15f, 0.6f).Loops(-1, Loop::BackAndForth);
  // Made once and paused; OnFrame lets it run while there is a jump to spend.
  FlyBtnTween.Pause();
  (*MiniMap)["Close"]->BindClick([this] { CloseMiniMap(); });
  if (own) own->PlayerDie.Add(*this, [this](int killer) { DieForCloseMinimap(killer); });
  if (!GameCache::RoomInfo->isWatchBattleStyle) Run(FlyCDDown());  // who looks on sends nobody anywhere
}

// The own base lies on the left, or that of the one whom the player looks at.
Routine FlyUIController::WaitForFightCon() {
  RoomInfo& room = *GameCache::RoomInfo;
  const RoomInfo::Seat own = room.isWatchBattleStyle ? room.GetRoomOwnerInfo(RoomInfo::InFight) : room.GetSelfInfo();
  if (!own) co_return;
  // The place where this seat respawns stands for the base. It may appear later than this
  // component, so the routine looks again each frame.
  const int seat = own->Loc();
  while (!FightController::getPTFuhuodian(seat)) co_await NextFrame();
  co_await EndOfFrame();
  const Vec3 base = FightController::getPTFuhuodian(seat)->Position();
  // Above 0.5 the base lies in the right half of the picture, and half a turn about the vertical
  // brings it to the left. The camera is asked for again because it may have gone during the wait.
  if (ImageCamera && ImageCamera->Get<Camera>()->WorldToViewport(base).x > 0.5f)
    ImageCamera->SetRotation(AngleAxis(180, Up) * ImageCamera->Rotation());
}

Routine FlyUIController::FlyCDDown() {
  while (FlyCD >= 0 && !FightingUI::Instance->IsGameTimeOver()) {
    co_await Seconds(1);
    // With FlyCD at 3 the third second brings it to 0, adds a jump and starts the next wait.
    // Unused jumps add up.
    if (--FlyCD >= 1) continue;
    ++flyCount;
    // Half the wait in the last minute, in whole seconds: 25 becomes 12.
    FlyCD = Fight::Now()->downTime() <= LastMinute ? MaxFlyCD / 2 : MaxFlyCD;
  }
}

void FlyUIController::Pulse() {
  constexpr float Beat = 0.1f, Large = 1.4f;
  // Scales the button's parent, because FlyBtnTween is already scaling the image inside the
  // button.
  Tween::Scale(FlyBtn->Object().Parent(), Large, Beat).Loops(2, Loop::BackAndForth).Then([this] {
    const Ref<UIWrapper> glow = (*FlyBtn)["Effect"];
    glow->Show();
    Tween::Scale(glow->Object(), Large, 1).From(1.0f).Loops(2);
    Tween::Fade(glow->Object(), 0, 1).From(1.0f).Loops(2).Then([glow] { glow->Hide(); });
  });
}

void FlyUIController::DieForCloseMinimap(int) {
  if (_isOpenMiniMap) CloseMiniMap();
  // A death shortens the wait. The floor at 0 matters, since FlyCDDown ends for good once it finds
  // FlyCD below 0: 6 - 10 becomes 0, and the next second grants the jump.
  if (const Ref<Fight> fight = Fight::Now()) FlyCD = std::max(0, FlyCD - (fight->downTime() < LastMinute ? 20 : 10));
}

void FlyUIController::OnFrame() {
  constexpr float BetweenPulses = 5;
  if (_isOpenMiniMap && FightingUI::Instance->IsGameTimeOver()) CloseMiniMap();
  sjumpTime -= Time::Delta();
  // sjumpTime has been falling all the while, so after a long wait the first pulse comes at once
  // with the new jump.
  if (flyCount < 1) return FlyBtnTween.Pause();
  if (sjumpTime <= 0) {
    sjumpTime = BetweenPulses;
    Pulse();
  }
  FlyBtnTween.Play();
}

// The map

// From its corner over the whole screen, or back; the eye above comes nearer meanwhile.
void FlyUIController::Grow(float to, float seconds, EaseKind ease) {
  const auto show = [this](float share) {
    constexpr Vec2 Frame{160, 105}, LargeFrame{1100, 630}, Picture{160, 110}, LargePicture{960, 540};
    constexpr float Nearer = 10;
    // The one share that position, sizes and camera follow. Kept in a field, it lets a map that is
    // closed halfway shrink from where it is. At 0.5 the frame is 630 by 367.5.
    grown = share;
    MiniMap->Object().SetPosition(glm::mix(MinMapPos, Vec3(0), share));
    MiniImg->Object().GetRect()->SetSizeDelta(glm::mix(Frame, LargeFrame, share));
    MapImg->Object().GetRect()->SetSizeDelta(glm::mix(Picture, LargePicture, share));
    if (!ImageCamera) return;
    ImageCamera->Get<Camera>()->orthographicSize = _originSize - Nearer * share;
    MapImg->Object().Get<MapView>()->Look(ImageCamera->Position(), 0);
  };
  growing = Tween::Value(*this, to, seconds, [this] { return grown; }, show, &grown).Ease(ease);
}

bool FlyUIController::IsOpenMiniMap() const { return _isOpenMiniMap; }
void FlyUIController::OpenOrCloseMinimap() { _isOpenMiniMap ? CloseMiniMap() : OpenMiniMap(); }

void FlyUIController::OpenMiniMap() {
  _isOpenMiniMap = true;
  (*MiniMap)["Close"]->Show();
  FlyBtn->Hide();
  // The corner is noted just when the map is fully closed; halfway through shrinking, the current
  // place would be taken for the corner.
  if (grown <= 0) MinMapPos = MiniMap->Position();
  MiniMap->Object().SetIndex(static_cast<int>(Object().ChildCount()) - 1);  // over the buttons
  Grow(1, OpenSeconds, OutBounce);
}

Ref<SceneObject> FlyUIController::Button() const { return FlyBtn ? FlyBtn->Object() : Ref<SceneObject>(); }

void FlyUIController::CloseMiniMap() {
  _isOpenMiniMap = false;
  (*MiniMap)["Close"]->Hide();
  Grow(0, CloseSeconds, OutQuad);
  // The button comes back when the map has reached its corner, not while it is still shrinking.
  growing.Then([this] { FlyBtn->Show(); });
}

void FlyUIController::FlyBtnClock() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && own->flyController->IsFly) return TipUI::Show("飞行中");
  OpenOrCloseMinimap();
}

void FlyUIController::FlyClick(Vec2 viewport) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // While the map grows or shrinks, the picture's size and the camera's view are changing, so taps
  // are ignored until it rests.
  if (!own || !own->PlayerInfo->IsMain() || !ImageCamera || own->PlayerInfo->Hp->IsDie() || growing.Playing()) return;
  const PlayerBuffController& buffs = *own->playerBuffController;
  // A lock held by the buffs means frozen. This case is refused silently, while other locks get a
  // tip below.
  const bool isFrozen = own->PlayerInfo->locks.IsHeldBy(buffs);
  if (isFrozen || buffs.limitChangeMode == LimitChangeMode::LimitChangeCuttleFish) return;
  if (own->PlayerInfo->IsCloudNotDoAct()) return TipUI::Show("不能移动");
  const Camera::Line look = ImageCamera->Get<Camera>()->RayThroughViewport(viewport);
  const Hit hit = Physics::Ray(look.origin, look.direction, 1000);
  if (!hit) return TipUI::Show("界外");
  if (flyCount < 1 && !buffs.isSuperJumpWithoutCost) return TipUI::Show("CD时间");
  // The surface hit must allow landing, and there must be ground at that point; a hit on a
  // collider alone is not enough.
  if (!MapView::MayLand(hit) || !FlyController::GetGroundHitPoint(hit.point)) {
    Debuger::Log("空气墙");
    return TipUI::Show("界外");
  }
  // With isGuiderClickStart set, a valid tap gets through all checks but starts no jump.
  if (!isGuiderClickStart) Jump(hit.point);
}

void FlyUIController::Jump(Vec3 target) {
  GameCache::MainPlayer()->flyController->Jump(target);
  --flyCount;
  CloseMiniMap();
}
