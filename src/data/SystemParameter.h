// Fixed values that the servers use, too. Times are in seconds.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class SystemParameter {
 public:
  static constexpr std::string_view SYSTEM_MAINTAIN = "系统正在维护";  // a fight server's error while it is serviced
  static constexpr int ARENA_NO = 5;
  static constexpr std::string_view SERVER_KEY = "Kelo";
  static constexpr int64_t OnlineTime = 60;
  static constexpr int64_t VITALITY_RECOVERY_TIME = 1800, VITALITY_TIME = VITALITY_RECOVERY_TIME;
  static constexpr int64_t SKILLPOINT_TIME = 60;
  static constexpr int64_t BARRACK_RECOVERY_TIME = 60, BARRACK_TIME = BARRACK_RECOVERY_TIME;
  static constexpr int64_t ENERGY_RECOVERY_TIME = 60, ENERGY_TIME = ENERGY_RECOVERY_TIME;
  static inline std::vector<std::string> TIPS;
  static constexpr int CHAT_MAX = 50, INSPIRATION_ADD = 10, MaxCombatRound = 30;
  static constexpr int64_t BRONZE_TIME = 0, GOLD_TIME = 0, GETEQUIP_TIME = 0;
  static constexpr int WEEK = 0, GUILD_GRADE = 0, GUILD_PRICE = 0;
};
