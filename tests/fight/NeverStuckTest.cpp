// Whatever comes in between, a fighter goes on: he is seen, walks, turns, fires and jumps.
#include "data/Item.h"
#include "data/Skill.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightJoy.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/UITool.h"

namespace {

class NeverStuck : public FightTest {
 protected:
  void Enter() {
    FightTest::Enter();
    StopRobots();
    start = Player().Position();
  }

  // An active model whose parts are all invisible counts as unseen, which a look at Active alone
  // would miss.
  static bool Seen(const Ref<SceneObject>& model) {
    if (!model->Active()) return false;
    for (const Ref<Visual>& part : model->AllBelow<Visual>(false))
      if (part->visible) return true;
    return false;
  }
  // Compares what the fighter's data says with what his models show: exactly the model of that
  // form may be seen, and the one between the two forms must be gone.
  static void ExpectSeenAs(SelfMode form) {
    const AppendObjectController& models = *Player().appendObjectController;
    EXPECT_EQ(Player().PlayerInfo->Form(), form);
    EXPECT_EQ(Seen(models.PersonObject), form == SelfMode::人形);
    EXPECT_EQ(models.cuttlefishObject->Active(), form == SelfMode::墨鱼);
    EXPECT_FALSE(Player().rpcPlayerManager->FishToPersonObj->Active());
  }

  // Asks before each frame and once more at the end, so a condition that comes true in the last
  // frame still counts. The time is counted as a thirtieth of a second for each call of RunFrames.
  bool Within(double seconds, const std::function<bool()>& condition) {
    for (double passed = 0; passed < seconds && !condition(); passed += 1 / 30.0) RunFrames();
    return condition();
  }

  // As fingers on the screen would.
  void ExpectFree() {
    // Begins from the same place each time, so a skill that carried him off or left him in the air
    // doesn't spoil the checks of distance below.
    PlayerControllerManager& own = Player();
    own.mCharactrerController->Teleport(start);
    RunSeconds(0.3);
    ExpectSeenAs(SelfMode::人形);
    // A bomb that was still in his hand when he was interrupted must not stay there.
    EXPECT_TRUE(own.appendObjectController->Bip001RHand->AllBelow<BaseBombController>(false).empty());
    const FightBaseUI& screen = *FightBaseUI::BInstance;
    const Vec3 ahead = own.Object().ForwardAxis();
    screen.FightRightJoy->OnJoyStickTouchMove(Vec2(60, 0));
    // A cosine below 0.999 means that he turned by more than about 2.6 degrees.
    EXPECT_LT(glm::dot(own.Object().ForwardAxis(), ahead), 0.999f) << "turns";
    screen.FightLeftJoy->OnJoyStickTouchMove(Vec2(0, 100));
    RunSeconds(0.3);
    EXPECT_GT(glm::distance(own.Position(), start), 0.5f) << "walks";
    screen.FightLeftJoy->OnJoyStickTouchEnd();
    // Fills the ink and keeps the full amount, so any shot shows as a drop below it.
    const float ink = own.PlayerInfo->Ink.Cur = own.PlayerInfo->Ink.Max;
    own.attackSkill->UserSkillStart();
    // A held button calls UserSkill once in each frame between start and end; fifteen frames are
    // half a second.
    for (int frame = 0; frame < 15; ++frame) {
      own.attackSkill->UserSkill();
      RunFrames();
    }
    own.attackSkill->UserSkillEnd();
    EXPECT_LT(own.PlayerInfo->Ink.Cur, ink) << "fires";
    own.PlayerJump();
    EXPECT_TRUE(own.AnimatorController->IsJumping());
    EXPECT_TRUE(Within(3, [&] { return !own.AnimatorController->IsJumping(); })) << "lands";
    RunSeconds(0.2);
  }
  // Sets model, skills and data together, since the fighter keeps them apart. The ID must be in
  // the item table, and PWeapon points to that item itself, not to a copy.
  static void Take(int weapon) {
    const Item& item = *Item::GetItemByID(weapon);
    Player().TakeInHand(item);
    Player().SetSkill(item);
    Player().PlayerInfo->weaponID = weapon;
    Player().PlayerInfo->PWeapon = &item;
  }
  Vec3 start{0};
};

TEST_F(NeverStuck, DivesAndRisesInARush) {
  Enter();
  // With 0 no frame runs between the requests, so twenty changes are asked for at one moment.
  // Their number is even: he has to end as a person.
  for (const int frames : {3, 1, 0}) {
    SCOPED_TRACE(frames);
    for (int time = 0; time < 10; ++time) {
      Player().AddChangeModeMsgToCache();
      RunFrames(frames);
      Player().AddChangeModeMsgToCache();
      RunFrames(frames);
    }
    RunSeconds(0.5);
    ExpectFree();
    // After the rush a single change must still work both ways. It also leaves him as a person for
    // the next round.
    Player().AddChangeModeMsgToCache();
    RunSeconds(0.5);
    ExpectSeenAs(SelfMode::墨鱼);
    Player().AddChangeModeMsgToCache();
    RunSeconds(0.5);
  }
  TakeLog();
}

TEST_F(NeverStuck, AMoveThatIsBrokenOffEnds) {
  constexpr int Buoy = 2006;
  Enter();
  UITool::SetSkillInfo(Player(), Buoy);
  Player().PlayerInfo->BombFillAmount = 1;
  Player().grenadeSkill->UserSkillStart();
  RunFrames(3);
  // Shows that the move really holds him at this point; otherwise there would be nothing to break
  // off.
  EXPECT_FALSE(Player().PlayerInfo->IsCanMove());
  Player().AnimatorController->animationEventController->PlaceAddEvent({});
  RunSeconds(5);
  ExpectFree();
  TakeLog();
}

// One thumb holds the fire button, the other one throws.
TEST_F(NeverStuck, AThrowAndAWeaponDontStopEachOther) {
  Enter();
  for (const int weapon : {12001, 16001, 10007})
    for (const double held : {0.1, 0.6}) {
      SCOPED_TRACE(Format("{} {}", weapon, held));
      Take(weapon);
      UITool::SetSkillInfo(Player(), 2001);
      RunSeconds(0.5);
      BaseSkill& fire = *Player().attackSkill;
      Player().PlayerInfo->BombFillAmount = 1;
      fire.UserSkillStart();
      RunSeconds(held);
      // The throw begins while fire is held, and fire is let go two frames later, in the middle of
      // the throw.
      Player().grenadeSkill->UserSkillStart();
      RunFrames(2);
      fire.UserSkillEnd();
      RunSeconds(0.5);
      EXPECT_TRUE(SceneObject::FindActive("bomb_ink(Clone)"));
      RunSeconds(2.5);

      // Now the other way round: after the throw the weapon has to fire again. The ink is filled
      // first, so that a drop of more than 1 can only come from here.
      PropertyUtil& ink = Player().PlayerInfo->Ink;
      ink.Cur = ink.Max;
      fire.UserSkillStart();
      RunSeconds(0.1);
      fire.UserSkillEnd();
      // The ink may be spent after the button is let go, so this waits for it instead of looking
      // once.
      EXPECT_TRUE(Within(1.5, [&] { return ink.Cur < ink.Max - 1; }));
    }
  TakeLog();
}

// What comes in between, and of which skills. All of one kind fit into one fight.
class Interrupted : public NeverStuck, public testing::WithParamInterface<std::tuple<std::string_view, SkillTypes>> {
 protected:
  const std::string_view what = std::get<0>(GetParam());
  const SkillTypes type = std::get<1>(GetParam());

