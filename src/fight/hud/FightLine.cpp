/*
 * Puts a line of news on the screen and keeps the lines of one Kind stacked. Show opens the window
 * and hands it to OnBegin, which makes room, lifts the older lines and starts the slide. A line
 * ends by its lifetime, by a newer one that needs its place, or when the fight's time is over.
 */
#include "fight/hud/FightLine.h"

#include "data/GameCache.h"
#include "engine/scene/tween.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"

size_t FightLine::Kind::Shown() {
  // Lines end without telling their Kind, so emptied references are dropped before anything is
  // counted.
  std::erase_if(lines, [](const Ref<FightLine>& line) { return !line; });
  return lines.size();
}

bool FightLine::IsOver() { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); }

void FightLine::OnFrame() {
  if (IsOver()) Close();
}

void FightLine::Show(Kind& kind, std::function<std::string()> words) {
  if (IsOver()) return;
  Open("killinfo", [&kind, words = std::move(words)](FightLine& line) { line.OnBegin(kind, words); }, {.fill = false});
}

void FightLine::OnBegin(Kind& kind, const std::function<std::string()>& words) {
  constexpr float Life = 6.5f;
  if (kind.Shown() == kind.most) {
    kind.lines.front()->Close();
    kind.lines.erase(kind.lines.begin());
  }
  (*Window())["BG/Text"]->SetText(words());
  // Before this line joins the list, or it would lift itself as well.
  for (const Ref<FightLine>& older : kind.lines) older->OtherCome();
  kind.lines.push_back(this);

  Object().SetIndex(0);  // behind the clock and the gauges
  posY = kind.place.y;
  Object().SetLocalPosition(Vec3(kind.place, 0));
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    (*Window())["BG/Ink"]->SetImageColor(own->PlayerInfo->SelfTrueColor());
  InitTweener();
  Object().Destroy(Life);
}

void FightLine::InitTweener() {
  constexpr Vec3 Outside{-256, -240, 0};
  const Ref<SceneObject> back = (*Window())["BG"]->Object();
  Tween::MoveLocal(back, back->LocalPosition(), 0.2f).From(Outside).Ease(OutSine);
}

void FightLine::OtherCome() {
  // Counted from the last goal, not from where the line is now: two arrivals in quick succession
  // still lift it by 90.
  posY += 45;
  Tween::MoveLocalY(Object(), posY, 0.3f);
}
