// Progress of tasks, ways to other screens, belongings, skills and items of a battle royale.
#include "ui/UITool.h"

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SystemTime.h"
#include "data/ActivityRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/net/game_link.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/ChickUpProtocol.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/skills/BaseSkill.h"
#include "lobby/FightGameList.h"
#include "tests/Fixture.h"
#include "ui/CharacterModel.h"
#include "ui/GameCacheTool.h"
#include "ui/Screens.h"
#include "ui/UIFollow.h"

namespace {

// Shared by the tests of this file, so a test that checks it clears it first. Each entry is the
// screen's name and its argument, as "XufeiUI 31".
std::vector<std::string> opened;
// With the name as a template argument each screen gets a plain function of its own.
template <const char* Name>
void Note(int argument) {
  opened.push_back(Format("{} {}", std::string_view(Name), argument));
}
// Arrays rather than literals, because a string literal can't be a template argument.
constexpr char Draw[] = "LuckyDrawUI", Camp[] = "CampMatchMainUI", Recharge[] = "RechargeUI", Renew[] = "XufeiUI";

class UIToolTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    // These objects end with SetUp, but the tests rely on what they registered: screens opened
    // later still land in Note.
    const Screens::Is draw(Draw, Note<Draw>), camp(Camp, Note<Camp>), recharge(Recharge, Note<Recharge>),
        renew(Renew, Note<Renew>);
    // A new user for each test, so that belongings and counters of an earlier one don't count.
    // Role 12, level 9 and sex 1 are values that the tests below expect back.
    GameCache::GameUserInfo = Own<Role>::Make();
    Me().roleId = 12;
    Me().roleInfo = Own<RoleInfo>::Make();
    Me().roleSocial = Own<RoleSocial>::Make();
    Me().roleInfo->level = 9;
    Me().roleInfo->sex = 1;
  }
  static Role& Me() { return *GameCache::GameUserInfo; }
  // `expires` is in seconds of the clock that SystemTime reads. What is given with 0 counts as
  // held: the payment test can pay with it.
  static void Give(int id, int num, int64_t expires = 0) {
    RoleItem item;
    item.itemId = id;
    item.num = num;
    item.expiretime = expires;
    Me().roleItemList.push_back(item);
  }
};

