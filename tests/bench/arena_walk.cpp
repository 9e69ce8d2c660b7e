// Whether a map lets anybody out, or never go: "arena_walk 203 MINUTES [SEED]". Somebody walks about at random, paints,
// dives, climbs and super jumps. Prints where he was stuck, below the ground or beyond the border, and how often he
// died.
#include <cstdio>
#include <cstdlib>
#include <map>

#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "engine/scene/engine.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FlyUIController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

bool Chance(float share) { return Random::Range(0.0f, 1.0f) < share; }

// Each Step lets him act, moves the engine on by one frame and then judges where he ended up. The
// clocks and the was... flags carry over from frame to frame, so that lasting trouble is told from
// a moment's.
class Walk : public FightTest {
 public:
  Walk(int id, double minutes, uint32_t seed) : minutes(minutes), seed(seed) { map = id; }
  void TestBody() override {
    SetUp();
    GameCache::RoomInfo->mapId = map;
    GameCache::RoomInfo->RoomUserList.resize(1);
    Enter();
    // Seeded after Enter, so that the walk's numbers don't depend on how many were drawn while
    // entering.
    Random::Seed(seed);
    // The first super jump is due at once, and the wait for being stuck counts from here rather
    // than from 0.
    moved = nextJump = Time::Now();
    for (const double end = Time::Now() + minutes * 60; Time::Now() < end && ScenesManager::IsGameRun();) Step();
    std::printf("%d: %.0f minutes, died %d times, saw %zu places of 4 m\n", map, minutes, deaths, seen.size());
    TakeLog();
    TearDown();
  }

 private:
  void Note(const char* what) {
    constexpr int Most = 12;
    const Vec3 at = Player().Position();
    // Each kind of trouble is printed 12 times at most; after that just its count goes on. The
    // flush makes lines appear at once, even when the output goes to a file.
    if (++notes[what] <= Most)
      std::printf("%s at %.1f %.1f %.1f as %s\n", what, at.x, at.y, at.z,
                  Player().PlayerInfo->Form() == SelfMode::墨鱼 ? "fish" : "person");
    std::fflush(stdout);
  }

  // The air over the border lies between him and the middle.
  static bool IsOutside(Vec3 at) {
    // The ray runs level at height 40 and ends over the middle. From (30, 2, 40) it starts at (30,
    // 40, 40), goes along (-0.6, 0, -0.8) and is 50 long.
    constexpr float High = 40;
    const Vec3 from(at.x, High, at.z), way(-at.x, 0, -at.z);
    return static_cast<bool>(Physics::Ray(from, Normalise(way), glm::length(way), MaskOf(SettingUtil::skyCollider)));
  }

  void Step() {
    // Asked for anew in each frame, so that the minutes given decide how long the walk lasts, not
    // the fight's own time.
    Fight::EndIn(100);
    PlayerControllerManager& own = Player();
    PlayerInfo& info = *own.PlayerInfo;
    const bool dead = info.Hp->IsDie() || info.Hp->IsReliving();
    // Adds 1 in the frame where death begins; the following dead frames add nothing.
    deaths += dead && !wasDead;
    wasDead = dead;
    const bool flies = own.flyController->IsFly;
    if (!dead && !flies) Act(own);
    Engine::Step();
    const Vec3 at = own.Position();
    if (dead || flies) {
      // Time spent dead or in the air must not count as being stuck or below the ground, so both
      // clocks start again.
      place = at, moved = dry = Time::Now();
      return;
    }
    // Squares of 4 by 4 m. floor keeps the two sides of zero apart: x = -3 falls into -1 and x = 3
    // into 0, where a plain cast would put both into 0. The stored value doesn't matter, just the
    // number of keys.
    seen[{static_cast<int>(std::floor(at.x / 4)), static_cast<int>(std::floor(at.z / 4))}] = true;
    // Who falls into water is out at once.
    if (at.y > -1.5f) dry = Time::Now();
    // Being low for a moment is no trouble: he is "below" after more than 2 seconds without once
    // being higher than -1.5.
    const bool outside = IsOutside(at), below = Time::Now() - dry > 2;
    // Noted on the change alone, so a long stay outside is one note, not one for each frame.
    if (outside && !wasOutside) Note("outside");
    if (below && !wasBelow) Note("below");
    wasOutside = outside, wasBelow = below;
    // place stays until he is more than 0.6 away from it, so slow progress adds up while trembling
    // on the spot does not. Six seconds without that lead to Escape.
    if (glm::distance(at, place) > 0.6f) place = at, moved = Time::Now();
    if (Time::Now() - moved < 6) return;
    if (!Escape(own)) {
      Note("STUCK");
      // Dropped from above near the middle, so that one trap doesn't end the whole walk.
      own.mCharactrerController->Teleport({Random::Range(-20.0f, 20.0f), 12, Random::Range(-10.0f, 10.0f)});
    }
    place = own.Position(), moved = Time::Now();
  }

