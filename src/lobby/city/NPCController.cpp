/*
 * Builds the helpers of the square from table rows and answers the player who comes to them. Make
 * sets up figure, place and name; after that row.Type alone decides which effects, idle moves,
 * camera view and window one gets. Talk hides the stick, sends the camera over and opens a window,
 * and LeaveNpc takes back what Talk changed on the figure.
 */
#include "lobby/city/NPCController.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Outfit.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/scene/object.h"
#include "lobby/ZhuchengController.h"
#include "lobby/city/MainScene.h"
#include "lobby/city/NPCUI.h"
#include "lobby/city/NearOutline.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Screens.h"

Ref<NPCController> NPCController::Make(const NPCData& row) {
  const Ref<SceneObject> root = SceneObject::Make(row.Name);
  root->SetPosition({row.CoordX, row.CoordY, row.CoordZ});
  root->SetEulerDegrees({0, row.Angle, 0});
  root->SetLocalScale(row.Scale);
  const Ref<NPCController> made = root->Add<NPCController>();
  // OnStarted and OnFrame choose by row.Type, so the row has to be in place before the component
  // starts.
  made->row = row;
  // People wear what their row says; everything else is a model of its own.
  if (!row.Desc.empty()) {
    made->Wear({.sex = row.Def == "Boy" ? 1 : 2, .worn = UserEquipeds::GetUserEquipeds(row.Desc)});
    return made;
  }
  made->NamePoint = SceneObject::Make("Name", root);
  made->NamePoint->SetLocalPosition({0, made->NameHeight(), 0});
  // The model may come later than the root. Without one the root still stands there with its name
  // and can be talked to.
  CharacterModel::MakePlain("Model/Models/" + row.Def + ".rs", [root](Ref<SceneObject> model) {
    if (model) model->SetParent(root, Keep::Local);
  });
  return made;
}

void NPCController::OnStarted() {
  using Effects = EffectRecoveryManager;
  Object().Add<NearOutline>();
  if (row.Type == Cat)
    PaopaoObj = Effects::ShowOn(Object(), Effects::GetEffectObject("CatPaoPao"), {-0.042f, 1.7f, -0.812f});
  if (row.Type != Mailbox) return;
  GameDelegateMgr::RegMailChange(*this, [this](const Json&) { ShowMail(); });
  ShowMail();
}

// New letters, or old ones only.
void NPCController::ShowMail() {
  using Effects = EffectRecoveryManager;
  constexpr Vec3 Over(0, 2.5f, 0);
  // An effect is made the first time it is wanted and afterwards only switched, so repeated mail
  // changes don't pile up copies.
  const auto show = [this, Over](Ref<SceneObject>& effect, const char* name, bool on) {
    if (on && !effect) effect = Effects::ShowOn(Object(), Effects::GetEffectObject(name), Over);
    if (effect) effect->SetActive(on);
  };
  show(Mail, "Mail", GameCache::newMailNum > 0);
  show(OpenMail, "OpenMail", GameCache::newMailNum == 0 && !GameCache::MaiList.empty());
}

// Nobody stands still for ever.
void NPCController::OnFrame() {
  constexpr int Soonest = 20, Latest = 50;  // seconds
  if (row.Type != Mayor || Time::Now() < wakeTime) return;
  // The first pass finds wakeTime at 0 and only sets the clock: at second 100 the first move falls
  // between 120 and 150. Without this he would move as soon as he appears.
  if (std::exchange(wakeTime, Time::Now() + Random::Range(Soonest, Latest)) == 0) return;
  Set("Idle", static_cast<float>(Random::Range(1, 4)));
  Move("ChangeIdle");
}

void NPCController::Talk() {
  constexpr float Eyes = 1.5f, Away = 3.2f;
  MainScene::Instance->HideLeftJoy();
  if (row.Type == Matches) return Screens::Open("FightModeSelUI");
  MainScene::NotSeeOtherPlayer(Object());  // he may stand between
  if (PaopaoObj) PaopaoObj->SetActive(false);
  if (row.Type == Mayor) return ShowTower();
  // The eye height grows with the figure: a scale of 1.2 puts the camera at 1.8.
  MainScene::Approach(Object(), {.place = {0, Eyes * row.Scale, Away}, .turn = {4, 180, 0}});
  if (row.Type == Cat) NPCUI::Show(this);
  if (row.Type == Rankings) Screens::Open("RankingList", 1);
  if (row.Type == Mailbox) Screens::Open("MailListUI");
}

void NPCController::LeaveNpc() {
  if (PaopaoObj) PaopaoObj->SetActive(true);
  if (row.Type != Mayor) return;
  // ShowTower has turned him towards the tower, so he goes back to the angle of his row.
  Object().SetEulerDegrees({0, row.Angle, 0});
  Move("ZCClick");
}

void NPCController::PveNpcTalk() const { Move("ZCClick"); }
void NPCController::PveNpcZhidian() const { Move("PveNpcZhidian"); }

// He points at it, and the camera looks over his shoulder.
void NPCController::ShowTower() {
  const Vec3 tower = ZhuchengController::Instance->Tower->Position();
  // The target takes his own height, so he turns without tilting up at the tower.
  Object().LookAt({tower.x, Position().y, tower.z});
  PveNpcZhidian();
  AudioManager::PlayAudio(AudioName::市长);
  MainScene::Approach(Object(), {.place = {2.6f, 1, -4.6f}, .turn = {0, -26, 0}});
  NPCUI::Show(this, {"欢迎来到广场！想战斗的话，就去那座涂鸦塔，对手都在那里等你。"});
}
