/*
 * Plays the main player's fighter by itself, through his stick, view and skills. Each frame of a
 * running fight FindMark chooses what to shoot at, and Walk, AimAt and Fire act on it; a seat in
 * the cannon replaces all of this. Walk goes before AimAt, which looks along the way when there is
 * no mark. Fire ends in Press, which holds the trigger and lets it go. Refills, called by Fire,
 * sets dry, and the next frame's Walk heads for own ink because of it.
 */
#include "modes/robots/AutoPlay.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"

static const RegisterComponent<AutoPlay> registered;

namespace {

constexpr float Stick = 100;  // pushed as far as it goes
constexpr float Everywhere = std::numeric_limits<float>::max();

// Needs a main player. OnFrame asks for one before anything else, and so do OnDestroyed and
// DestroyAI.
PlayerControllerManager& Me() { return *GameCache::MainPlayer(); }
Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }
float Reach() { return Me().attackSkill ? Me().attackSkill->Data.AttackDistance : 8; }
int Seat() { return Me().PlayerInfo->ORoomUserInfo->Loc(); }

// Areas 4 and 5 belong to one side alone.
AreaMask OwnAreas() { return 1 << 0 | (Me().PlayerInfo->Group == 1 ? 1 << 4 : 1 << 5); }

bool Sees(Vec3 place) {
  const Vec3 eyes = Me().Position() + Up * 1.2f, look = place - eyes;
  // The ray ends 0.3 short of the place, so that the surface the place lies on doesn't hide it.
  return !Physics::Ray(eyes, look, glm::length(look) - 0.3f, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
}

bool IsOpponent(const PlayerControllerManager& fighter) { return fighter.PlayerInfo->Group != Me().PlayerInfo->Group; }

// What painting there brings: the opponents' ink counts twice.
float WorthOf(Vec3 place) {
  constexpr float Around = 0.7f;
  constexpr Vec3 Spots[] = {{0, 0, 0}, {Around, 0, 0}, {-Around, 0, 0}, {0, 0, Around}, {0, 0, -Around}};
  const QxColor own = QXFight::InkOf(Me().PlayerInfo->Group % 2 ? 0 : 1);
  float worth = 0;
  for (const Vec3& spot : Spots) {
    const Hit ground = Physics::Ray(place + spot + Up * 2.0f, -Up, 4, SettingUtil::floorRayLayer);
    const std::vector<QxColor> pixels = PaintColorController::PixelsAt(ground);
    // Spots without pixels or in own ink add nothing but still count in the average: three spots
    // of the opponents, one bare and one own give (6 + 1) / 5 = 1.4. The most is 2.
    if (pixels.empty() || QxColor::isEsqualBetween(pixels[0], own)) continue;
    worth += pixels[0].isNonColor() ? 1.0f : 2.0f;
  }
  return worth / static_cast<float>(std::size(Spots));
}

}  // namespace

// Calling it again keeps the component that is there.
void AutoPlay::Play() { Me().Object().GetOrAdd<AutoPlay>(); }

void AutoPlay::DestroyAI() {
  if (const Ref<AutoPlay> thumb = GameCache::MainPlayer() ? Me().Get<AutoPlay>() : nullptr)
    Me().Object().Remove(*thumb);
}

void AutoPlay::OnCreated() { Me().On_JoystickLeftMoveStart(Vec2(0)); }

void AutoPlay::OnDestroyed() {
  // When the fight is left the fighter may be gone first, and then there is no trigger or stick to
  // let go of.
  if (!GameCache::MainPlayer()) return;
  Press(false);
  Me().On_JoystickLeftMoveEnd();
}

void AutoPlay::OnFrame() {
  if (!GameCache::MainPlayer()) return;  // the fight is left
  // Forgetting the way and its time makes Follow plan anew from where he stands when he is back.
  if (!ScenesManager::IsGameRun() || Me().life->IsOut()) {
    way.clear();
    planned = 0;
    return Press(false);
  }
  if (SitsInCannon()) return;
  if (const Ref<IMode> mode = IMode::Instance; mode && Time::Now() > takesAgain) {
    takesAgain = Time::Now() + 1;
    mode->TakeNear(Me());
  }
  const std::optional<Mark> mark = FindMark();
  // Set before Walk and Fire, since Refills and the time a press lasts depend on it.
  fights = mark && mark->fights;
  Walk(mark);
  if (mark)
    AimAt(mark->place);
  else if (!way.empty())
    AimAt(way.front() + Up);
  Fire(mark);
}

// What he shoots at

