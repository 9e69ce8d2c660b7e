// One buff of one fighter. What its kind does stands in a table in the .cpp.
#pragma once

#include "data/CombatRows.h"
#include "engine/scene/component.h"

class PlayerBuffController;
class PlayerControllerManager;
struct BuffKind;

class ItemBuffBase : public Tracked {
 public:
  explicit ItemBuffBase(const Buff& row);

  // Of the own ones, in this order; OnReset and Apply again whenever another buff of the fighter has ended.
  void OnInitWithData(PlayerControllerManager& fighter);
  void Apply();
  void OnUpdate();
  void OnReset();
  void OnRemove();  // and what follows it begins
  void ShowIcon(PlayerControllerManager& fighter);
  void DisShowIcon();
  void ShowShield(bool shown);  // a guard's, while its fighter looks through a scope

  void UseOneTime();
  void OnAddTime(float willAddTime);

  // Of one that another client runs.
  void BeginMirror(PlayerControllerManager& fighter);
  void MirrorAgain();  // another one of its kind has ended
  void EndMirror();

  ::BuffType Type() const { return static_cast<::BuffType>(SBuff->BuffType); }
  bool Announced() const;  // to the other clients
  static bool HasKind(const Buff& row);

  const Buff* SBuff;
  Ref<PlayerControllerManager> TargetPcm;
  float restOfTime = 0;  // seconds, or uses
  bool isOver = false;
  int16_t buffIndexInList = 0;  // names it across the clients, together with fighter and type
  int16_t value = 0;            // what is left of the row's BuffParam1: relives, damage to absorb
  float currentRunTime = 0;     // since the last tick
  Ref<SceneObject> iconObject, uiObject;

 private:
  const BuffKind& kind;
};
