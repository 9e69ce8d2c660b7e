/*
 * Going to the login or the lobby notes the new place in gGammeScenesStat before its scene is
 * loaded. The other two only pass their names to Pending.
 */
#include "fight/MapAction.h"

#include "engine/base/log.h"
#include "engine/scene/scenes.h"

void MapAction::BackLogin() {
  gGammeScenesStat = GammeScenesStat::登录界面;
  Scenes::Load("login");
}

void MapAction::EnterMain(LoadingType) {
  gGammeScenesStat = GammeScenesStat::主城;
  Scenes::Load("zhucheng2D_2017.zhucheng2D_2017");
}

void MapAction::EnterMatchScene() { Pending("MapAction::EnterMatchScene"); }
void MapAction::EnterMap(const GameMap*, const std::string&) { Pending("MapAction::EnterMap"); }
