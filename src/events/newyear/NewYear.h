// The New Year's event, as its panels show it and the servers ask it.
#pragma once

#include <string_view>

#include "events/Goals.h"

struct CommonActivityData;

const CommonActivityData& RecordOf(int event);  // what the player did in one of its parts

// Everybody cooks together: one dish after the other, and then the table is laid.
struct Dinner {
  struct Dish {
    int step = 0, condition = 0;
    std::string name;
    int picture = 0, ingredient = 0;  // items
    int total = 0;                    // asked of all players together
    int least = 0, mine = 0;          // asked of who wants his share, and what the player gave
    bool claimed = false;
    std::vector<RewardShowData> gift;
  };
  std::vector<Dish> dishes;    // the laid table comes last
  int cooking = 1, there = 0;  // the present dish, and what is there for it

  static Dinner Of(std::string_view schedule);  // "2,35", as the server tells it
  bool IsLaid() const { return cooking >= static_cast<int>(dishes.size()); }
  const Dish* Now() const;
  int Missing() const;
  const Dish* Gift() const;  // what the player may take next: as his record lists it, and last the table's
  std::vector<RewardShowData> Leftovers() const;  // that he still has, for dishes that are done
};

// A part of each day's diamonds comes back on the next day.
struct LuckyMoney {
  int condition = 0, percent = 0, most = 0;
  int today = 0, yesterday = 0;
  bool claimed = true;
  static LuckyMoney Now();
};

// For so many people who recharged, the player among them. `group`: below 1 all of them; `payers`: how many there are.
std::vector<Goal> GroupGoals(int group, int payers);
struct GroupRule {
  int people = 0, diamonds = 0;  // how many have to recharge, and the own part
  static GroupRule Of(int condition);
};
int OwnRecharge();  // of the event, in diamonds
