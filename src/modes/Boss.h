// The last wave of a level, with any monster as its head. A bar tells how much of that one is left, places on the floor
// light up a moment before it strikes them, and twice it gets angry, calls helpers and strikes faster. When it falls,
// all others give up.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class MonsterCtrl;

class Boss : public Component {
 public:
  std::string title;  // of its head
  Ref<MonsterCtrl> head;
  std::vector<Ref<SceneObject>> helpers;  // a group for each time that it gets angry
  float between = 4.5f;                   // seconds from one strike to the next; less when it is angry
  FIELDS(title, head, helpers, between)

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;
  void Strike(Vec3 place);                       // on each client
  std::optional<Vec3> WayOut(Vec3 place) const;  // of what is about to be struck; nothing: one may stay
  void GrowFor(size_t count) { people = std::max<size_t>(1, count); }

 private:
  void GetAngry();
  void ChoosePlaces();
  void GiveUp();
  struct Mark {
    Vec3 place;
    double until;
  };
  std::vector<Mark> marks;
  size_t angry = 0;  // times
  size_t people = 1;
  float pause = 0;  // seconds until it strikes
  bool warned = false, fell = false;
};
