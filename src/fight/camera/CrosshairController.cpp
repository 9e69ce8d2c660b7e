/*
 * Runs the crosshair of the main player: which one shows, where it stands, its colour, marks,
 * charge gauges and the zoom of the scope. InitCrossHair picks NowCrosshairItem by mech or weapon,
 * and marks, tint and springing work on that one. The gauges instead look up the item of their own
 * weapon kind through Of. OnFrame follows the fighter's form, colours the crosshair by a ray along
 * the aim and moves it with the camera's pitch. InitRayDistance sets how far that ray goes, so it
 * has to run again when the weapon changes.
 */
#include "fight/camera/CrosshairController.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<CrosshairController> controller;
static const RegisterComponent<CrosshairItem> item;
static const RegisterComponent<CrosshairController1> ofMechs;

namespace {

// The names are those of the nodes below CrosshairObject. A kind that is not listed has no
// crosshair of its own, and Of returns null for it.
constexpr std::pair<TbItemSubType2, const char*> Crosshairs[] = {
    {TbItemSubType2::机枪, "JQ"},    {TbItemSubType2::狙击枪, "JJQ"}, {TbItemSubType2::刷子, "SZ"},
    {TbItemSubType2::泡泡枪, "PPQ"}, {TbItemSubType2::加特林, "JTL"}, {TbItemSubType2::榴弹枪, "LDP"},
    {TbItemSubType2::毛笔, "BS"},
};

void Show(const Ref<SceneObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

}  // namespace

// The rest places are stored on the first call, before anything has moved, and each target is
// counted from them, so calls that interrupt each other don't make the marks drift. Each axis
// moves away from zero: with distance 8 a mark at (20, 0) goes to (28, 0) and one at (-20, 0) to
// (-28, 0). Distance 0 brings them home.
void CrosshairItem::Spring(float distance, float seconds) {
  if (rest.empty())
    for (const Ref<SceneObject>& mark : BeatImgs) rest.push_back(mark->LocalPosition());
  for (size_t i = 0; i < BeatImgs.size(); ++i)
    Tween::MoveLocal(BeatImgs[i], rest[i] + glm::sign(rest[i]) * distance, seconds);
}

// Hidden marks are coloured too, so they already match when they are shown. Of the two groups the
// children are tinted, not the group itself. An item may lack any of these parts.
void CrosshairItem::Tint(const Colour& colour, float seconds) const {
  std::vector<Ref<SceneObject>> parts = {XuliImg, HitImg, KillImg};
  for (const Ref<SceneObject>& group : {ComImg, AuxiliarylineImg})
    if (group) parts.insert(parts.end(), group->Children().begin(), group->Children().end());
  for (const Ref<SceneObject>& part : parts)
    if (part) Tween::Tint(part, colour, seconds);
}

void CrosshairController1::JujiBeginXuliCrossHair(float fillTime) {
  crosshairInShowImg = Tween::Fill(XuliImg, 1, fillTime).Ease(Linear);
}

// The tween is stopped first, or it would go on filling the gauge after the reset.
void CrosshairController1::JujiEndXuliCrossHair() {
  crosshairInShowImg.Kill();
  XuliImg->Get<Image>()->SetFill(0);
}

void CrosshairController::OnStarted() {
  // Must come first, as InitCrossHair looks for the items below it.
  CrosshairObject = Object().Find("CrossHair");
  InitCrossHair();
  InitRayDistance();
}

// The weapon

Ref<CrosshairItem> CrosshairController::Of(TbItemSubType2 weapon) const {
  for (const auto& [kind, node] : Crosshairs)
    if (const Ref<SceneObject> found = kind == weapon ? CrosshairObject->Find(node) : nullptr)
      return found->Get<CrosshairItem>();
  return nullptr;
}

void CrosshairController::ShowHitState() { Mark(false, 0.5f); }
void CrosshairController::ShowKillState() { Mark(true, 1); }
void CrosshairController::ShowSZAuxiliaryline() { ShowGuide(true); }
void CrosshairController::HideSZAuxiliaryline() { ShowGuide(false); }

// Call it when the new weapon and its skill are in place, since range and crosshair are both read
// from them here.
void CrosshairController::ChangeWeaponReset() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  PlayerInfo& info = *own->PlayerInfo;
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::靶场) {
    info.Energy.Add(info.Energy.Max);
    info.Ink.Add(info.Ink.Max);
  }
  InitRayDistance();
  InitCrossHair();
}

void CrosshairController::InitRayDistance() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // In a mech its skill counts instead of the weapon's. Without either the old distance stays.
  const std::shared_ptr<BaseSkill> gun = !own ? nullptr : own->jijiaSkill ? own->jijiaSkill : own->attackSkill;
  if (!gun) return;
  const Property& property = own->PlayerInfo->property;
  // The factor applies to the skill's distance only, not to the fixed part: 10 with a factor of
  // 1.2 and 1 fixed gives 13.
  rayDistance = gun->Data.Distance * property.GetAttactDistancePre() + property.GetAttackDiantanceFixed();
}