std::optional<AutoPlay::Mark> AutoPlay::FindMark() {
  // In this order: an opponent in reach, then what the mode is after, then ground to paint. The
  // first two can make him fight, which means circling and using special skills; ground doesn't.
  if (const std::optional<Vec3> opponent = Opponent()) return Mark{*opponent, true};
  const Ref<IMode> mode = IMode::Instance;
  const std::optional<Vec3> prey = mode ? mode->Prey(Me()) : std::nullopt;
  if (prey && glm::distance(*prey, Position()) < Reach() && Sees(*prey)) return Mark{*prey, mode->PreyFightsBack()};
  // Where the ground decides nothing, he keeps his ink for whom he may meet.
  constexpr float Enough = 0.7f;
  if (SavesInk() && Me().PlayerInfo->Ink.GetProportion() < Enough) return std::nullopt;
  if (const std::optional<Vec3> bare = BareGround()) return Mark{*bare};
  return std::nullopt;
}

bool AutoPlay::SavesInk() {
  const Ref<IMode> mode = IMode::Instance;
  return (mode && mode->Score()) || GameCache::RoomInfo->Rules().brawl;
}

// Where he will be when the ink gets there.
std::optional<Vec3> AutoPlay::Opponent() {
  constexpr float Fresh = 0.3f;
  const auto nearest = NearestFighter(Position(), Reach(), [](const PlayerControllerManager& fighter) {
    return IsOpponent(fighter) && !fighter.PlayerInfo->IsInvincible && Sees(fighter.Position() + Up);
  });
  if (!nearest) {
    watched = nullptr;
    return std::nullopt;
  }
  const Vec3 place = nearest->Position();
  // A new opponent starts with speed 0, as watchedAt still belongs to the former one. After that
  // 0.3 of each newly measured speed is mixed in, which smooths jerks: 5 m/s shows as 1.5, then
  // 2.55. Frames without time are left out, for they would divide by zero.
  if (std::exchange(watched, nearest) != nearest)
    watchedSpeed = Vec3(0);
  else if (Time::Delta() > 0)
    watchedSpeed = glm::mix(watchedSpeed, (place - watchedAt) / Time::Delta(), Fresh);
  watchedAt = place;
  const float speed = Me().attackSkill ? Me().attackSkill->Data.FlySpeed : 0;
  const float height = nearest->PlayerInfo->Form() == SelfMode::墨鱼 ? 0.2f : 0.9f;
  // Leads by the time of flight: at 10 m and a FlySpeed of 20 the ink takes 0.5 s, so an opponent
  // running at 4 m/s is aimed at 2 m ahead. Without a speed of the ink there is no lead.
  return place + Up * height + (speed > 0 ? watchedSpeed * (glm::distance(place, Position()) / speed) : Vec3(0));
}

// Before him, where a shot brings most.
std::optional<Vec3> AutoPlay::BareGround() {
  constexpr int Tries = 8;
  constexpr float Nearest = 2, Wide = 80, Lasts = 0.15f, Least = 0.6f;
  // The answer holds for 0.15 s, even when it is that there is none; this spares rays and keeps
  // the aim from jumping every frame.
  if (Time::Now() < spotUntil) return spot;
  spotUntil = Time::Now() + Lasts;
  spot = std::nullopt;
  // One spot of the opponents' ink among five gives 0.4 and isn't worth a shot; two give 0.8 and
  // are.
  float most = Least;
  const Vec3 ahead = way.empty() ? Object().ForwardAxis() : Normalise(Flat(way.front() - Position()));
  for (int i = 0; i < Tries; ++i) {
    const Vec3 place = Position() + AngleAxis(Random::Range(-Wide, Wide), Up) * ahead * Random::Range(Nearest, Reach());
    if (const float worth = WorthOf(place); worth > most) spot = place, most = worth;
  }
  return spot;
}

std::optional<Vec3> AutoPlay::OwnInk() {
  // Rings from near to far, with eight directions in each, so the first hit lies on the nearest
  // ring that has own ink.
  for (const float away : {1.5f, 3.0f, 5.0f, 8.0f})
    for (float turn = 0; turn < 360; turn += 45) {
      const Vec3 place = Me().Position() + AngleAxis(turn, Up) * Vec3(0, 0, away);
      Vec3 ground(0);
      if (Me().PlayerInfo->CheckSpecifiedPositionisSelfColor(place + Up * 1.5f, -Up, 3, ground)) return ground;
    }
  return std::nullopt;
}

