// Who beat whom, on the fight's screen.
#pragma once

#include <string>

class RoomUserInfo;
class SceneObject;

class KillInfo {
 public:
  static void Show(const std::string& victim, SceneObject& where);
};

class ContinuityKillInfoUI {
 public:
  static void Show(const RoomUserInfo& killer, const RoomUserInfo& victim);
};
