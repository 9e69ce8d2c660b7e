/*
 * Fills the robots' numbers from rows of the settings, again whenever ActivityTimeChange is
 * raised. Single numbers go through a table of row, target and unit; the list of robot levels has
 * a row of its own with its own reading. What no row replaces keeps the default from the header.
 */
#include "modes/robots/AICache.h"

#include "data/ActivityRows.h"
#include "data/Cell.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/base/log.h"

namespace {

constexpr int Bursts = 24, Levels = 35;  // rows of the settings

struct Setting {
  int row;
  float& value;
  float unit;  // of the row
};
constexpr float Percent = 0.01f;
// Row 26 sets two distances at once. Percent turns a cell of 20 into 0.2.
const Setting settings[] = {
    {17, AICache::diveInkThreshold, Percent},
    {18, AICache::patrolRadius, 1},
    {22, AICache::attackPlayerHpThreshold, Percent},
    {23, AICache::evadeHpThreshold, Percent},
    {25, AICache::actProbability, Percent},
    {26, AICache::perceptionDistance, 1},
    {26, AICache::scopeOfAlert, 1},
    {27, AICache::absoluteAttackDistance, 1},
};

// A row that can't be read leaves its value as it was.
void Read(int id, const std::function<void(const Cell&)>& use) {
  const Config* const row = GameCache::Config.Find(id);
  if (!row) return;
  try {
    use(Cell(Format("setting {}", id), row->context));
  } catch (const CellFault& fault) {
    LogError("{}", fault.what());
  }
}

struct Follow {
  Scope scope;
  Follow() { GameDelegateMgr::ActivityTimeChange.Add(scope, AICache::InitAiCache); }
};
// Subscribes while the program's statics are set up, so nobody has to call for it; its scope lives
// as long as the program.
const Follow follow;

}  // namespace

void AICache::InitAiCache() {
  for (const Setting& setting : settings)
    Read(setting.row, [&](const Cell& text) { setting.value = text.Float() * setting.unit; });
  Read(Bursts, [](const Cell& text) { randomShootTimeInPatrol = Truncate(text.Float()); });
  SetRobotAttenPara();
}

float AICache::GetPerceptionDistance() { return perceptionDistance; }
float AICache::GetShootIntervalTimer() { return 3; }
float AICache::GetSimulateButtonOnTimer() { return 3; }

RobotAttenPara AICache::LevelOf(int robotLevel) {
  constexpr RobotAttenPara Usual{0, 100, 10, 100, true, 5};
  const auto found = std::ranges::find(robotsAttenParaList, robotLevel, &RobotAttenPara::robotLevel);
  return found == robotsAttenParaList.end() ? Usual : *found;
}

void AICache::SetRobotAttenPara() {
  Read(Levels, [](const Cell& text) {
    // Filled aside and moved in at the end, so a fault in a later record keeps the whole former
    // list. A record 3,80,10,100,1,5 is level 3 with 80 percent harm that may attack while it
    // moves.
    std::vector<RobotAttenPara> levels;
    for (const Cell& row : text.Split(Semicolons)) {
      const Cells parts = row.Split(Commas);
      levels.push_back({parts[0].Int(), parts[1].Float(), parts[2].Float(), parts[3].Float(), parts[4].Int() != 0,
                        parts[5].Float()});
    }
    robotsAttenParaList = std::move(levels);
  });
}
