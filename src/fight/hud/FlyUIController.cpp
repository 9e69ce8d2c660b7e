#include "fight/hud/FlyUIController.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/store/store.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/FightController.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/MapView.h"
#include "ui/GameKeys.h"
#include "ui/TipUI.h"

static const RegisterComponent<FlyUIController> registered;

namespace {

constexpr float OpenSeconds = 0.5f, CloseSeconds = 0.2f;
constexpr int LastMinute = 60;
constexpr const char* HasJumped = "superjumped";  // kept on this machine

bool Forbidden(int layer) {
  constexpr int layers[] = {SettingUtil::skyCollider, SettingUtil::enemyBaseObjectLayer, SettingUtil::waterObjectLayer,
                            SettingUtil::taiziLayer};
  return std::ranges::count(layers, layer) > 0;
}

}  // namespace

void FlyUIController::OnStarted() {
  Instance = this;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own) MaxFlyCD = static_cast<int>(own->PlayerInfo->property.getBigJumpCd());
  MiniMap = FightingUI::Instance->UIMiniMap;
  FlyBtn = (*MiniMap)["FlyEmpty/FlyButton"];
  MiniImg = (*MiniMap)["MiniImg"];
  MapImg = (*MiniImg)["MapImg"];
  small = MiniMap->Object().GetRect()->Size();
  eye = SceneObject::FindActive("ImgCamera");
  if (eye) Run(WaitForFightCon());
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::推塔) {
    FlyBtn->Hide();
  } else {
    FlyBtn->BindClick([this] { FlyBtnClock(); });
    MapImg->Object().GetOrAdd<MapView>()->tapped.Add(*this, [this](Vec2 place) {
      _isOpenMiniMap ? FlyClick(place / MapImg->Object().GetRect()->Size() + 0.5f) : OpenMiniMap();
    });
  }
  (*MiniMap)["Close"]->BindClick([this] { CloseMiniMap(); });
  if (own) own->PlayerDie.Add(*this, [this](int killer) { DieForCloseMinimap(killer); });
  if (!GameCache::RoomInfo->isWatchBattleStyle) Run(FlyCDDown());  // who looks on sends nobody anywhere
}

// The own base lies on the left, or that of the one whom the player looks at.
Routine FlyUIController::WaitForFightCon() {
  RoomInfo& room = *GameCache::RoomInfo;
  const RoomInfo::Seat own = room.isWatchBattleStyle ? room.GetRoomOwnerInfo(true) : room.GetSelfInfo();
  if (!own) co_return;
  const int seat = own->Loc();
  while (!FightController::getPTFuhuodian(seat)) co_await NextFrame();
  co_await EndOfFrame();
  const Vec3 base = FightController::getPTFuhuodian(seat)->Position();
  if (eye && eye->Get<Camera>()->WorldToViewport(base).x > 0.5f) eye->SetRotation(AngleAxis(180, Up) * eye->Rotation());
}

Routine FlyUIController::FlyCDDown() {
  while (FlyCD >= 0 && !FightingUI::Instance->IsGameTimeOver()) {
    co_await Seconds(1);
    if (--FlyCD >= 1) continue;
    ++flyCount;
    FlyCD = Fight::Now()->Left() <= LastMinute ? MaxFlyCD / 2 : MaxFlyCD;
    ShowStock();
  }
}

void FlyUIController::ShowStock() {
  const Ref<UIWrapper> glow = (*FlyBtn)["Effect"];
  glow->SetShow(flyCount > 0);
  if (flyCount > 0 && !pulse.Playing())
    pulse = Tween::Scale(glow->Object(), 1.2f, 0.6f).From(1.0f).Loops(-1, Loop::BackAndForth);
  else if (flyCount < 1)
    pulse.Kill();
  constexpr float Advised = 10;  // seconds
  constexpr int Enough = 3;      // times in a fight
  if (flyCount > 0 && advised++ < Enough) adviseUntil = Time::Now() + Advised;
  After(Advised, [this] { Advise(); });
  Advise();
}