TEST_F(UIToolTest, ProgressComesFromTheCounters) {
  GameCache::Items.Add({.ID = 31, .Type = 1, .Subtype1 = 103});
  Give(31, 1);
  Give(31, 1, 1);
  Give(70002, 4);
  Me().roleSocial->buy = 125;
  struct Case {
    // `condition` is the text under test. `counter` is stored in the role's configuration under
    // `key`; with an empty key nothing is stored.
    const char *condition, *key, *counter;
    int now, aim;
  };
  // The first number is the kind and decides how the rest is read. "10,5,20" adds the entries of 3
  // and 4, 2 + 5 = 7, and not that of 5. For kind 10 the -1 is an entry like others and gives 5,
  // while for kind 76 it stands for any weapon: 2 + 4 = 6, without the 8 of mode 4.
  const Case cases[] = {
      {"10,5,20", "modelNum", "3,2;4,5;5,9;1,4", 7, 20},  // the brawl's two styles
      {"10,1,20", "modelNum", "3,2;4,5;5,9;1,4", 4, 20},
      {"10,-1,20", "modelNum", "3,2;-1,5;1,3", 5, 20},
      {"11，1001，3", "mapNum", "1001,2;1001,6", 2, 3},
      {"11,01001,3", "mapNum", "1001,2", 0, 3},
      {"1,70002,9", "props", "70002,3;70002;70002,5", 5, 9},
      {"1,70002,9", "", "", 4, 9},
      {"2,15", "", "", 9, 15},
      {"76,3,-1,5", "modelWeaponMvp", "3,10101,2;3,10102,4;4,10101,8", 6, 5},
      {"76,3,10102,5", "modelWeaponMvp", "3,10101,2;3,10102,4", 4, 5},
      {"69,3,2", "killRank", "3,21,4", 4, 2},
      {"66,5,1", "dayTaskNum", "15,1;5,3", 3, 1},
      {"30,2", "", "", 1, 2},
      {"23,10", "warOrder", "1,2,8", 1, 1},
      {"23,10", "warOrder", "1,2,11", 0, 1},
      {"48,100", "", "", 12, 100},
      {"63,1,-1,-1,-1,7", "shopBuy", "31,2;99,5", 2, 7},
      {"79,50,2;7", "friendIntimacy", "1,50;2,49;3,80", 2, 7},
      {"81,30", "a81", "17", 17, 30},
      {"80,1,9,4", "", "", 0, 9},
      {"4", "share", "2", 2, 4},
      {"99", "", "", 0, 1},
      {"", "", "", 0, 1},
  };
  for (const auto& [condition, key, counter, now, aim] : cases) {
    // Emptied for each case. "1,70002,9" shows why: with "props" it takes 5, the last complete
    // entry, and without it falls back on the 4 pieces given above.
    Me().roleConfig = Json::Of({});
    if (*key) Me().roleConfig.Set(key, counter);
    // Full-width commas separate like plain ones, and of two entries for map 1001 the first
    // counts. "01001" is compared as text and finds nothing. Kind 48 gives a tenth of `buy`, 125
    // cut down to 12. Kind 63 leaves out 99, which is no known item. Kind 79 counts friends from
    // 50 on: those with 50 and 80, not 49.
    EXPECT_EQ(UITool::GetConditionCurNum(condition, 1), now) << condition;
    // The aim is mostly the last number, also behind a semicolon as in "79,50,2;7". Kind 23 is a
    // yes or no with aim 1: 8 is within 10 and 11 is not. Unknown and empty conditions give 0 of
    // 1, so the aim is never 0 here.
    EXPECT_EQ(UITool::GetConditionTargetNum(condition), aim) << condition;
  }
  // No "share" is in the role's configuration at this point, so the 3 can come just from event 10.
  Me().CommonActivityDataList[10].canDraw = R"({"share":3})";
  EXPECT_EQ(UITool::GetConditionCurNum("4,9", 10), 3) << "an event counts for itself";
  // Number 1003 leads to event 3. There the condition's second number, 7, picks the entry "7,6".
  Me().CommonActivityDataList[3].canDraw = "4,2;7,6";
  EXPECT_EQ(UITool::GetConditionCurNum("57,7,0,0,0,20", 1003), 6);
}

TEST_F(UIToolTest, AchievementsAreShownAndTaken) {
  AchieveBase achievement;
  achievement.ID = 12;
  achievement.Condition = "5,100,3";
  achievement.Desc = "活跃度达到{1}共{0}次";
  // The places are filled out of order: {0} is the aim 3, the last number, and {1} is the 100
  // before it.
  EXPECT_EQ(UITool::GetAchieveConditionTargetDecs(achievement)[2], "活跃度达到100共3次");
  // "112,1" contains "12,1", so a plain search of the text would take achievement 12 for
  // collected.
  Me().roleAchive.Set("aCompleteInfo", "112,1;12,0");
  EXPECT_FALSE(UITool::GetAchieveIsHasGet(achievement));
  Me().roleAchive.Set("aCompleteInfo", "112,1;12,1");
  EXPECT_TRUE(UITool::GetAchieveIsHasGet(achievement));
}