std::optional<Vec3> AutoPlay::GroundToPaint() {
  constexpr int Places = 14, Looks = 4;
  constexpr float Nearest = 6, Farthest = 24, Around = 4;
  std::optional<Vec3> best;
  float most = 0;
  for (int i = 0; i < Places; ++i) {
    const float away = Random::Range(Nearest, Farthest);
    const Vec3 place = Me().Position() + AngleAxis(Random::Range(0.0f, 360.0f), Up) * Vec3(0, 0, away);
    const std::optional<Vec3> floor = Nav::Sample(place, 3, OwnAreas());
    // The nearest floor may lie on a piece of the mesh that he can't get to, hence the second
    // question.
    if (!floor || !Nav::Reachable(Me().Position(), *floor, OwnAreas())) continue;
    float sum = 0;
    for (int look = 0; look < Looks; ++look) sum += WorthOf(*floor + Random::InUnitSphere() * Vec3(Around, 0, Around));
    // Each metre costs 0.02: ground worth 1 at 20 m gets 0.6 and loses to ground worth 0.8 at 6 m,
    // which gets 0.68. Since most begins at 0, nothing is returned when no place outweighs its
    // distance.
    if (const float worth = sum / Looks - away * 0.02f; worth > most) best = floor, most = worth;
  }
  return best;
}

// Ways

// What the fight is about; else the nearest opponent.
std::optional<Vec3> AutoPlay::Goal() const {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  // A free cannon comes before the mode's own goal, but only once there is energy enough to use
  // it.
  if (cannon && !cannon->sitUserLoc && TowerListManager::Instance->isEnergyEnough()) return cannon->Position();
  if (const Ref<IMode> mode = IMode::Instance)
    if (const std::optional<Vec3> goal = mode->Goal(Me())) return goal;
  if (!GameCache::RoomInfo->Rules().brawl)
    if (const std::optional<Vec3> ground = GroundToPaint()) return ground;
  const auto nearest = NearestFighter(Position(), Everywhere, IsOpponent);
  return nearest ? std::optional(nearest->Position()) : std::nullopt;
}

// Round whom he fights, at the distance that suits his weapon; else on.
void AutoPlay::Walk(const std::optional<Mark>& mark) {
  if (const Ref<IMode> mode = IMode::Instance)
    if (const std::optional<Vec3> out = mode->WayOut(Position()); out && Steps(*out)) return Push(*out);
  constexpr float OfReach = 0.7f, Near = 1.5f;
  if (!dry || Me().PlayerInfo->IsSelfColor()) {
    inkSince = Time::Now();
  } else {
    // The search is given up 3 s after he last stood in own ink or wasn't dry, in case he can't
    // get to the ink he sees.
    constexpr double Paints = 3, Looks = 3;  // seconds: where there is none within reach, he makes some
    const std::optional<Vec3> ink = Time::Now() - inkSince < Looks ? OwnInk() : std::nullopt;
    if (ink) return Push(*ink - Position());
    // Until then Refills compares with the lower mark instead of 0.95. With 0.3 in the tank and
    // the mark at 0.08, dry ends, so he shoots again and makes ink to dive into.
    bareUntil = Time::Now() + Paints;
  }
  // Whoever is right below a ledge can't be hit from it.
  constexpr float Ledge = 1;
  const Vec3 look = mark ? mark->place - Position() : Vec3(0), there = Flat(look), ahead = Normalise(there);
  // A mark 3 m below and 2 m away sends him on along his way; 3 m below and 5 m away he still
  // fights it.
  if (!mark || !mark->fights || -look.y > std::max(Ledge, glm::length(there))) return Follow();
  // With a reach of 10 he wants to be 7 m away. Between 5.5 and 8.5 m he only steps aside, beyond
  // that he also closes in or backs off.
  const float apart = glm::length(there) - Reach() * OfReach;
  if (Time::Now() > sideUntil) side = -side, sideUntil = Time::Now() + Random::Range(0.5f, 1.3f);
  const Vec3 aside = AngleAxis(90 * side, Up) * ahead;
  const Vec3 wanted = aside + (apart > Near ? ahead : apart < -Near ? -ahead : Vec3(0));
  if (Steps(wanted)) return Push(wanted);
  // No ground on that side: the turned side serves the next frames, while this one goes straight
  // ahead or, failing that, the opposite way.
  side = -side;
  Push(Steps(ahead) ? ahead : -aside);
}

