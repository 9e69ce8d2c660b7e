#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "fight/ServerEventListener.h"
#include "fight/settlement/FightResult12.h"
#include "fight/settlement/FightResult3C.h"
#include "fight/settlement/FightResultExp2.h"
#include "fight/settlement/FightResultList2.h"
#include "fight/settlement/RightFightResultExp2.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

// From the last seconds through every page to the lobby.
TEST_F(FightPictures, TheEndAndWhatFollows) {
  Role& role = *GameCache::GameUserInfo;
  role.lastRoleInfo = {.lastlevel = 3, .lastexp = 80, .lastupExp = 100};
  role.roleInfo->level = 4;
  role.roleInfo->exp = 40;
  role.roleInfo->upExp = 150;
  AddSeat(5);
  AddSeat(6);
  Enter();
  for (int i = 0; i < 20; ++i) {
    Player().attackSkill->UserSkill();
    RunFrames();
  }
  GameCache::GetPlayerPCM(-2)->DoNormalDie(Own, 1001);
  Screen::Keep(true);
  GameCache::FightTime = 10.5f;
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResult12::Instance); }, 60));
  Screen::Keep(false);
  RunSeconds(0.9);
  Shoot("end_rise");
  RunSeconds(2);
  Shoot("end_path");
  RunSeconds(4);
  const std::string back = "Canvas/UIParent/fightresult(Clone)/Back";
  EXPECT_FALSE(Press(back)) << "nobody knows who won";
  const auto results = Format("{},3,1,{};-2,1,2,300", Own, Truncate(Player().PlayerInfo->PScore) + 20);
  ServerEventListener::ShowFightResult(Json::Of({{"tp", 11},
                                                 {"iswin", 1},
                                                 {"cnt1", 612},
                                                 {"cnt2", 480},
                                                 {"results", results},
                                                 {"rewards", "1,120;10003,7;2,5"}}));
  RunSeconds(0.7);
  Shoot("end_won");
  ASSERT_TRUE(Press(back));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResultExp2::Instance); }));
  RunSeconds(1.5);
  Shoot("end_experience");
  RunSeconds(4);
  Shoot("end_level");
  ASSERT_TRUE(Press("Canvas/UIParent/fightresultexp(Clone)/Back"));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResultList2::Instance); }));
  RunSeconds(4);
  Shoot("end_list");
  GameCache::RoomInfo->grid = 0;  // no server has to be told
  ASSERT_TRUE(Press("Canvas/UIParent/fightresultlist(Clone)/SureBtn"));
  EXPECT_TRUE(RunUntil([] { return Scenes::Current() == "zhucheng2D_2017.zhucheng2D_2017"; }, 30));
}

}  // namespace