TEST_F(UIToolTest, LinksLeadToScreens) {
  MakeInterface();
  for (const int function : {3, 11, 17, 24}) GameCache::functionOpenDataList.Add({.FuncType = function});
  opened.clear();
  EXPECT_TRUE(UITool::GetGotoByFunctionType(FunctionType(11), "71009"));
  // "x" is no number, so the draw opens with 70002 instead.
  EXPECT_TRUE(UITool::GetGotoByFunctionType(FunctionType(11), "x"));
  // 999 isn't in the list above. It still answers true, and `opened` shows that no screen came.
  EXPECT_TRUE(UITool::GetGotoByFunctionType(FunctionType(999)));
  EXPECT_FALSE(UITool::GetGotoByFunctionType(FunctionType(17))) << "no camp battle now";
  Me().anumber = 3;
  Me().astate = 2;
  // With these values the same call that was refused above opens the camp's screen.
  Me().CommonActivityDataList[2].canDraw = "1,5";
  EXPECT_TRUE(UITool::GetGotoByFunctionType(FunctionType(17)));
  Item diamond;
  diamond.ID = 2;
  EXPECT_FALSE(UITool::GetGoto(diamond));
  EXPECT_EQ(UITool::GetAchieveConditionGoto("38,1"), 11);
  EXPECT_EQ(UITool::GetAchieveConditionGoto("82,1"), -1);
  EXPECT_EQ(UITool::GetAchieveConditionGoto("7,1"), -1);
  // The first "RechargeUI 0" comes from the diamond, although GetGoto answers false. One of the
  // two calls that gave -1 opened the second, so -1 doesn't mean that nothing was opened.
  EXPECT_THAT(opened, testing::ElementsAre("LuckyDrawUI 71009", "LuckyDrawUI 70002", "CampMatchMainUI 0",
                                           "RechargeUI 0", "LuckyDrawUI 70002", "RechargeUI 0"));
}

TEST_F(UIToolTest, WhoCantPayIsStopped) {
  MakeInterface();
  constexpr int Money = static_cast<int>(TbItemType::货币), Thing = static_cast<int>(TbItemType::道具);
  for (const auto& [id, type] : {std::pair(1, Money), {2, Money}, {5, Money}, {31, Thing}, {32, Thing}})
    GameCache::Items.Add({.ID = id, .Type = type});
  // Money is kept in three places: item 1 is `copper`, item 2 is `diamond`, and others are in the
  // JSON text `rs` under "rs" and their number. Things are counted among the belongings.
  Me().roleSocial->copper = 100;
  Me().roleSocial->diamond = 20;
  Me().roleSocial->rs = R"({"rs5":30})";
  Give(31, 4);
  // Having exactly the price is enough. Thing 32 isn't among the belongings at all, and such a
  // cost doesn't stop anyone here, while 31 does when 4 are held and 5 are asked.
  for (const char* const cost : {"1;100", "2;20", "5;30", "31;4", "32;9"})
    EXPECT_TRUE(GameCacheTool::CheckResource(cost)) << cost;
  for (const char* const cost : {"1;101", "2;21", "5;31", "31;5"})
    EXPECT_FALSE(GameCacheTool::CheckResource(cost)) << cost;
}