  // Fills energy and grenade charge first, so a refusal for want of either can't pass for a skill
  // that was interrupted. Specials go off with UserSkill, grenades begin with UserSkillStart.
  void Use() {
    PlayerControllerManager& own = Player();
    own.PlayerInfo->Energy.Cur = own.PlayerInfo->Energy.Max;
    own.PlayerInfo->BombFillAmount = 1;
    if (type == SkillTypes::大招)
      own.activeSkill->UserSkill();
    else
      own.grenadeSkill->UserSkillStart();
  }
  // Each way has to leave him as a person, because ExpectFree asks for that form. After a dive the
  // button on the screen brings him back up.
  void Interrupt() {
    if (what == "Dive") {
      Player().AddChangeModeMsgToCache();
      RunSeconds(0.5);
      ExpectSeenAs(SelfMode::墨鱼);
      EXPECT_TRUE(Press(FightBaseUI::BInstance->UIChange->Object()));
    } else if (what == "Nothing") {
      RunSeconds(2.5);
      // Skills last differently long: after the fixed wait he gets up to five seconds more for the
      // lock on everything to go.
      EXPECT_TRUE(Within(5, [] { return !Player().PlayerInfo->locks.Has(Locks::All); }));
    } else if (what == "Death") {
      Player().SendDieToSelf(-3, -3);
      RunSeconds(0.5);
      Player().WaitViceCharactrerRelive();
      RunSeconds(3.7);  // he rises from the pad
    } else {
      // Takes whichever of the two he doesn't hold, so it is a real change for each skill in the
      // loop.
      Take(Player().PlayerInfo->weaponID == 10001 ? 10002 : 10001);
    }
    RunSeconds(0.5);
  }
};

TEST_P(Interrupted, NoSkillHoldsItsFighter) {
  Enter();
  // Puts the end of the fight off, as each skill in the loop below takes several seconds.
  Fight::EndIn(600);
  // Goes through a copy of the rows, so nothing that happens to the table while frames run can
  // upset the loop.
  for (const Skill& row : std::vector(GameCache::BaseSkills.begin(), GameCache::BaseSkills.end())) {
    if (static_cast<SkillTypes>(row.SkillType) != type) continue;
    SCOPED_TRACE(row.Name);
    UITool::SetSkillInfo(Player(), row.ID);
    if (what == "Nothing") {  // but in the air
      Player().PlayerJump();
      RunSeconds(0.3);
    }
    Use();
    RunSeconds(0.1);
    Interrupt();
    ExpectFree();
  }
  TakeLog();
}
// Four interruptions by two kinds of skill make eight tests, each a fight of its own, with names
// such as DiveGrenades.
INSTANTIATE_TEST_SUITE_P(, Interrupted,
                         testing::Combine(testing::Values("Nothing", "Dive", "Death", "Weapon"),
                                          testing::Values(SkillTypes::手雷, SkillTypes::大招)),
                         [](const auto& test) {
                           const bool grenades = std::get<1>(test.param) == SkillTypes::手雷;
                           return Format("{}{}", std::get<0>(test.param), grenades ? "Grenades" : "Specials");
                         });

}  // namespace