void CrosshairController::InitCrossHair() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Item* const weapon = own ? own->PlayerInfo->PWeapon : nullptr;
  if (!weapon) return;
  for (SceneObject* const crosshair : CrosshairObject->Children()) crosshair->SetActive(false);
  const Ref<CrosshairItem> chosen = own->jijiaSkill ? CrosshairObject->Find("Mech")->Get<CrosshairItem>()
                                                    : Of(static_cast<TbItemSubType2>(weapon->Subtype2));
  // If the weapon has no crosshair, the former item stays chosen, and InitChangeSelfMode shows it
  // again after the loop above hid it.
  if (chosen) NowCrosshairItem = chosen;
  InitChangeSelfMode();
}

void CrosshairController::InitChangeSelfMode() {
  if (!NowCrosshairItem) return;
  NowCrosshairItem->Tint(Colour(1, 1, 1, 1), 0);
  // Matches the white just set. If the aim is still on a target, the next frame finds a change and
  // turns it red again.
  onTarget = {};
  // Goes by the stored form, so ChangeUIWithSelfMode has to update that before it calls this. In
  // other forms than 人形 the crosshair is hidden.
  NowCrosshairItem->Object().SetActive(lastSelfMode == SelfMode::人形);
  for (const Ref<SceneObject>& part :
       {NowCrosshairItem->HitImg, NowCrosshairItem->KillImg, NowCrosshairItem->AuxiliarylineImg})
    Show(part, false);
}

// Each frame

void CrosshairController::OnFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && own->PlayerInfo->Form() != lastSelfMode) ChangeUIWithSelfMode();
  MutilPlayerIsInCamera();
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  if (!view) return;
  const float pitch = view->jiaodu_y;
  const Vec3 place = CrosshairObject->LocalPosition();
  // 0.75 units per degree, with zero at a pitch of -25: the lowest view, -45, gives -15 and the
  // highest, 40, gives 48.75.
  CrosshairObject->SetLocalPosition({place.x, (pitch + 25) / 90 * 67.5f, place.z});
  if (!NowCrosshairItem || !NowCrosshairItem->AuxiliarylineImg) return;
  // The guide line sinks as the view rises: -60 at pitch 0, -214 at 40. Its tilt goes along, from
  // 0 at pitch -45 to -85 at 40.
  NowCrosshairItem->AuxiliarylineImg->SetLocalPosition({0, 0.00375f * pitch * pitch - 4 * pitch - 60, 0});
  NowCrosshairItem->AuxiliarylineImg->SetLocalEuler({-45 - pitch, 0, 0});
}

void CrosshairController::ChangeUIWithSelfMode() {
  // The caller must have made sure that there is a main player.
  lastSelfMode = GameCache::MainPlayer()->PlayerInfo->Form();
  InitChangeSelfMode();
}

void CrosshairController::MutilPlayerIsInCamera() {
  constexpr LayerMask Targets = MaskOf(SettingUtil::enemyPlayLayer, SettingUtil::boxEnemy, SettingUtil::enemyCollider,
                                       SettingUtil::neutralObjectLayer);
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Ref<Camera> eye = Camera::Main();
  if (!eye || !own || own->life->IsOut()) return;
  const Vec3 aim = PlayerControllerManager::PointOfAim(own->Position(), rayDistance);
  const Vec3 look = Normalise(aim - eye->Position());
  // The ray starts level with the fighter, so that things between the camera and him don't count
  // as aimed at. If he is behind the camera, it starts at the camera itself.
  const Vec3 from = eye->Position() + look * std::max(0.0f, glm::dot(own->Position() - eye->Position(), look));
  const Hit hit = Physics::Ray(from, look, glm::distance(from, aim), SettingUtil::crossHairRayLayer);
  // A hit on any other layer, like no hit at all, leaves the crosshair white.
  CrosshairAimChange(hit && (Layer(hit.Object().Layer()) & Targets));
}

void CrosshairController::CrosshairAimChange(bool isSmall) {
  // Only a change starts a tint; otherwise the fade of 0.3 seconds would begin anew every frame.
  if (!NowCrosshairItem || onTarget == isSmall) return;
  onTarget = isSmall;
  NowCrosshairItem->Tint(isSmall ? Colour(1, 0, 0, 1) : Colour(1, 1, 1, 1), 0.3f);
}

// Marks

void CrosshairController::Mark(bool kill, float seconds) {
  if (!NowCrosshairItem) return;
  Show(NowCrosshairItem->HitImg, !kill);
  Show(NowCrosshairItem->KillImg, kill);
  // Works on the item that is current when the time is up. A mark left on a former item is hidden
  // by InitChangeSelfMode when that item is chosen again.
  After(seconds, [this, kill] { Show(kill ? NowCrosshairItem->KillImg : NowCrosshairItem->HitImg, false); });
}

void CrosshairController::ShowGuide(bool shown) {
  if (NowCrosshairItem) Show(NowCrosshairItem->AuxiliarylineImg, shown);
}

// Charges