void AutoPlay::Follow() {
  constexpr float Arrived = 0.8f, Step = 0.35f, Leap = 2.2f, Stuck = 1, Beside = 6;
  if (Time::Now() > planned || way.empty()) {
    const std::optional<Vec3> goal = Goal();
    way = goal ? Nav::Path(Position(), *goal, OwnAreas()) : std::vector<Vec3>();
    // No path from here: first to the nearest mesh within 6 m, then straight for the goal.
    if (way.empty() && goal) way = {Nav::Sample(Position(), Beside, OwnAreas()).value_or(*goal), *goal};
    // Opponents move, ground doesn't; on the island he strolls about, and one stroll takes its time.
    const bool strolls = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
    planned = Time::Now() + (strolls ? 4 : SavesInk() ? 1 : 2.5);
  }
  while (!way.empty() && glm::length(Flat(way.front() - Position())) < Arrived) way.erase(way.begin());
  if (way.empty()) return Push(Vec3(0));
  const Vec3 next = way.front() - Position();
  // The next point is higher than a step and near enough to leap onto.
  if (next.y > Step && glm::length(Flat(next)) < Leap) Me().PlayerJump();
  // The place is renewed only after more than 0.5 m, so slow shoving against a wall counts as
  // standing too.
  if (glm::distance(stood, Position()) > 0.5f) stood = Position(), stoodSince = Time::Now();
  if (Time::Now() - stoodSince > Stuck) {
    // What he can't jump onto he walks round, the next time on the other side.
    constexpr double Aside = 0.8;
    // Starting the second anew gives the detour time to work before the next try.
    stoodSince = Time::Now();
    side = -side;
    asideUntil = Time::Now() + Aside;
    Me().PlayerJump();
    // Beside the mesh no path leads on.
    if (!Nav::Sample(Position(), 0.7f, OwnAreas()))
      way = {Position() + AngleAxis(Random::Range(0.0f, 360.0f), Up) * Vec3(0, 0, Beside)};
  }
  // Less than a right angle, so that he still gains about a quarter of his pace towards the point,
  // cos 75° = 0.26.
  constexpr float Round = 75;  // degrees
  const Vec3 round = AngleAxis(Round * side, Up) * next;
  Push(Time::Now() < asideUntil && Steps(round) ? round : next);
}

bool AutoPlay::Steps(Vec3 way) const {
  constexpr float Ahead = 1.2f;
  const Vec3 place = Position() + Normalise(Flat(way)) * Ahead;
  // Looks only 0.6 round a place 1.2 ahead, so the ground under his own feet can't answer for a
  // ledge or a wall before him.
  return Nav::Sample(place, 0.6f, OwnAreas()).has_value();
}

void AutoPlay::Push(Vec3 way) {
  const Vec3 wanted = Normalise(Flat(way));
  // The stick is relative to where he faces: x to his right, y ahead. A way straight to his right
  // gives (100, 0).
  Me().On_JoystickLeftMove(Vec2(glm::dot(wanted, Object().RightAxis()), glm::dot(wanted, Object().ForwardAxis())) *
                           Stick);
}

// So that the crosshair gets there, as fast as a hand moves a mouse.
void AutoPlay::AimAt(Vec3 place) const {
  constexpr float Speed = 400;  // degrees a second
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  if (!view) return;
  const Vec3 eye = view->Position(), wanted = place - eye;
  // Both directions are taken from the camera, which doesn't stand where he does: to where the
  // crosshair falls at the mark's distance, and to the mark. Their difference is what is left to
  // turn.
  const Vec3 now = PlayerControllerManager::PointOfAim(Position(), glm::distance(place, Position())) - eye;
  const auto turn = [](Vec3 look) { return glm::degrees(std::atan2(look.x, look.z)); };
  const auto rise = [](Vec3 look) { return glm::degrees(std::atan2(look.y, glm::length(Flat(look)))); };
  const float most = Speed * Time::Delta();
  // At 0.02 s a frame this turns by 8 degrees at most. The turn needs DeltaAngle because atan2
  // jumps from 180 to -180; the rise stays within 90 either way, so a plain difference does.
  FightBaseUI::BInstance->Turn({std::clamp(DeltaAngle(turn(now), turn(wanted)), -most, most),
                                std::clamp(rise(wanted) - rise(now), -most, most)});
}

// Buttons

void AutoPlay::Fire(const std::optional<Mark>& mark) {
  const PlayerInfo& info = *Me().PlayerInfo;
  // Asked first in every call, as it also keeps dry and his form up to date. While it holds,
  // neither weapon nor special skills are used.
  if (Refills()) return Press(false);
  if (fights && info.Energy.Cur >= info.Energy.Max && Me().activeSkill) Me().activeSkill->UserSkill();
  if (fights && info.BombFillAmount >= 1 && FightBaseUI::BInstance) FightBaseUI::BInstance->ThrowButtonClick();
  Press(mark.has_value());
}

