#include "lobby/OutTimeItems.h"

#include "core/GameCache.h"
#include "engine/base/json.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

// Windows that show him have him put on what he wears instead.
static void PutOn(const Json& notice) {
  constexpr int Weapon = 1;
  const auto on = [&notice](const char* stage) {
    const RTTUnit* const unit = UIService::GetCharacterModelRtt(stage);
    if (unit && unit->Target())
      CharacterModel::ChangeEquip(*unit->Target(), CharacterLook::Own().With(notice["oeid"].Int()));
  };
  on("CharacterModel");
  if (notice["oety"].Int() != Weapon) on("ZhuyeModel");
}

Routine OutTimeItems::Tell() {
  constexpr double Apart = 2;
  for (const Json& notice : std::vector(GameCache::outTimeItem)) {
    co_await Seconds(Apart);
    const std::string name = notice["oen"].String();
    Msg::ShowMsgColor("你的装备" + name + "已经过期", {{"你的装备", 1}, {name, 3}, {"已经过期", 1}});
    PutOn(notice);
  }
  GameCache::outTimeItem.clear();
}
