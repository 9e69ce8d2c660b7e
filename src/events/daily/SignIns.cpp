#include "events/daily/SignIns.h"

#include "engine/scene/routine.h"
#include "events/Goals.h"
#include "events/badges/TagRules.h"
#include "events/daily/MonthSign.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"

static constexpr int LoginDays = 6;  // of the rewards' table, and of the claim

bool SignIns::Wait() { return TagRules::SignIn(0, 0); }

// Who missed a press has several of them.
static void TakeLoginDays() {
  for (const Goal& day : RewardGoals(LoginDays))
    if (day.Is() == ClaimState::Ready)
      return ServerAPI::RewardOP(LoginDays, day.id, [](const Reply& reply) {
        if (reply) After(SocketLogic::Make(), 0, TakeLoginDays);  // what it changed comes right behind it
      });
}

void SignIns::TakeAll() {
  constexpr int Sign = 1;
  if (Wait()) ServerAPI::RewardOP(Sign, 0);
  TakeLoginDays();
  if (AnyReady(MonthSign::Now().days)) FightLinkUtil::Send("MonthSignIn", Json::Of({}), [](const Reply&) {});
}