TEST_F(UIToolTest, BelongingsAndPrices) {
  GameCache::Items.Add({.ID = 90, .Subtype1 = 106, .Emboitement = 3});
  GameCache::Emboitements.Add({.ID = 3, .Hat = 400});
  // Item 90 belongs to set 3, whose hat 400 takes the place of 61 in the second slot; 90 itself
  // stays in the seventh. Kind 999 and the broken "x" are left out.
  EXPECT_THAT(UITool::GetCharacterEquipList("101,7;102,61;106,90;999,1;x"),
              testing::ElementsAre(7, 400, 0, 0, 0, 0, 90, 0));
  // Of "31:32" the part before the colon counts, and the empty piece behind the last semicolon is
  // dropped.
  EXPECT_THAT(UITool::GetGradeRewardIds("12;31:32;"), testing::ElementsAre(12, 31));
  Me().roleSocial->copper = 100;
  EXPECT_TRUE(UITool::CheckCostEnough(1, "100"));
  // The fraction must not be cut off, or 100 copper would do.
  EXPECT_FALSE(UITool::CheckCostEnough(1, "100.5"));
  EXPECT_FALSE(UITool::CheckCostEnough(31, "1"));
  constexpr int Contribution = 999999;
  GameCache::Items.Add({.ID = Contribution, .Type = static_cast<int>(TbItemType::货币)});
  Me().roleSocial->rs = R"({"rs999999":30})";
  EXPECT_TRUE(UITool::CheckCostEnough(Contribution, "30"));
  EXPECT_FALSE(UITool::CheckCostEnough(Contribution, "31"));
  EXPECT_TRUE(GameCacheTool::isLegalNumber("ABC-中文"));
  EXPECT_FALSE(GameCacheTool::isLegalNumber("a b"));

  // Role 12 is not role 112.
  std::string text = UITool::SetDayModelIDandIson("112:0;", 12, false);
  // Added at the end, since "112:" must not be taken for "12:". The flag is stored turned round:
  // false is 1 and true is 0.
  EXPECT_EQ(text, "112:0;12:1;");
  EXPECT_FALSE(UITool::GetDayModelIDandIson(text));
  // Now role 12 has an entry, which is changed where it stands and not added a second time.
  text = UITool::SetDayModelIDandIson(text, 12, true);
  EXPECT_EQ(text, "112:0;12:0;");
  EXPECT_TRUE(UITool::GetDayModelIDandIson(text));

  GameCache::Items.Add({.ID = 31, .renewtype = 1});
  // One piece ended five seconds ago and one runs for 500 more. Exactly one offer to renew may
  // come. Both times hang on the current clock, so the test doesn't age.
  Give(31, 1, SystemTime::syncTimeSecond() - 5);
  Give(31, 1, SystemTime::syncTimeSecond() + 500);
  opened.clear();
  UITool::CheckRenewTishi();
  EXPECT_THAT(opened, testing::ElementsAre("XufeiUI 31"));
}

// Remembers the fighter that SetAction was called with, so that a test can tell whether the new
// skill was handed its owner.
struct Grenade : BaseSkill {
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override { owner = &fighter; }
  PlayerControllerManager* owner = nullptr;
};

TEST_F(UIToolTest, SkillsGoWhereTheirKindBelongs) {
  // Both names make a Grenade here; the static cast further down depends on that for
  // "GrenadeSkill".
  const BaseSkill::Is<Grenade> grenade("GrenadeSkill"), charged("XuliSkill");
  GameCache::BaseSkills.Add({.ID = 1, .SkillEnum = 2});
  GameCache::BaseSkills.Add({.ID = 2, .SkillEnum = 2});
  GameCache::BaseSkills.Add({.ID = 3, .SkillEnum = 21, .CostType = 12});
  GameCache::BaseSkills.Add({.ID = 4, .SkillEnum = 74});
  PlayerControllerManager& fighter = *SceneObject::Make("fighter")->Add<PlayerControllerManager>();
  UITool::SetSkillInfo(fighter, 1, 2);
  // Two skills given in one call become one attack skill with two sets of data.
  EXPECT_EQ(fighter.attackSkill->Data.ID, 1);
  EXPECT_EQ(fighter.attackSkill->Data2.ID, 2);
  UITool::SetSkillInfo(fighter, 3);
  EXPECT_EQ(std::static_pointer_cast<Grenade>(fighter.grenadeSkill)->owner, &fighter);
  // The cost type is noted in the fighter's own copy. The shared table row has to stay as it was,
  // or the next fighter would start with a changed skill.
  EXPECT_EQ(fighter.grenadeSkill->Data.OriginSkillCostType, 12);
  EXPECT_EQ(GameCache::BaseSkills[3].OriginSkillCostType, 0) << "another fighter's skill begins anew";
  // No row has the number 99, and the call has to come back without one. Skill 4 then replaces the
  // attack skill that was set first.
  UITool::SetSkillInfo(fighter, 99);
  UITool::SetSkillInfo(fighter, 4);
  EXPECT_EQ(fighter.attackSkill->Data.ID, 4) << "an unknown kind is a plain weapon";
  TakeLog();
}