// For a while with each new jump, until he has made his first one or heard it often enough.
void FlyUIController::Advise() {
  const Ref<UIWrapper> hint = (*MiniMap)["Hint"];
  hint->SetShow(flyCount > 0 && !Store::GetInt(HasJumped) && (_isOpenMiniMap || Time::Now() < adviseUntil));
  const char* const how = Mouse::Exists() ? "按 {Map} 键，用超级跳跃飞到远处" : "点箭头，用超级跳跃飞到远处";
  (*hint)["Text"]->SetText(_isOpenMiniMap ? "点一下想落脚的地方" : GameKey::Tell(how));
  hint->Object().GetRect()->SetAnchoredPosition(_isOpenMiniMap ? Vec2(0, 34) : Vec2(66, -92));  // in it, or below
}

void FlyUIController::DieForCloseMinimap(int) {
  if (_isOpenMiniMap) CloseMiniMap();
  FlyCD = std::max(0, FlyCD - (Fight::Now()->Left() < LastMinute ? 20 : 10));
}

void FlyUIController::OnFrame() {
  if (_isOpenMiniMap && FightingUI::Instance->IsGameTimeOver()) CloseMiniMap();
}

// The map

void FlyUIController::Resize(Vec2 size, float seconds, EaseKind ease) {
  constexpr Vec2 Rim{12, 12};
  const float aspect = MapImg->Object().GetRect()->Size().x / MapImg->Object().GetRect()->Size().y;
  const float height = size.y - Rim.y;
  if (_isOpenMiniMap) size.x = std::min(size.x, height * aspect + Rim.x);  // no wider than its picture
  Tween::Size(MiniMap->Object(), size, seconds).Ease(ease);
  Tween::Size(MiniImg->Object(), size - Rim, seconds).Ease(ease);
  Tween::Size(MapImg->Object(), {height * aspect, height}, seconds).Ease(ease);
}

void FlyUIController::OpenMiniMap() {
  constexpr Vec2 Large{760, 416};  // below the clock
  _isOpenMiniMap = true;
  openedAt = Time::Now();
  (*MiniMap)["Close"]->Show();
  FlyBtn->Hide();
  if (!closing.Playing()) MinMapPos = MiniMap->Position();  // its own place, not one on the way there
  closing.Kill();
  MiniMap->Object().SetIndex(static_cast<int>(Object().ChildCount()) - 1);  // over the buttons
  Tween::Move(MiniMap->Object(), Vec3(0), OpenSeconds).Ease(OutBounce);
  Resize(Large, OpenSeconds, OutBounce);
  Advise();
}

Ref<SceneObject> FlyUIController::Button() const { return FlyBtn ? FlyBtn->Object() : Ref<SceneObject>(); }

void FlyUIController::CloseMiniMap() {
  _isOpenMiniMap = false;
  (*MiniMap)["Close"]->Hide();
  closing = Tween::Move(MiniMap->Object(), MinMapPos, CloseSeconds).Then([this] { FlyBtn->Show(); });
  Resize(small, CloseSeconds, OutQuad);
  Advise();
}

void FlyUIController::FlyBtnClock() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && own->flyController->IsFly) return TipUI::Show("飞行中");
  OpenOrCloseMinimap();
}

void FlyUIController::FlyClick(Vec2 viewport) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || !own->PlayerInfo->IsMain() || !eye || own->PlayerInfo->Hp->IsDie() ||
      Time::Now() - openedAt < OpenSeconds)
    return;
  const PlayerBuffController& buffs = *own->playerBuffController;
  if (buffs.limitChangeMode == LimitChangeMode::LimitChangeCuttleFish) return;
  if (own->PlayerInfo->IsCloudNotDoAct()) return TipUI::Show("不能移动");
  const Camera::Line look = eye->Get<Camera>()->RayThroughViewport(viewport);
  const Hit hit = Physics::Ray(look.origin, look.direction, 1000);
  if (!hit) return TipUI::Show("界外");
  if (flyCount < 1 && !buffs.isSuperJumpWithoutCost) return TipUI::Show(Format("CD时间 {} 秒", FlyCD));
  if (Forbidden(hit.Object().Layer())) {
    Debuger::Log("空气墙");
    return TipUI::Show("界外");
  }
  if (!isGuiderClickStart) Jump(hit.point);
}

void FlyUIController::Jump(Vec3 target) {
  GameCache::MainPlayer()->flyController->Jump(target);
  --flyCount;
  Store::Set(HasJumped, 1);
  ShowStock();
  CloseMiniMap();
}
