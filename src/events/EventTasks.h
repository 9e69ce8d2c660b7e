// The tasks of an event that share a condition type. Each kind of panel has its progress and its claims in another
// place; only this class knows where.
//
//   const EventTasks tasks(View->mMainActivityId, View->mActivityId);
//   tasks.Follow(*this, [this] { Draw(); });
//   for (const Goal& goal : tasks.All()) ...
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/base/ref.h"
#include "events/Goals.h"

struct CommonActivityData;

class EventTasks {
 public:
  // `event` is the ID of its row of times. `subType` above 0 leaves out all others: the day of an event whose tasks
  // change, the size of a group.
  EventTasks(int event, int conditionType, int subType = 0)
      : event(event), type(conditionType), subType(subType), kind(KindOf(event, conditionType)) {}

  // In the event's own order. Rows that give nothing only say what their panel is about.
  std::vector<Goal> All() const;
  // What was given comes with the server's next push; a general task counts as claimed at once.
  void Claim(int id, OnReply then = {}) const;
  void Follow(const Tracked& owner, std::function<void()> changed) const;  // whenever one of them may look different

  // The server's record of the event: null when there is none, or when its claims are kept with the general ones.
  const CommonActivityData* Record() const;
  int RecordId() const { return kind.record; }     // 0: with the general ones
  int ClaimRequest() const { return kind.claim; }  // the sub-operation of request 27
  bool CheckHasGetNew(std::string_view entry) const;

 private:
  std::string GetHasDraw() const;  // what was claimed, between commas
  struct Kind {
    int record;  // of the role's event records; 0: claims stand in roleActivity
    int data;    // where progress is counted, as the conditions number it
    int claim;   // the sub-operation of request 27
  };
  static Kind KindOf(int event, int type);
  int event, type, subType;
  Kind kind;
};

// Stages on the way to one number, each with a reward of its own. Their ids count from 0.
std::vector<Goal> CarnivalStages(int tasksDone);
std::vector<Goal> RunStages(int event, int conditionType);
int RunDistance(int event, int conditionType);  // in kilometres

// The carnival has tasks for each of a role's first days.
struct Carnival {
  int event = 0;          // 0: there is none
  std::vector<int> days;  // the condition type of each
  int today = 0;          // from 0; later ones are closed
  DateTime end;

  static Carnival Now() { return Of(GameCache::GameUserInfo->createtime); }
  static Carnival Of(int created);
  bool IsOver() const { return TimeAction::GetCurSysTime() >= end; }
  int TasksDone() const;
  bool IsDoneForNow() const;  // until tomorrow's tasks there is nothing to do, and a stage was taken
};
