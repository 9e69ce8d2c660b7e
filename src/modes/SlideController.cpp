/*
 * Builds a slide out of copies of one piece and carries fighters down it. A contact starts
 * WaitForCanDoAnything, which holds the fighter's id in pcmIdList, waits until he can move and
 * then runs BeginSlide. That one sets him on an invisible seat, which a tween moves along the
 * path, and lets him go at the end or when IsSliding is cleared from elsewhere. The path is local
 * to the slide and is turned into world places for each ride.
 */
#include "modes/SlideController.h"

#include "data/Item.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"
#include "net/ServerAPI.h"

static const RegisterComponent<SlideController> registered;

// How what the head wears flies behind him, by the family of his weapon.
static float CoastSpeed(const EquipsController& hands) {
  // Indexed by the last two digits of Subtype2, held to 0 to 7; no weapon counts as 0. A Subtype2
  // of 102 gives 7, or 7.5 when Sex is not 1, while a speed of 0 stays 0.
  constexpr float Boys[] = {0, 2, 7, 7, 2, 5, 0, 6};
  const Item* const weapon = Item::GetItemByID(hands.EquipID);
  const float speed = Boys[weapon ? std::clamp(weapon->Subtype2 % 100, 0, 7) : 0];
  return speed > 0 && hands.Sex != 1 ? speed + 0.5f : speed;
}

static void Coast(const PlayerControllerManager& fighter, float speed) {
  if (const Ref<HairController> hair = fighter.mHairController()) {
    hair->SetFloat("CoastSpeed", speed);
    hair->SetTrigger("Coast");
  }
}

void SlideController::OnStarted() {
  constexpr float Overlap = 0.12f;
  for (size_t i = 1; Piece && i < SliderPath.size(); ++i) {
    const Vec3 from = SliderPath[i - 1], way = SliderPath[i] - from;
    const Ref<SceneObject> part = SceneObject::Copy(*Piece, Object());
    // Each piece is centred between two points and stretched along z, with some overlap to close
    // the joints. From z 0 to z 4 it sits at 2 and is 4.12 long, so it sticks out 0.06 at both
    // ends.
    part->SetLocalPosition(from + way * 0.5f);
    part->SetLocalRotation(LookRotation(way));
    part->SetLocalScale({1, 1, glm::length(way) + Overlap});
    part->SetActive(true);
  }
}

// Of others' fighters their frames tell.
void SlideController::OnContactBegan(const Contact& contact) {
  const Ref<PlayerControllerManager> fighter = contact.Object().Get<PlayerControllerManager>();
  if (!fighter || !fighter->PlayerInfo->RunsHere() || fighter->PlayerInfo->Hp->IsDie()) return;
  // Lasting contacts come through here as well, so without the list a fighter in the mouth would
  // get another routine with each of them.
  if (!fighter->PlayerInfo->IsSliding && !std::ranges::count(pcmIdList, fighter->PlayerInfo->UserId))
    Run(WaitForCanDoAnything(fighter));
}

Routine SlideController::WaitForCanDoAnything(Ref<PlayerControllerManager> fighter) {
  constexpr float Rests = 1;
  // The id is copied because the fighter may be gone by the time it has to be erased.
  const int id = fighter->PlayerInfo->UserId;
  pcmIdList.push_back(id);
  co_await Until(
      [fighter] { return !fighter || fighter->PlayerInfo->Hp->IsDie() || fighter->PlayerInfo->IsCanMove(); });
  if (fighter && !fighter->PlayerInfo->Hp->IsDie()) co_await BeginSlide(fighter);
  // He stays on the list a little after the ride, or after a wait that came to nothing, so that he
  // isn't taken again at once.
  co_await Seconds(Rests);
  std::erase(pcmIdList, id);
}

Routine SlideController::BeginSlide(Ref<PlayerControllerManager> fighter) {
  constexpr int Slides = 3;  // what the server counts
  PlayerInfo& info = *fighter->PlayerInfo;
  fighter->CutSkills();
  if (info.IsMain() && CrosshairController::Instance) CrosshairController::Instance->GatlingDieCrossHair();
  Coast(*fighter, CoastSpeed(*fighter->EquipController));
  if (info.Form() == SelfMode::墨鱼) fighter->AddChangeModeMsgToCache();
  if (info.IsMain()) ServerAPI::FightOp(Slides, 1, "", "", 0, 0, "");

  const Ref<SceneObject> seat = SceneObject::Make("Seat");
  std::vector<Vec3> way;
  float length = 0;
  for (const Vec3& point : SliderPath) {
    // Position and rotation of the slide count here, its scale doesn't. The path needs two points
    // at least: the first places the seat, the second gives it its facing.
    way.push_back(Position() + Object().Rotation() * point);
    if (way.size() > 1) length += glm::distance(way.back(), way[way.size() - 2]);
  }
  seat->SetPosition(way.front());
  way.erase(way.begin());
  seat->SetRotation(LookRotation(way.front() - seat->Position()));
  info.SetCannotDoAnything();
  info.IsSliding = true;
  fighter->SlideObjTf = seat;
  fighter->SetMsgState(MsgLocation::攻击状态, static_cast<int>(SkillState::滑梯));
  fighter->SetSkillIndex();
  fighter->AnimatorController->SetSlide(true);

  // A path of 22 metres at speed 11 takes 2 seconds.
  const float seconds = length / speed;
  Tween::Along(seat, way, seconds).Ease(Linear);
  Vec3 last = seat->Position();
  // The fighter is tested before info, which belongs to him and must not be touched once he is
  // gone.
  for (float passed = 0; passed < seconds && fighter && info.IsSliding; passed += Time::Delta()) {
    co_await NextFrame();
    const Vec3 step = seat->Position() - std::exchange(last, seat->Position());
    // A step of a centimetre or less gives no dependable direction, so the seat keeps its last
    // facing.
    if (glm::length(step) > 0.01f) seat->SetRotation(LookRotation(step));
  }
  if (fighter) {
    fighter->FinisSlide();
    Coast(*fighter, 0);
  }
  seat->Destroy();
}
