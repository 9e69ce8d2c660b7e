// For developers: plays many effects at once, beside what the client then needs. The view of a window of their own.
#pragma once

#include "engine/scene/component.h"

class Button;
class Text;
class Toggle;

class TestEffect : public Component {
 public:
  std::vector<std::string> effects;  // names, chosen by index
  Ref<Text> fpsText, TotalMemoryText, TotalMemoryTextureText, TotalShaderText, indexText, countText;
  Ref<Toggle> IStt, ISss;  // show the memory of textures, of shaders
  Ref<Button> indexUp, indexDown, countUp, countDown, play;
  void OnStarted() override;
  void OnFrame() override;
  FIELDS(effects, fpsText, TotalMemoryText, TotalMemoryTextureText, TotalShaderText, indexText, countText, IStt, ISss,
         indexUp, indexDown, countUp, countDown, play)

 private:
  void ShowChoice();
  Routine Play();
  int index = 0, count = 1;
  std::vector<Ref<SceneObject>> playing;  // the oldest first
};
