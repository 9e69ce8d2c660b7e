/*
 * Connects the touch controls of a fight's screen with the own fighter. FindNodes collects the
 * controls, Init then places them and binds sticks and buttons, and InitWithPlayer finally fills
 * in the pictures, colours and fire events that depend on what the fighter carries. The handlers
 * look the fighter up again at each touch instead of keeping him. The right stick also drives the
 * fire button, so one finger can aim and shoot.
 */
#include "fight/hud/FightBaseUI.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/scene/tween.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightJoy.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillServers.h"
#include "figures/EquipsController.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/TouchWidgets.h"
#include "ui/UIAnimators.h"

static const RegisterComponent<ThrowPress> press;

namespace {

// What other screens and tutorials hear of.
enum Operation : int { Throw = 3, Attack = 4, JumpUp = 5, Form = 6 };

using Node = Ref<UIWrapper> FightBaseUI::*;
// Pairs each public member with its path below the window, and FindNodes fills them in one loop. A
// new control needs an entry here, or its Ref stays empty.
constexpr std::pair<Node, const char*> Nodes[] = {
    {&FightBaseUI::UILeftJoy1, "LeftJoy1"},       {&FightBaseUI::UILeftJoy2, "LeftJoy2"},
    {&FightBaseUI::UIRightJoy, "RightJoyImage"},  {&FightBaseUI::UIJump, "JumpButton"},
    {&FightBaseUI::UIFight, "FightButton"},       {&FightBaseUI::UIBomb, "BombEmpty/BombButton"},
    {&FightBaseUI::UISkill, "EngSkill"},          {&FightBaseUI::UIChange, "ChangeEmpty/ChangeButton"},
    {&FightBaseUI::UIMiniMap, "MiniMap"},         {&FightBaseUI::UICross, "CrossHair"},
    {&FightBaseUI::UIBloodScreen, "BloodScreen"}, {&FightBaseUI::UIInkNoEnough, "InkNoEnough"},
    {&FightBaseUI::UIEngNoEnough, "EngNoEnough"}, {&FightBaseUI::UICannotDown, "CannotDown"},
};

// Whether the weapon must pause. An ink-fish has none: who fires becomes a person first.
bool IsHeldUp() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Not held up without a running fight or fighter, nor while his person object is inactive, since
  // an ink-fish's press has to get through to turn him back.
  if (!ScenesManager::IsGameRun() || !own || !own->appendObjectController->PersonObject->ActiveSelf()) return false;
  // With something like the cannon in use, the state of the own weapon must not block the button.
  if (FightBaseUI::BInstance && FightBaseUI::BInstance->firesAnother) return false;
  const Ref<SceneObject> weapon = own->EquipController->Weapon;
  // A weapon that is missing or hidden holds the fire back. After that the attack skill decides,
  // by its own readiness and by the ink; without such a skill nothing is held up.
  if (!weapon || !weapon->ActiveSelf()) return true;
  return own->attackSkill && (!own->attackSkill->IsCanDoSkill() || !own->attackSkill->IsEnoughInk(true));
}

void ShowPressed(bool pressed) {
  if (FightBaseUI::BInstance && FightBaseUI::BInstance->UIAnimatorFight)
    FightBaseUI::BInstance->UIAnimatorFight->SetIsDown(pressed);
}

// The comma expression is here for its two assignments, which run during static initialisation;
// the constant itself is just true. Both hooks exist before any screen does, so they test
// BInstance and the fighter at each call.
const bool fireButton = (LongPress::isHeldUp = IsHeldUp, LongPress::showPressed = ShowPressed, true);

}  // namespace

Ref<PlayerControllerManager> FightBaseUI::Own() { return GameCache::MainPlayer(); }

PlayerInfo* FightBaseUI::OwnInfo() {
  const Ref<PlayerControllerManager> own = Own();
  return own ? own->PlayerInfo.Get() : nullptr;
}

