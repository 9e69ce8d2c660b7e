// A person who stands and walks in a scene of the lobby: a root that moves, and below it the figure in what he wears.
#pragma once

#include "engine/scene/component.h"
#include "ui/CharacterModel.h"

class GesturePlayer;
class NavAgent;

class PlayerController : public Component {
 public:
  Ref<SceneObject> NamePoint;  // over the head
  void Wear(const CharacterLook& look);
  void SetLayer(int layer) const;  // of his figure
  void SetWalk(bool walks);
  bool Walks() const { return isWalk; }
  // A move of his figure and all that it wears, such as "Sit".
  void Move(const char* trigger) const;
  void Set(const char* parameter, float value) const;

 protected:
  virtual float Size() const { return 1; }
  virtual float NameHeight() const { return 2.2f * Size(); }
  Ref<SceneObject> PersonTf;
  Ref<GesturePlayer> gestures;
  // Of those who find their way themselves
  Ref<NavAgent> PAgent;
  bool IsArrive() const;  // none of it is left
  void StopMoveMent();

 private:
  void BeginMoveAnimation();
  void StopMoveAnimation();
  Routine LeavePrints();
  bool isWalk = false;
  std::string print;  // what his steps leave
  Running steps;
};
