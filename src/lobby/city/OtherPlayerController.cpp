/*
 * Moves another player's figure by what he sends and gives it back to the robot's routine when he
 * falls silent. Each message goes through Come, which notes the time and stops that routine, and
 * OnFrame then follows the last target.
 */
#include "lobby/city/OtherPlayerController.h"

#include "engine/base/clock.h"
#include "lobby/ZhuchengController.h"
#include "ui/UIWrapper.h"

// He may have come before his figure was there.
void OtherPlayerController::OnStarted() {
  // Once a second is enough to hide figure and name within four metres of a door.
  Every(*this, 1, 1, [this] { CheckDoors(); });
  if (!isHere) ZhuchengRobot::OnStarted();
}

void OtherPlayerController::CheckDoors() {
  constexpr float Inside = 4;
  const bool isOut = std::ranges::none_of(ZhuchengController::Instance->MenPos, [this](const Ref<SceneObject>& door) {
    return glm::distance(door->Position(), Position()) < Inside;
  });
  if (PersonTf) PersonTf->SetActive(isOut);
  if (NamePoint) NamePoint->SetActive(isOut);
}

void OtherPlayerController::Come() {
  heardAt = Time::Real();
  if (isHere) return;
  SetHere(true);
  EndToLive();
  // Until a step arrives he stays where the routine left him, instead of gliding to an old target.
  targetPosition = Position();
}

void OtherPlayerController::SetHere(bool here) {
  isHere = here;
  if (plate) (*plate)["Here"]->SetShow(here);
}

void OtherPlayerController::StepTo(Vec3 place, Vec3 ahead, bool walks) {
  // Come has to be first, as on arrival it sets the target to his present place.
  Come();
  GetUp();
  targetPosition = place;
  this->ahead = ahead;
  this->walks = walks;
}

void OtherPlayerController::OtherPlayerSit(int number) {
  Come();
  const auto& chairs = ChairAndHandrailController::ChairAndHandrails;
  const auto chair = chairs.find(number);
  walks = false;
  if (chair != chairs.end()) Sit(*chair->second);  // when others have all places here, he stands
}

void OtherPlayerController::Wave() {
  Come();
  Move("ZCClick");
}

void OtherPlayerController::Show(const Item& gesture) {
  Come();
  walks = false;
  Dance(gesture);
}

void OtherPlayerController::OnFrame() {
  constexpr double Silence = 6;  // seconds
  // A sender speaks about every two seconds even when idle, so several messages must have failed
  // to come.
  if (isHere && Time::Real() - heardAt > Silence) {
    SetHere(false);
    EndToLive();
    BeginToLive();
  }
  if (!isHere) return ZhuchengRobot::OnFrame();
  // A seated figure must not be pulled off the chair by GoPath.
  if (IsSeated()) return Fidget();
  GoPath();
  if (!Walks()) Fidget();
}

// A little behind him, at his own pace, and faster when much is left.
void OtherPlayerController::GoPath() {
  constexpr float Pace = 4, CatchUp = 3, TooFar = 6, TurningSpeed = 480;
  const float left = glm::distance(Position(), targetPosition);
  // With 1 m left he goes 4 m/s, with 3 m left 9 m/s, and beyond 6 m he is set there at once. The
  // minimum keeps him from overshooting.
  const float way = left > TooFar ? left : std::min(left, std::max(Pace, left * CatchUp) * Time::Delta());
  if (left > 0) Object().SetPosition(glm::mix(Position(), targetPosition, way / left));
  if (ahead != Vec3(0))
    Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(ahead), TurningSpeed * Time::Delta()));
  SetWalk(walks || left > 0.1f);
}
