// A battle royale without a fight server: from the choice of a place to the settlement.
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/DtsRows.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "engine/device/device.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/royale/DTSMapItemManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DTSTransferController.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsAirdropManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"
#include "modes/royale/Landings.h"
#include "modes/royale/ServedRoyale.h"
#include "modes/royale/ui/DTSFightBagUI.h"
#include "modes/royale/ui/DTSMapListUI.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "modes/royale/ui/EquipBagUI.h"
#include "modes/royale/ui/FightUIBombTypeManager.h"
#include "tests/fight/FightFixture.h"

namespace {

// Four teams of four; the player leads the first.
class RoyaleTest : public FightPictures {
 protected:
  // Once all stands in its place.
  void Picture(const char* name) {
    RunFrames(3);
    Shoot(name);
  }
};

// Announced for a minute, then it shrinks for half of one.
TEST(ZoneTest, IsWhereThePlanHasIt) {
  // Rows of type 1 announce a circle and rows of type 2 shrink to it, so the latter need no place
  // or range of their own. The plan counts in milliseconds, ZoneAt in seconds.
  const std::vector<DtsNarrowTime> plan{
      {.type = 1, .startTime = 0, .endTime = 60000, .postion = {40, 0, 0}, .range = 100},
      {.type = 2, .startTime = 60000, .endTime = 90000},
      {.type = 1, .startTime = 90000, .endTime = 120000, .postion = {40, 0, 30}, .range = 20},
      {.type = 2, .startTime = 120000, .endTime = 130000}};
  // At 75 seconds half of the shrinking from 60 to 90 is done: the radius is midway between 1000
  // and 100, which is 550, x is midway between 0 and 40, and 15 seconds are left. At exactly 90
  // the next row already holds. A shrinking counts from its beginning, and after the last row the
  // circle stays as it is with nothing left to wait for.
  const struct {
    float seconds, radius, x, left;
    int shrinks;
  } cases[] = {{0, 1000, 0, 60, 0},  {59, 1000, 0, 1, 0}, {75, 550, 20, 15, 1},
               {90, 100, 40, 30, 1}, {125, 60, 40, 5, 2}, {500, 20, 40, 0, 2}};
  for (const auto& [seconds, radius, x, left, shrinks] : cases) {
    const Zone zone = ZoneAt(plan, seconds);
    EXPECT_NEAR(zone.now.radius, radius, 0.01f) << seconds;
    EXPECT_NEAR(zone.now.centre.x, x, 0.01f) << seconds;
    EXPECT_NEAR(zone.left, left, 0.01f) << seconds;
    EXPECT_EQ(zone.NarrowSafetyRangeNum, shrinks) << seconds;
  }
}

// Captains of robots land where one can walk away from, far from each other and from where a player wants to.
TEST_F(RoyaleTest, RobotsLandDryAndApart) {
  constexpr int Fights = 30, Sea = -1;
  constexpr float Apart = 40;
  MakeIsland(12, 1, 3);
  Enter();
  RoomInfo& room = *GameCache::RoomInfo;
  // The room's own grid is the loop variable, so each of the thirty choices is made under another
  // one.
  for (room.grid = 1; room.grid <= Fights; ++room.grid) {
    // Marks are reset on every pass: people count as having chosen their place, robots as still to
    // be given one.
    for (const RoomInfo::Seat& captain : room.DtsCaptainUsers) captain->isSignPoint = !captain->isRobot;
    room.GetSelfInfo()->SceneFlyPoint = {-39, 0, -50};
    Landings::Choose();
    for (const RoomInfo::Seat& one : room.DtsCaptainUsers) {
      // The ray starts 100 above the chosen place and reaches 100 below it, so it finds the ground
      // whether that is higher or lower than the point.
      const Hit ground = Physics::Ray(one->SceneFlyPoint + Up * 100.0f, -Up, 200);
      EXPECT_GT(ground.point.y, Sea) << room.grid;
      for (const RoomInfo::Seat& other : room.DtsCaptainUsers)
        if (other != one) EXPECT_GT(glm::distance(one->SceneFlyPoint, other->SceneFlyPoint), Apart) << room.grid;
    }
  }

  // The sea hurts, and gives back whom it can.
  HpUtil& hp = *Player().PlayerInfo->Hp;
  for (const bool isWell : {true, false}) {
    Player().mCharactrerController->Teleport({0, 0, -230});
    RunSeconds(2);
    EXPECT_EQ(room.GetSelfInfo()->HpDieState == DieState::未死亡, isWell);
    if (isWell) EXPECT_GT(Player().Position().y, Sea);
    // Prepares the second pass. With full health he comes back to land within the two seconds;
    // with 20 left the same stay kills him.
    hp.SetCur(20);
  }
}

// Instead of passing by, also after they had to run from the poison.
TEST_F(RoyaleTest, RobotsGoForWhoIsAbout) {
  constexpr float Apart = 10;  // metres
  MakeIsland(6, 1, 1);
  Enter();
  PlayerControllerManager& hunter = *GameCache::RoomInfo->FightRoomUserList[3]->pcm;
  // The agent may not exist yet and is enabled only later, so both are asked each time.
  ASSERT_TRUE(RunUntil([&] { return hunter.Get<NavAgent>() && hunter.Get<NavAgent>()->Enabled(); }, 20));
  float& clock = Fight::Now()->ServerMSGClockTime;
  // Turning the clock forward shrinks the zone without waiting, so the place at x -170 lies in the
  // poison. The old time is kept and put back below, or the poison would also disturb the meeting
  // on the plaza.
  const float begin = std::exchange(clock, 300);  // the zone is small
  hunter.Get<NavAgent>()->Warp(*Nav::Sample({-170, 0, 0}, 20));
  ASSERT_TRUE(RunUntil([&] { return hunter.isDuQuan(); }, 2));
  RunSeconds(0.5);
  clock = begin;
  const Vec3 plaza = *Nav::Sample({-20, 0, 22}, 5);
  Player().mCharactrerController->Teleport(plaza + Up * 0.1f);
  hunter.Get<NavAgent>()->Warp(*Nav::Sample(plaza + Vec3(Apart, 0, 0), 2));
  // Choosing the player as its target isn't enough: his health also has to fall below nine tenths.
  EXPECT_TRUE(RunUntil([&] { return hunter.Get<BehaviorTree>()->attacked == &Player(); }, 8));
  EXPECT_TRUE(RunUntil([] { return Player().PlayerInfo->Hp->GetProportion() < 0.9f; }, 8));
}

// Whoever paints the ground of the way out and keeps it gets away.
TEST_F(RoyaleTest, TheLastCircleHasAWayOut) {
  constexpr float Over = 10000, Half = 5;  // seconds, metres
  MakeIsland(6, 1, 2);
  Enter();
  RunSeconds(3);  // they land
  // Only after the landing, so that the robots are on the ground when they stop.
  StopRobots();
  int winner = -1, left = 0;
  DtsReferee::Now()->won.Add(scope, [&](int team) { winner = team; });
  // Far beyond the end of the plan, so the last circle holds at once.
  Fight::Now()->ServerMSGClockTime = Over;
  const auto way = [] { return SceneObject::FindActive("Finals_Cylinde_Eff(Clone)"); };
  ASSERT_TRUE(RunUntil([&] { return static_cast<bool>(way()); }, 15));
  const Vec3 middle = way()->Position();
  // Everybody is put on the same spot, opponents too. Being there can't decide the fight then,
  // only whose paint covers the ground.
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    seat->pcm->mCharactrerController->Teleport(middle + Up * 0.1f);
  // Eleven by eleven splashes, one metre apart, are dropped from 4 above, with a frame after each.
  for (float x = -Half; x <= Half; ++x)
    for (float z = -Half; z <= Half; ++z) {
      LibsDyeInk::DyeInk(*Player().PlayerInfo, "Brush_1", middle + Vec3(x, 4, z), 1);
      RunFrames(1);
    }
  Picture("royale_way_out");
  EXPECT_TRUE(RunUntil(
      [&] {
        // The count is renewed only while nobody has won, so it keeps the number of those alive at
        // the last look before the victory.
        if (winner < 0) left = GameCache::RoomInfo->AlivePlayerCount();
        return winner == 1;
      },
      30));
  EXPECT_GT(left, 1) << "or he was only the last one";
}

// Each island has its own: on open ground that people reach, and that the last circle leaves.
TEST_F(RoyaleTest, EveryIslandHasWaysOutOfItsOwn) {
  constexpr float Over = 10000, Apart = 5, Level = 0.2f;  // seconds, metres
  MakeIsland(2, 1, 1);
  Enter();
  Bundle& data = *GameCache::DataAssetBundle;
  const Vec3 shore = *Nav::Sample({0, 0, 178}, 5);
  // Places are kept by plan, so an area is compared with those of the same plan on the islands
  // before it, and with no others.
  std::map<int, std::vector<Vec3>> known;
  for (const GameMap& island : GameCache::Map) {
    if (island.Type != static_cast<int>(FightStyle::大逃杀) || !island.MapSID) continue;
    const auto areas =
        TableUtil::ReadTableOfRS<MapEvacuatePositionItemData>(data.Text(Format("MapEvacuatePos{}", island.ID)));
    for (DtsNarrowTimeData& plan : TableUtil::ReadTableOfRS<DtsNarrowTimeData>(data.Text("tb_dts_circle_plan"))) {
      SCOPED_TRACE(Format("{}, plan {}", island.Name, plan.ID));
      plan.Init(0);
      // At 10000 seconds the plan has run out, and what remains is its last circle.
      const auto last = ZoneAt(plan.DtsNarrowList, Over).now;
      // Areas are found by position: plan 1 uses the first row, so there must be at least as many
      // rows as the number of the plan.
      ASSERT_GE(std::ssize(areas), plan.ID);
      const MapEvacuatePositionItemData& area = areas[static_cast<size_t>(plan.ID - 1)];
      const bool isRound = area.范围类型 == static_cast<int>(RangeType::圆形);
      // Both shapes become a full width, the diameter or the sides, so that offsets from -0.5 to
      // 0.5 span the whole area.
      const Vec3 middle = area.GetPos(), size = isRound ? Vec3(2 * area.圆形半径) : Vec3(area.方形长, 0, area.方形宽);
      // Nine steps each way give 81 points. An eighth is exact in binary, so the loops do reach
      // 0.5 and with it the rim. For a round area the corners are left out: (0.5, 0.5) lies 0.71
      // from the middle.
      for (float x = -0.5f; x <= 0.5f; x += 0.125f)
        for (float z = -0.5f; z <= 0.5f; z += 0.125f) {
          if (isRound && glm::length(Vec2(x, z)) > 0.5f) continue;
          const Vec3 place = middle + size * Vec3(x, 0, z);
          EXPECT_LT(glm::distance(place, last.centre), last.radius);
          // Each point has to have a floor within 0.2 of the height of the middle; a ray that
          // meets nothing fails too.
          const Hit floor = Physics::Ray(place + Up * 50.0f, -Up, 100, SettingUtil::floorRayLayer);
          EXPECT_TRUE(floor && std::abs(floor.point.y - middle.y) < Level) << "something stands there";
        }
      EXPECT_TRUE(Nav::Reachable(shore, middle));
      for (const Vec3& other : known[plan.ID]) EXPECT_GT(glm::distance(middle, other), Apart);
      known[plan.ID].push_back(middle);
    }
  }
  EXPECT_EQ(known.size(), 3);
}

TEST_F(RoyaleTest, FromTheMapToTheLastTeam) {
  MakeIsland();
  // Goes in through the map, as a player does, and not through Enter, so that the choice of a
  // landing place is part of the test.
  MapAction::EnterMap(GameCache::Map.Find(map), "");
  ASSERT_TRUE(RunUntil([] { return DTSMapUI::Instance && DTSMapUI::Instance->Object().Active(); }, 120));
  RunSeconds(2);
  Picture("royale_choose");
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
  RunSeconds(3);

  // Teams land together, and not on each other.
  const RoomInfo::Seats& seats = GameCache::RoomInfo->FightRoomUserList;
  for (const RoomInfo::Seat& seat : seats) {
    const Vec3 place = seat->pcm->Position();
    EXPECT_LT(place.y, 12) << seat->name;
    // The inner loop also meets the seat itself, which passes as a mate at distance 0.
    for (const RoomInfo::Seat& other : seats) {
      const float apart = glm::distance(place, other->pcm->Position());
      if (seat->teamNumber == other->teamNumber)
        EXPECT_LT(apart, 20) << seat->name << " and " << other->name;
      else
        EXPECT_GT(apart, 20) << seat->name << " and " << other->name;
    }
  }
  StopRobots();
  RunSeconds(1);
  EXPECT_EQ(Player().rpcPlayerManager->SelfCurrentState(), CurrentState::Person) << "no ink-fish any more";
  Picture("royale_landed");

  // What the room tells of a place lies there until all of it was taken.
  constexpr int Place = 9000, Helmet = 100010, Potion = 100001;
  // Sends one message about the place and returns how many things still lie there. Item 0 stands
  // for the first message with the whole list, one helmet and two potions; other calls name one
  // item and how many of it were taken.
  const auto tell = [&](int item, int count) {
    DTSMapItemData point{.ID = Place, .ItemIdList = {{item, count, 0}}};
    if (item == 0) point.ItemIdList = {{Helmet, 1, 0}, {Potion, 2, 0}};
    point.MapPosition = Player().Position();
    GameDelegateMgr::CallDTSFightItemChange(point);
    // Looked up before the frame runs: if the place is removed in that frame, the Ref turns false
    // and the answer is 0.
    const Ref<SceneObject> there = DTSMapItemManager::Instance->Object().Find(Format("DTSItem{}", Place));
    RunFrames(1);  // what goes does so at its end
    return there ? there->ChildCount() : 0;
  };
  // Each kind of item is one child. Taking one of two potions leaves 2 children, the helmet leaves
  // 1, and the last potion removes the place.
  EXPECT_EQ(tell(0, 0), 2u);
  EXPECT_EQ(tell(Potion, 1), 2u);
  EXPECT_EQ(tell(Helmet, 1), 1u);
  EXPECT_EQ(tell(Potion, 1), 0u);
  GameDelegateMgr::CallDTSFightItemChange(DTSMapItemData{.ID = Place + 1, .ItemIdList = {{Helmet, 1, 0}}});
  EXPECT_FALSE(DTSMapItemManager::Instance->Object().Find(Format("DTSItem{}", Place + 1))) << "taken before he came";

  // A box within reach shows what is in it; no robot is near this one.
  const auto free = std::ranges::find_if(GameCache::DTSItemList, [&](const auto& entry) {
    return entry.second.Boxid && entry.second.Effect && std::ranges::none_of(seats, [&](const RoomInfo::Seat& seat) {
             return glm::distance(seat->pcm->Position(), entry.second.Point) < 30;
           });
  });
  Player().mCharactrerController->Teleport(free->second.Point + Vec3(0, 0.3f, 1.2f));
  RunSeconds(1);
  const std::vector<CharacterItem> near = DTSMapItemManager::Near();
  ASSERT_FALSE(near.empty());
  Picture("royale_box");
  // The key stays down for two frames so that the fight can notice it, and the wait after its
  // release lets the answer to it finish.
  const auto press = [this](int key) {
    Keys::Press(key);
    RunFrames(2);
    Keys::Release(key);
    RunSeconds(0.6);
  };
  press('r');  // opens it
  EXPECT_TRUE(SceneObject::FindActive("Box")->Find("List")->Active());
  press('r');  // takes what lies on top
  EXPECT_LT(DTSMapItemManager::Near().size(), near.size());
  // Goes through the list from before the box was opened, in which the thing already taken still
  // stands.
  for (const CharacterItem& item : near) DtsItems::Take(item.ID);
  RunSeconds(0.5);
  // The weapon that he had lies where he stands.
  EXPECT_EQ(DtsItems::HeldBy(1).size(), near.size() + 1) << "with his plate";
  EXPECT_EQ(DTSMapItemManager::Near().size(), 1u);
  press('b');
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(DTSFightBagUI::Instance); }));
  RunSeconds(0.5);
  EXPECT_FALSE(DTSFightBagUI::Instance->View->Empty->ActiveSelf()) << "what isn't worn";
  Picture("royale_bag");
  press('b');
  EXPECT_FALSE(DTSFightBagUI::Instance);

  // A pack heals once, and a grenade that was thrown is gone.
  const auto give = [](int index, int itemId) {
    // Writes the thing straight into the list as held by the player, past the referee. The type is
    // filled in from the item table because the count of grenades below goes by it.
    DTSItem& thing = GameCache::DTSItemList[static_cast<int16_t>(index)];
    thing = {.Index = static_cast<int16_t>(index), .ItemId = itemId, .Effect = true, .Holder = 1};
    thing.ItemType1 = Item::GetItemByID(itemId)->Subtype1;
  };
  HpUtil& hp = *Player().PlayerInfo->Hp;
  give(9201, 100002);
  hp.SetCur(20);
  RunSeconds(0.2);
  press('z');
  // A pack gives half of the maximum: with a maximum of 100, 20 becomes 70. The margin allows for
  // small changes meanwhile.
  EXPECT_NEAR(hp.Cur(), 20 + hp.Max / 2, 3);
  EXPECT_FALSE(DtsItems::Find(9201)->Effect);
  hp.SetCur(hp.Max);
  give(9202, 100004);
  // The list was changed by hand, so the change of the bag has to be announced separately.
  GameDelegateMgr::CallDTSFightBagChange();
  const auto grenades = [] {
    return std::ranges::count(DtsItems::HeldBy(1), static_cast<int>(TbItemSubType1::手雷), &DTSItem::ItemType1);
  };
  const auto held = grenades();
  DTSThrowPress& throws = *SceneObject::FindActive("Throw")->Get<DTSThrowPress>();
  throws.down();
  RunSeconds(0.5);
  const float heading = EulerAngles(Player().Object().Rotation()).y;
  throws.moved({30, 0});
  // A move of 30 turns him by 10 degrees. DeltaAngle keeps the comparison right when the heading
  // passes the full circle.
  EXPECT_NEAR(DeltaAngle(heading, EulerAngles(Player().Object().Rotation()).y), 10, 0.1f) << "aims as with the stick";
  throws.up();
  RunSeconds(0.5);
  EXPECT_EQ(grenades(), held - 1);

  // Armour takes a third of what a helmet leaves.
  const Ref<DtsReferee> referee = DtsReferee::Now();
  for (const int thing : {100012, 100032}) {
    // The index comes from the item's last two digits: 100012 gets 9112 and 100032 gets 9132, so
    // the two don't overwrite each other. Holder 9 is the one at index 8 of the seats.
    DTSItem& worn = GameCache::DTSItemList[static_cast<int16_t>(9100 + thing % 100)];
    worn = {.Index = static_cast<int16_t>(9100 + thing % 100),
            .ItemId = thing,
            .Effect = true,
            .HP = 100,
            .Holder = 9,
            .Equiped = true};
    worn.ItemType1 = Item::GetItemByID(thing)->Subtype1;
  }
  const float healthy = seats[8]->PlayerInfo->Hp->Cur();
  referee->Strike(Player(), *seats[8]->pcm, 100, 1001);
  // The two work one after the other: 100 becomes 88, and 65 percent of that is 57.2.
  EXPECT_NEAR(healthy - seats[8]->PlayerInfo->Hp->Cur(), 100 * 0.88f * 0.65f, 0.5f);

  // Three parts make a mech. It shoots, and one gets out again.
  constexpr int Parts = 3;
  Player().PlayerInfo->SetBaseInOrOut(true);  // whoever comes near shoots back
  for (const JiJiaType type : JiJiaControl::Types) {
    for (int part = 1; part <= Parts; ++part) {
      // The same three indices serve each mech in turn, so parts of an earlier one can't make a
      // second whole one.
      DTSItem& thing = GameCache::DTSItemList[static_cast<int16_t>(9000 + part)];
      thing = {.Index = static_cast<int16_t>(9000 + part),
               .ItemId = static_cast<int>(type) + part,
               .Effect = true,
               .Holder = 1};
    }
    EXPECT_TRUE(EquipBagUI::HasWhole());
    EquipBagUI::ShowSelectMechaPanel();
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(EquipBagUI::Instance); }));
    RunSeconds(0.5);
    Picture(Format("royale_mechs_{}", static_cast<int>(type)).c_str());
    const size_t place = static_cast<size_t>(std::ranges::find(JiJiaControl::Types, type) - JiJiaControl::Types);
    EXPECT_EQ(EquipBagUI::Instance->SelectJijiaType, type) << "the only one that is whole";
    EquipBagUI::Instance->View->CallButton->Click();
    RunSeconds(2.5);
    ASSERT_TRUE(Player().appendObjectController->jijiaControll);
    // Calling the mech uses up its parts and closes the panel.
    EXPECT_FALSE(EquipBagUI::HasWhole() || EquipBagUI::Instance);
    // Each mech gets an opponent of its own, from index 4 on, so earlier wounds don't matter.
    const RoomInfo::Seat& victim = seats[4 + place];
    const float before = victim->PlayerInfo->Hp->Cur();
    const std::shared_ptr<BaseSkill> gun = Player().jijiaSkill;
    ASSERT_TRUE(gun);
    // To the ground ahead, where an opponent stands.
    Vec3 aim(0);
    // Lowers the view by 4 at a time until the point aimed at is within 12, and gives up at -45.
    // The two frames let the camera follow before the point is read.
    for (float& view = LiveForEver::CameraFlow->jiaodu_y; glm::distance(aim, Player().Position()) > 12 && view > -45;) {
      view -= 4;
      RunFrames(2);
      aim = Player().GetNormalAttackPoint(gun->Data);
    }
    // The opponent is brought to the point of aim, not the aim to the opponent.
    victim->pcm->mCharactrerController->Teleport(aim);
    // A burst is a start, repeated calls while the trigger is held, and an end. Here it lasts 1.2
    // seconds.
    gun->UserSkillStart();
    for (int i = 0; i < 12; ++i) {
      RunSeconds(0.1);
      gun->UserSkill();
    }
    Picture(Format("royale_mech_{}", static_cast<int>(type)).c_str());
    gun->UserSkillEnd();
    RunSeconds(0.6);
    EXPECT_LT(victim->PlayerInfo->Hp->Cur(), before) << static_cast<int>(type);
    EXPECT_TRUE(RunUntil([] { return Player().appendObjectController->jijiaControll->GetAttackAngleY() == 100; }))
        << "the barrels don't come to rest";
    DaTaoShaModeManager::Board(*Player().PlayerInfo, JiJiaType::None);
    EXPECT_FALSE(Player().appendObjectController->JiJiaObject);
    // Time to finish getting out before the next mech is called.
    RunSeconds(1.7);
  }
  Player().PlayerInfo->SetBaseInOrOut(false);

  // A station: to another part of the island.
  Player().mCharactrerController->Teleport(DTSTransferController::All[0]->Position());
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(DTSMapListUI::Instance); }));
  RunSeconds(0.5);
  Picture("royale_station");
  DTSMapListUI::Instance->View->FlyBtn->Click();
  ASSERT_TRUE(
      RunUntil([] { return glm::distance(Player().Position(), DTSTransferController::All[1]->Position()) < 6; }, 10));
  RunSeconds(2);

  // What falls from the sky can be taken once it has landed.
  const auto drop = [] { return DtsItems::InBox(DtsItems::FirstAirdrop); };
  // The plan gives the time in milliseconds, the clock runs in seconds.
  Fight::Now()->ServerMSGClockTime =
      static_cast<float>(DTSNarrowSafetyRangeManager::Instance->Plan().AirdropTimeList[0]) / 1000;
  RunFrames(1);  // it has begun to fall
  const std::optional<Vec3> airdrop = DtsAirdropManager::PlaceOf(0);
  ASSERT_TRUE(airdrop);
  Player().mCharactrerController->Teleport(*airdrop + Vec3(0, 1, -14));
  LiveForEver::CameraFlow->jiaodu_y = 8;
  RunSeconds(7.5);
  // After 7.5 seconds the box is still falling and has to look empty; its contents appear by 11
  // seconds.
  EXPECT_TRUE(drop().empty());
  Picture("royale_airdrop");
  RunSeconds(3.5);
  EXPECT_GT(drop().size(), 3u);
  Picture("royale_airdrop_landed");

  // Down, and up again with a mate's help.
  const auto fall = [&](int i, int by = -5) { referee->Fall(*seats[static_cast<size_t>(i)]->pcm, by, 1); };
  fall(0);
  EXPECT_EQ(seats[0]->HpDieState, DieState::倒地);
  RunSeconds(1);
  Picture("royale_down");
  // The mate is put back beside him every tenth of a second, for seven seconds in all, which is
  // long enough to help him up.
  for (int i = 0; i < 70; ++i) {  // who sees opponents wouldn't stay
    seats[1]->pcm->mCharactrerController->Teleport(Player().Position() + Vec3(1, 0, 0));
    RunSeconds(0.1);
  }
  EXPECT_EQ(seats[0]->HpDieState, DieState::未死亡);

  // Out, until a mate brings his plate home.
  constexpr int16_t Plate = -2;
  PlayerControllerManager& mate = *seats[1]->pcm;
  referee->Fall(mate, -5, -3);
  EXPECT_EQ(seats[1]->HpDieState, DieState::死亡);
  Player().mCharactrerController->Teleport(DtsItems::Find(Plate)->Point + Up * 0.2f);
  // A wish names the new holder. With 1 the player picks up the plate where it lies; with 2,
  // wished 8 metres further on, it goes back to its owner, who then has to stand beside the
  // player.
  referee->Wish(*seats[0], {.Index = Plate, .Effect = true, .Holder = 1});
  Player().mCharactrerController->Teleport(Player().Position() + Vec3(8, 0, 0));
  referee->Wish(*seats[0], {.Index = Plate, .Effect = true, .Holder = 2});
  EXPECT_LT(glm::distance(mate.Position(), Player().Position()), 3);
  RunSeconds(2);
  EXPECT_EQ(mate.life->Now(), FighterLife::State::Fights);
  EXPECT_TRUE(mate.appendObjectController->PersonObject->Active()) << "and is seen";
  EXPECT_TRUE(DtsItems::Worn(2, static_cast<int>(TbItemSubType1::武器))) << "what he had lies in a box";

  // Whoever has no standing mate is out, and takes those who are down along.
  for (int i = 4; i < 12; ++i) fall(i, Own);
  EXPECT_EQ(seats[4]->HpDieState, DieState::死亡);
  EXPECT_EQ(GameCache::RoomInfo->AlivePlayerCount(), 8);
  int winner = -1;
  referee->won.Add(scope, [&](int team) { winner = team; });
  // The fourth team still stands, so the victory comes from the escape and not from being the
  // last.
  referee->Escape(1);
  EXPECT_EQ(winner, 1);
  EXPECT_EQ(referee->TeamPlace(), 1);
  RunSeconds(1);
  Picture("royale_won");
}

}  // namespace