void FightBaseUI::FindNodes() {
  UIWrapper& window = *Window();
  // The table has to be worked through first, because the lines below search inside UIChange,
  // UISkill, UIBomb and UIFight.
  for (const auto& [member, path] : Nodes) this->*member = window[path];
  UIInkValue = (*UIChange)["InkJDT"];
  EnergyJDT = (*UISkill)["EngSkillBtn/JDT"];
  EnergySkillImg = (*UISkill)["EngSkillBtn/Image"];
  FullEnergyObj = (*UISkill)["EngSkillBtn/Full"]->Object();
  BombJDT = (*UIBomb)["JDT"];
  BombSkillImg = (*UIBomb)["Image"];
  normalButton = UIFight->Get<LongPress>();
  UIAnimatorFight = (*UIFight)["Animator"]->Get<::UIAnimatorFight>();
  FightRightJoy = UIRightJoy->Get<::FightRightJoy>();
  // The fire button is the right stick's knob: it follows the finger and marks where a touch
  // counts as firing.
  FightRightJoy->JoyObject = UIFight->Object();
}

// Needs the nodes from FindNodes. The virtual actions are called through lambdas, so a screen that
// overrides Jump or ChangeMode gets the touches without binding anything again.
void FightBaseUI::Init() {
  Object().Add<CrosshairController>();
  ChangetFightSet();
  BindSticks();
  UIBomb->Get<ThrowPress>()->AddClickEvent([this] { ThrowButtonClick(); });
  (*UISkill)["EngSkillBtn"]->Get<ThrowPress>()->AddClickEvent([this] { ActivtSkill(); });
  UIChange->Get<ThrowPress>()->AddClickEvent([this] { ChangeMode(); });
  UIJump->Get<ThrowPress>()->AddClickEvent([this] { Jump(); });
}

// Both kinds of the left stick stay bound: the player may change over during the fight.
void FightBaseUI::BindSticks() {
  // The handlers ask for the own fighter at each event, so they also reach a fighter who was put
  // in place after the binding.
  for (const Ref<UIWrapper>& layout : {UILeftJoy1, UILeftJoy2}) {
    ::FightLeftJoy& stick = *(*layout)["LeftJoyImage"]->Get<::FightLeftJoy>();
    stick.OnJoyStickTouchBegin.Add(*this, [](Vec2 place, bool) { Own()->On_JoystickLeftMoveStart(place); });
    stick.OnJoyStickTouchMove.Add(*this, [](Vec2 offset) { Own()->On_JoystickLeftMove(offset); });
    stick.OnJoyStickTouchEnd.Add(*this, [] { Own()->On_JoystickLeftMoveEnd(); });
  }
  FightRightJoy->OnJoyStickTouchBegin.Add(
      *this, [this](Vec2 place, bool isClick) { On_JoystickRightMoveStart(place, isClick); });
  FightRightJoy->OnJoyStickTouchMove.Add(*this, [this](Vec2 moved) { On_JoystickRightMove(moved); });
  FightRightJoy->OnJoyStickTouchEnd.Add(*this, [this] { On_JoystickRightMoveEnd(); });
}

void FightBaseUI::On_JoystickRightMoveStart(Vec2, bool isClick) {
  // Only a touch that began on the fire button presses it; one beside it merely turns the camera.
  if (isClick) normalButton->OnPointerDown();
}
// Runs at the end of each right-stick touch, also one that only aimed, so the button can be told
// of a release without a press before it.
void FightBaseUI::On_JoystickRightMoveEnd() { normalButton->OnPointerUp(); }

void FightBaseUI::Turn(Vec2 degrees) {
  const Ref<PlayerControllerManager> own = Own();
  if (!own || !own->PlayerInfo->IsCanRotate()) return;
  // Confusion reverses both axes: a turn of (3, -1) becomes (-3, 1).
  const bool confused = own->playerBuffController && own->playerBuffController->isConfusion;
  own->rpcPlayerManager->Turn(confused ? -degrees : degrees);
}

void FightBaseUI::On_JoystickRightMove(Vec2 moved) {
  const Ref<PlayerControllerManager> own = Own();
  if (!own->PlayerInfo->IsCanRotate()) return;
  const bool confused = own->playerBuffController && own->playerBuffController->isConfusion;
  own->rpcPlayerManager->RotateCamera(confused ? -moved : moved);
}

// The player's choices

// Where a block lies on the screen; the fight's own is beside it while it hides.
void FightBaseUI::Place(const Ref<UIWrapper>& node, Vec3 (*chosen)(const Vec3& fallback)) {
  // Works with distances from the screen's own position, so the result is right wherever the
  // screen lies. With the screen at x 2000 and a button at 2300, the fallback is 300; if the
  // player chose 250, the button goes to 2250.
  const Vec3 beside = Object().Position();
  node->Object().SetPosition(chosen(node->Position() - beside) + beside);
}

