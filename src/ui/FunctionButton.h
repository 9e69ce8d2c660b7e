// A button that leads into one of the game's functions, or to a screen that belongs to none. FunctionRow shows it while
// it leads somewhere.
#pragma once

#include <string>

#include "data/FunctionOpenData.h"
#include "engine/scene/component.h"

class FunctionButton : public Component {
 public:
  FunctionType function = FunctionType::None;  // brings its icon, its level and the way there
  std::string screen;                          // its name in Screens; empty: where the function leads
  int argument = 0;                            // what the screen's Show takes
  std::string icon;                            // when there is no function
  int level = 0;                               // of the player, from which on it is shown
  std::string event;                           // shown only while that runs; see the table in the .cpp
  FIELDS(function, screen, argument, icon, level, event)

  // For an event that asks more than its own time; whoever knows it says so.
  struct While {
    While(std::string_view event, bool (*isOn)());
  };

  bool IsOpen() const;
  void Open() const;
};
