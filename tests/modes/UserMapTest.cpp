// Maps that players make: their texts, the editor, and a fight on one.
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "fight/camera/FlyController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFightRange.h"
#include "modes/LevelController.h"
#include "modes/MapTables.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/UGCLightMapData.h"
#include "modes/usermaps/UGCMapInfoUI.h"
#include "modes/usermaps/editor/UGCOprMapUI.h"
#include "modes/usermaps/editor/UGCSetUI.h"
#include "tests/fight/FightFixture.h"
#include "ui/TishiSelectUI.h"

namespace {

// Follows a player's map from its text to the fight on it. ParseUGCListFromString turns text into
// a UserMap and UGCDataListToString writes it back; the editor changes one through edited,
// DeviceIO keeps it under its name, and MapTest::Begin starts a fight on it. The editor and its
// dialogs are reached through shared Instance pointers that are filled some time after the call to
// open them, so each opening is followed by a wait. The weapon is set before Begin.
class UserMapTest : public FightPictures {};

// Bars part the records and semicolons their fields. The first record is the head, with the map's
// name in its eighth field. The three others are things: number, item, position, angles, scale and
// three settings.
constexpr const char* Small =
    "0;10001;0,0,0;0,0,0;0,0,0;17;8;小岛;60057;1|1;10002;-30,0,0;0,90,0;1,1,1;0;0;0|2;10003;30,0,0;0,270,0;1,1,1;0;0;0|"
    "3;14;0,0,0;0,0,0;1,1,1;0;0;0";

TEST_F(UserMapTest, TextsOfStrangersAreRead) {
  const auto map = UserMap::ParseUGCListFromString(Small);
  ASSERT_TRUE(map);
  EXPECT_EQ(map->name, "小岛");
  EXPECT_EQ(map->things.size(), 3u);
  // Writing and reading again must give an equal map, so nothing that is compared gets lost in the
  // text.
  EXPECT_EQ(UserMap::ParseUGCListFromString(map->UGCDataListToString()), map);
  // The head alone, up to the first bar, so that the cases below can differ from a good map in
  // their things.
  const std::string head = std::string(Small).substr(0, std::string(Small).find('|'));
  std::string many = head;
  for (int i = 0; i < 2100; ++i) many += Format("|{};3;0,0,0;0,0,0;1,1,1;0;0;0", i);
  // In this order: no text, a thing where the head belongs, 2100 things, a position far out, two
  // coordinates instead of three, a scale of 500, and item 132 with two settings instead of three.
  // One such thing makes the whole text fail.
  for (const std::string& wrong :
       {std::string(), std::string("3;14;0,0,0;0,0,0;1,1,1"), many, head + "|3;14;1e30,0,0;0,0,0;1,1,1",
        head + "|3;14;0,0;0,0,0;1,1,1", head + "|3;14;0,0,0;0,0,0;500,1,500", head + "|3;132;0,0,0;0,0,0;1,1,1;0;1"})
    EXPECT_FALSE(UserMap::ParseUGCListFromString(wrong)) << wrong.substr(0, 200);
  // Item 99999 is dropped without spoiling the rest, so the three known things remain and the map
  // equals the first one.
  EXPECT_EQ(UserMap::ParseUGCListFromString(std::string(Small) + "|4;99999;0,0,0;0,0,0;1,1,1"), map)
      << "what nobody knows is left out";
  // The number x and the coordinates nan and ? become 0 while the 2 is kept. That is milder than
  // for 1e30 above, which is a number but out of range.
  const auto odd = UserMap::ParseUGCListFromString(head + "|x;14;nan,2,?;0,0,0;1,1,1;1;1");
  ASSERT_TRUE(odd);
  EXPECT_EQ(odd->things[0], (UGCData{.ugcItem = 14, .ugcPosition = {0, 2, 0}})) << "0 for what is no number";
  // No settings are given here, so the text shows what is written by default for an item: 0;1;3
  // for 132, 2;3;2 for 131 and zeros for 1000.
  const UserMap bare{.name = "空", .things = {{.ugcItem = 132}, {.ugcItem = 131}, {.ugcItem = 1000}}};
  const std::string text = bare.UGCDataListToString();
  EXPECT_EQ(text.substr(text.find('|')),
            "|0;132;0,0,0;0,0,0;1,1,1;0;1;3|0;131;0,0,0;0,0,0;1,1,1;2;3;2|0;1000;0,0,0;0,0,0;1,1,1;0;0;0");
  // Maps are stored by name, so one with path characters could point elsewhere. The long one has
  // 13 characters; the others are empty or contain a slash or a space.
  for (const char* name : {"", "../a", "a/b", "一二三四五六七八九十一二三", "a b"})
    EXPECT_FALSE(UserMap::IsName(name)) << name;
}

TEST_F(UserMapTest, LightMapsAreTexts) {
  // Marks of exclamation part the fields: the item, the number of renderer entries, the entries
  // with six values each, the number of names, and the names between tildes.
  constexpr std::string_view Lit = "14!1!0,1,0.5,0.5,0,0!2!a~b~c";
  const auto data = UGCLightMapData::Parse(Lit);
  ASSERT_TRUE(data);
  EXPECT_EQ(data->lightmapNames.size(), 3u);
  // Parse keeps the three names it finds, but ToString writes two, the number that the text gave.
  EXPECT_EQ(data->ToString(), "14!1!0,1,0.5,0.5,0,0!2!a~b") << "as many as it counts";
  EXPECT_EQ(UGCLightMapData(14, data->rendererInfo, {"a", "b"}).ToString(), data->ToString());
  // Nothing at all, an entry with five values instead of six, and a count of 2 with one entry. A
  // wrong count of entries is refused, unlike one of names.
  for (const char* const wrong : {"", "14!1!0,1,0.5,0.5,0!0!", "14!2!0,1,0.5,0.5,0,0!0!"})
    EXPECT_FALSE(UGCLightMapData::Parse(wrong)) << wrong;
}

TEST_F(UserMapTest, IsBuiltKeptAndFoughtOn) {
  MapAction::EnterUGCCreate();
  // The editor may exist while the loading screen is still up, so both are asked.
  ASSERT_TRUE(RunUntil([] { return UGCOprMapUI::Instance && !MapAction::gLoadingUIShow; }, 120));
  UGCOprMapUI& editor = *UGCOprMapUI::Instance;
  RunFrames(10);
  Shoot("map_editor_empty");
  int placed = 0;
  for (const auto& [item, place] : std::vector<std::pair<int, Vec3>>{{14, {0, 0, 0}},
                                                                     {24, {0, 0, -6}},
                                                                     {40, {-14, 0, 8}},
                                                                     {58, {10, 0, 10}},
                                                                     {74, {14, 0, -10}},
                                                                     {76, {-12, 0, -10}},
                                                                     {77, {20, 0, 4}},
                                                                     {80, {-20, 0, 0}},
                                                                     {88, {6, 0, -16}},
                                                                     {98, {-6, 0, 14}},
                                                                     {99, {-24, 0, 12}},
                                                                     {103, {24, 0, 14}},
                                                                     {104, {3, 0, 12}},
                                                                     {106, {-26, 0, -14}},
                                                                     {108, {-3, 0, 16}},
                                                                     {124, {16, 0, 18}},
                                                                     {1000, {-8, 0, -4}}}) {
    placed = editor.edited.Add(item, place);
    // Add returns the number of the new thing, and one above 0 means that it was placed.
    EXPECT_GT(placed, 0) << item;
  }
  RunFrames(10);
  Shoot("map_editor_built");
  editor.edited.map.name = "测试岛";
  ASSERT_TRUE(editor.Save());
  UGCSetUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(UGCSetUI::Instance); }));
  RunSeconds(0.5);
  Shoot("map_editor_save");
  const auto kept = DeviceIO::Load(DeviceIO::Own, "测试岛");
  ASSERT_TRUE(kept);
  // The 17 things added above and the two that a new map starts with.
  EXPECT_EQ(kept->things.size(), 19u);

  UGCMapInfoUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(UGCMapInfoUI::Instance); }));
  RunSeconds(0.5);
  Shoot("map_list");

  GameCache::GameUserInfo->roleInfo->WeaponId = 10001;
  // Fights on the copy read back from the device, so whatever saving or loading loses would be
  // missing here too.
  MapTest::Begin(*kept);
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
  RunSeconds(3);
  Shoot("map_fight");
}