// Can be called again whenever the settings change. The blocks are placed before the sticks are
// initialised, because Init remembers the knob's present place as the one it returns to. The other
// way round, the fire button would jump back to its former place after the first touch.
void FightBaseUI::ChangetFightSet() {
  Place(UIJump, PrefsService::GetJumpButtonPos);
  Place(UIFight, PrefsService::GetFightButtonPos);
  Place(UIBomb, PrefsService::GetBombButtonPos);
  Place(UIChange, PrefsService::GetChangeButtonPos);
  Place(UISkill, PrefsService::GetEngSkillPos);
  Place((*UILeftJoy2)["LeftJoyImage/LeftJoy"], PrefsService::GetLeftJoy2Pos);
  FightLeftJoy = ::FightLeftJoy::Choose(UILeftJoy1->Object(), UILeftJoy2->Object());
  FightRightJoy->Init();
  GetXYSec();
}

void FightBaseUI::GetXYSec() { SetSensitivity(1, 1); }

// Starts from the stored settings and not from the current values, so switching between scope,
// gatling and normal aiming doesn't add up. GetXYSec, with factors of 1, undoes the others.
void FightBaseUI::SetSensitivity(float x, float y) {
  FightRightJoy->SelectSensitivity_x = PrefsService::getXsec() * x;
  FightRightJoy->SelectSensitivity_y = PrefsService::getYsec() * y;
}
void FightBaseUI::SetXuliXYSec() { SetSensitivity(SettingUtil::XuliXsecRadio, SettingUtil::XuliYsecRadio); }
void FightBaseUI::SetGatlingFireXYSec() {
  SetSensitivity(SettingUtil::GatlingFireXsecRadio, SettingUtil::GatlingFireYsecRadio);
}

void FightBaseUI::Call(const std::string& words, int sound, double seconds) {
  UIWrapper& line = *(*Window())["Call"];
  line["Text"]->SetText(words);
  line.Show();
  line.Object().SetLocalScale(Vec3(0.6f));
  Tween::Scale(line.Object(), 1, 0.25f).Ease(OutBack);
  if (sound) AudioManager::PlayAudio(sound);
  // Stops the timer of the call before. Otherwise a line shown at 0 s for 1.8 s would also hide
  // one that came at 1 s, after only 0.8 s.
  call.Stop();
  call = ::After(*this, seconds, [this] { (*Window())["Call"]->Hide(); });
}

// Ends both touches as if the fingers were lifted: the end events stop the walk and let go of the
// fire button, and the knobs go back to rest.
void FightBaseUI::ReleaseSticks() {
  FightLeftJoy->OnPointerUp();
  FightRightJoy->OnPointerUp();
}

void FightBaseUI::ShowControls(bool shown) {
  for (const Ref<UIWrapper>& node : {UICross, UIJump, UIFight, UIRightJoy, UIChange}) node->SetShow(shown);
  // Only the chosen stick's parent is switched, so the other layout stays as Choose left it.
  FightLeftJoy->Object().Parent()->SetActive(shown);
  // Grenade and ultimate come back only if there is a skill to show on them.
  UIBomb->SetShow(shown && BSkill);
  UISkill->SetShow(shown && MSkill);
  if (GameCache::RoomInfo->Rules().hasMap) UIMiniMap->SetShow(shown);
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::闯关 || style == FightStyle::自制地图单人关卡 || style == FightStyle::自制地图多人关卡)
    (*Window())["gold"]->SetShow(shown);
  // Raised last, so that listeners find the controls already visible and can hide some of them
  // again.
  if (shown) controlsBack.Raise();
}

// Buttons

void FightBaseUI::InitWithPlayer() {
  // Needs an own fighter, as his colour, weapon and skills are read without a test.
  ResetFireButtonEvent();
  const Colour ink = OwnInfo()->SelfTrueColor();
  UIInkValue->SetImageColor(ink);
  for (const Ref<Image>& layer : UIAnimatorFight->Object().AllBelow<Image>()) layer->SetColour(ink);
  (*UIFight)["Ink"]->SetImageColor(ink.Alpha(0.75f));
  // The effect is added only while the node is empty, so repeated calls don't pile up copies.
  if (!FullEnergyObj->ChildCount())
    EffectRecoveryManager::ShowOn(FullEnergyObj, EffectRecoveryManager::GetEffectGameObject("Skillopening", ink));
  // A skill he lacks gives a null row, which hides its button.
  const auto rowOf = [](const std::shared_ptr<BaseSkill>& skill) {
    return skill ? SkillServers::GetSkillByID(skill->Data.ID) : nullptr;
  };
  SetMSkill(rowOf(Own()->activeSkill));
  SetBSkill(rowOf(Own()->grenadeSkill));
}

