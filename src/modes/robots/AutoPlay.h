// Plays the own fighter with his stick, his eyes and his buttons, as somebody would who is good at it: for stories, for
// whoever wants to watch, and to see whether players decide a fight. He does what the fight is about, shoots at whom he
// sees, paints the rest of the way, and dives when the tank is empty.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class PlayerControllerManager;

class AutoPlay : public Component {
 public:
  static void Play();  // from now on
  static void DestroyAI();
  FIELDS()
  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  struct Mark {
    Vec3 place{0};
    bool fights = false;  // else it only stands there
  };
  std::optional<Mark> FindMark();  // what he can hit from here
  std::optional<Vec3> Opponent();
  std::optional<Vec3> BareGround();
  std::optional<Vec3> Goal() const;
  static bool SavesInk();                      // the ground decides nothing
  static std::optional<Vec3> OwnInk();         // that is near
  static std::optional<Vec3> GroundToPaint();  // where most of it isn't his own

  void Walk(const std::optional<Mark>& mark);
  void Follow();               // the way to the goal
  bool Steps(Vec3 way) const;  // with ground below him
  void Push(Vec3 way);         // the stick
  void AimAt(Vec3 place) const;
  void Fire(const std::optional<Mark>& mark);
  void Press(bool fires);
  bool Refills();
  bool dry = false;  // until the tank is nearly full again
  bool SitsInCannon();

  std::vector<Vec3> way;  // corners
  Vec3 stood{0};
  double planned = 0, stoodSince = 0, formSince = 0, sideUntil = 0, spotUntil = 0, seated = 0, bareUntil = 0,
         inkSince = 0, asideUntil = 0, takesAgain = 0, hidAt = -100, pressedAt = 0;  // game time
  std::optional<Vec3> spot;                                                          // to be painted
  Ref<PlayerControllerManager> watched;  // the opponent, and where he was a frame ago
  Vec3 watchedAt{0}, watchedSpeed{0};
  float side = 1;
  bool pressed = false, fights = false;
};
