/*
 * Decides whether a button leads anywhere at present, and takes the player there. IsOpen asks in
 * turn for the event, the player's level and the function's own rules, and the first that fails
 * closes the button. Events are looked up by name in one table of checks, which While objects
 * elsewhere can extend.
 */
#include "ui/FunctionButton.h"

#include "core/GameCache.h"
#include "core/PrefsService.h"
#include "data/EventTimes.h"
#include "data/Role.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<FunctionButton> registered;

namespace {

bool CampBattle() { return GameCache::GameUserInfo->anumber > 0 && GameCache::GameUserInfo->astate > 0; }
bool BattleRoyale() { return GameCache::isOpenDts; }
bool Adverts() { return GameCache::IsShowAdvertisment; }

template <ActivityTimeType Type>
bool Runs() {
  return RunningEvent(Type);
}

// Built at the first call, so that a While constructed during static initialisation finds it
// ready, whatever the order of the source files. The keys are views: the text of a name must live
// as long as the table.
std::map<std::string_view, bool (*)()>& Events() {
  static std::map<std::string_view, bool (*)()> events = {
      {"camp", CampBattle},
      {"royale", BattleRoyale},
      {"adverts", Adverts},
      {"levels", UITool::IsInChongjiChongjiesai},
      {"brawl", Runs<ActivityTimeType::大乱斗>},
      {"mayday", Runs<ActivityTimeType::劳动节活动>},
      {"newyear", Runs<ActivityTimeType::春节活动>},
  };
  return events;
}

}  // namespace

// A name that is already in the table gets the new check in place of the old one.
FunctionButton::While::While(std::string_view event, bool (*isOn)()) { Events()[event] = isOn; }

bool FunctionButton::IsOpen() const {
  // An event without an entry closes nothing.
  if (const auto found = Events().find(event); found != Events().end() && !found->second()) return false;
  if (level && GameCache::GameUserInfo->roleInfo->level < level) return false;
  // These don't wait until the lobby has introduced them.
  const bool isKnown = function == FunctionType::阵营战活动 || function == FunctionType::七天登录 ||
                       PrefsService::GetGuiderFuncOpen(function);
  // With no function, only the event and the level count.
  return function == FunctionType::None || (isKnown && FunctionOpenData::IsEnoughToOpenFun(function));
}

void FunctionButton::Open() const {
  // A named screen goes before the function, even when both are set.
  if (screen.empty())
    UITool::GetGotoByFunctionType(function);
  else
    Screens::Open(screen.c_str(), argument);
}
