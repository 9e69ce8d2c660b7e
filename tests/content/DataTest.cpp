// What the game asks of its tables by number or by kind. Everything else is checked while they are built.
#include <gtest/gtest.h>

#include "core/GameEnums.h"
#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/DataTables.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/ShopRows.h"
#include "data/Skill.h"
#include "data/TextRows.h"
#include "engine/assets/bundle.h"
#include "tests/Fixture.h"
#include "ui/UIService.h"

namespace {

class DataTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    LoadTables();
  }
};

template <class Table>
void Expect(const char* what, const Table& table, std::initializer_list<int> ids) {
  for (const int id : ids) EXPECT_TRUE(table.Contains(id)) << what << " " << id;
}

TEST_F(DataTest, HoldsWhatTheGameAsksForByNumber) {
  Expect("item", GameCache::Items,
         {1,      2,      3,      4,      18,      19,      10001,   10002, 12003,  10003,  20003,
          30003,  40003,  21001,  70001,  70002,   70004,   70031,   71009, 219000, 219010, 219020,
          219003, 219013, 219023, 212001, 1002402, 1005401, 1005403, 21000, 110001, 110006, 999999});
  Expect("skill", GameCache::BaseSkills, {10001, 20007, 50006, 50008, 5000005});
  Expect("buff", GameCache::buffs, {10002});
  Expect("art", GameCache::ArtResource,
         {10004, 100004, 100031, 110040, 130001, 6004, 60001, 60089, 61021, 62016, 63006});
  Expect("hero", GameCache::HeroDatas, {101, 102, 201, 202, 300, 301, 302});
  Expect("monster", GameCache::MonsterDataLists, {30001, 30002, 30003});
  Expect("map", GameCache::Map, {201, 409, 601, 2402, 2403, 2404, 2406, 2408, 2410});
  Expect("rule", GameCache::Ruleread, {100, 103, 104, 107, 108, 109, 110, 111, 112, 113, 114, 115, 117, 119, 125, 132});
  for (int id = 1; id <= static_cast<int>(GameCache::Tips.size()); ++id) Expect("tip", GameCache::Tips, {id});
  EXPECT_TRUE(GameCache::Recharge.Contains("kelo_monthcard"));
}

TEST_F(DataTest, HasAPictureForEveryRow) {
  const auto expect = [](const auto& table, auto... pictures) {
    for (const auto& row : table)
      for (const int id : {row.*pictures...})
        if (id) EXPECT_TRUE(UIService::GetUISprite(ArtUrl(id))) << "no picture " << ArtUrl(id);
  };
  expect(GameCache::Items, &Item::Icon);
  expect(GameCache::BaseSkills, &Skill::SkillIcon);
  expect(GameCache::buffs, &Buff::ItemIcon);
  expect(GameCache::Map, &GameMap::Revealmap);
  expect(GameCache::MonsterDataLists, &MonsterData::IconID);
  expect(GameCache::AchieveBaseDatas, &AchieveBase::Icon);
  expect(GameCache::TaskBase, &TaskBase::Icon);
  expect(GameCache::functionOpenDataList, &FunctionOpenData::Icon);
}

