// What the server tells of achievements, tasks, the season's badge and events.
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/AchieveCmdKey.h"
#include "data/ActivityRows.h"
#include "data/Role.h"
#include "data/Take.h"
#include "net/SocketLogic.h"

namespace {

using namespace AchieveCmdKey;

// The object under `key`, however it is written; nothing when it is none.
std::optional<Json> ObjectUnder(const Json& push, std::string_view key) {
  const Json* const found = push.Find(key);
  if (!found) return {};
  std::optional<Json> object = found->IsText() && !found->String().empty() ? Json::Parse(found->String()) : *found;
  if (found->IsText() && found->String().empty()) object = Json::Of({});
  if (object && object->IsObject()) return object;
  LogWarning("{} is no object", key);
  return {};
}

// Values of known keys go into the role's object as texts. An object that says so replaces it whole.
void Merge(const Json& from, std::span<const std::string_view> keys, Json& into, bool canReplace = true) {
  if (canReplace && from.Has(Refush)) {
    into = from;
    return;
  }
  for (const std::string_view key : keys)
    if (const Json* const value = from.Find(key)) into.Set(key, value->String());
}

void AchieveChange(const Json& push) {
  const auto achievements = ObjectUnder(push, "achive");
  if (!achievements || !GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  Merge(*achievements, AchiveKeyList, role.roleAchive);
  if (achievements->Has(CompleteAchieve)) role.lastRoleInfo.NoteCompleted((*achievements)[CompleteAchieve].String());
  GameDelegateMgr::CallAchieveChange();
}

void DayTaskChange(const Json& push) {
  const auto tasks = ObjectUnder(push, "daytask");
  if (!tasks || !GameCache::GameUserInfo) return;
  Merge(*tasks, TaskKeyList, GameCache::GameUserInfo->roleDayTask);
  GameDelegateMgr::CallDayTaskChange(*tasks);
}

void TrinketChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  Take(push, "treward", role.treward);
  Take(push, "tctask", role.tctask);
  if (const auto weekly = ObjectUnder(push, "ttask")) Merge(*weekly, ConfigKeyList, role.ttask);
  if (const auto season = ObjectUnder(push, "tstask")) Merge(*season, ConfigKeyList, role.tstask);
  GameDelegateMgr::CallTrinketChange();
}

void CommonActivityChange(const Json& push) {
  if (!push.Has("activityid") || !GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  const int id = push["activityid"].Int();
  const std::string refresh = push["refreshinfo"].String();
  if (const std::vector<std::string_view> parts = Split(refresh, ",");
      id == CommonActivityData::Camp_ID && parts.size() > 1) {
    role.anumber = ToInt(parts[0]);
    role.astate = ToInt(parts[1]);
  }
  role.CommonActivityDataList[id].RefreshData(id, push);
  GameDelegateMgr::CallCommonActivityChange(id);
}

void DayConfigChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  if (const auto config = ObjectUnder(push, "config")) {
    Merge(*config, ConfigKeyList, GameCache::GameUserInfo->roleConfig);
    GameDelegateMgr::CallConfigChange();
  }
  if (const auto config = ObjectUnder(push, "dayConfig")) {
    Merge(*config, ConfigKeyList, GameCache::GameUserInfo->dayConfig);
    GameDelegateMgr::CallDayConfigChange();
  }
}

void ActivityChange(const Json& push) {
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  Take(push, "activity", role.roleActivity);
  if (const auto counters = ObjectUnder(push, "ainfo")) Merge(*counters, ConfigKeyList, role.ainfo, false);
  if (const auto counters = ObjectUnder(push, "carnival")) Merge(*counters, ConfigKeyList, role.carnival, false);
  GameDelegateMgr::CallActivityChange();
}

// "level#progress#claimed" for each level, between "&".
void LevelTaskChange(const Json& push) {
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

const SocketLogic::OnPush achievements(20, AchieveChange, "成就信息变化"), tasks(20, DayTaskChange, "每日任务信息变化"),
    badge(21, TrinketChange, "徽章信息变化"), event(22, CommonActivityChange, "通用活动信息变化"),
    config(25, DayConfigChange, "配置信息变化"), events(28, ActivityChange, "activity活动信息变化"),
    levels(36, LevelTaskChange), eventTables(55, DataChaneg::DoDataChaneg);

}  // namespace
