// Tables of a few rows that one place reads.
#pragma once

#include "data/KeyedTable.h"

// A mech, by its item.
struct Arm {
  int ID = 0;
  std::string Name, Desc;
  int Open_LV = 0, Needspace = 0, Blood = 0, Attack = 0;
  int RunSpeed = 100;  // percent of its driver's own
  int Distance = 0, Model = 0, Icon = 0;
  FIELDS_CLOSED(ID, Name, Desc, Open_LV, Needspace, Blood, Attack, RunSpeed, Distance, Model, Icon)
};

// What is in the boxes for those who stay a while. Rows of one time lie in one box.
struct Xnzxlh {
  int ID = 0;
  std::string Name, Begin, End;
  int TimeLong = 0;  // seconds after the box before
  int Reward = 0, Rewardnumber = 0, Loop = 0, LoopTime = 0;
  FIELDS_CLOSED(ID, Name, Begin, End, TimeLong, Reward, Rewardnumber, Loop, LoopTime)
};

class XnzxlhList : public KeyedTable<Xnzxlh, &Xnzxlh::ID> {};

struct SmallTables {
  static inline KeyedTable<Arm, &Arm::ID> Mechs;
  static inline XnzxlhList OnlineBoxes;
};
