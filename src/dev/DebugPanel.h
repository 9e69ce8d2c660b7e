// Base of the developers' tools that draw over everything. What they add stands in pixels from the screen's upper left
// corner, and comes and goes with the tool.
#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/component.h"

class Text;

class DebugPanel : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  Ref<Text> AddLabel(Vec2 corner, Vec2 size, float letters, Ref<SceneObject> parent = {});
  Ref<SceneObject> AddButton(std::string_view caption, Vec2 corner, Vec2 size, std::function<void()> pressed);
  void AddToggle(std::string_view caption, Vec2 corner, Vec2 size, bool on, std::function<void(bool)> changed);
  Ref<SceneObject> AddWindow(Vec2 corner, Vec2 size);  // dragged by what in it takes touches

 private:
  Ref<SceneObject> Add(std::string_view name, Vec2 corner, Vec2 size, Ref<SceneObject> parent = {});
  Ref<SceneObject> sheet;
};
