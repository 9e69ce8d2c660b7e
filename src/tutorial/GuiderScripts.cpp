// The older steps of lessons, which tables name by their numbers: they pass on hints and bring in the fight's controls
// one after the other. The lessons of today have theirs in FirstFight.cpp.
#include "character/profile/ChangeNameUI.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/TextRows.h"
#include "engine/scene/tween.h"
#include "fight/hud/FightingUI.h"
#include "lobby/city/NPCController.h"
#include "tutorial/Guider.h"
#include "tutorial/GuiderTrigger.h"

namespace {

// The mayor shows the way.
void Point() {
  // Takes the first row of the mayor's type whose object is active and has the controller; without
  // one nothing happens.
  for (const NPCData& row : GameCache::NPCDatas) {
    const Ref<SceneObject> somebody =
        row.Type == NPCController::Mayor ? SceneObject::FindActive(row.Name) : Ref<SceneObject>();
    if (const Ref<NPCController> mayor = somebody ? somebody->Get<NPCController>() : nullptr)
      return mayor->PveNpcZhidian();
  }
}

void PulseWayOut() {
  constexpr float Larger = 1.5f, Seconds = 0.25f;
  // The two loops make one pulse, 0.25 seconds up to 1.5 and as long back. The last tween then
  // brings the size to 1, whatever it was before.
  if (const Ref<SceneObject> out = Guider::BringIn("Set"))
    Tween::Scale(out, Larger, Seconds).Ease(Linear).Loops(2, Loop::BackAndForth).Then([out] {
      Tween::Scale(out, 1, Seconds);
    });
}

void EmptySeats() { GameCache::RoomInfo->RoomUserList.clear(); }

// A step as data. Play goes through it in a fixed order, which isn't that of the members: wait,
// `lasts`, act, hint, control.
struct Script {
  int number;
  const char* log;                // null: none
  void (*act)() = nullptr;        // after the wait
  double wait = 0;                // seconds
  int hint = 0;                   // a row of the hints
  const char* control = nullptr;  // of the fight's screen
  bool (*lasts)() = nullptr;      // it is over when this no longer holds
};
// A number is not its hint's row: 1007 shows hint 1008. 1002 and 1020 do nothing, but standing
// here they let Call return true instead of logging an error.
constexpr Script Scripts[] = {
    {1001, "市长出场~~~", Point},
    {1002, nullptr},
    {1004, "调用脚本", GuiderTrigger::KillEffect},
    {1005, "调用脚本1006", nullptr, 1, 1006},
    {1007, "调用脚本1008", nullptr, 1, 1008, "Image (7)"},
    {1008, "调用脚本1009", nullptr, 5, 1009, "JumpButton"},
    {1009, "调用脚本1010", nullptr, 6, 1010, "BombButton"},
    {1010, "打开离开地图", PulseWayOut, 2},
    {1011, "结束新手引导", EmptySeats},
    {1012, "调用脚本等待关闭更名界面", nullptr, 0, 0, nullptr,
     [] { return static_cast<bool>(ChangeNameUI::Instance); }},
    {1020, nullptr},
};

// Keeps a reference across its waits, so the script must outlive the routine, as the rows of the
// table do.
Routine Play(const Script& script) {
  if (script.wait > 0) co_await Seconds(script.wait);
  if (script.lasts) co_await Until([&script] { return !script.lasts(); });
  if (script.act) script.act();
  // A hint that isn't in the table ends the step here, and its control stays away too.
  if (script.hint && !Guider::ShowHint(script.hint)) co_return;
  if (script.control && Guider::BringIn(script.control)) Debuger::Log("FightingUI");
}

}  // namespace

bool Guider::Call(int scriptNo, const Json&) {
  const auto script = std::ranges::find(Scripts, scriptNo, &Script::number);
  if (script == std::end(Scripts)) {
    Debuger::LogError("调用脚本{}不存在。", scriptNo);
    return false;
  }
  Debuger::Log("{}", scriptNo);
  if (script->log) Debuger::Log("{}", std::string_view(script->log));
  // Nobody waits for the routine: true means that the step was found, not that it is done.
  StartRoutine(*LiveForEver::Instance, Play(*script));
  return true;
}

Routine Guider::DoGuiderScript(int ScriptName) {
  // Finish starts this just before it closes its own window, so a hint from the script comes only
  // after that.
  co_await NextFrame();
  Debuger::Log("Call:{}", ScriptName);
  Call(ScriptName);
}

bool Guider::ShowHint(int row) {
  const GuiderData* const hint = GameCache::GuiderDatas.Find(row);
  // Without a node the row's own places are used. The result tells whether the row exists, not
  // whether its window has opened.
  hint ? Show(*hint, nullptr) : Debuger::LogError("没有这个提示：{}", row);
  return hint;
}

Ref<SceneObject> Guider::BringIn(std::string_view control) {
  Ref<SceneObject> found;
  if (FightingUI::Instance)
    FightingUI::Instance->Object().Walk([&](SceneObject& node) {
      // The first node of that name counts; from then on the callback returns false.
      if (!found && node.Name() == control) found = &node;
      return !found;
    });
  if (found) found->SetActive(true);
  return found;
}
