// What every fight rests on: ink decides, cover covers, nobody leaves the map, and all of it on slow and fast machines.
#include "core/LiveForEver.h"
#include "data/CombatRows.h"
#include "data/Item.h"
#include "engine/audio/audio.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FlyUIController.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// Fights with halted robots and one opponent as a target. Enter sets enemy, so Harm may be called
// only after it.
class Fairness : public FightTest {
 protected:
  void Enter() {
    FightTest::Enter();
    StopRobots();
    enemy = GameCache::GetPlayerPCM(-2);
  }
  // Steps the engine at a rate of the test's choice: one second at 15 is 15 steps of 1/15 s.
  // Rounding keeps a product just below a whole number from losing a frame.
  static void Run(double seconds, int rate) {
    const int frames = static_cast<int>(std::lround(seconds * rate));
    for (int i = 0; i < frames; ++i) Engine::Step(1.0 / rate);
  }
  // Turns the body towards the target and sets the camera's pitch directly, so that each
  // measurement begins with the same aim.
  static void Look(Vec3 from, Vec3 at) {
    Player().mCharactrerController->Teleport(from);
    Player().Object().SetRotation(LookRotation(at - from));
    LiveForEver::CameraFlow->jiaodu_y = -18;
  }
  // What an opponent loses while the player holds the fire button for three seconds.
  float Harm(Vec3 own, Vec3 there, int rate) const {
    constexpr float Plenty = 1000, OfInk = 1;
    // The measurements add up to minutes. Setting the clock anew keeps the fight from ending in
    // the middle of one.
    Fight::Now()->SetLeft(100);
    Look(own, there);
    Run(1, rate);
    float harm = 0;
    HpUtil& hp = *enemy->PlayerInfo->Hp;
    hp.Max = Plenty;
    Player().attackSkill->UserSkillStart();
    for (int frame = 0; frame < 3 * rate; ++frame) {
      // Ink, health and place are restored before each step. So the gun never runs dry, the target
      // neither dies nor drifts, and what is missing after the step was lost in that step.
      Player().PlayerInfo->Ink.Cur = Player().PlayerInfo->Ink.Max;
      hp.SetCur(Plenty);
      enemy->mCharactrerController->Teleport(there);
      Player().attackSkill->UserSkill();
      Engine::Step(1.0 / rate);
      // A loss of up to 1 in a frame is put down to the ink underfoot and left out; 995 left of
      // 1000 adds 5.
      if (const float lost = Plenty - hp.Cur(); lost > OfInk) harm += lost;
    }
    Player().attackSkill->UserSkillEnd();
    // Lets shots still in flight land before the next measurement; what they do is not counted.
    Run(1, rate);
    return harm;
  }
  Ref<PlayerControllerManager> enemy;
};

TEST_F(Fairness, CoverStopsShotsAndHarmIsTheSameAtEveryFrameRate) {
  Enter();
  for (const int weapon : {10001, 12001}) {  // a machine gun, and a roller
    Player().SJWQChangeWeapon(weapon);
    RunSeconds(4);
    const auto near = [&](int rate) { return Harm({-4, 0.05f, 18}, {-1.7f, 0.05f, 18}, rate); };
    const float usual = near(30);
    // Without this, a gun that never hits would pass the comparison, as zero equals zero at all
    // rates.
    EXPECT_GT(usual, 300);
    // The tolerance is 8% of the harm at 30 frames: if that is 400, the others must lie between
    // 368 and 432.
    for (const int rate : {15, 60}) EXPECT_NEAR(near(rate), usual, usual * 0.08f) << weapon << " at " << rate;
    for (const int rate : {15, 30, 60})
      for (const float x : {7.0f, 8.3f, 9.95f})  // the last one leans against the crate
        EXPECT_EQ(Harm({x, 0.05f, -8}, {14.2f, 0.05f, -8}, rate), 0) << weapon << " at " << rate << " from " << x;
  }
  TakeLog();
}

TEST_F(Fairness, PointsDifferAsTheGroundDoes) {
  // MakeRoom has filled seats 1 to 4. The others must be added before Enter, while the room is
  // still being set up.
  for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
  FightTest::Enter();
  RunSeconds(40);
  StopRobots();
  RunSeconds(4);  // until all ink has landed
  double points = 0, ground = 0;
  // One team's points count up and the other's down, so both sums below compare only the
  // difference between the teams.
  for (const auto& [id, fighter] : GameCache::playerDic)
    points += fighter->PlayerInfo->AddMoScroe * (fighter->PlayerInfo->Group ? 1 : -1);
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    for (const QxColor& pixel : picture->GetAllPiexl())
      ground += QxColor::isEsqualBetween(pixel, PlayerInfo::RedPaintColor) -
                QxColor::isEsqualBetween(pixel, PlayerInfo::GreenPaintColor);
  constexpr double Pixel = 1.5616;  // of this yard, in usual ones
  EXPECT_NEAR(points, ground * Pixel * GameCache::FightBaseData->neutrality, 2);
  TakeLog();
}

