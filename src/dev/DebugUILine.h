// For developers: red lines around everything on the interface that takes touches. F8 shows and hides them.
#pragma once

#include "engine/ui/widgets.h"

class DebugUILine : public Graphic {
 public:
  static void Show();

  void OnFrame() override;

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
  bool IsStale() const override { return shown; }  // others may have moved

 private:
  bool shown = false;
};
