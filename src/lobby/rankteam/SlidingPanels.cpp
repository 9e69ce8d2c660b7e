/*
 * Moves a window's panels between their places and a point beside them. Know() or Wait() must come
 * first, because Slide() reckons from the recorded places and not from where a panel stands at the
 * moment.
 */
#include "lobby/rankteam/SlidingPanels.h"

#include "engine/scene/object.h"
#include "engine/scene/tween.h"

void SlidingPanels::Know(std::vector<Panel> given) {
  panels = std::move(given);
  places.clear();
  for (const Panel& panel : panels) places.push_back(panel.node->LocalPosition());
}

void SlidingPanels::Wait(std::vector<Panel> given) {
  Know(std::move(given));
  for (size_t i = 0; i < panels.size(); ++i) panels[i].node->SetLocalPosition(places[i] + panels[i].aside);
}

void SlidingPanels::Slide(float aside, float seconds, std::function<void()> done) const {
  Tween last;
  // An `aside` of 0 means the place itself, 1 the point outside. All take equally long, so the
  // last one's end stands for all.
  for (size_t i = 0; i < panels.size(); ++i)
    last = Tween::MoveLocal(panels[i].node, places[i] + panels[i].aside * aside, seconds);
  last.Then(std::move(done));
}
