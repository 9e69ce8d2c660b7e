// The older form of the way into rank battles. Whoever is led there for the first time meets it: the dancer stands in
// the middle, and the reward that he can take first is on its button.
#pragma once

#include "lobby/rankteam/StepModelSelectUI.h"

class RankModelSelectUI : public StepModelSelectUI {
 public:
  static inline Ref<RankModelSelectUI> Instance;
  static void Show(std::function<void()> opencallback = {});
  void OnCreated() override;
  void OnEnabled() override;
  void ZJRewardBtnInfo();

 protected:
  void BindButtons() override { ReFushInfo(); }
  void RefreshRewardBtn() override;
  void Create(TeamMatchType type) override;

 private:
  void ReFushInfo();
};
