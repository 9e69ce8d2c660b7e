// Moves a fighter that another client runs, as the frames of that client tell.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/ref.h"
#include "fight/link/Playout.h"

class BaseSkill;
class PlayerControllerManager;
class SceneObject;
struct BaseMessage;
struct SkillMessage;

class LeftJoyOperating : public Tracked {
 public:
  explicit LeftJoyOperating(PlayerControllerManager& fighter);
  ~LeftJoyOperating() override;
  // `time`: when it was so, in seconds on the clock of the client that runs the fighter.
  void MessageByFrameByteArray(double time, const UpProtocolItem& state);
  void ISFMessageOne(double time, std::shared_ptr<BaseMessage> message);
  void Update();  // each frame
  void LayInk();  // all that it was told of, at once: nothing else of it will be shown
  const Playout& Play() const { return playout; }
  // Real time on both sides, as a frame that takes long lets the game fall behind, but not the network.
  static inline double (*Clock)() = Time::FrameBegan;

 private:
  void Reach(const UpProtocolItem& state);
  void Act(const std::shared_ptr<BaseMessage>& message);
  void StartSkill(const std::shared_ptr<SkillMessage>& step);
  std::shared_ptr<BaseSkill> Find(int skillId) const;
  void ChangeForm(SelfMode form);
  void Jump(SkyType jump);
  void RaiseWeapon();
  void Place(const Playout::View& view);
  void GoThroughOthers();
  bool IsCarried() const;  // by a flight, or dead: not by its frames

  PlayerControllerManager& pcm;
  const Ref<SceneObject> body;
  std::vector<Ref<SceneObject>> inside;  // fighters of this client in whom it stands
  Playout playout;
  UpProtocolItem CurLeftJoyMessage;                                     // what it has reached
  std::deque<std::pair<double, std::shared_ptr<BaseMessage>>> actions;  // to come
};