// Whatever would cost work is asked about first.
TEST_F(UserMapTest, NothingIsLostUnasked) {
  // Opens the editor for the named map, or for a new one if the name is empty, and tells whether
  // it was ready in time.
  const auto open = [this](const char* name) {
    MapAction::EnterUGCChangeCreate(name);
    return RunUntil([] { return UGCOprMapUI::Instance && !MapAction::gLoadingUIShow; }, 120);
  };
  ASSERT_TRUE(open(""));
  UGCOprMapUI* editor = UGCOprMapUI::Instance.Get();
  ASSERT_GT(editor->edited.Add(14, {0, 0, 0}), 0);
  editor->edited.map.name = "甲";
  ASSERT_TRUE(editor->Save());
  EXPECT_FALSE(editor->edited.IsChanged());

  // A step back, and back to what was saved.
  editor->edited.Remember();
  // One Undo has to take back everything since Remember: adding a thing, removing it, and adding
  // the ramp. Afterwards the map equals the saved one, so IsChanged compares contents and doesn't
  // just note that something was done.
  editor->edited.Remove(editor->edited.Add(24, {8, 0, 0}));
  const int ramp = editor->edited.Add(24, {8, 0, 0});
  EXPECT_TRUE(editor->edited.IsChanged());
  EXPECT_TRUE(editor->edited.Undo());
  EXPECT_FALSE(editor->edited.Object(ramp));
  EXPECT_FALSE(editor->edited.IsChanged());

  // Another map doesn't take the first one's place by itself, and its kind is one of three.
  ASSERT_TRUE(open(""));
  UGCSetUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(UGCSetUI::Instance); }));
  RunFrames();
  UGCSetMono& view = *UGCSetUI::Instance->View;
  view.Modes[1]->OnPointerClick({});
  // Choosing one kind switches the other off.
  EXPECT_FALSE(view.Modes[0]->on);
  view.Name->Set("甲");
  view.Save->Click();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  // The stored map has the two things of a new map and the one added, 3 in all. The map open now
  // has 2, so a 3 shows that the question came before any writing.
  EXPECT_EQ(DeviceIO::Load(DeviceIO::Own, "甲")->things.size(), 3u);
  TishiSelectUI::Instance->Close();

  // What was typed and not saved is there again, whatever was taken back meanwhile.
  editor = UGCOprMapUI::Instance.Get();
  // The step is marked after the name and the kind were entered. Undo then takes back the added
  // thing, while the dialog must still show both entries when it opens again.
  editor->edited.Remember();
  editor->edited.Add(14, {0, 0, 0});
  view.Close->Click();
  ASSERT_TRUE(RunUntil([] { return !UGCSetUI::Instance; }));
  EXPECT_TRUE(editor->edited.Undo());
  UGCSetUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(UGCSetUI::Instance); }));
  RunFrames();
  // The dialog was closed and opened anew, so its view is fetched again; the old reference belongs
  // to the closed one.
  EXPECT_EQ(UGCSetUI::Instance->View->Name->text, "甲");
  EXPECT_TRUE(UGCSetUI::Instance->View->Modes[1]->on);

  // Who is thrown out finds his work again.
  UGCOprMapUI::Instance->edited.Add(14, {0, 0, 0});
  RunSeconds(0.5);
  // Nobody has pressed Save. The editor must put the changed map among the unsaved ones by itself
  // within 20 s.
  ASSERT_TRUE(RunUntil([] { return DeviceIO::Names(DeviceIO::Unsaved).empty() == false; }, 20));
  TakeLog();
}