TEST_F(UIToolTest, RoyaleItemsTakeEachOthersPlace) {
  GameCache::Items.Add({.ID = 601, .Type = 1, .Subtype1 = 601});
  GameCache::Items.Add({.ID = 101, .Type = 1, .Subtype1 = 101});
  const auto seat = std::make_shared<RoomUserInfo>();
  seat->gid = 12;
  // Seat 3 is the same number as the key of DTSAllPlayerEquip and the holder in the cases below.
  seat->SetLoc(3);
  GameCache::RoomInfo->RoomUserList = GameCache::RoomInfo->FightRoomUserList = {seat};
  struct Piece {
    // `index` names one piece on the map, `item` its kind, and `worn` is 1 or 0.
    int index, item, worn;
  };
  struct Case {
    const char* what;
    std::vector<Piece> bag;
    int index;
    uint8_t holder;
    std::string expected;  // index, holder, equiped
  };
  // Holder 3 is the own seat, and 253 stands for a piece that lies dropped. In the first case
  // piece 2 goes to seat 3 and is put on, "2 3 1", and then piece 1 of the same kind is dropped,
  // "1 253 0". In the third the worn piece 1 is dropped, so piece 2 is put on in its place. The
  // order of the changes counts.
  const Case cases[] = {
      {"a helmet takes the place of the worn one", {{1, 601, 1}, {2, 601, 0}}, 2, 3, "2 3 1;1 253 0;"},
      {"the only one of its kind", {{2, 601, 0}}, 2, 3, "2 3 1;"},
      {"a worn one that is dropped has a follower", {{1, 601, 1}, {2, 601, 0}}, 1, 253, "1 253 0;2 3 1;"},
      {"one that was not worn has none", {{1, 601, 1}, {2, 601, 0}}, 2, 253, "2 253 0;"},
      {"a thrown grenade", {}, 9, 0, "9 0 1;"},
  };
  for (const auto& [what, bag, index, holder, expected] : cases) {
    // The cache and both item lists outlive a case, so they are emptied, or changes of the one
    // before would be compared too.
    ChickUpProtocol::DtsChangeItemCache.clear();
    GameCache::DTSItemList.clear();
    auto& own = Me().DTSAllPlayerEquip[3];
    own.clear();
    for (const auto& [piece, item, worn] : bag) {
      // The bag and the map's list describe the same pieces and have to agree on which is worn.
      own.push_back({.ID = piece, .EquipID = item, .IsEquip = worn});
      DTSItem& onMap = GameCache::DTSItemList[static_cast<int16_t>(piece)];
      onMap.ItemId = item;
      onMap.Equiped = worn == 1;
    }
    UITool::DtsChangeItemData(static_cast<int16_t>(index), holder, true, true);
    std::string changes;
    for (const DTSItem& change : ChickUpProtocol::DtsChangeItemCache)
      changes += Format("{} {} {};", change.Index, change.Holder, static_cast<int>(change.Equiped));
    EXPECT_EQ(changes, expected) << what;
  }
}

// Notes what it is told.
class Robot : public RobotBehaviorManager {
 public:
  bool HasAIController() const override { return true; }
  void OnChangeOwnerOfRobot() override { told += "mine "; }
  void OnInit() override {}
  void InitAndBegin() override { told += "begin "; }
  void DisableBehaviorTree() override { told += "stop "; }
  std::string told;
};

TEST_F(UIToolTest, ChatKeepsTheLastHundredLines) {
  // 101 lines and the two below make 103. The last 100 stay, so "0" to "2" fall out and "3" is in
  // front. The second list gets just the 101 plain lines and loses "0".
  for (int i = 0; i < 101; ++i) GameCache::UpdateChatList({.content = std::to_string(i)});
  GameCache::UpdateChatList({.content = "come", .grid = 7});
  GameCache::UpdateChatList({.isVoiceType = true});
  EXPECT_EQ(GameCache::ChatList.front().content, "3");
  EXPECT_EQ(GameCache::ChatList2.front().content, "1");
  EXPECT_EQ(GameCache::ChatList2.back().content, "100") << "neither invitations nor voices float over the screen";
  EXPECT_EQ(GameCache::voiceChatList.size(), 1u);
}