void FightBaseUI::ResetFireButtonEvent() {
  Own()->PlayerDie.Add(*this, [this](int) { normalButton->PlayerDie(); });
  if (const Item* const weapon = OwnInfo()->PWeapon) ResetAttackEvent(weapon->ID);
}

void FightBaseUI::ResetAttackEvent(int weaponID) {
  // For an unknown weapon or a fighter without an attack skill, the button keeps the events it
  // had.
  if (!Item::GetItemByID(weaponID) || !Own()->attackSkill) return;
  // Makes a handler for one step of a skill. The skill is chosen when the handler runs, not when
  // it is bound, so a changed weapon is used at once; jijiaSkill goes before attackSkill while it
  // is set.
  const auto fire = [](void (BaseSkill::*step)()) {
    return [step] {
      if (!Own()) return;  // the fight ended below his finger
      const std::shared_ptr<BaseSkill> skill = Own()->jijiaSkill ? Own()->jijiaSkill : Own()->attackSkill;
      if (skill) (skill.get()->*step)();
    };
  };
  normalButton->interval = 0;  // the weapon keeps its own pauses
  normalButton->AddEvent(
      [start = fire(&BaseSkill::UserSkillStart)] {
        start();
        CrosshairController::Instance->JQFireAniStart();
        GameDelegateMgr::CallDoOperation(Attack);
      },
      [end = fire(&BaseSkill::UserSkillEnd)] {
        end();
        CrosshairController::Instance->JQFireAniEnd();
      },
      fire(&BaseSkill::UserSkill));
}

void FightBaseUI::TouchMoveForDts(Vec2 moved) { On_JoystickRightMove(moved); }
void FightBaseUI::MoveForward() { vec.y += 0.5f; }
void FightBaseUI::MoveForwardStop() { vec.y = 0; }

void FightBaseUI::ThrowButtonClick() {
  if (const std::shared_ptr<BaseSkill> grenade = Own()->grenadeSkill) grenade->UserSkillStart();
  // Listeners hear of the touch even if there was no grenade to throw.
  GameDelegateMgr::CallDoOperation(Throw);
}

void FightBaseUI::Jump() {
  Own()->PlayerJump();
  GameDelegateMgr::CallDoOperation(JumpUp);
}

void FightBaseUI::ChangeMode() {
  const Ref<PlayerControllerManager> own = Own();
  const Ref<PlayerBuffController> buffs = own->playerBuffController;
  // The refusals come before the operation is reported, so listeners hear of a change of form only
  // when it is really asked for. The change isn't made here: it goes out as a message.
  if (own->PlayerInfo->IsCloudNotDoAct() || own->PlayerInfo->Hp->IsDie()) return;
  if (buffs && buffs->limitChangeMode != LimitChangeMode::None) return;
  GameDelegateMgr::CallDoOperation(Form);
  own->AddChangeModeMsgToCache();
}

// Three stages follow each other through Then: the button swells, the ring runs, the button goes
// back to 1. With times 5 the ring takes five runs of one second. Its size and alpha are set first
// because an earlier pulse left them at 1.4 and 0. The callbacks copy their values, since they run
// long after this function has returned.
void FightBaseUI::Pulse(Ref<SceneObject> swelling, Ref<SceneObject> ring, float size, int times) {
  Tween::Scale(swelling, size, 0.1f).Loops(times, Loop::BackAndForth).Then([=] {
    ring->SetActive(true);
    ring->SetLocalScale(1);
    ring->Get<Image>()->SetAlpha(1);
    Tween::Scale(ring, 1.4f, 1).Loops(times);
    Tween::Fade(ring, 0, 1).Loops(times).Then([=] {
      ring->SetActive(false);
      Tween::Scale(swelling, 1, 0.1f);
    });
  });
}

void ThrowPress::AddClickEvent(std::function<void()> callBack) { clickCallBack = std::move(callBack); }
