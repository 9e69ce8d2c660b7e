#include "fight/hud/FightLine.h"

#include "core/GameCache.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"

bool FightLine::IsOver() { return FightBaseUI::BInstance && FightBaseUI::BInstance->IsGameTimeOver(); }

void FightLine::OnFrame() {
  if (IsOver()) Close();
}

void FightLine::Show(Column& column, Words words) {
  if (IsOver()) return;
  Open("killinfo", [&column, words = std::move(words)](FightLine& line) { line.Join(column, words); }, {.fill = false});
}

void FightLine::Join(Column& column, const Words& words) {
  constexpr float Step = 45, Life = 6.5f;
  std::vector<Ref<FightLine>>& lines = column.lines;
  std::erase_if(lines, [](const Ref<FightLine>& line) { return !line || line->Object().Ending(); });
  if (lines.size() >= column.most) {
    lines.front()->Object().SetActive(false);
    lines.front()->Close();
    lines.erase(lines.begin());
  }
  lines.emplace_back(this);
  for (size_t i = 0; i + 1 < lines.size(); ++i)
    Tween::MoveAnchored(lines[i]->Object(), column.place + Vec2(0, Step * static_cast<float>(lines.size() - 1 - i)),
                        0.3f);

  Rect& rect = *Object().GetRect();
  rect.SetAnchors(column.anchor, column.anchor);
  rect.SetAnchoredPosition(column.place);
  (*Window())["BG/Text"]->SetText(words(lines.size()));
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer())
    (*Window())["BG/Ink"]->SetImageColor(own->PlayerInfo->SelfTrueColor());
  SlideIn();
  Object().Destroy(Life);
}

void FightLine::SlideIn() {
  constexpr Vec3 From{-256, -40, 0};
  const Ref<SceneObject> line = (*Window())["BG"]->Object();
  const Vec3 place = line->LocalPosition();
  Tween::MoveLocal(line, place, 0.2f).From(place + From).Ease(OutSine);
}
