/*
 * Leaves a bubble at a place and lets its fighter call it back later. AddHuixuanSign takes the
 * bubble from the effects, sets it up and enters it in the fighter's list; InitWithBombInfo makes
 * it listen for the recall. PaopaoHuiXuan then sends it flying with the recall skill's row. The
 * subscription lives in waits, which is closed on recall, removal or disabling, so a bubble
 * answers one recall at most.
 */
#include "fight/bombs/PaoPaoMarkController.h"

#include "core/Debuger.h"
#include "data/RoomInfo.h"
#include "engine/base/text.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<PaoPaoMarkController> registered;

void PaoPaoMarkController::AddHuixuanSign(const BulletInfo& bullet, Vec3 place) {
  if (!bullet.PCM) return;
  const Ref<SceneObject> bubble =
      EffectRecoveryManager::GetEffectGameObject("paopao_mark", bullet.PCM->PlayerInfo->SelfTrueColor());
  const Ref<PaoPaoMarkController> mark = bubble ? bubble->Get<PaoPaoMarkController>() : nullptr;
  if (!mark) return;
  bubble->SetParent(nullptr);
  bubble->SetPosition(place);
  QXFight::SetEffectObjectLayer(*bubble, bullet.AttackUserID);
  bubble->SetActive(true);
  mark->InitWithBombInfo(bullet, bullet.PCM->AudioSource);
  constexpr int Usual = 9;  // where the row names no limit
  const int most = bullet.SkillInfo->SkillObjMax;
  // The list gets the limit along with the bubble: a SkillObjMax of 5 allows 5, while 0 or less
  // falls back to 9.
  bullet.PCM->AddHuiXuanPaoPao(static_cast<size_t>(most > 0 ? most : Usual), mark);
}

void PaoPaoMarkController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  FlyingBubble::InitWithBombInfo(bomb, sound);
  bomb.PCM->PaopaoHuiXuan.Add(waits, [this](const Skill& recall) { PaopaoHuiXuan(recall); });
}

void PaoPaoMarkController::OnDisabled() {
  // Ends the subscription whose callback holds a bare this, before the bubble is put out of use.
  waits.Close();
  FlyingBubble::OnDisabled();
}

void PaoPaoMarkController::RemoveSignAsHuixuan() {
  waits.Close();
  FlyOver();
}

void PaoPaoMarkController::PaopaoHuiXuan(const Skill& recall) {
  waits.Close();
  if (const Ref<RoomUserInfo>& seat = bombInfo.PCM->PlayerInfo->ORoomUserInfo)
    Debuger::Log("{}---发动回旋泡泡", seat->name);
  // From here on the radius, the speed and HarmAt go by the recall skill, no longer by the one
  // that left the bubble.
  row = recall;
  GiveRadius(row);
  const Vec3 way = bombInfo.PCM->Position() + Up - Position();
  // Time to cover the way from rest with FlySpeed as acceleration: 8 units at 4 take sqrt(16 / 4)
  // = 2 seconds. The floor of 0.1 avoids a division by zero.
  const float seconds = std::sqrt(2 * glm::length(way) / std::max(row.FlySpeed, 0.1f));
  Object().SetRotation(LookRotation(way));
  // KeepTime can only shorten the flight: with 2 seconds needed, 1.5 ends it early and 5 changes
  // nothing.
  StartFly(Vec3(0), Normalise(way) * row.FlySpeed, row.KeepTime > 0 ? std::min(row.KeepTime, seconds) : seconds);
}

float PaoPaoMarkController::HarmAt(float distance) const {
  return row.CAttackValue - static_cast<float>(Truncate(distance)) * row.DamageReduce;
}
