#include "fight/hud/KillInfo.h"

#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightLine.h"

void KillInfo::Show(const std::string& victim, SceneObject& where) {
  constexpr const char* Praise[] = {"已经被你击败了！", "也被你击败了！了不起！", "也被你击败了！简直不可思议！"};
  constexpr double Row = 6.5;  // seconds between two of them
  static FightLine::Spot belowHisFeet{{0.5f, 0}, {-34, Usual}, 0.9f, 3.5f, {}};
  static size_t row = 0;
  static double lastAt = -Row;
  KillFlag::Show(where);
  row = Time::Now() - std::exchange(lastAt, Time::Now()) < Row ? std::min(row + 1, std::size(Praise) - 1) : 0;
  belowHisFeet.place.y = Above;
  FightLine::Show(belowHisFeet, Plain(victim) + Praise[row]);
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
