/*
 * Runs one step of a level's guide as a coroutine. StartGuide waits for the fight, then for the
 * checkpoint or a near player, and hands over to the course that fits kind; a course shows a text,
 * waits for time or for the player to act, and may go on with further texts. Show remembers the
 * last row so that Hide takes away only the step's own card. Nothing starts on a map that the
 * player has already won.
 */
#include "modes/PVEGuider.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ReviveActiva.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/GeniusEnemyCtrl.h"
#include "modes/MapTables.h"
#include "modes/PVEGuideUI.h"
#include "modes/QiqiuEnemyCtrl.h"

static const RegisterComponent<PVEGuider> registered;

namespace {

constexpr float LastWords = 5;  // seconds that they stay

// Nowhere near once the fight is left.
Vec3 OwnPlace() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return own ? own->Position() : Vec3(1e6f);
}
bool IsFish() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return own && own->PlayerInfo->Form() == SelfMode::墨鱼;
}

}  // namespace

// The server counts what he won on each map: "401,2;404,1".
bool PVEGuider::isNeedGuide() {
  // Only the number before the comma matters: with the example above, map 404 needs no guide and
  // map 402 does.
  const std::string wins = GameCache::GameUserInfo->roleConfig["mapVic"].String();
  return std::ranges::none_of(Split(wins, Semicolons), [](std::string_view map) {
    return ToInt(Split(map, Commas)[0]) == GameCache::RoomInfo->mapId;
  });
}

struct PVEGuider::Course {
  PVEGuideKind kind;
  Routine (PVEGuider::*steps)();
};

Routine PVEGuider::StartGuide() {
  static constexpr Course Courses[] = {
      {PVEGuideKind::Start, &PVEGuider::Start},       {PVEGuideKind::Gold, &PVEGuider::Wait},
      {PVEGuideKind::Sweeper, &PVEGuider::Wait},      {PVEGuideKind::Monster, &PVEGuider::Beat},
      {PVEGuideKind::Xin, &PVEGuider::Take},          {PVEGuideKind::GoldKey, &PVEGuider::Take},
      {PVEGuideKind::LockCylinder, &PVEGuider::Lock}, {PVEGuideKind::TransparentTable, &PVEGuider::Shoot},
      {PVEGuideKind::FanTable, &PVEGuider::Fan},      {PVEGuideKind::SpongeTable, &PVEGuider::Sponge},
      {PVEGuideKind::Rock, &PVEGuider::Ride},         {PVEGuideKind::ClockTable, &PVEGuider::Clock},
      {PVEGuideKind::BigRock, &PVEGuider::Rock},      {PVEGuideKind::Box, &PVEGuider::Box},
      {PVEGuideKind::Fuben, &PVEGuider::Wall}};
  constexpr float AlreadyThere = 3;
  const auto isLit = [this] { return reviveActiva && reviveActiva->IsReviveActiva; };
  co_await Until([] { return ScenesManager::IsGameRun() && GameCache::MainPlayer(); });
  if (kind == PVEGuideKind::Fuben) GeniusEnemyCtrl::SetGuideTarget(TargetTf);
  // Distance holds a square: 16 means 4 metres. A step of kind Fuben also begins within 3 metres
  // of MoveTarget, for a player who is already there.
  co_await Until([=, this] {
    // One text after the other.
    return ScenesManager::IsGameRun() && GameCache::MainPlayer() && !FightingUI::Instance->IsCalling() &&
           (isLit() || IsNear(TargetTf, std::sqrt(Distance)) ||
            (kind == PVEGuideKind::Fuben && IsNear(MoveTarget, AlreadyThere)));
  });
  if (isLit()) co_await Seconds(0.5);
  // Each kind needs its row in Courses: for a missing one find would return the end, which must
  // not be read.
  co_await (this->*std::ranges::find(Courses, kind, &Course::kind)->steps)();
  Hide();
}