TEST_F(Fairness, NobodyLeavesTheMap) {
  Enter();
  // Up the outer wall, and on.
  Look({-20, 0.05f, 25.5f}, {-20, 0.05f, 30});
  for (int i = 0; i < 300; ++i) {
    Player().PlayerInfo->Ink.Cur = Player().PlayerInfo->Ink.Max;
    // Sweeps the pitch from -30 to just under 35 in 100 frames, three times over, so the ink
    // covers the wall from bottom to top. At i = 50 it is 2.5.
    LiveForEver::CameraFlow->jiaodu_y = -30 + 65 * static_cast<float>(i % 100) / 100;
    Player().attackSkill->UserSkill();
    RunFrames();
  }
  // As an ink-fish he can climb the strip he has just painted; pushing ahead then leads him up the
  // wall.
  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  Player().MoveIng(JoystickState::移动, {0, 100});
  float highest = 0;
  for (int i = 0; i < 150; ++i) {
    RunFrames();
    highest = std::max(highest, Player().Position().y);
  }
  Player().MoveEnd(JoystickState::结束);
  EXPECT_GT(highest, 4) << "it climbs";
  EXPECT_LT(Player().Position().z, 30);

  // Who is outside all the same drowns, once, and comes back.
  const auto dead = [] { return Player().PlayerInfo->Hp->IsDie(); };
  Player().mCharactrerController->Teleport({-20, 5, 33});
  EXPECT_TRUE(RunUntil(dead, 20));
  EXPECT_TRUE(RunUntil([&] { return !dead(); }, 20));
  RunSeconds(4);
  EXPECT_GT(Player().Position().y, 1);
  // Seconds have passed since he came back, so a second drowning would show here.
  EXPECT_EQ(Player().PlayerInfo->PDie, 1);

  // Gives one jump, clicks the place on the map and tells whether he took off. After a refusal the
  // map is closed for the next try. After a success he is left in flight, so the place that is
  // allowed has to come last.
  const auto jumps = [this](Vec3 place) {
    FlyUIController& map = *FlyUIController::Instance;
    map.flyCount = 1;
    map.OpenMiniMap();
    RunSeconds(0.7);
    map.FlyClick(Vec2(SceneObject::FindActive("ImgCamera")->Get<Camera>()->WorldToViewport(place)));
    if (Player().flyController->IsFly) return true;
    map.CloseMiniMap();
    RunSeconds(0.5);
    return false;
  };
  EXPECT_FALSE(jumps({0, 4.5f, 30.5f})) << "onto the wall";
  EXPECT_FALSE(jumps({0, 0, 32})) << "beyond it";
  EXPECT_FALSE(jumps({45, 2, 2})) << "to the opponents' pad";
  EXPECT_TRUE(jumps({-43, 2, 5})) << "home";
  TakeLog();
}

TEST_F(Fairness, FightersAreHeardAndLeavePrints) {
  Enter();
  const Ref<AudioSource> steps = Player().Object().Find("Steps")->Get<AudioSource>();
  // Gives an empty string both for silence and for a source without a sound, so one comparison
  // covers either.
  const auto heard = [&] { return steps->Playing() && steps->sound ? steps->sound->name : std::string(); };
  const auto prints = [](std::string_view name, const Colour& colour) {
    return EffectRecoveryManager::InUse(EffectRecoveryManager::KeyOf(std::string(name), colour)).size();
  };
  // Sets him running and leaves him so, because the sounds are to be checked while he moves. The
  // next call brings him back to the same place.
  const auto run = [&] {
    Look({-20, 0.05f, 18}, {0, 0.05f, 18});
    RunSeconds(0.3);
    Player().MoveIng(JoystickState::移动, {0, 100});
    RunSeconds(1);
  };
  EXPECT_EQ(heard(), "");
  run();
  EXPECT_EQ(heard(), "step");
  EXPECT_GT(prints("jiaoying huicheng", Colour(0, 0, 0, 0)), 0);
  // With all pictures in his own colour, the same run must now sound and print differently.
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    const_cast<TextureController*>(picture)->PaintAllWithColor(Player().PlayerInfo->SelfPaintColor);
  run();
  EXPECT_EQ(heard(), "wade");
  EXPECT_GT(prints("jiao bu", Player().PlayerInfo->SelfTrueColor()), 0);
  // He is still moving from run(), so the change of form alone turns wading into swimming.
  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  EXPECT_EQ(heard(), "swim");
  Player().MoveEnd(JoystickState::结束);
  RunSeconds(0.5);
  EXPECT_EQ(heard(), "");
  TakeLog();
}

}  // namespace
