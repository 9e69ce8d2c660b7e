// What a player works towards and then collects, whichever table it stands in. Windows show goals, and the servers ask
// the same ones before they give anything.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/Rewards.h"
#include "ui/ClaimButton.h"

class Role;

struct Goal {
  int id = 0;
  int now = 0, aim = 1;
  bool claimed = false;
  std::string text;       // what is to be done
  std::string count;      // how far it is; empty: "3/5", and never more than the aim
  std::string condition;  // which tells where to do it; may be empty
  std::string locked;     // in the button's place until it is reached; may be empty
  std::vector<RewardShowData> rewards;
  std::vector<RewardShowData> costs;  // what is handed in for it

  ClaimState Is() const { return claimed ? ClaimState::Claimed : now >= aim ? ClaimState::Ready : ClaimState::Going; }
  bool operator==(const Goal&) const = default;
};

// The families of tb_reward: what their rows ask for, and where their claims are kept.
struct RewardFamily {
  int type;
  int (*now)();  // null: a place in a race
  Json Role::* record;
  const char* claimed;
  const char* text = "";
  size_t part = 0;                          // of the claims, between ";"
  int race = 0;                             // 1 of levels, 2 of steps
  static const RewardFamily* Of(int type);  // null: there is none
};
// For places in a race `rank` is the player's final one, 0 while nobody knows.
std::vector<Goal> RewardGoals(int type, int rank = 0);
// The seven days of signing in. The server counts the weeks; days before today count as signed, and today is ready.
std::vector<Goal> SignWeek(int week, int day, bool isSigned);
std::vector<Goal> DayTasks();
std::vector<Goal> OpenDayTasks();         // that the player's level opens
std::vector<Goal> LevelTasks(int level);  // of one level, whether the player has reached it or not
std::vector<Goal> LevelGifts();           // for reaching a level
std::vector<Goal> VipGifts();             // for recharging so many diamonds in all; the id is the grade
std::vector<RewardShowData> InGiftBag(int bag);

bool AnyReady(const std::vector<Goal>& goals);
// For lists: reached ones first, claimed ones last; otherwise as they came.
void SortTaskGrade(std::vector<Goal>& goals);
