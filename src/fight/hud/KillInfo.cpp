/*
 * Announces a beaten fighter with a line of praise and with a flag that follows him on the screen.
 * The two are independent: the line goes through FightLine, while the flag is a window that checks
 * each late frame whether it still has a reason to stay.
 */
#include "fight/hud/KillInfo.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightLine.h"

void KillInfo::Show(const std::string& name) {
  static constexpr const char* Praise[] = {"已经被你击败了！", "也被你击败了！了不起！",
                                           "也被你击败了！简直不可思议！"};
  constexpr Vec2 OverHealth{-194, 114};  // the bar of a battle royale would cover them, and they the fighter
  static FightLine::Kind kills{std::size(Praise), {}, {}};
  kills.place = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 ? OverHealth : Vec2(0);
  // The index stops at the last phrase, so further kills repeat the third one.
  FightLine::Show(kills, [name] { return Plain(name) + Praise[std::min(kills.Shown(), std::size(Praise) - 1)]; });
}

void KillFlag::Show(SceneObject& target) {
  constexpr float Life = 6;
  Open("killflag",
       [target = Ref(target)](KillFlag& flag) {
         if (target) flag.pcm = target->Get<PlayerControllerManager>();
         // The longest it stays; OnLateFrame may close it sooner.
         flag.Object().Destroy(Life);
       },
       {.fill = false});
}

void KillFlag::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  const bool over = FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver();
  // Full health is the sign that he is back. A target that was gone before the window opened
  // leaves pcm empty and ends here too.
  if (!pcm || over || pcm->PlayerInfo->Hp->Cur() >= pcm->PlayerInfo->Hp->Max) return Close();
  // Without a camera z is -1, which hides the flag just like a fighter behind the camera.
  const Vec3 place = camera ? camera->WorldToScreen(pcm->Position() + Up) : Vec3(-1);
  (*Window())["Flag"]->SetShow(place.z > 0);
  Object().SetPosition(Vec3(Interface::ToUnits(Vec2(place)), 0));
}
