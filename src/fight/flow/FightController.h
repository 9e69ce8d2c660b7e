// On every map: knows the relive points, and hears what becomes of the room.
#pragma once

#include <map>

#include "engine/scene/component.h"

class Json;
class RoomUserInfo;

class FightController : public Component {
 public:
  static inline Ref<FightController> Instance;
  Ref<SceneObject> PTfuhuodian, DLDfuhuodian;  // relive pads: of team fights, of brawls
  FIELDS(PTfuhuodian, DLDfuhuodian)

  static Colour GetSelfColor(const RoomUserInfo& rInfo);   // his ink in this kind of fight
  static Ref<SceneObject> getPTFuhuodian(int seat);        // 1..8
  static Ref<SceneObject> getPTFuhuodianCenter(int team);  // 0 right, 1 left

  void OnCreated() override;
  void OnStarted() override;

 private:
  void InitFuhuodian();
  void RoomChange(const Json& data);
  std::map<int, Ref<SceneObject>> pads, centres;
};

class MainFightController {
 public:
  static void StaticSettlementCallBack(const Json& data);  // how the fight ended
  // Battle royale: the zone that is safe.
  static inline Vec3 SafetyPos{0};
  static inline float SafetyRange = 1000;
};
