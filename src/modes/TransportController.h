// The car of the transport battle. Who stands beside it brings it to his side's goal, one end of its way. With both
// sides there it stands still, and left alone it rolls back.
#pragma once

#include "fight/flow/IMode.h"

class MeshVisual;
struct StationTransforMessage;

enum class TransportStation : uint8_t {
  静止 = 1,    // stands
  左移动 = 2,  // the left side pushes it
  右移动 = 3,
  结束 = 4,  // it has arrived
};

class TransportController : public ModeOf<TransportController> {
 public:
  // From the start, where the car stands in the scene, to both ends. The left side pushes it along the right one.
  std::vector<Vec3> leftThroughPoint, rightThroughPoint;
  Ref<MeshVisual> body;   // in the colour of who pushes
  Ref<SceneObject> mark;  // above the car, for those who are far away
  Ref<SceneObject> dot;   // what the way is marked with
  FIELDS(leftThroughPoint, rightThroughPoint, body, mark, dot)

  // What each side still has to push, in percent of its way. It never grows.
  int leftValue = 99, rightValue = 99;
  TransportStation transportStation = TransportStation::静止;

  void InitComplete() override;
  void OnUpdate() override;
  bool Carries() const override { return true; }
  std::optional<Standing> Score() const override;
  void TellAll() override { SendStationValueMessage(); }
  void Hear(const PlayerInfo& by, const BaseMessage& message) override;
  bool IsOver() const override { return transportStation == TransportStation::结束; }
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Post(const PlayerControllerManager& fighter) const override;

 private:
  void BuildWay();
  void ResetCountUI() const;
  void Decide();
  void Move();
  void Count();
  void Place();
  void Show();
  void SendStationValueMessage() const;
  void TellPlace() const;
  void Follow(const StationTransforMessage& car);
  void ChangeStationValue(int left, int right);

  std::vector<Vec3> way;   // from the left end to the right one
  std::vector<float> far;  // of each point from the left end, in metres
  std::vector<Ref<MeshVisual>> dots;
  float start = 0, at = 0, currentMoveSpeed = 0;
  float timeLastSending = 0;         // seconds
  std::optional<float> told;         // where it is, as the others follow it
  float currentAlreadyWaitTime = 0;  // seconds
  struct Looks {
    TransportStation station;
    int heading;  // 1: to the right end, -1: to the left one
    bool operator==(const Looks&) const = default;
  };
  std::optional<Looks> shown;
};
