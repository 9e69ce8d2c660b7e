// The red dot on a button behind which something waits to be collected, read or answered. Templates put one anywhere:
//
//   <use part="Dot" tagEnum="邮件"/>
//
// A window that makes its buttons at run time says it in code: button->GetBelow<UITag>()->Watch(TagEnum::成就, type).
// Dot and rule know nothing of windows; who adds a kind of reward adds a row to the table in UITag.cpp.
#pragma once

#include "engine/base/event.h"
#include "engine/base/names.h"
#include "engine/scene/component.h"

class Image;

ENUM(TagEnum, 活动通用 = 1, 每日任务, 七天登录, 签到, 成就, 邮件, 好友, 战队审批, 冲级赛, 冲阶赛, 嘉年华活动, 首充活动,
     徽章, 阵营赛, 阵营赛胜点奖励, 阵营赛排行奖励, 阵营赛结算奖励, 等级地图, 年夜饭活动, 首充团购, 消费返利,
     等级地图_等级, 冲级冲阶赛, 新年活动, 通行证, 私聊, NONE = 1000)

class UITag : public Component {
 public:
  TagEnum tagEnum = TagEnum::活动通用;
  int parameter1 = -1, parameter2 = -1;  // what they mean stands with each rule; -1: any
  FIELDS(tagEnum, parameter1, parameter2)

  void Watch(TagEnum rule, int first = -1, int second = -1);
  void Refresh();  // happens by itself whenever something of the rule's changed
  bool IsLit() const;

  void OnStarted() override;

  // The rules, in TagRules.cpp: one question each, asked of the player's goals and records. What `first` and `second`
  // mean stands beside each; -1 is any.

  // Of every day
  static bool DayTask(int, int);
  static bool SignWeek(int, int);
  static bool ActSign(int, int);
  static bool AchieveChangeCallBack(int type, int subType);  // type -2: the gifts of achievement levels alone
  static bool MailChangeCallBack(int, int);
  static bool FriendMsgChangeCallBack(int, int);
  static bool PrivateTalk(int, int);
  static bool GuildInfoChangeCallBack(int, int);
  static bool TrinketChangeCallBack(int, int);
  static bool LevelTaskChangeCallBack(int level, int);

  // Of events. Number 0 stands for what everybody gets at any time, in the same window.
  static bool ActivityChangeCallBack(int event, int kindOfCondition);
  enum Always { LevelGift = 1, MonthlySignIn };
  static bool GradeChangeCallBack(int, int);
  static bool StepChangeCallBack(int, int);
  static bool Races(int, int);                    // either
  static bool StepGifts(int, int);                // for each rank step
  static bool JNHHDChangeCallBack(int day, int);  // from 0
  static bool ChargeFirstCallBack(int, int);
  static bool CampMatchChangeCallBack(int, int);  // anything to do or to collect
  static bool CampMatchWinPoingRewardChangeCallBack(int, int);
  static bool CampMatchRankRewardChangeCallBack(int, int);
  static bool CampMatchFinalRewardChangeCallBack(int, int);
  static bool NYearNYFChangeCallBack(int, int);
  static bool NYearDTGChangeCallBack(int, int button);
  static bool NYearYSQChangeCallBack(int, int);
  static bool NewYear(int, int);  // any of the three

  // Some of it only the server knows; its answer refreshes the dots.
  static void AskNewYearDinner();
  static void AskNewYearGroup();
  static void AskNewYear();
  // The player's place in a race that is over, 1 for levels and 2 for steps; 0 while it isn't known.
  static int FinalRank(int race);

 private:
  void Follow();
  Ref<Image> tagImg;
  Scope following;
};