// A level for one: beaten when no monster is left, with the machines as their builder set them.
TEST_F(UserMapTest, LevelsAreBuiltToo) {
  UserMap level{.type = 19, .num = 1, .name = "关卡"};
  // The numbers matter here, since one thing refers to another by its dataID: the pad's
  // flyTargetID of 1 means the fan.
  UGCData fan{.dataID = 1, .ugcItem = 132, .ugcPosition = {6, 0, 8}},
      pad{.dataID = 2, .ugcItem = 128, .ugcPosition = {-10, 0, 8}};
  fan.Set(moveDistance, 8);
  fan.Set(moveDirection, static_cast<int>(FanDirction::Up));
  pad.Set(flyTargetID, 1);
  level.things = {fan,
                  pad,
                  {.dataID = 3, .ugcItem = 1000, .ugcPosition = {0, 0, 0}},
                  {.dataID = 4, .ugcItem = 1002, .ugcPosition = {10, 0, 0}}};
  GameCache::GameUserInfo->roleInfo->WeaponId = 10001;
  MapTest::Begin(level);
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
  const Ref<FanTable> table = SceneObject::FindActive("FanTable")->Get<FanTable>();
  EXPECT_EQ(table->moveDistance, 8);
  EXPECT_EQ(table->moveDirection, FanDirction::Up);
  const Ref<FlyTrigger> trigger = SceneObject::FindActive("FlyTable")->GetBelow<FlyTrigger>();
  // The target is the object that holds the fan table, not the table itself, hence the Parent().
  EXPECT_TRUE(trigger->nextPoint && trigger->nextPoint == table->Object().Parent());
  // Keeps the player alive, so that the level can't end by his death.
  Player().PlayerInfo->IsInvincible = true;
  RunSeconds(1);
  ASSERT_EQ(LevelController::Instance->state, LevelController::State::Runs);
  // Targets may include the machines. Those aren't guards and are left standing, and the level
  // must end as won all the same.
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
    if (monster->IsGuard()) {
      monster->BeHitWithBasicInfo(*Player().PlayerInfo);
      monster->Hurt(-500);
    }
  EXPECT_TRUE(RunUntil([] { return !ScenesManager::IsGameRun(); }, 10));
  EXPECT_EQ(GameCache::RoomInfo->LeftScore, 1);
}

