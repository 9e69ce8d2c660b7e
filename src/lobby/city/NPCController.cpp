#include "lobby/city/NPCController.h"

#include "core/AudioManager.h"
#include "data/Outfit.h"
#include "engine/scene/object.h"
#include "lobby/ZhuchengController.h"
#include "lobby/city/CityCamera.h"
#include "lobby/city/MainScene.h"
#include "ui/Screens.h"

Ref<NPCController> NPCController::Make(const NPCData& row) {
  const Ref<SceneObject> root = SceneObject::Make(row.Name);
  root->SetPosition({row.CoordX, row.CoordY, row.CoordZ});
  root->SetEulerDegrees({0, row.Angle, 0});
  root->SetLocalScale(row.Scale);
  const Ref<NPCController> made = root->Add<NPCController>();
  made->row = row;
  // People wear what their row says; everything else is a model of its own.
  if (!row.Desc.empty()) {
    made->Wear({.sex = row.Def == "Boy" ? 1 : 2, .worn = UserEquipeds::GetUserEquipeds(row.Desc)});
    return made;
  }
  made->NamePoint = SceneObject::Make("Name", root);
  made->NamePoint->SetLocalPosition({0, HeadHeight, 0});
  CharacterModel::MakePlain("Model/Models/" + row.Def + ".rs", [root](Ref<SceneObject> model) {
    if (model) model->SetParent(root, Keep::Local);
  });
  return made;
}

void NPCController::Talk() {
  constexpr float Eyes = 1.3f, Away = 3.2f;
  CityCamera::Instance->Approach(Object(), Eyes * row.Scale, Away);
  switch (row.Type) {
    case Cat:
      return MainScene::Instance->Talk();
    case Rankings:
      return Screens::Open("RankingList", 1);
    case Mailbox:
      return Screens::Open("MailListUI");
    case Mayor:
      return ShowTower();
  }
  MainScene::Instance->StayFor(3);
}

// He points at it, and the camera looks past him.
void NPCController::ShowTower() {
  constexpr float Waist = 0.8f, Behind = 4.6f;
  constexpr double Moment = 8;
  const Vec3 tower = ZhuchengController::Instance->Tower->Position();
  Object().LookAt({tower.x, Position().y, tower.z});
  After(Moment, [this] { Object().SetEulerDegrees({0, row.Angle, 0}); });
  Move("PveNpcZhidian");
  AudioManager::PlayAudio(AudioName::市长);
  CityCamera::Instance->Approach(Object(), Waist, -Behind);
  MainScene::Instance->Talk({"欢迎来到广场！想战斗的话，就去那座涂鸦塔，对手都在那里等你。"});
}