// As an ink-fish in his own ink, from an empty tank until it is nearly full. Monsters lose who hides, so there he also
// heals for a while when he is hurt.
bool AutoPlay::Refills() {
  constexpr float Enough = 0.95f, Hurt = 0.45f, Healthy = 0.9f;
  constexpr double Pause = 0.4, Heals = 6, HealsAgain = 20;  // seconds; the first between two changes of his form
  const PlayerInfo& info = *Me().PlayerInfo;
  const bool dives = info.Form() == SelfMode::墨鱼;
  const float ink = info.Ink.Cur / info.Ink.Max, health = info.Hp->GetProportion();
  // Where ink is saved and nobody is fought, he goes to refill at 0.45 already, otherwise only
  // when the tank is almost empty.
  const float empty = !fights && SavesInk() ? 0.45f : 0.08f;
  // A new hiding begins at the earliest 20 s after the last one did, so a fighter who stays hurt
  // doesn't hide for good.
  if (health < Hurt && Time::Now() > hidAt + HealsAgain) hidAt = Time::Now();
  const bool heals = health < Healthy && Time::Now() < hidAt + Heals && !fights && IMode::Instance &&
                     IMode::Instance->PreyFightsBack();
  // Two marks keep him from switching to and fro: with empty at 0.08, dry begins below it and
  // lasts until 0.95. While bareUntil runs, the lower one ends it too.
  dry = heals || ink < (dry && Time::Now() >= bareUntil ? Enough : empty);
  // Acts only when his form isn't the wanted one: diving if he is dry and on own ink, upright
  // otherwise. The pause keeps him from asking again before the last change has shown.
  if ((dry && info.IsSelfColor()) != dives && Time::Now() > formSince + Pause) {
    formSince = Time::Now();
    Me().AddChangeModeMsgToCache();
  }
  // Still true while he dives with a full tank, so the trigger waits until he is upright again.
  return dry || dives;
}

// What charges is let go of when it is ready; brushes fling at whom he fights, and roll elsewhere. A jump or a throw
// ends their strokes until the next press.
static double HoldsFor(const Skill& weapon, bool fights) {
  constexpr double Fling = 0.45, After = 0.1, Longest = 6;  // seconds
  switch (static_cast<SkillEnums>(weapon.SkillEnum)) {
    // A little more than the charging time, so that the charge is complete when the press ends.
    case SkillEnums::XunLi:
    case SkillEnums::Zliudanpao:
      return static_cast<double>(weapon.CXuliTime) + After;
    case SkillEnums::ShakeInk:
    case SkillEnums::BrushPenShakeInk:
      if (fights) return Fling;
      break;
    case SkillEnums::ChuanJiaDan:
      return After;
    default:
      break;
  }
  return Longest;
}

void AutoPlay::Press(bool fires) {
  const std::shared_ptr<BaseSkill> weapon = Me().attackSkill;
  if (!weapon) return;
  // Once a press has lasted its time it ends for this frame; in the next one pressed is false, so
  // a new press can begin. A brush in a fight thus starts a stroke about every 0.45 s.
  fires &= !pressed || Time::Now() - pressedAt < HoldsFor(weapon->Data, fights);
  // Start and end are called only when the state changes, so they come in pairs; UserSkill below
  // runs in every frame that the trigger is held.
  if (fires != std::exchange(pressed, fires)) {
    pressedAt = Time::Now();
    fires ? weapon->UserSkillStart() : weapon->UserSkillEnd();
  }
  if (fires) weapon->UserSkill();
}

// He aims at what it is turned to already.
bool AutoPlay::SitsInCannon() {
  constexpr double Ready = 1.8;
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  if (!cannon) return false;
  if (cannon->sitUserLoc != Seat()) {
    // Renewed in each frame that he isn't in the seat, so later it tells when he sat down.
    seated = Time::Now();
    if (!cannon->sitUserLoc && TowerListManager::Instance->isEnergyEnough() &&
        glm::distance(cannon->Position(), Position()) < cannon->TriggerDistance) {
      // Let go now, because once he sits OnFrame returns before Fire and nothing else would end
      // the press.
      Press(false);
      TowerListManager::Instance->setIsSit(true);
    }
    return false;
  }
  // Waits 1.8 s after he sat down, then asks for the shot in every frame until the seat is no
  // longer his.
  if (Time::Now() - seated > Ready) TowerListManager::Instance->setIsAttack(true);
  return true;
}