// Holds the answers to requested portraits, so that the test can give them in an order of its own.
std::vector<CharacterModel::Ready> models;

TEST_F(UIToolTest, ALatePortraitDoesNotReplaceANewerOne) {
  LiveForEver::Make();
  CharacterModel::maker = [](const Tracked&, const CharacterLook&, CharacterModel::Ready ready) {
    models.push_back(std::move(ready));
  };
  const Ref<Image> row = SceneObject::Make("row")->Add<Image>();
  UITool::DrawHead(row, CharacterLook{.sex = 1});
  UITool::DrawHead(row, CharacterLook{.sex = 2});
  ASSERT_EQ(models.size(), 2u);
  // The later request is answered first. When the answer to the earlier one comes, the row has
  // moved on and must keep its picture.
  models[1](SceneObject::Make("second"));
  const auto shown = row->sprite;
  EXPECT_TRUE(shown);
  models[0](SceneObject::Make("first"));
  EXPECT_EQ(row->sprite, shown);
}

TEST_F(UIToolTest, NamesOverPeopleStandApart) {
  MakeInterface();
  const Ref<SceneObject> eye = SceneObject::Make("Eye");
  eye->SetTag("MainCamera");
  eye->Add<Camera>();
  const Ref<SceneObject> names = SceneObject::Make("Names", GameCache::UIParent);
  names->Add<Rect>()->Fill();
  names->Add<NamesApart>();
  const auto add = [&](const char* name, Vec3 place) {
    const Ref<SceneObject> node = SceneObject::Make(name, names);
    node->Add<Rect>()->SetWidth(200);
    node->Add<Text>()->Set(name);
    node->Add<UIFollow>()->target = SceneObject::Make(name);
    node->Get<UIFollow>()->target->SetPosition(place);
    return node;
  };
  // Seen from the eye at the origin, the first two are almost in one line, so their names would
  // overlap. The third is behind the eye, and the last is 4 to the side at a distance of 6, where
  // nothing is in its way.
  const Ref<SceneObject> far = add("港口九号", {0.2f, 0, 12}), near = add("贝壳收藏家", {0, 0, 6}),
                         behind = add("老船长", {0, 0, -6}), beside = add("镇长", {4, 0, 6});
  RunSeconds(2);
  EXPECT_NEAR(near->Position().y, 0, 1);
  // The nearer name keeps its place, and the farther one is lifted by more than the height of a
  // line.
  EXPECT_GT(far->Position().y, near->Position().y + near->Get<Text>()->size);
  EXPECT_NEAR(beside->Position().y, 0, 1);
  EXPECT_GT(behind->Position().x, Interface::Size().x) << "out of sight";
}

TEST_F(UIToolTest, RobotsChangeHands) {
  MapAction::gGammeScenesStat = GammeScenesStat::战斗;
  const auto seat = std::make_shared<RoomUserInfo>();
  seat->gid = -3;
  GameCache::RoomInfo->RoomUserList = {seat};
  const Ref<SceneObject> object = SceneObject::Make("robot");
  const Ref<PlayerControllerManager> fighter = object->Add<PlayerControllerManager>();
  const Ref<Robot> robot = object->Add<Robot>();
  fighter->robotBehaviorManager = robot;
  seat->pcm = fighter;
  // Each text gives a role and its robots, with # between roles. The first hands robot -3 to role
  // 12, the own one: "mine begin". The second changes nothing, and the third gives the robot to
  // role 9: "stop". The broken fourth is passed over, and the last brings the robot back: "mine
  // begin" again.
  for (const char* const text : {"12:-3,-4", "12：-3", "7:-5#9:-3", "x#12", "12:-3"}) {
    GameObject message;
    GameCache::ExtractRoomUserInfoList(message.Put("robot", std::string(text)));
  }
  EXPECT_EQ(robot->told, "mine begin stop mine begin ");
  TakeLog();
}

}  // namespace
