// What the server tells of achievements, tasks, the season's badge and events.
#include "core/Debuger.h"
#include "data/AchieveCmdKey.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/Take.h"
#include "net/SocketLogic.h"

namespace {

// What each push does. Patches replace it by these names.
struct AchieveChangeLogic {
  static void AchieveChange(const Json& push);
};
struct DayTaskChangeLogic {
  static void DayTaskChange(const Json& push);
};
struct TrinketChangeLogic {
  static void TrinketChange(const Json& push);
};
struct CommonActivityChangeLogic {
  static void CommonActivityChange(const Json& push);
};
struct DayConfigChangeLogic {
  static void DayConfigChange(const Json& push);
};
struct ActivityChangeLogic {
  static void ActivityChange(const Json& push);
};
struct LevelMapDataChange {
  static void DataChange(const Json& push);
};

using namespace AchieveCmdKey;

void Log(const char* title, const Json& news) {
  if (Debuger::EnableLog) Debuger::Log("{} {}", title, news.Text());
}

// The object under `key`, however it is written; nothing when it is none.
std::optional<Json> ObjectUnder(const Json& push, std::string_view key, const char* title = nullptr) {
  // A push may carry just some of its parts, so a missing key returns without a warning.
  const Json* const found = push.Find(key);
  if (!found) return {};
  if (title) Log(title, push);
  // Text is parsed, anything else is taken as it is. Empty text counts as an object without keys,
  // so the caller still goes on; what gives no object ends in the warning below.
  std::optional<Json> object = found->IsText() && !found->String().empty() ? Json::Parse(found->String()) : *found;
  if (found->IsText() && found->String().empty()) object = Json::Of({});
  if (object && object->IsObject()) return object;
  LogWarning("{} is no object", key);
  return {};
}

// Values of known keys go into the role's object as texts. An object that says so replaces it whole.
void Merge(const Json& from, std::span<const std::string_view> keys, Json& into, bool canReplace = true) {
  // Replacing takes over `from` as it is, keys outside the list included. With canReplace false
  // the mark is passed over and the keys are merged one by one.
  if (canReplace && from.Has(Refush)) {
    into = from;
    return;
  }
  // Listed keys that the news lacks keep their value: a = 1, b = 2 with news of b = 3 leaves a = 1
  // and makes b the text "3".
  for (const std::string_view key : keys)
    if (const Json* const value = from.Find(key)) into.Set(key, value->String());
}

// Merges the news into the role before it calls the listeners, so that they find the new state
// when they read the role.
void AchieveChangeLogic::AchieveChange(const Json& push) {
  const auto achievements = ObjectUnder(push, "achive");
  if (!achievements || !GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  Log("成就信息变化 1", *achievements);
  Merge(*achievements, AchiveKeyList, role.roleAchive);
  // Looks in the news and not in the merged object, where an older value may still stand.
  if (achievements->Has(CompleteAchieve)) role.lastRoleInfo.NoteCompleted((*achievements)[CompleteAchieve].String());
  Log("成就信息变化 2", role.roleAchive);
  GameDelegateMgr::CallAchieveChange();
}

void DayTaskChangeLogic::DayTaskChange(const Json& push) {
  const auto tasks = ObjectUnder(push, "daytask");
  if (!tasks || !GameCache::GameUserInfo) return;
  Log("每日任务信息变化 1", *tasks);
  Merge(*tasks, TaskKeyList, GameCache::GameUserInfo->roleDayTask);
  Log("每日任务信息变化 2", GameCache::GameUserInfo->roleDayTask);
  // Listeners get the news alone, not the merged tasks.
  GameDelegateMgr::CallDayTaskChange(*tasks);
}

// Takes four separate parts, of which a push may bring some or none. The listeners are called once
// at the end in either case.
void TrinketChangeLogic::TrinketChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  if (Take(push, "treward", role.treward)) Log("徽章信息变化 treward", push);
  if (Take(push, "tctask", role.tctask)) Log("徽章信息变化 tctask", push);
  if (const auto weekly = ObjectUnder(push, "ttask", "徽章信息变化 ttask")) Merge(*weekly, ConfigKeyList, role.ttask);
  if (const auto season = ObjectUnder(push, "tstask", "徽章信息变化 tstask"))
    Merge(*season, ConfigKeyList, role.tstask);
  GameDelegateMgr::CallTrinketChange();
}

void CommonActivityChangeLogic::CommonActivityChange(const Json& push) {
  if (!push.Has("activityid") || !GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  const int id = push["activityid"].Int();
  // Split gives views into this text, so it has to stay in a variable while they are read.
  const std::string refresh = push["refreshinfo"].String();
  // For Camp_ID, "3,1" sets anumber to 3 and astate to 1; fewer than two parts leave both alone.
  // The event's entry is refreshed below either way.
  if (const std::vector<std::string_view> parts = Split(refresh, ",");
      id == CommonActivityData::Camp_ID && parts.size() > 1) {
    role.anumber = ToInt(parts[0]);
    role.astate = ToInt(parts[1]);
  }
  role.CommonActivityDataList[id].RefreshData(id, push);
  GameDelegateMgr::CallCommonActivityChange(id);
}

// The two configs have listeners of their own: a push with only dayConfig doesn't wake those of
// the other.
void DayConfigChangeLogic::DayConfigChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  if (const auto config = ObjectUnder(push, "config", "配置信息变化 1")) {
    Merge(*config, ConfigKeyList, GameCache::GameUserInfo->roleConfig);
    GameDelegateMgr::CallConfigChange();
  }
  if (const auto config = ObjectUnder(push, "dayConfig", "每日配置信息变化 1")) {
    Merge(*config, ConfigKeyList, GameCache::GameUserInfo->dayConfig);
    GameDelegateMgr::CallDayConfigChange();
  }
}

void ActivityChangeLogic::ActivityChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  if (Take(push, "activity", role.roleActivity)) Log("activity活动信息变化", push);
  // Merged with canReplace false, so a mark to replace can't drop counters that the push leaves
  // out.
  if (const auto counters = ObjectUnder(push, "ainfo", "ainfo活动信息变化"))
    Merge(*counters, ConfigKeyList, role.ainfo, false);
  if (const auto counters = ObjectUnder(push, "carnival", "carnival嘉年华活动信息变化"))
    Merge(*counters, ConfigKeyList, role.carnival, false);
  GameDelegateMgr::CallActivityChange();
}