// On a surface of their own, which moves with them.
TEST_F(UserMapTest, MachinesTakeInk) {
  UserMap map{.name = "机关"};
  map.things = {{.dataID = 1, .ugcItem = 129, .ugcPosition = {0, 0, 0}},
                {.dataID = 2, .ugcItem = 132, .ugcPosition = {0, 0, 8}, .ugcScale = Vec3(2)},
                {.dataID = 3, .ugcItem = 131, .ugcPosition = {6, 0, 5}},
                {.dataID = 4, .ugcItem = 135, .ugcPosition = {-6, 0, 5}}};
  GameCache::GameUserInfo->roleInfo->WeaponId = 10001;
  MapTest::Begin(map);
  ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
  StopRobots();
  // Looks down from 5 above. The ray must meet this very machine, so ink on the ground beside or
  // below it doesn't count. Without a hit no pixels are read, and an empty list stops the
  // comparison before pixels[0].
  const auto hasInk = [](Vec3 place, const SceneObject& machine) {
    const Hit hit = Physics::Ray(place + Up * 5.0f, -Up, 10, SettingUtil::floorRayLayer);
    const std::vector<QxColor> pixels = hit ? PaintColorController::PixelsAt(hit) : std::vector<QxColor>();
    return hit && &hit.Object() == &machine && !pixels.empty() &&
           QxColor::isEsqualBetween(pixels[0], Player().PlayerInfo->SelfPaintColor);
  };
  const auto splash = [this](Vec3 place) {
    LibsDyeInk::DyeInk(*Player().PlayerInfo, "Brush_1", place + Up * 4.0f, 1);
    RunFrames(3);
  };
  const Ref<SceneObject> fan = SceneObject::FindActive("FanTable"), sponge = SceneObject::FindActive("SpongeTable"),
                         glass = SceneObject::FindActive("UGCItem_TransparentTable_4");
  for (const Ref<SceneObject>& machine : {fan, sponge, glass}) {
    // Clean before the splash, so the ink found afterwards comes from it.
    EXPECT_FALSE(hasInk(machine->Position(), *machine));
    splash(machine->Position());
    EXPECT_TRUE(hasInk(machine->Position(), *machine)) << machine->Name();
  }
  // The fan has a scale of 2. This point is about 3.8 from its middle, and ink there would mean
  // that the splat had grown with the machine.
  EXPECT_FALSE(hasInk(fan->Position() + Vec3(2.7f, 0, 2.7f), *fan)) << "a splat is as wide as on the ground";
  const Ref<FanTable> table = fan->Get<FanTable>();
  table->BeHitWithBasicInfo(*Player().PlayerInfo);
  table->Hurt(-5);
  RunSeconds(1);
  // The position is read again after the hit had a second to act, so the ink must have come along
  // if the fan moved.
  EXPECT_TRUE(hasInk(fan->Position(), *fan));

  // The clock turns away from under the ink.
  const SceneObject& clock = *SceneObject::FindActive("ClockTable");
  // The place of the arm at this moment, used for the splash. The check afterwards takes
  // RightAxis() again, because the clock has turned during the frames in between.
  const Vec3 arm = clock.RightAxis() * 2.5f;
  splash(clock.Position() + arm);
  EXPECT_TRUE(hasInk(clock.Position() + clock.RightAxis() * 2.5f, clock));
  // The opposite arm must stay bare, or the ink would cover the clock as a whole instead of one
  // place on it.
  EXPECT_FALSE(hasInk(clock.Position() - clock.RightAxis() * 2.5f, clock));
  Shoot("map_machines");
  TakeLog();
}

}  // namespace
