// A picture in nine pieces. Once it is whole its reward can be taken.
#pragma once

#include "engine/ui/widgets.h"
#include "events/Goals.h"
#include "ui/UILogic.h"

class TreasurePuzzleUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mGetBtn;
  Ref<RawImage> mOriginalImage;  // how it shall look
  Ref<SceneObject> mFrame;       // around the piece that was pressed last
  std::vector<Ref<RawImage>> mPuzzleImages;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mGetBtn, mOriginalImage, mFrame, mPuzzleImages)
};

class TreasurePuzzleUI : public UISingletonMono<TreasurePuzzleUI, TreasurePuzzleUIMono> {
 public:
  TreasurePuzzleUI() { UIType = UITypes::界面; }
  // `claim` asks the server, once.
  static void Show(const Goal& goal, ClaimCall claim);
  void OnStarted() override;
  void ClickImage(size_t place);

 private:
  void RandomPos();
  void Place(size_t place);
  bool IsWhole() const;
  void CheckPuzzleOver();
  void GetReward();
  Goal goal;
  ClaimCall claim;
  std::vector<Vec3> places;
  std::vector<size_t> pieces;  // which one lies in each place
  std::optional<size_t> first;
};
