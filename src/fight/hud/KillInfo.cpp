#include "fight/hud/KillInfo.h"

#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightLine.h"

static FightLine::Column column{{0.5f, 0}, {-34, KillInfo::Usual}, 3, {}};  // beside the buttons

void KillInfo::Show(const std::string& victim, SceneObject& where) {
  KillFlag::Show(where);
  column.place.y = Above;
  FightLine::Show(column, [victim](size_t lines) {
    constexpr const char* praise[] = {"已经被你击败了！", "也被你击败了！了不起！", "也被你击败了！简直不可思议！"};
    return Plain(victim) + praise[std::clamp<size_t>(lines, 1, 3) - 1];
  });
}

void KillFlag::Show(SceneObject& target) {
  constexpr float Life = 6;
  Open("killflag",
       [target = Ref(target)](KillFlag& flag) {
         if (target) flag.pcm = target->Get<PlayerControllerManager>();
         flag.Object().Destroy(Life);
       },
       {.fill = false});
}

void KillFlag::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  const bool over = FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver();
  if (!pcm || over || pcm->PlayerInfo->Hp->Cur() >= pcm->PlayerInfo->Hp->Max) return Close();
  const Vec3 place = camera ? camera->WorldToScreen(pcm->Position() + Up) : Vec3(-1);
  (*Window())["Flag"]->SetShow(place.z > 0);
  Object().SetPosition(Vec3(Interface::ToUnits(Vec2(place)), 0));
}
