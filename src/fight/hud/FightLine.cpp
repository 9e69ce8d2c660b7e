#include "fight/hud/FightLine.h"

#include "core/GameCache.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"

bool FightLine::IsOver() { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); }

void FightLine::OnFrame() {
  if (IsOver()) Close();
}

void FightLine::Show(Spot& spot, const std::string& words) {
  if (IsOver()) return;
  Open("killinfo", [&spot, words](FightLine& line) { line.Say(spot, words); }, {.fill = false});
}

void FightLine::Say(Spot& spot, const std::string& words) {
  constexpr float FadesIn = 0.15f, FadesOut = 0.4f;
  if (const Ref<FightLine> last = std::exchange(spot.line, this)) {
    last->Object().SetActive(false);
    last->Close();
  }
  Rect& rect = *Object().GetRect();
  rect.SetAnchors(spot.anchor, spot.anchor);
  rect.SetAnchoredPosition(spot.place);
  Object().SetLocalScale(spot.scale);
  (*Window())["BG/Text"]->SetText(words);
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    (*Window())["BG/Ink"]->SetImageColor(own->PlayerInfo->SelfTrueColor());

  const Ref<SceneObject> back = (*Window())["BG"]->Object();
  back->GetOrAdd<Group>()->SetAlpha(0);
  Tween::FadeGroup(back, 1, FadesIn).Then([back, rest = spot.life - FadesIn - FadesOut] {
    if (back) Tween::FadeGroup(back, 0, FadesOut).Delay(rest);
  });
  Object().Destroy(spot.life);
}
