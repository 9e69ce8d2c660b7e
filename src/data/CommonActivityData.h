// The server's state of one event for the player: three texts whose meaning each event defines.
#pragma once

#include <optional>
#include <string>

class Json;

struct CommonActivityData {
  int ID = 0;
  std::string canDraw;  // progress
  std::string hasDraw;  // what was claimed
  std::string otherparm;

  static constexpr int Camp_ID = 2, NyearNYF_ID = 3, NyearTG_ID = 4, NyearYSQ_ID = 5, NyearQHB_ID = 6, Valentine_ID = 8,
                       Activity51_ID = 10;
  static constexpr int NyearIDAdd = 1000, NyearIDMax = Valentine_ID + NyearIDAdd;
  static inline std::string _newyearschedule;
  static inline int _newyearrn = 0;

  // A missing text keeps what is there, and so does an empty one, except for event 15.
  void RefreshData(int id, const std::optional<std::string>& canDraw, const std::optional<std::string>& hasDraw,
                   const std::optional<std::string>& otherparam);
  // With "candraw", "hasdraw" and "otherparam" of a message.
  void RefreshData(int id, const Json& message);
};
