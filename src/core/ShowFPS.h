// The developers' display of frame rate, ping and memory: `--dev` shows it. It can be dragged out of the way.
#pragma once

#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

class Text;

class ShowFPS : public DragHandler {
 public:
  static inline int PingTime = 0;  // milliseconds
  static void Show();              // on the interface

  void OnStarted() override;
  void OnFrame() override;
  void OnDrag(const PointerEvent& event) override;

 private:
  Ref<Text> label;
  int frames = 0;
  double since = 0;  // real time
};
