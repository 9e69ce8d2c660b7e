// The way out: once the last circle has closed, a team that paints a small area and keeps it gets away, and has won. So
// no fight lasts for ever.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "fight/paint/QXFight.h"

struct Hit;

class JueSaiQuanManager : public Component {
 public:
  FIELDS()
  struct DaTaoShaGroupData {
    int mGroup = 0;
    QxColor mColor;
    int mCount = 0;  // samples of the area that are theirs
    float mGroupScroe = 0;
  };
  void OnFrame() override;

 private:
  void ShowEvacuate();
  void CheckOwenArea();
  void AddScroe();
  std::vector<Hit> samples;  // of the floor
  std::vector<DaTaoShaGroupData> groups;
  int holder = -1;  // a group's number
  double closedAt = 0, nextScoreAt = 0;
  bool isShowEvacuate = false, isUnlockEvacuate = false;
};
