/*
 * Turns the direction of a stick into steps of a CharacterBody. Push stores the direction, and
 * Step, called once a frame, turns the object, moves it and says whether it walked. Bind connects
 * both stick layouts of a window to one receiver, which gets zero when the thumb lifts.
 */
#include "lobby/walk/StickWalker.h"

#include "core/SettingUtil.h"
#include "data/PrefsService.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "fight/hud/FightJoy.h"

static const RegisterComponent<StickWalker> registered;

void StickWalker::OnCreated() { body = Object().Add<CharacterBody>(); }

void StickWalker::SetMeasures(float radius, float height) {
  body->SetRadius(radius);
  body->SetMeasures(height, {0, height / 2, 0});
}

void StickWalker::Push(Vec2 stick) {
  // Only a changed direction restarts the time; a stick that stays exactly the same for longer
  // than moveContinuedTime no longer moves him.
  if (stick != moveVec) held = 0;
  moveVec = stick;
}

bool StickWalker::Step() {
  constexpr float Fall = 10, TurningSpeed = 240;  // a second
  held += Time::Delta();
  if (moveVec == Vec2(0) || held > SettingUtil::moveContinuedTime) return false;
  // With x first, up (0, 1) gives 0 degrees and right (1, 0) gives 90, each added to the heading.
  const float wanted = heading + glm::degrees(std::atan2(moveVec.x, moveVec.y)), now = Object().EulerDegrees().y;
  // The remainder picks the shorter way round: from 350 to 10 the difference is -340, which
  // becomes 20.
  const float way = std::remainder(wanted - now, 360.0f), most = TurningSpeed * Time::Delta();
  Object().SetEulerDegrees({0, now + std::clamp(way, -most, most), 0});
  // He walks in the wanted direction at once, even while the body is still turning towards it.
  const float angle = glm::radians(wanted);
  body->Move((Vec3(std::sin(angle), 0, std::cos(angle)) * speed + Vec3(0, -Fall, 0)) * Time::Delta());
  return true;
}

void StickWalker::Bind(const Tracked& owner, SceneObject& comesToThumb, SceneObject& hasItsPlace,
                       std::function<void(Vec2)> push) {
  SceneObject& ring = *hasItsPlace.Find("LeftJoyImage/LeftJoy");
  ring.SetPosition(PrefsService::GetLeftJoy2Pos(ring.Position()));
  FightLeftJoy::Choose(comesToThumb, hasItsPlace);
  for (SceneObject* const layout : {&comesToThumb, &hasItsPlace}) {
    FightLeftJoy& stick = *layout->GetBelow<FightLeftJoy>();
    stick.OnJoyStickTouchMove.Add(owner, [push, held = Ref(&stick)](Vec2 way) {
      // Moves count only while the stick is entered; letting go is passed on regardless, so he
      // can't keep walking.
      if (held->isEnterJoy) push(way);
    });
    stick.OnJoyStickTouchEnd.Add(owner, [push] { push(Vec2(0)); });
  }
}