void PVEGuider::OnStarted() {
  if (!isNeedGuide()) return;
  GameDelegateMgr::RegDoOperation(*this, [this](int act) { lastAct = act; });
  Run(StartGuide());
}
void PVEGuider::OnDestroyed() { Hide(); }

void PVEGuider::Show(PVEGuideName guide, Ref<SceneObject> target, Ref<UIWrapper> button) {
  Debuger::Log("_____Show {} {}", Name(), static_cast<int>(guide));
  shown = guide;
  PVEGuideUI::Show(static_cast<int>(guide), target, button);
}
// The window compares the row, so this does nothing once another step has shown its own.
void PVEGuider::Hide() const {
  Debuger::Log("______ Hide {}", Name());
  PVEGuideUI::Hide(static_cast<int>(shown));
}

bool PVEGuider::IsNear(const Ref<SceneObject>& place, float metres) {
  // A place that is null or switched off is never near, so a wait for it goes on.
  return place && place->Active() && glm::distance(OwnPlace(), place->Position()) < metres;
}

bool PVEGuider::StandsOnTarget() const {
  // Looks from one metre above the player two metres down, then climbs from what it hit to its
  // parents, since the floor may be just a part of the target. Without a hit or a target the
  // result is false.
  const Hit floor = Physics::Ray(OwnPlace() + Up, -Up, 2, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  Ref<SceneObject> object;
  if (floor) object = floor.Object();
  while (object && object != TargetTf) object = object->Parent();
  return static_cast<bool>(object);
}

// Courses

Routine PVEGuider::Start() {
  Show(PVEGuideDesc);
  // Taken once, so the wait measures how far he has gone; leaving the fight counts as far away,
  // too, and ends it.
  const Vec3 place = reviveActiva ? reviveActiva->Position() : OwnPlace();
  co_await Until([=, this] { return glm::distance(OwnPlace(), place) > std::sqrt(Distance); });
}

Routine PVEGuider::Wait() {
  Show(PVEGuideDesc, kind == PVEGuideKind::Gold ? Ref<SceneObject>() : TargetTf);
  co_await Seconds(2 * LastWords);
}

Routine PVEGuider::Beat() {
  Show(PVEGuideDesc, TargetTf);
  co_await Until([this] { return MonstersManager::IsGone(TargetTf); });
}

Routine PVEGuider::Take() {
  Show(PVEGuideDesc, TargetTf);
  // Taking it is read from the object no longer existing, whoever took it.
  co_await Until([this] { return !TargetTf; });
  Show(kind == PVEGuideKind::Xin ? PVEGuideName::爱心道具的说明与获得的结束语 : PVEGuideName::钥匙道具的功能指引);
  co_await Seconds(LastWords);
}

Routine PVEGuider::Lock() {
  // Looked up once: without a key the text stays its five seconds and the step is over, even if he
  // finds one meanwhile.
  const bool hasKey = MonstersManager::GoldKeyCount > 0;
  Show(hasKey ? PVEGuideDesc : PVEGuideName::触碰圆筒锁, TargetTf);
  if (hasKey) {
    co_await Until([this] { return MonstersManager::IsGone(TargetTf); });
    Show(PVEGuideName::触碰解开圆筒锁);
  }
  co_await Seconds(LastWords);
}

Routine PVEGuider::Shoot() {
  Show(PVEGuideDesc, TargetTf);
  // The flag is shared by all tables, so an earlier hit must be cleared or the wait would end at
  // once.
  TransparentTable::IsGuideHit = false;
  co_await Until([] { return TransparentTable::IsGuideHit; });
  Show(PVEGuideName::透明块指引结束语);
  co_await Seconds(LastWords);
}

Routine PVEGuider::Fan() {
  constexpr float Beside = 2.24f, There = 4;
  Show(PVEGuideDesc, TargetTf);
  co_await Until([=, this] { return IsNear(TargetTf, Beside); });
  Show(PVEGuideName::风扇台射击操作指引, TargetTf);
  co_await Until([=, this] { return IsNear(MoveTarget, There); });
  Show(PVEGuideName::风扇台结束语);
  co_await Seconds(LastWords);
}

Routine PVEGuider::Sponge() {
  constexpr float There = 2;
  Show(PVEGuideDesc, TargetTf);
  co_await Until([this] {
    const Ref<SpongeTable> sponge = TargetTf ? TargetTf->GetBelow<SpongeTable>() : nullptr;
    // A sponge that no longer exists counts as full, or the step would wait forever.
    return !sponge || sponge->IsFull();
  });
  Show(PVEGuideName::海绵块移动翻越指引);
  co_await Until([=, this] { return IsNear(MoveTarget, There); });
  Show(PVEGuideName::海绵块结束语);
  co_await Seconds(LastWords);
}

// Who walks away has understood, or doesn't care.
Routine PVEGuider::Ride() {
  constexpr float There = 1, Away = 17.32f;
  Show(PVEGuideDesc, TargetTf);
  co_await Until([=, this] { return IsNear(MoveTarget, There) || !IsNear(TargetTf, Away); });
  // Too far from TargetTf he loses the card, but the step goes on and still speaks when he reaches
  // MoveTarget.
  if (!IsNear(MoveTarget, There)) Hide();
  co_await Until([=, this] { return IsNear(MoveTarget, There); });
  Show(PVEGuideName::移动台的结束语, TargetTf);
  co_await Seconds(LastWords);
}

Routine PVEGuider::Clock() {
  Show(PVEGuideDesc, TargetTf);
  co_await Until([this] { return StandsOnTarget(); });
  // Next is the row after PVEGuideDesc, so the order of the enum matters: a step that begins with
  // row 22 goes on with 23.
  Show(Next());
  co_await Seconds(LastWords);
}

Routine PVEGuider::Rock() {
  constexpr float There = 2.83f;
  Show(PVEGuideDesc);
  co_await Until([this] { return StandsOnTarget(); });
  Show(Next(), {}, FightingUI::Instance->UIChange);
  co_await Until([=, this] { return IsFish() || IsNear(MoveTarget, There); });
  // The same row without a button: the card stays and only the finger goes.
  Show(Next());
  co_await Until([=, this] { return IsNear(MoveTarget, There); });
}

// What it held, while he has it.
Routine PVEGuider::Box() {
  constexpr double Flies = 1;
  Show(PVEGuideDesc, TargetTf);
  co_await Until([this] { return !TargetTf; });
  Hide();
  co_await Seconds(Flies);
  const auto hasIt = [] { return GameCache::MainPlayer() && GameCache::MainPlayer()->IsActiveSkillTime(); };
  // He may have got nothing to use, or the fight may be over; then StartGuide just hides.
  if (!hasIt()) co_return;
  Show(PVEGuideName::特殊武器详情与使用, {}, FightingUI::Instance->UIFight);
  co_await Until([hasIt] { return !hasIt(); });
}

// Up a wall as an ink-fish, then a grenade for who stands behind it.
Routine PVEGuider::Wall() {
  constexpr float There = 3, Looks = 3;
  constexpr int Throws = 3;
  // Replaces TargetTf, which StartGuide set when the fight began; it is cleared once he reaches
  // MoveTarget.
  GeniusEnemyCtrl::SetGuideTarget(MoveTarget);
  Show(PVEGuideName::潜墨翻墙操作提醒, {}, FightingUI::Instance->UIChange);
  if (JiantouEffect) JiantouEffect->SetActive(true);
  co_await Until([=, this] { return IsFish() || IsNear(MoveTarget, There); });
  Show(PVEGuideName::潜墨翻墙操作提醒);
  co_await Until([=, this] { return IsNear(MoveTarget, There); });
  GeniusEnemyCtrl::SetGuideTarget(nullptr);
  Show(PVEGuideName::野怪特性说明, {}, FightingUI::Instance->UIBomb);
  // A throw before this text must not count.
  lastAct = 0;
  co_await Until([this] { return lastAct == Throws; });
  Show(PVEGuideName::野怪特性说明);
  co_await Seconds(Looks);
}
