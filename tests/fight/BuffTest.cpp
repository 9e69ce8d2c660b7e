/*
 * Puts buffs on fighters and uses skills, then reads what has changed: speed, hit points, energy,
 * freedom to move or the skill at hand. Values taken beforehand serve as the measure, and the
 * fight runs on past a buff's time to see that the effect ends too. Time passes only in the Run
 * calls, so a check right after AddBuff shows what it does at once.
 */
#include "data/Skill.h"
#include "engine/physics/colliders.h"
#include "engine/ui/widgets.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

class BuffTest : public FightPictures {
 protected:
  // These tests read values and take no pictures, so drawing is switched off.
  BuffTest() { drawing = false; }
  PlayerBuffController& Buffs() { return *Player().playerBuffController; }
  PlayerInfo& Info() { return *Player().PlayerInfo; }
};

TEST_F(BuffTest, TheyChangeTheFighterWhileTheyLast) {
  Enter();
  const float speed = Info().property.MoveSpeed(false, NoInk);
  Buffs().AddBuff(11005);
  EXPECT_NEAR(Info().property.MoveSpeed(false, NoInk), speed * 1.3f, 0.01f);
  RunSeconds(8.2);
  EXPECT_NEAR(Info().property.MoveSpeed(false, NoInk), speed, 0.001f);
  EXPECT_TRUE(Buffs().SelfBuffList.empty());

  Player().SendHitOfPlayerMessage(Player(), 60, Vec3(0), 0, 0);
  const float hurt = Info().Hp->Cur();
  EXPECT_LT(hurt, 50);
  Buffs().AddBuff(11001);
  RunSeconds(1);
  EXPECT_NEAR(Info().Hp->Cur(), hurt + 50, 8);

  const float most = Info().Hp->Max;
  Info().Hp->SetCur(50);
  Buffs().AddBuff(11008);
  Buffs().AddBuff(11001);  // ends first
  EXPECT_NEAR(Info().Hp->Max, most * 1.3f, 0.1f);
  RunSeconds(0.7);
  // With a maximum of 100 that is 50 + 30 + 50 = 130, which is the raised maximum as well.
  EXPECT_NEAR(Info().Hp->Cur(), 50 + most * 0.3f + 50, 8) << "each helps once";
  Buffs().ClearAllBuffFrom();
  // With the buffs gone the maximum falls back, and the hit points above it are cut off.
  EXPECT_EQ(std::pair(Info().Hp->Max, Info().Hp->Cur()), std::pair(most, most));

  Info().Hp->SetCur(10);
  Buffs().AddBuff(11005);
  Buffs().AddBuff(11001);
  Buffs().SelfBuffList.front()->isOver = true;
  RunFrames(2);
  // With a maximum of 100: 10 + 50 = 60, and another 50 would make 110, so he ends up full.
  EXPECT_NEAR(Info().Hp->Cur(), most, 8) << "it helps again when another one ends";
  Buffs().ClearAllBuffFrom();

  Buffs().AddDizzyBuff(0);
  // Any one of the three still being allowed makes this fail.
  EXPECT_FALSE(Info().IsCanMove() || Info().IsCanRotate() || Player().attackSkill->IsCanDoSkill());
  Buffs().ResetDizzy();
  EXPECT_TRUE(Info().IsCanMove() && Player().attackSkill->IsCanDoSkill());

  Buffs().AddBuff(11033);  // ice, and a slower step when it has melted
  EXPECT_FALSE(Info().IsCanMove());
  RunSeconds(2.2);
  EXPECT_TRUE(Info().IsCanMove());
  EXPECT_NEAR(Info().property.MoveSpeed(false, NoInk), speed * 0.5f, 0.01f);
  TakeLog();
}

TEST_F(BuffTest, ALentSkillGoesBackToTheOwnOne) {
  Enter();
  // Kept because the buff puts another skill in its place until it runs out.
  const int own = Player().activeSkill->Data.ID;
  Buffs().AddBuff(11017);
  EXPECT_EQ(Player().activeSkill->Data.ID, 3003);
  EXPECT_EQ(Info().Energy.Cur, Info().Energy.Max);
  RunSeconds(15.2);
  EXPECT_EQ(Player().activeSkill->Data.ID, own);
  TakeLog();
}

TEST_F(BuffTest, AColdDrinkHurtsALittle) {
  Enter();
  const auto soda = BaseSkill::Make("RefrigeratorSkill", *Skill::GetHeroSkillByID(2016));
  soda->SetAction(Player());
  Info().Hp->SetCur(60);
  soda->UserSkillStart();
  EXPECT_EQ(Info().Hp->Cur(), 59);
  // 60 is more than the 59 points he has left, and the blow is his own.
  Player().SendHitOfPlayerMessage(Player(), 60, Vec3(0), 0, 0);
  EXPECT_TRUE(Info().Hp->IsDie());
  EXPECT_EQ(Info().PKill, 0) << "he has beaten nobody";
  TakeLog();
}

TEST_F(BuffTest, WhoIsBeatenByABurstReadsWhatItWas) {
  Enter();
  const Vec3 open{-46, 2.1f, -8};  // out of the base, which protects
  Player().mCharactrerController->Teleport(open);
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  enemy.mCharactrerController->Teleport(open + Vec3(1, 0, 0));
  RunFrames(3);
  // With a single point left, the burst is sure to beat him.
  Info().Hp->SetCur(1);
  enemy.playerBuffController->AddBuff(11023);
  EXPECT_TRUE(RunUntil([] {
    return std::ranges::any_of(GameCache::UIParent->AllBelow<Text>(false),
                               [](const Ref<Text>& line) { return line->text == "被爆裂击中"; });
  }));
  TakeLog();
}

TEST_F(FightPictures, AShieldKeepsHitsAway) {
  Enter();
  PlayerInfo& own = *Player().PlayerInfo;
  own.Energy.Cur = own.Energy.Max;
  ASSERT_EQ(Player().activeSkill->Data.SkillEnum, static_cast<int>(SkillEnums::WuDi));
  Player().activeSkill->UserSkillStart();
  EXPECT_TRUE(own.IsInvincible);
  EXPECT_LT(own.Energy.Cur, own.Energy.Max);
  Player().playerBuffController->AddBuff(11006);
  RunSeconds(1);
  Shoot("fight_shield");
  RunSeconds(9.5);
  // The base protects too, so inside it the last check couldn't tell whether the shield has ended.
  Player().mCharactrerController->Teleport(Vec3(0, 3, 0));  // out of the base
  RunSeconds(0.5);
  EXPECT_FALSE(own.IsInvincible);
  TakeLog();
}

}  // namespace
