// The walkable city: a square by the harbour with people who pass their time, benches, and somebody to talk to.
#pragma once

#include <map>

#include "engine/scene/component.h"

class CityPerson;
class NPCController;
class OtherPlayerController;
class Json;
struct NPCData;
struct RoleFriend;

class ZhuchengController : public Component {
 public:
  static inline Ref<ZhuchengController> Instance;
  Ref<SceneObject> Start;                // where the player comes in
  Ref<SceneObject> Tower;                // where the fights are; over its door
  Ref<SceneObject> CCityShadow;          // shown unless effects are low
  std::vector<Ref<SceneObject>> MenPos;  // behind the doors: whoever is close to one has gone in

  static void MeetAt(Vec3 place);                   // goes to the square, where a friend waits
  static void Shade(const Ref<SceneObject>& head);  // darkens the ground below a figure

  // A friend's figure, who is here himself; he comes in when he wasn't there yet. Null: he is no friend.
  Ref<OtherPlayerController> FriendOf(int role);
  std::vector<Ref<CityPerson>> Players() const;  // all figures of players, his own as well

  void OnCreated() override;
  void OnStarted() override;
  FIELDS(Start, Tower, CCityShadow, MenPos)

 private:
  void Furnish();
  static Ref<NPCController> AddNpc(const NPCData& npcData);
  static Routine ZhuchengOpenGuider();
  void AddOtherPlayers(const Json& reply);
  Ref<OtherPlayerController> Add(const RoleFriend& person, int titleId = 0);
  static void Meet(const Ref<OtherPlayerController>& other);
  std::map<int, Ref<OtherPlayerController>> ZhuchengInfo;  // by role
  static inline std::optional<Vec3> meeting;
};
