/*
 * Tells the player which worn pieces have expired, one notice every two seconds, and dresses his
 * figures anew. Tell starts a routine on the window that calls it, and all such routines drain the
 * same queue in GameCache. The redraw runs once the routine's own loop has emptied the queue.
 */
#include "lobby/OutTimeItems.h"

#include "data/GameCache.h"
#include "engine/base/json.h"
#include "figures/CharacterFigure.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

// Windows that show him have him put on what he wears instead.
static void PutOn(const Json& notice) {
  constexpr int Weapon = 1;
  const auto on = [&notice](const char* stage) {
    const RTTUnit* const unit = UIService::GetCharacterModelRtt(stage);
    if (unit && unit->Target())
      CharacterFigure::ChangeEquip(*unit->Target(), CharacterLook::Own().With(notice["oeid"].Int()));
  };
  on("CharacterModel");
  if (notice["oety"].Int() != Weapon) on("ZhuyeModel");
}

void OutTimeItems::Tell(Component& window, std::function<void()> redraw) {
  if (!GameCache::outTimeItem.empty()) window.Run(TellEach(std::move(redraw)));
}

Routine OutTimeItems::TellEach(std::function<void()> redraw) {
  constexpr double Apart = 2;
  std::vector<Json>& notices = GameCache::outTimeItem;
  while (!notices.empty()) {
    co_await Seconds(Apart);
    if (notices.empty()) co_return;  // another window has told him
    // Copied and removed before it is shown, so that no other window's routine tells the same
    // piece again.
    const Json notice = notices.front();
    notices.erase(notices.begin());
    const std::string name = notice["oen"].String();
    Msg::ShowMsgColor("你的装备" + name + "已经过期", {{"你的装备", 1}, {name, 3}, {"已经过期", 1}});
    PutOn(notice);
  }
  redraw();
}
