// What the rooms of all teams do alike: one large button that gets ready, takes that back or looks for a match; the
// clock while a match is looked for, and what can't be pressed meanwhile. A window has one as a member and tells it its
// nodes as soon as they are there; from then on it follows the team by itself.
//
//   room.Bind({.go = View->GameStartBtn, .start = View->mGoImg, ..., .locked = {View->mBagBtn}});
#pragma once

#include <vector>

#include "engine/scene/routine.h"

class UIWrapper;

class TeamRoom : public Tracked {
 public:
  struct Nodes {
    Ref<UIWrapper> go, start, ready, cancel, matching;  // the button and its faces
    Ref<UIWrapper> clock, time, stop;                   // `stop` is the owner's; none where MarryUI has them
    std::vector<Ref<UIWrapper>> locked, hidden;         // while a match is looked for
    bool several = false;                               // it takes two to start
    const char* notReady = "所有人准备后才可以开始战斗";
  };
  void Bind(Nodes given);

  static bool IsMatching();

 private:
  void Refresh();
  void Go();
  void TimeCut();
  Nodes nodes;
  int seconds = 0;
  Running counting;
};
