// The developers' display of frame rate, ping and memory: `--dev` shows it. Its last line drags it out of the way.
#pragma once

#include "dev/DebugPanel.h"

class ShowFPS : public DebugPanel {
 public:
  static inline int PingTime = 0;  // milliseconds
  static void Show();
  static Colour PingColour(int milliseconds);

  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<Text> rate, ping, memory;
  int frames = 0;
  double since = 0;  // real time
};
