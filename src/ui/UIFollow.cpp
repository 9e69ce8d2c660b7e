/*
 * Places interface nodes over scene objects and moves apart names that would overlap. UIFollow
 * sets its node's position from the target plus `lift`; NamesApart runs later in the same frame,
 * reads those positions and changes only `lift`, which the next Follow applies.
 */
#include "ui/UIFollow.h"

#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<NamesApart> registered;

void UIFollow::Follow() {
  constexpr float Outside = 5000;
  const Ref<Camera> camera = Camera::Main();
  if (!target) return;
  // While another camera directs, nobody stands where it would show him.
  const Vec3 place = camera ? camera->WorldToScreen(target->Position() + above) : Vec3(0, 0, -1);
  Object().SetPosition(Vec3(place.z < 0 ? Vec2(Outside) : Interface::ToUnits(Vec2(place)) + Vec2(0, lift), 0));
}

void NamesApart::OnLateFrame() {
  constexpr float Gap = 2, Speed = 8;  // units; of the way a second
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  struct Name {
    float distance;
    UIFollow* follow;
    Vec2 half;
  };
  std::vector<Name> names;
  for (const SceneObject* node : Object().Children()) {
    const Ref<UIFollow> follow = node->Get<UIFollow>();
    const Ref<Text> text = node->GetBelow<Text>(false);
    if (!follow || !follow->target || !text) continue;
    const float distance = camera->WorldToScreen(follow->target->Position()).z;
    const Vec2 size(std::min(Text::Width(text->text, text->size), node->GetRect()->Size().x), text->size);
    if (distance > 0) names.push_back({distance, follow.Get(), size / 2.0f * node->LocalScale().x + Gap});
  }
  std::ranges::sort(names, {}, &Name::distance);
  std::vector<Rectangle> taken;
  for (const Name& name : names) {
    // The position already contains the old lift; left in, it would add up frame by frame.
    const Vec2 over = Vec2(name.follow->Position()) - Vec2(0, name.follow->lift);
    Rectangle area{over - name.half, over + name.half};
    const auto covered = [&](const Rectangle& other) {
      return area.min.x < other.max.x && other.min.x < area.max.x && area.min.y < other.max.y &&
             other.min.y < area.max.y;
    };
    // Each move sets the area on top of the one it hit, so it only rises and the search ends. Of
    // two names at height 0 with half.y 12, the second goes to 12..36, a lift of 24.
    for (auto other = taken.begin(); (other = std::ranges::find_if(taken, covered)) != taken.end();)
      area = {{area.min.x, other->max.y}, {area.max.x, other->max.y + 2 * name.half.y}};
    taken.push_back(area);
    const float lift = area.Centre().y - over.y;
    // The limit of 1 keeps a frame longer than 1/8 s from overshooting.
    name.follow->lift += (lift - name.follow->lift) * std::min(1.0f, Speed * Time::Delta());
  }
}