TEST_F(DataTest, HasSomethingForEveryKind) {
  for (const FightStyle style : {FightStyle::占地, FightStyle::随机武器, FightStyle::限时击败, FightStyle::目标击败,
                                 FightStyle::固定武器, FightStyle::推塔})
    EXPECT_TRUE(std::ranges::any_of(
        GameCache::Map,
        [&](const GameMap& map) { return map.Type == static_cast<int>(style) && map.MapSID && map.Level <= 1; }))
        << "no first map for fight style " << static_cast<int>(style);
  EXPECT_GE(std::ranges::count(GameCache::HeroDatas, 3, &Hero::Type), 7) << "a robot for each seat";
  for (const int type : {1, 2, 3, 4, 5, 6, 8, 9, 10, 11}) EXPECT_TRUE(GameCache::Reward.Find(type)) << type;
  for (const int item : {70001, 70002, 70031, 71009})
    EXPECT_TRUE(std::ranges::count(GameCache::Shops, item, &Shop::ItemId)) << "nobody sells " << item;
  for (const int key : {70002, 71009})
    for (const int sex : {1, 2})
      EXPECT_TRUE(std::ranges::any_of(
          GameCache::luckyDraws,
          [&](const Armament& prize) { return prize.Type == GameCache::Items[key].FuncParam && prize.Sxe == sex; }))
          << "no prizes for " << key;
  // A weapon needs an attack, a grenade and a special; those that charge or brush need a second attack.
  for (const Item& item : GameCache::Items) {
    if (!item.Is(TbItemSubType1::武器)) continue;
    for (const int skill : {item.SkillID1, item.SkillID2, item.SkillID3})
      Expect("skill", GameCache::BaseSkills, {skill});
    const int kind = GameCache::BaseSkills[item.SkillID1].SkillEnum;
    if (kind == 2 || kind == 3 || kind == 63) EXPECT_TRUE(GameCache::BaseSkills.Contains(item.SkillID4)) << item.Name;
  }
}

// One use of a weapon's attack: the seconds it takes and the ink it costs. Brushes and pens go by their animations.
std::pair<float, float> OneUse(const Skill& attack, const Item& weapon) {
  switch (static_cast<SkillEnums>(attack.SkillEnum)) {
    case SkillEnums::XunLi:
      return {attack.QianyaoTime + attack.CDTime, attack.CostNum};
    case SkillEnums::GatlingGun:  // its price is that of twice the time to full speed
      return {attack.CDTime, attack.CostNum * attack.CDTime / (2 * attack.QianyaoTime)};
    case SkillEnums::ShakeInk:
      return {0.6f, attack.CostNum};
    case SkillEnums::Brush:
      return {SettingUtil::BrushWidth / (4 * GameCache::FightBaseList[0].YoufangMoveSp * weapon.Speed2),  // straight on
              attack.CostNum};
    case SkillEnums::BrushPenShakeInk:
      return {0.18f, 2 * attack.CostNum};
    default:
      return {attack.CDTime, attack.CostNum};
  }
}

// A tank lasts four to twenty seconds, and whoever hits all the time beats a fighter within 1.6 seconds: at once where
// each shot has to be charged. In battle royale, where fighters have half as much life more, heavy shells take longer.
// Rolling hurts in every frame.
TEST_F(DataTest, WeaponsPlayWell) {
  for (const Item& weapon : GameCache::Items) {
    if (!weapon.Is(TbItemSubType1::武器)) continue;
    for (const int id : {weapon.SkillID1, weapon.SkillID4}) {
      const Skill* const attack = GameCache::BaseSkills.Find(id);
      if (!attack || (id == weapon.SkillID4 && attack->SkillEnum != static_cast<int>(SkillEnums::Brush))) continue;
      SCOPED_TRACE(weapon.Name + ": " + attack->Name);
      const FightBaseData& fighter = GameCache::FightBaseList[weapon.DTSlv ? 1 : 0];
      const auto [seconds, ink] = OneUse(*attack, weapon);
      const float tank = fighter.WaterMaxValue / ink * seconds;
      EXPECT_GE(tank, 4);
      EXPECT_LE(tank, 20);
      if (id == weapon.SkillID4) continue;
      const bool charged = attack->SkillEnum == static_cast<int>(SkillEnums::XunLi);
      const Skill& hit = charged ? GameCache::BaseSkills[weapon.SkillID4] : *attack;
      if (charged) EXPECT_LT(attack->AttackValue, hit.AttackValue) << "drops hurt less than the jet";
      const float hits = std::ceil(fighter.InitialHP / hit.AttackValue);
      const float wait = (hits - 1) * seconds;
      EXPECT_LE(wait, weapon.DTSlv ? 2.4f : 1.6f) << hits << " hits";
      EXPECT_LE(charged ? 1 : 2, hits);
    }
  }
}

}  // namespace
