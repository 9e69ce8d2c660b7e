// An older brain, without a tree: it plays a fighter by his stick and his buttons. It chases the nearest opponent,
// shoots at whom it has reached, swims up walls, and refills when the tank is empty. No fight chooses it by itself:
// whoever adds it to a fighter takes its other brain away, and calls AddHostilityList when everybody is there.
#pragma once

#include "engine/scene/component.h"
#include "fight/fighter/FightEnums.h"

class PlayerAI;
class PlayerControllerManager;

// One of the things it does. They switch each other on and off.
class PlayerAiPart : public Component {
 public:
  Ref<PlayerAI> AiManager;

 protected:
  PlayerControllerManager& Fighter() const;
};

class PlayerAiMove : public PlayerAiPart {
 public:
  void Move(Vec3 direction);  // the stick
  void MoveEnd();
  void OnFrame() override;

 private:
  void FanQiang();  // paints the wall before it, so that it can swim up
  JoystickState joy = JoystickState::结束;
};

class PlayerAiFire : public PlayerAiPart {
 public:
  void OnFrame() override;

 private:
  void Rear(const PlayerControllerManager& target);
  void Strafe();
  void AiChangeMode(const std::function<void()>& backcall);  // dives, and refills from then on
  bool IsLeft = false;
};

class PlayerAiHuiMo : public PlayerAiPart {
 public:
  void OnFrame() override;

 private:
  void Fire();  // fights again
};

class PlayerAI : public Component {
 public:
  Ref<PlayerControllerManager> pcm;
  std::vector<Ref<PlayerControllerManager>> TargetList;  // the opponents
  Ref<PlayerAiMove> AiMove;
  Ref<PlayerAiFire> AiFire;
  Ref<PlayerAiHuiMo> AiHuiMo;

  void OnCreated() override;
  void OnFrame() override;
  void AddHostilityList();
  Ref<PlayerControllerManager> GetTarget(float distance) const;  // the nearest one who lives
  void LookAtTarget(const PlayerControllerManager& Target) const;
  // At most once a second.
  void SendChangeModeMessage墨鱼();
  void SendChangeModeMessage人形();
  void DyeInk() const;      // the ground
  void DyeDownInk() const;  // what it clings to
  void DestroyAI();

 private:
  void ChangeTo(SelfMode form);
  void Fights(bool fights);
  double ChangeTime = 0;
};
