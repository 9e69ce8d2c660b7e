/*
 * Two beams on the clock of StrikeController: one aims at a point fixed at the start, the other,
 * the pulse, follows its fighter. InitWithInkstrikeInfo must run before BeginEffect, which reads
 * the row and the fighter stored there. When the lead is over the base class calls WillToPos, then
 * the strikes, whose harm depends on the distance to a line through Aim().
 */
#include "fight/harm/InkstrikeController.h"

#include "core/MathUtil.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<InkstrikeController> registered;
static const RegisterComponent<MaiChongController> pulse;

void InkstrikeController::InitWithInkstrikeInfo(const BulletInfo& bullet) {
  // Comes first: the end point below is worked out from the row and the fighter that it stores.
  Ready(bullet);
  effectObject = nullptr;
  willEndPos = shot.PCM->Position() + shot.PCM->Object().ForwardAxis() * row.DamageSpace.x;
}

void InkstrikeController::BeginEffect(float windUp) {
  effectObject = Show(row.SkillEffect3, shot.PCM->Position());
  PlaceBeam();
  ShowBeam(false);
  // Without a parent it stays where it is when the fighter walks on.
  Object().SetParent(nullptr);
  Begin(windUp);
}

void InkstrikeController::PlaceBeam() const {
  constexpr Vec3 BeforeTheBody{0.44f, -1.28f, 0.898f};
  const SceneObject& caster = shot.PCM->Object();
  // The offset is turned with the caster, so the effect keeps its place before his body whichever
  // way he faces.
  if (effectObject) effectObject->Place(caster.Position() + caster.Rotation() * BeforeTheBody, caster.Rotation());
}

void InkstrikeController::WillToPos() {
  ShowBeam(true);
  // Called here too because the strikes, which shake as well, are held back where the fighter does
  // not run.
  ShakeCam();
}

// On other clients only its beginning is felt.
void InkstrikeController::SkillEffectInTime() {
  if (shot.PCM && shot.PCM->PlayerInfo->RunsHere()) StrikeController::SkillEffectInTime();
}

void InkstrikeController::ShowBeam(bool strikes) const {
  if (!effectObject) return;
  // One part is shown at a time: "Aim" during the lead, "Beam" from the first strike on.
  for (const auto& [part, shown] : {std::pair("Aim", !strikes), std::pair("Beam", strikes)})
    if (const Ref<SceneObject> node = effectObject->Find(part)) node->SetActive(shown);
}

// The beam goes with its cannon, whatever ends that.
void InkstrikeController::OnDisabled() {
  // The field is emptied before the effect is ended, so a second call finds null and does nothing.
  End(std::exchange(effectObject, nullptr));
  StrikeController::OnDisabled();
}

float InkstrikeController::FromBeam(Vec3 place) const {
  return MathUtil::distanceToLine(place, shot.PCM->Position(), Aim());
}

float InkstrikeController::HarmAt(Vec3 place) const {
  const float distance = FromBeam(place);
  // Full harm up to and including DamageSpace.z, with no loss over distance. A negative distance
  // counts as a miss.
  return distance >= 0 && distance <= row.DamageSpace.z ? row.CAttackValue : 0;
}

bool InkstrikeController::IsFelt(const PlayerControllerManager& own) const {
  constexpr float NearCannon = 26, NearBeam = 16;
  if (!shot.PCM) return false;
  // Who fired it feels it by his distance from this object, anyone else by his distance from the
  // line.
  return shot.PCM.Get() == &own ? glm::distance(own.Position(), Position()) < NearCannon
                                : FromBeam(own.Position()) < NearBeam;
}

// The pulse

void MaiChongController::OnFrame() {
  if (shot.PCM) PlaceBeam();
  InkstrikeController::OnFrame();
}

void MaiChongController::WillToPos() {
  // Happens once for each use, as the lead ends, and not again with the later strikes.
  if (shot.PCM) shot.PCM->playerCharatorController->FengHouPao();
  InkstrikeController::WillToPos();
}

Vec3 MaiChongController::Aim() const {
  // Worked out anew at each call, so a strike goes where the fighter faces at that moment, not
  // where he faced at the start.
  return shot.PCM->Position() + shot.PCM->Object().ForwardAxis() * row.DamageSpace.x;
}

void MaiChongController::Paint(PlayerInfo& caster) {
  const SceneObject& body = shot.PCM->Object();
  // Start and end are both raised by Up, so the painted line keeps the direction of the beam.
  shot.SkillMsg->StartPos = body.Position() + Up;
  QXFightRange::BuildupPaintWithRay(shot, caster, body.RightAxis(), body.ForwardAxis(), Aim() + Up);
}
