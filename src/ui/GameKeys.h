// The keys of a fight: what each does, and what stands on it. Buttons, help, lessons and the settings' page name them
// by this table, and press what they say (see KeyCap.h).
#pragma once

#include <span>
#include <string>

#include "engine/base/names.h"

ENUM(KeyAct, Walk, Jump, Form, Fire, Throw, Ultimate, Map, Ride, Take, Bag, Grenade, Heal, Rescue, List, Talk, Voice,
     Clear, Back, Menu, Pointer, FullScreen)

struct GameKey {
  KeyAct act;
  int keys[2];        // either does; 0: whoever acts on it asks for it himself
  const char* name;   // as it stands on a button
  const char* names;  // both
  const char* does;

  static std::span<const GameKey> All();
  static const GameKey& Of(KeyAct act);
  // "按 {Form} 键回墨": each act's key in its place.
  static std::string Tell(std::string words);

  // Never while somebody writes.
  static bool WentDown(KeyAct act);
  static bool Held(KeyAct act);
  static bool WentUp(KeyAct act);
};
