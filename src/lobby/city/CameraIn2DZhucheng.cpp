/*
 * Places the camera every frame for one of three views: behind the target, close to somebody, or
 * before a seat. Approach and SetSitCam only note whom to look at; OnLateFrame works out the
 * wanted place and point of sight, each case replacing the one before, so a seat wins over a close
 * view.
 */
#include "lobby/city/CameraIn2DZhucheng.h"

#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/scene/object.h"

static const RegisterComponent<CameraIn2DZhucheng> registered;

void CameraIn2DZhucheng::Approach(const Ref<SceneObject>& whom, float height, float distance) {
  closeTo = whom;
  closeHeight = height;
  closeDistance = distance;
}

void CameraIn2DZhucheng::SetSitCam(const Ref<SceneObject>& whom) {
  seated = whom;
  around = 0;
}

void CameraIn2DZhucheng::OnLateFrame() {
  constexpr Vec3 FromSeat(0, 2.55f, 5.29f), SeatTurn(10, 180, 0);
  constexpr float Usual = 60, Seated = 30;  // field of view
  constexpr float Behind = 6.4f, Above = 3.4f, Eyes = 1.5f, Shoulder = 2.6f,
                  Quick = 6;  // the way left shrinks by this a second
  if (!target) return;
  const float angle = glm::radians(heading);
  Vec3 place = target->Position() - Vec3(std::sin(angle), 0, std::cos(angle)) * Behind + Vec3(0, Above, 0);
  Vec3 look = target->Position() + Vec3(0, Eyes, 0);
  if (closeTo) {
    look = closeTo->Position() + Vec3(0, closeHeight, 0);
    place = look + closeTo->ForwardAxis() * closeDistance + Vec3(0, 0.2f, 0);
    if (closeDistance < 0) place += closeTo->RightAxis() * Shoulder;
  }
  if (seated) {
    const Quat turn = seated->Rotation() * Euler({0, around, 0});
    place = seated->Position() + turn * FromSeat;
    look = place + turn * Euler(SeatTurn) * Vec3(0, 0, FromSeat.z);
  }
  // The first frame jumps straight there. Later ones cover a share that depends on the time
  // passed, so the speed doesn't hang on the frame rate: 0.1 s gives 1 - e^-0.6, about 0.45.
  const float part = std::exchange(isPlaced, true) ? 1 - std::exp(-Quick * Time::Delta()) : 1;
  // The point looked at now, taken as far off as the new one. It has to be read before the camera
  // is moved below.
  const Vec3 before = Position() + Object().ForwardAxis() * glm::distance(Position(), look);
  Object().SetPosition(glm::mix(Position(), place, part));
  Object().LookAt(glm::mix(before, look, part));
  Camera& camera = *Get<Camera>();
  camera.fieldOfView = glm::mix(camera.fieldOfView, seated ? Seated : Usual, part);
}