  void Act(PlayerControllerManager& own) {
    PlayerInfo& info = *own.PlayerInfo;
    // Filled up in each frame, so that harm doesn't add up and paint doesn't run out.
    info.Hp->SetCur(info.Hp->Max);
    info.Ink.Cur = info.Ink.Max;
    const bool person = info.Form() == SelfMode::人形;
    if (Time::Now() >= next) {
      // Turn, stick, form and fire are decided together and then kept for 0.3 to 2.5 seconds.
      next = Time::Now() + Random::Range(0.3f, 2.5f);
      if (Chance(0.7f)) own.rpcPlayerManager->Turn({Random::Range(-120.0f, 120.0f), Random::Range(-25.0f, 25.0f)});
      stick = Chance(0.8f) ? Vec2(0, 1) : Vec2(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f));
      if (Chance(0.3f)) own.AddChangeModeMsgToCache();
      const bool fire = person && Chance(0.6f);
      // exchange stores the new wish and returns the old one, so start and end are called just
      // when it changes. Whoever is no person at this decision ends his fire.
      if (fire != std::exchange(fires, fire))
        fire ? own.attackSkill->UserSkillStart() : own.attackSkill->UserSkillEnd();
    }
    if (fires && person) own.attackSkill->UserSkill();
    own.On_JoystickLeftMoveStart(stick);
    own.On_JoystickLeftMove(stick);
    if (Chance(0.02f)) own.PlayerJump();
    if (Time::Now() < nextJump) return;
    nextJump = Time::Now() + 25;
    // Set before each click, so that a jump is there to be used every 25 seconds.
    FlyUIController::Instance->flyCount = 1;
    FlyUIController::Instance->FlyClick({Random::Range(0.02f, 0.98f), Random::Range(0.02f, 0.98f)});
  }

  // All ways a player would try.
  bool Escape(PlayerControllerManager& own) {
    const Vec3 start = own.Position();
    // Twelve turns of 30 degrees make a full circle, each with a jump and up to 25 frames forward,
    // in both forms. This steps the engine itself, at most 2 * (12 * 25 + 20) = 640 times, and
    // stops as soon as he is 1.5 away.
    for (int form = 0; form < 2; ++form) {
      for (int way = 0; way < 12; ++way) {
        own.rpcPlayerManager->Turn({30, 0});
        own.PlayerJump();
        own.On_JoystickLeftMoveStart({0, 1});
        for (int frame = 0; frame < 25; ++frame) {
          own.On_JoystickLeftMove({0, 1});
          Engine::Step();
          if (glm::distance(own.Position(), start) > 1.5f) return true;
        }
      }
      own.AddChangeModeMsgToCache();
      RunFrames(20);
    }
    return false;
  }

  const double minutes;
  const uint32_t seed;
  Vec2 stick{0, 1};
  Vec3 place{0};
  double next = 0, nextJump = 0;  // when he turns, when he jumps over the map
  double moved = 0, dry = 0;      // when he last did, when he last was over the ground
  bool fires = false, wasDead = false, wasOutside = false, wasBelow = false;
  int deaths = 0;
  std::map<std::string, int> notes;
  std::map<std::pair<int, int>, bool> seen;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return 1;
  Files::SetShipped(SHIPPED_FOLDER);
  // Without SEED it is 1, so such runs draw the same random numbers.
  Walk(std::atoi(argv[1]), std::atof(argv[2]), argc > 3 ? static_cast<uint32_t>(std::atoi(argv[3])) : 1).TestBody();
}
