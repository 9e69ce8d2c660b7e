/*
 * Checks how table texts become rows, from single cells up to the load of a whole bundle.
 * TableUtil puts cells into members in the order of their FIELDS, then Init unpacks texts that
 * hold lists of their own, and DataTables fills GameCache from a source of named texts. Cells read
 * leniently turn into defaults or zeros, while packed texts and built-in rows can throw a
 * CellFault, and Load stops with a fault that names table and line. The loading tests share a map
 * of texts, which has to be changed before Load reads it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/ActivityRows.h"
#include "data/ArtResource.h"
#include "data/ChipRows.h"
#include "data/CombatRows.h"
#include "data/DataTables.h"
#include "data/DtsRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/ShopRows.h"
#include "data/Skill.h"
#include "data/SpareRows.h"
#include "data/TableUtil.h"
#include "data/TextRows.h"
#include "engine/base/log.h"

namespace {

using testing::ElementsAre;

// The defaults differ from 0, so that a member left alone can be told from one whose cell was read
// as 0.
struct Sample {
  int ID = 0;
  std::string Name;
  Vec3 place{1, 2, 3};
  float Speed = 9;
  int16_t Short = 7;
  FIELDS(ID, Name, place, Speed, Short)
};

// A Vec3 isn't read from a cell, but it still uses up its column, so 1.5 lands in Speed. A blank
// line gives no row. Unreadable numbers become 0, as does 70000, since an int16_t ends at 32767.
// The comma in "1,000.5" only groups the thousands.
TEST(Tables, CellsFillMembersByTheirPlace) {
  const auto rows =
      TableUtil::ReadTableOfRS<Sample>("3| abc |passed over|1.5|12\r\n\r\n x|a|| bad|70000\n7\n -5 |b||1,000.5|");
  ASSERT_EQ(rows.size(), 4u);
  EXPECT_EQ(rows[0].ID, 3);
  EXPECT_EQ(rows[0].Name, " abc ");
  EXPECT_EQ(rows[0].place, Vec3(1, 2, 3));
  EXPECT_EQ(rows[0].Speed, 1.5f);
  EXPECT_EQ(rows[0].Short, 12);
  EXPECT_EQ(rows[1].ID, 0);
  EXPECT_EQ(rows[1].Speed, 0);
  EXPECT_EQ(rows[1].Short, 0) << "beyond its range";
  EXPECT_EQ(rows[2].Speed, 9) << "missing cells keep the default";
  EXPECT_EQ(rows[3].ID, -5);
  EXPECT_EQ(rows[3].Speed, 1000.5f);
}

// The values are single bits, so that several can be held together: 水面 and 屋顶 make 1 + 4 = 5.
ENUM(Ground, 无 = 0, 水面 = 1, 墙面 = 2, 屋顶 = 4)
struct BuiltInRow {
  int ID = 0;
  Ground ground = Ground::屋顶;
  std::vector<int> list;
  std::string Name;
  FIELDS(ID, ground, list, Name)
};

// This form trims spaces and skips lines of comment. Lists drop what is 0 or unreadable, so the
// first row's list keeps 1 and 5. An enumeration may be given by names divided by semicolons or by
// its number, as in "4|2". A cell without a name sets 无 and doesn't keep the default of 屋顶.
TEST(Tables, BuiltInRowsNameTheMembersOfEnumerations) {
  const auto rows = TableUtil::ReadContent<BuiltInRow>(
      " 1 | 墙面 | 1;0;x;;5 | a\n# comment\n//\n2||\n3|水面;屋顶|3;-2|b|more\n4|2\n5|;;");
  ASSERT_EQ(rows.size(), 5u);
  EXPECT_EQ(rows[0].ground, Ground::墙面);
  EXPECT_THAT(rows[0].list, ElementsAre(1, 5));
  EXPECT_EQ(rows[1].ground, Ground::无);
  EXPECT_EQ(rows[2].ground, static_cast<Ground>(5));
  EXPECT_EQ(rows[3].ground, Ground::墙面);
  EXPECT_EQ(rows[4].ground, Ground::无);
  // A value made of several bits has no name of its own and is written as its number, 5, which the
  // reader accepts as well.
  EXPECT_EQ(
      TableUtil::WriteContent(std::vector<BuiltInRow>{{1, Ground::墙面, {}, "a"}, {2, static_cast<Ground>(5), {}, ""}}),
      "1|墙面||a\r\n2|5||\r\n");
  // An unknown name, a semicolon with nothing after it and a list that is only partly known all
  // throw, so a misspelt member can't pass as 0.
  for (const char* wrong : {"1|墙", "1|墙面;", "1|墙面;墙"})
    EXPECT_THROW(TableUtil::ReadContent<BuiltInRow>(wrong), CellFault) << wrong;
}

TEST(Tables, LinesEndInThreeWays) {
  std::vector<int> numbers;
  TableUtil::EachLine("a\rb\r\n\nc", [&](int line, std::string_view) { numbers.push_back(line); });
  EXPECT_THAT(numbers, ElementsAre(1, 2, 4));
}

// Columns lie side by side: a member that FIELDS forgot would shift all that follow.
TEST(Tables, NoColumnIsForgotten) {
  for (const auto& [asset, row] : DataTables::All()) {
    if (!row) continue;
    uint32_t end = 0;
    for (const Field& field : row->fields) {
      // size & -size is the lowest bit set, the largest power of two that divides the size. Capped
      // at 8 it serves as the alignment: a size of 12 gives 4, a size of 32 gives 8.
      const uint32_t size = field.type().size, align = std::min(size & -size, 8u);
      // The next member must begin at the end of the last one, rounded up to its alignment: with
      // an end of 5 and an alignment of 4, at 8. A larger offset means that a member in between
      // isn't listed.
      EXPECT_EQ(field.offset, (end + align - 1) / align * align) << asset << ": before " << field.name;
      end = field.offset + size;
    }
  }
}

// Each column in its place: a line of its own numbers must come out as they are.
TEST(Tables, LongRowsHaveNoSlip) {
  // Builds the line "1|2|3|..." so that the member of column n must come out as n. The ASSERT
  // leaves only this lambda when it fails, and the checks after the call still run.
  const auto check = [](const Type& type, void* row, size_t columns) {
    ASSERT_EQ(type.fields.size(), columns) << type.name;
    std::string line = "1";
    for (size_t i = 2; i <= columns; ++i) line += Format("|{}", i);
    TableUtil::ParseData(type, row, line);
  };
  Item item;
  check(TypeOf<Item>(), &item, 41);
  EXPECT_EQ(std::tie(item.Sex, item.Effect, item.Skills, item.FuncParam, item.SkillID3, item.SalePrice),
            std::make_tuple(11, "17", "23", 31, 34, 41));
  Skill skill;
  check(TypeOf<Skill>(), &skill, 45);
  EXPECT_EQ(std::tie(skill.CostNum, skill.DamageRange, skill.ViewNum, skill.DamageRadius, skill.OriginSkillCostType),
            std::make_tuple(9.0f, "24", 33.0f, 35.0f, 43));
  Shop shop;
  check(TypeOf<Shop>(), &shop, 26);
  EXPECT_EQ(shop.BuyNum1, 26);
  FightBaseData base;
  check(TypeOf<FightBaseData>(), &base, 43);
  EXPECT_EQ(base.AllKillEnemy, "20");
  WeekendBattle battle;
  check(TypeOf<WeekendBattle>(), &battle, 23);
  EXPECT_EQ(std::tie(battle.min_num, battle.camp_info), std::make_tuple(20, "22"));
}

// Init reads Effect, Skills and RCAction according to Subtype1, so the kind has to be set before
// it runs.
Item MadeItem(int kind, std::string effect, std::string skills = {}, std::string action = {}) {
  Item item;
  item.Subtype1 = kind;
  item.Effect = std::move(effect);
  item.Skills = std::move(skills);
  item.RCAction = std::move(action);
  item.Init();
  return item;
}

TEST(Tables, ItemsUnpackTheirTexts) {
  // For kind 120 the share of 0.3 becomes 30 percent and the number after the comma goes to
  // AdditionParam. Kind 202 takes its 50 as it stands.
  EXPECT_EQ(MadeItem(120, "1;0.3,500").Addition, 30);
  EXPECT_EQ(MadeItem(120, "1;0.3,500").AdditionParam, 500);
  EXPECT_EQ(MadeItem(202, "3;50，10").Addition, 50);
  EXPECT_EQ(MadeItem(103, "1；2003").FuncParam, 2003);
  EXPECT_EQ(MadeItem(205, "1;5,0").RescueTime, 5);
  // Skills come with or without a leading number. The second one goes to SkillID3 and the third to
  // SkillID2, which is why the array below lists them in that order.
  for (const char* skills : {"1,100;2,200;3,300;4,400", "100;200;300;400"}) {
    const Item weapon = MadeItem(101, "", skills);
    EXPECT_THAT((std::array{weapon.SkillID1, weapon.SkillID3, weapon.SkillID2, weapon.SkillID4}),
                ElementsAre(100, 200, 300, 400));
  }
  // Commas divide the moves. A colon leads to a move's effects, which are divided by #, so "run"
  // has 11 and 12 and "wave" has none.
  const Item dance = MadeItem(109, "", "", "0;run:11#12,wave");
  ASSERT_EQ(dance.JHNameEffs.size(), 2u);
  EXPECT_THAT(dance.JHNameEffs[0].JHEffs, ElementsAre(11, 12));
  EXPECT_EQ(dance.JHNameEffs[1].JHName, "wave");
  EXPECT_THROW(MadeItem(101, "", "1,100;2,200;"), CellFault);
  EXPECT_THROW(MadeItem(103, "5"), CellFault);
}

TEST(Tables, RewardsByTheSexOfTheRole) {
  using List = std::vector<RewardShowData>;
  // The part before the first # is the man's and the next the woman's. A third part is dropped
  // unless moreForWoman adds it to hers. The lenient form takes full-width signs, drops "2002,2"
  // for its missing third number, and gives the woman the man's list if she has none.
  const struct {
    const char* text;
    RewardForm form;
    List man, woman;
  } cases[] = {
      {"2001,1,0;2002,5,7", {}, {{2001, 1, 0}, {2002, 5, 7}}, {}},
      {"2001,1,0#2002,1,0#2003,1,0", {}, {{2001, 1, 0}}, {{2002, 1, 0}}},
      {"2001,1,0#2002,1,0#2003,1,0", {.moreForWoman = true}, {{2001, 1, 0}}, {{2002, 1, 0}, {2003, 1, 0}}},
      {"2001，1，0；2002,2", {.lenient = true}, {{2001, 1, 0}}, {{2001, 1, 0}}},
      {"", {.lenient = true}, {}, {}},
  };
  for (const auto& [text, form, man, woman] : cases) {
    const SexRewards rewards = ReadRewards({"reward", text}, form);
    EXPECT_EQ(rewards.man, man) << text;
    EXPECT_EQ(rewards.woman, woman) << text;
  }
  EXPECT_THROW(ReadRewards({"reward", "2001,1,0"}, {.needsBoth = true}), CellFault);

  // Here semicolons divide first and # only within an entry. 3001 is for both, and of the second
  // entry the 2 picks the part after the #, 2002.
  RewardData each("3001,5,0;2001,1,7#2002,1,7");
  each.SetRewardList(2);
  EXPECT_THAT(each.mData, ElementsAre(RewardStruct{3001, 5, 0}, RewardStruct{2002, 1, 7}));
  each.mReward = "2001,1,7;";
  EXPECT_THROW(each.SetRewardList(1), CellFault);
  // The old list is gone and the entry read before the fault is there, so after a throw mData
  // holds a partial result.
  EXPECT_THAT(each.mData, ElementsAre(RewardStruct{2001, 1, 7}));
}

TEST(Tables, TheSafeZonesPhasesLeaveNoGap) {
  // Times are seconds after the start, which Init gets in milliseconds: 60 becomes 1000 + 60000 =
  // 61000. Each circle gives a phase of kind 1 and one of kind 2, and each phase begins where the
  // last one ended, so the second circle starts at 121000. The second number of a centre is its z.
  DtsNarrowTimeData plan;
  plan.CenterPoint = "10,20;30,40";
  plan.CircleRadius = "300;100";
  plan.StartTime = "60,120;180,240";
  plan.BombingTime = "90";
  plan.BombingPoint = "5,6";
  plan.Init(1000);
  EXPECT_THAT(plan.DtsNarrowList, ElementsAre(DtsNarrowTime{1, 1000, 61000, {10, 0, 20}, 300},
                                              DtsNarrowTime{2, 61000, 121000, {10, 0, 20}, 300},
                                              DtsNarrowTime{1, 121000, 181000, {30, 0, 40}, 100},
                                              DtsNarrowTime{2, 181000, 241000, {30, 0, 40}, 100}));
  EXPECT_THAT(plan.DtsBombTimeList, ElementsAre(91000));
}

TEST(Tables, BoxesOfTheIslandsHoldTheirItems) {
  DTSMapItemData box;
  // Each item needs three numbers. The middle entry has two and is left out, while the same id
  // with all three counts.
  TableUtil::ParseData(TypeOf<DTSMapItemData>(), &box, "12|3|1|105.5,20,-33.25|5001,2,100;6001,1;6001,1,50|0");
  box.Init();
  EXPECT_EQ(box.MapPosition, Vec3(105.5f, 20, -33.25f));
  EXPECT_THAT(box.ItemIdList, ElementsAre(DTSItemData{5001, 2, 100}, DTSItemData{6001, 1, 50}));
}

// The tables of a small bundle, to change in tests.
class Loading : public testing::Test {
 protected:
  void SetUp() override {
    // Every known table gets a text, so that none is missing unless a test erases it.
    for (const auto& [name, columns] : DataTables::All()) texts[std::string(name)] = "";
    texts["tb_fight_base"] =
        "1|5;4.5；6;3;2;8|100|100||1;2;3;4;5;6|200|200|25|0|-10;-20|5;10|5|100\n2|1;1;1;1;1;1|50|100||1;2;3;4;5;6|200|"
        "200|25|0|-10;-20|5;10|5|100";
    texts["BuffMatrix"] = "1|2\n3|4|9";
    SetLogListener([](LogLevel, std::string_view) {});
  }
  // The listener is global and would go on swallowing the log in later tests.
  void TearDown() override { SetLogListener({}); }
  DataTables::Source Source() {
    // A name that isn't in the map gives no value, which is how a missing table looks to the
    // loader. The lambda refers to the fixture and must not outlive it.
    return [this](std::string_view name) -> std::optional<std::string> {
      const auto found = texts.find(std::string(name));
      return found == texts.end() ? std::nullopt : std::optional(found->second);
    };
  }
  std::map<std::string, std::string> texts;
};

TEST_F(Loading, FillsEveryTable) {
  texts["tb_item"] = "5|帽子||||||1|102\n5|again";
  texts["tb_emboitement"] = "8|5";
  texts["tb_level_map"] = "1|3\n2|1\n3|3";
  texts["tb_reward"] = "7|1\n7|2";
  texts.erase("DTSBombardment");
  EXPECT_FALSE(DataTables::Load(Source()));
  EXPECT_EQ(GameCache::Items.size(), 1u);
  EXPECT_EQ(GameCache::Items[5].Name, "帽子") << "the first one counts";
  EXPECT_EQ(GameCache::Emboitements[8].Hat, 5);
  EXPECT_EQ(GameCache::LevelMapDataList.begin()->key, 3);
  EXPECT_EQ(GameCache::LevelMapDataList.Find(3)->size(), 2u);
  EXPECT_EQ(GameCache::Reward.size(), 2u);
  EXPECT_EQ(GameCache::functionOpenDataList.size(), 15u);
  // The 8 is the last number in the first row's list. The second row has a 1 there and is not the
  // one used.
  EXPECT_EQ(GameCache::FightBaseData->MoyuYouFangMoveSp, 8);
  EXPECT_EQ(GameCache::GetTwoBuffRelationship(2, 1), BuffRelationship::互斥);
  EXPECT_EQ(GameCache::GetTwoBuffRelationship(9, 1), BuffRelationship::共存);
}

// Load gives back one fault, the x among the numbers of tb_guildjob, and Tips stays empty although
// its text is fine. Check goes through all the tables and also finds the skill id that comes
// twice, which for skills is a fault and not just passed over.
TEST_F(Loading, AFaultNamesItsPlaceAndEndsTheLoad) {
  texts["tb_skill"] = "1|a\n1|b";
  texts["tips"] = "1|hint";
  texts["tb_guildjob"] = "1|长|1|1;x";
  const auto fault = DataTables::Load(Source());
  ASSERT_TRUE(fault);
  EXPECT_EQ(fault->asset, "tb_guildjob");
  EXPECT_EQ(fault->line, 1);
  EXPECT_THAT(fault->what, testing::HasSubstr("Ability"));
  EXPECT_TRUE(GameCache::Tips.empty());
  EXPECT_EQ(DataTables::Check(Source()).size(), 2u) << "all faults for who mends them";
}

TEST_F(Loading, PatchesBringFurtherTables) {
  EXPECT_TRUE(DataTables::FillSpare("smashShops", "1\n2"));
  EXPECT_EQ(GameCache::smashShops.size(), 2u);
  // A repeated id makes FillSpare refuse the text, unlike DTSFightBaseData below, which is a
  // single record and takes only its first row.
  EXPECT_FALSE(DataTables::FillSpare("smashShops", "1\n1"));
  EXPECT_FALSE(DataTables::FillSpare("Innat", ""));
  EXPECT_TRUE(DataTables::FillSpare("DTSFightBaseData", "7|5.5\n8|6"));
  EXPECT_EQ(GameCache::DTSFightBaseData->ZhongliMoveSp, 5.5f) << "the first row counts";
}

TEST_F(Loading, BuffsHaveIdsThatTravel) {
  texts["tb_buff"] = "32767|a\n32768|b";
  const auto fault = DataTables::Load(Source());
  ASSERT_TRUE(fault);
  EXPECT_EQ(fault->line, 2);
}

}  // namespace
