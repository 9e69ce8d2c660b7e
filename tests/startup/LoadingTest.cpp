// Changes of scene, and what covers them.
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/base/clock.h"
#include "engine/scene/scenes.h"
#include "lobby/LoadProcess.h"
#include "tests/Fixture.h"
#include "ui/EnterMask.h"
#include "ui/Loading.h"
#include "ui/TishiSelectUI.h"

namespace {

class LoadingTest : public ClientTest {
 protected:
  // Gives the client what a login would have left behind: a role and one tip. The roleId 7 has to
  // match the gid of the first seat in Sit.
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    GameCache::GameUserInfo = Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
    GameCache::GameUserInfo->roleSocial = Own<RoleSocial>::Make();
    GameCache::GameUserInfo->roleId = 7;
    GameCache::GameUserInfo->roleInfo->name = "小墨";
    Tips tip;
    tip.ID = 1;
    tip.Content = "潜入自己颜色的墨水可以快速恢复墨水量。";
    GameCache::Tips.Add(tip);
  }
  static Ref<Loading> Shown() { return Loading::Instance; }
  // A full room; the player has the first seat.
  static void Sit(FightStyle style) {
    // Names of very different lengths, so that the pictures show how short and long ones fit.
    const char* const names[] = {"小墨", "章鱼哥",   "泡泡糖", "海边的阿明",
                                 "Kiki", "墨镜先生", "汽水",   "一个名字特别长的人"};
    GameCache::RoomInfo->SetMFightStyle(style);
    GameCache::RoomInfo->LeftColor = {236, 89, 155, 255};
    GameCache::RoomInfo->RightColor = {8, 188, 186, 255};
    for (int i = 0; i < 8; ++i) {
      const auto seat = std::make_shared<RoomUserInfo>();
      // The gids run from 7, which is the player's own roleId, to 14, while the places run from 1
      // to 8.
      seat->gid = 7 + i;
      seat->name = names[i];
      seat->SetLoc(i + 1);
      // Gives steps 0, 1, 2, 3 and then the same again, so both halves of the room hold the same
      // mixture.
      seat->step = i % 4;
      GameCache::RoomInfo->RoomUserList.push_back(seat);
    }
  }
};

TEST_F(LoadingTest, TheLatestChangeOfSceneWins) {
  // No frame runs between the two calls, so the second arrives while the first change is still
  // under way and has to replace it.
  MapAction::BackLogin();
  MapAction::EnterMain();
  EXPECT_TRUE(MapAction::gLoadingUIShow);
  ASSERT_TRUE(RunUntil([] { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }));
  ASSERT_TRUE(RunUntil([] { return !MapAction::gLoadingUIShow; }));
  EXPECT_FALSE(Shown());
  EXPECT_TRUE(Loading::SceneAssetbundle.contains("zhucheng2D_2017")) << "the lobby stays in memory";
}

TEST_F(LoadingTest, AMissingSceneIsAskedAboutAndLeadsHome) {
  // A scene that doesn't exist. The change must end in a question instead of hanging, and Cancel
  // there has to lead to the lobby.
  MapAction::EnterMap(nullptr, "Nowhere.Nowhere");
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(1);
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel"));
  EXPECT_TRUE(RunUntil([] { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }));
  TakeLog();
}

TEST_F(LoadingTest, AMapShowsOneOfItsVariants) {
  const Ref<SceneObject> map = SceneObject::Make("map");
  std::map<std::string, Ref<SceneObject>> nodes;
  for (const char* name : {"wall", "bridge", "both", "flag"}) nodes[name] = SceneObject::Make(name, map);
  nodes["flag"]->SetActive(false);
  const Ref<ScenesProgram> programs = map->Add<ScenesProgram>();
  // Monster01 has two models, and "both" belongs to either program. So an object may go only if no
  // model of the chosen program lists it, even when a model of another program does.
  const std::pair<const char*, std::vector<const char*>> variants[] = {
      {"Monster01", {"bridge", "both"}}, {"Monster02", {"wall", "both"}}, {"Monster01", {"flag"}}};
  for (const auto& [program, objects] : variants) {
    const Ref<ProgramModel> model = map->Add<ProgramModel>();
    model->ProgramStr = program;
    for (const char* name : objects) model->ProgramObjList.push_back(nodes[name]);
    programs->ProgramList.push_back(model);
  }
  // Of the four objects "wall" alone is missing from the Monster01 models and is destroyed, which
  // empties its Ref. "flag" was inactive and must be switched on. Of the two matching models, the
  // last in the list ends up in pm.
  programs->ShowProgram("Monster01");
  RunFrames();
  EXPECT_FALSE(nodes["wall"]);
  for (const char* name : {"bridge", "both", "flag"}) EXPECT_TRUE(nodes[name] && nodes[name]->Active()) << name;
  EXPECT_EQ(programs->pm, programs->ProgramList[2]);
}

