// What the device remembers, and the functions that were announced to the role.
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "engine/store/store.h"
#include "lobby/ZhuchengController.h"
#include "net/SocketLogic.h"
#include "tests/Fixture.h"

namespace {

class PrefsTest : public ClientTest {};

TEST_F(PrefsTest, WhatIsMissingOrUnknownHasADefault) {
  EXPECT_TRUE(PrefsService::getMusic());
  EXPECT_EQ(PrefsService::GetOnlineTime(), "3600");
  EXPECT_EQ(PrefsService::GetIsRumberPwd(), -1);
  Store::Set("music", 2);
  EXPECT_FALSE(PrefsService::getMusic()) << "only 1 is on";
  PrefsService::SetServerId(4711);
  // An unknown server falls back to 1, an unknown area to the number that the caller passes in.
  EXPECT_EQ(PrefsService::GetServerId(), 1);
  PrefsService::SetAreaId(4711);
  EXPECT_EQ(PrefsService::GetAreaIdFromResource(3), 3);

  const Vec3 place{1, 2, 3};
  // Only x is stored. The whole default is returned, rather than a mix of stored and default
  // parts.
  Store::Set("MiniMapx", 5.0f);
  EXPECT_EQ(PrefsService::GetMiniMapPos(place), place) << "half a place is none";
  PrefsService::SetMiniMapPos({7, 8, 9});
  // The z of 9 isn't kept and comes back as 0.
  EXPECT_EQ(PrefsService::GetMiniMapPos(place), Vec3(7, 8, 0));
}

TEST_F(PrefsTest, MilestonesAreReportedOnce) {
  // The answer tells whether the number had been reported before, so the first call gives false.
  // Commas on both sides keep a number distinct from part of a longer one.
  EXPECT_FALSE(PrefsService::SetUploadStatus(4));
  EXPECT_TRUE(PrefsService::SetUploadStatus(4));
  EXPECT_FALSE(PrefsService::SetUploadStatus(1));
  EXPECT_EQ(PrefsService::GetUploadStatus(), ",4,1,");
}

TEST_F(PrefsTest, AnnouncedFunctions) {
  // Without a role there is no list to look into, and the function counts as open.
  EXPECT_TRUE(PrefsService::GetGuiderFuncOpen(FunctionType::成就)) << "before the login";
  GameCache::GameUserInfo = Own<Role>::Make();
  GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
  std::string& list = GameCache::GameUserInfo->roleInfo->func;
  struct Case {
    const char* before;
    bool open;
    const char* after;
  };
  int answers = 0;
  // The function has the number 7. It mustn't be found in 17, isn't added twice, and leaves no
  // stray comma when it is removed from the middle. Added to an empty list it keeps its leading
  // comma.
  for (const auto& [before, open, after] : {Case{"3,7", true, "3,7"},
                                            {"3,17", true, "3,17,7"},
                                            {"", true, ",7"},
                                            {"3,7,9", false, "3,9"},
                                            {"7", false, ""}}) {
    list = before;
    PrefsService::SetGuiderFunc(FunctionType::成就, open, {scope, [&](const Reply&) { ++answers; }});
    EXPECT_EQ(list, after) << before;
    EXPECT_EQ(PrefsService::GetGuiderFuncOpen(FunctionType::成就), open) << before;
  }
  // This includes the first case, in which the list didn't change.
  EXPECT_EQ(answers, 5) << "the server is told each time";
}

TEST_F(PrefsTest, LowEffectsSpareTheCityItsShadow) {
  const Ref<SceneObject> city = SceneObject::Make("City"), shadow = SceneObject::Make("Shadow", city);
  // The controller is entered by hand, as SetEffectLevel has to reach the shadow through this
  // instance.
  ZhuchengController::Instance = city->Add<ZhuchengController>();
  ZhuchengController::Instance->CCityShadow = shadow;
  PrefsService::SetEffectLevel(1);
  EXPECT_FALSE(shadow->ActiveSelf());
  PrefsService::SetEffectLevel(3);
  EXPECT_TRUE(shadow->ActiveSelf());
}

}  // namespace