void CrosshairController::JujiBeginXuliCrossHair(float fillTime, CallBack callBack) {
  // Drops the callback of a charge that was begun before. The new one comes at 0.9 of the fill
  // time, a little before the ring has finished shrinking.
  charging.Close();
  crosshairInShowImg = Tween::Scale(Of(TbItemSubType2::狙击枪)->XuliImg, 0.5f, fillTime).Ease(Linear);
  ::After(charging, 0.9 * fillTime, std::move(callBack));
}

void CrosshairController::JujiEndXuliCrossHair() {
  charging.Close();
  crosshairInShowImg.Kill();
  Of(TbItemSubType2::狙击枪)->XuliImg->SetLocalScale(1);
}

void CrosshairController::ZliudanBeginXuliCrossHair(float scopeTime, float fillTime) {
  // The scope opens only when the gauge has reached 0.2. Ending the charge earlier kills the
  // tween, and with it that step.
  liudanXuliCrossBlueTweener =
      Tween::Fill(Of(TbItemSubType2::榴弹枪)->XuliImg, 0.2f, fillTime).Ease(Linear).Then([this, scopeTime] {
        BeginOpenMirror(scopeTime);
      });
}

void CrosshairController::ZliudanEndXuliCrossHair() {
  liudanXuliCrossBlueTweener.Kill();
  Of(TbItemSubType2::榴弹枪)->XuliImg->Get<Image>()->SetFill(0);
  EndOpenMirror();
}

void CrosshairController::GatingBeginXuliCrossHair(float fillTime, CallBack callBack) {
  showImageFireTweener.Kill();
  const Ref<SceneObject> gauge = Of(TbItemSubType2::加特林)->XuliImg;
  // The time is cut to what is still missing, so the gauge fills at the same speed from any level:
  // with 0.4 filled and a fill time of 2 it takes 1.2 seconds.
  showImageXuliTweener =
      Tween::Fill(gauge, 1, (1 - gauge->Get<Image>()->fill) * fillTime).Ease(Linear).Then(std::move(callBack));
}

void CrosshairController::GatlingEndXuliCrossHair(float fillTime, CallBack callBack) {
  showImageXuliTweener.Kill();
  // Emptying takes half the fill time from any level, so a gauge that is less full sinks more
  // slowly.
  showImageFireTweener =
      Tween::Fill(Of(TbItemSubType2::加特林)->XuliImg, 0, 0.5f * fillTime).Ease(Linear).Then(std::move(callBack));
}

void CrosshairController::GatlingDieCrossHair() {
  // Both tweens write the same gauge, so both must stop before it is emptied.
  KillGatlingTween();
  Of(TbItemSubType2::加特林)->XuliImg->Get<Image>()->SetFill(0);
}

void CrosshairController::KillGatlingTween() {
  showImageXuliTweener.Kill();
  showImageFireTweener.Kill();
}

// The scope

void CrosshairController::BeginOpenMirror(float seconds) {
  constexpr float Close = 20;
  // Has to precede `scoped = true`, as it clears that flag. It also puts a scope that is still
  // open back to 60, so the zoom starts from there.
  EndOpenMirror();
  scoped = true;
  const Ref<Camera> eye = Camera::Main();
  camerafieldTweener = Tween::Value(
                           *eye, Close, seconds, [eye] { return eye->fieldOfView; },
                           [this, eye](float angle) {
                             constexpr float InTheWay = 45;
                             eye->fieldOfView = angle;
                             // From 60 down to 20 this is reached after three eighths of the time.
                             // It is called on every later step too, which ShowOwnBody ignores.
                             if (angle < InTheWay) ShowOwnBody(false);
                           })
                           .Ease(Linear);
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->SetXuliXYSec();
}

// So close, his own head would fill a third of the picture.
void CrosshairController::ShowOwnBody(bool shown) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Goes on only when the state changes, so repeated calls don't touch the parts again.
  if (std::exchange(hidden, !shown) == !shown || !own) return;
  for (const Ref<Visual>& part : own->appendObjectController->Body()) part->visible = shown;
}

void CrosshairController::EndOpenMirror() {
  constexpr float Usual = 60;
  camerafieldTweener.Kill();
  // Only an open scope resets the angle, so ending one that never opened leaves a field of view
  // set elsewhere alone.
  if (std::exchange(scoped, false) && Camera::Main()) Camera::Main()->fieldOfView = Usual;
  ShowOwnBody(true);
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->GetXYSec();
}

// Shots

void CrosshairController::JQFireAniStart() {
  if (NowCrosshairItem) NowCrosshairItem->Spring(NowCrosshairItem->beat, 0.3f);
}

void CrosshairController::JQFireAniEnd() {
  if (NowCrosshairItem) NowCrosshairItem->Spring(0, 0.3f);
  // The next burst starts again with a beat on its first call, and with the smaller distance.
  ChangeNum = FrameNum = 0;
}

void CrosshairController::JQFireingAni() {
  constexpr int speed = 15;
  // Counts calls, not time: calls 0, 15, 30 and so on spring, by 8 and 13 in turn.
  if (FrameNum++ % speed == 0 && NowCrosshairItem) NowCrosshairItem->Spring(ChangeNum++ % 2 ? 13 : 8, 0.2f);
}