// "level#progress#claimed" for each level, between "&".
void LevelMapDataChange::DataChange(const Json& push) {
  // "5#30#1&6#10" gives level 5 the progress 30 and claimed 1, and level 6 the progress 10 with
  // nullopt for claimed, which differs from an empty text. Entries with fewer than two fields are
  // skipped.
  if (!push.Has("leveltasks") || !GameCache::GameUserInfo) return;
  const std::string tasks = push["leveltasks"].String();
  for (const std::string_view entry : Split(tasks, "&")) {
    const std::vector<std::string_view> fields = Split(entry, "#");
    if (fields.size() < 2) continue;
    const int level = ToInt(fields[0]);
    const auto claimed = fields.size() > 2 ? std::optional(std::string(fields[2])) : std::nullopt;
    GameCache::GameUserInfo->LeevelMapDataList[level].RefreshData(level, std::string(fields[1]), claimed, std::nullopt);
  }
  GameDelegateMgr::CallLevelTaskChange();
}

// Ties the handlers to the numbers of pushes. Number 20 has two of them: each looks for its own
// key and returns quietly when it isn't there.
const SocketLogic::OnPush achievements(20, AchieveChangeLogic::AchieveChange),
    tasks(20, DayTaskChangeLogic::DayTaskChange), badge(21, TrinketChangeLogic::TrinketChange),
    event(22, CommonActivityChangeLogic::CommonActivityChange, "通用活动信息变化"),
    config(25, DayConfigChangeLogic::DayConfigChange), events(28, ActivityChangeLogic::ActivityChange),
    levels(36, LevelMapDataChange::DataChange, "等级任务变化"), eventTables(55, DataChaneg::DoDataChaneg);

}  // namespace
