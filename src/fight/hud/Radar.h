// Five scores from 0 to 100 as a filled pentagon: each corner lies the further out the higher its score is. The first
// one points up, the others follow clockwise.
#pragma once

#include "engine/ui/widgets.h"

class Radar : public Graphic {
 public:
  void SetScores(float scores_00, float scores_01, float scores_02, float scores_03, float scores_04);
  float ResetScore(float sco) const;  // within what the chart shows
  std::vector<float> score = std::vector<float>(5);
  FIELDS_AFTER(Graphic, score)

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
};