TEST_F(LoadingTest, WhoCannotJoinAFightLeavesIt) {
  Sit(FightStyle::占地);
  Loading::Show([] {}, "nowhere.nowhere", LoadingType::进入战斗);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LoadProcess::Instance); }));
  // Closes a window that may already be open, so that the wait further down finds the one that
  // comes after the time has run out.
  if (TishiSelectUI::Instance) TishiSelectUI::Instance->Close();
  // The scene doesn't exist, so the player can't finish loading. After these 31 seconds he must be
  // asked, and closing that window takes him to the main city and empties his room.
  RunSeconds(31);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(1);
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/Close"));
  EXPECT_TRUE(RunUntil([] { return MapAction::gGammeScenesStat == GammeScenesStat::主城; }));
  EXPECT_TRUE(GameCache::RoomInfo->RoomUserList.empty());
  TakeLog();
}

TEST_F(LoadingTest, TheMaskRunsOnRealTimeAndAlwaysEnds) {
  for (const bool isOctopus : {true, false}) {
    std::string order;
    Time::SetScale(0);
    // With the time scale at 0 game time stands still, and the mask must get to its end all the
    // same. The fourth argument has to be called before the third, and each once, or the string
    // differs from "loaded over".
    EnterMask::Show(false, isOctopus, [&] { order += "over"; }, [&] { order += "loaded "; });
    EXPECT_TRUE(RunUntil([&] { return order == "loaded over"; })) << order;
    Time::SetScale(1);
    RunFrames(2);
    EXPECT_FALSE(EnterMask::Instance);
  }
}

class LoadingPictures : public LoadingTest {
 protected:
  // Set in the constructor because googletest runs it before SetUp, where the client is started.
  LoadingPictures() { drawing = true; }
};

TEST_F(LoadingPictures, All) {
  const auto idle = [] {};
  const std::pair<LoadingType, const char*> kinds[] = {
      {LoadingType::匹配场景, "loading2"}, {LoadingType::进入战斗, "loading3"}, {LoadingType::退出战斗, "loading4"}};
  for (const auto& [type, name] : kinds) {
    // Sit appends eight players and doesn't clear the list, so it is called for the fight alone,
    // the one kind that shows the teams.
    if (type == LoadingType::进入战斗) Sit(FightStyle::占地);
    Loading::Show(idle, "nowhere.nowhere", type);
    // The capture makes a copy with an initializer, since a structured binding can't be captured
    // by its plain name before C++20.
    ASSERT_TRUE(RunUntil([type = type] { return Shown() && Shown()->ltp == type; }));
    if (TishiSelectUI::Instance) TishiSelectUI::Instance->Close();
    // Set by hand, because a scene that doesn't exist gives no progress worth a picture.
    Shown()->process = 0.6f;
    RunSeconds(1.9);
    if (TishiSelectUI::Instance) TishiSelectUI::Instance->Close();
    RunFrames(2);
    Shoot(name);
    if (type != LoadingType::进入战斗) continue;
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LoadProcess::Instance); }));
    // Marks the third player as arrived while the others are not, so the picture shows both
    // states.
    GameCache::RoomInfo->RoomUserList[2]->isInScene = 1;
    RunSeconds(2);
    Shoot("teams");
  }
  EnterMask::Show(false, true);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(EnterMask::Instance); }));
  RunSeconds(0.7);
  Shoot("mask");
  TakeLog();
}

}  // namespace
