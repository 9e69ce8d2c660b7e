// The area of the fight about areas. The side whose ink covers more than three quarters of it holds it, and scores for
// as long as it does.
#pragma once

#include "data/SceneInfo.h"
#include "fight/flow/IMode.h"
#include "fight/paint/TextureController.h"

class MeshVisual;

class GrabLandController : public ModeOf<GrabLandController> {
 public:
  Ref<SceneObject> dot;   // what the border is marked with
  Ref<SceneObject> flag;  // in the middle
  Ref<MeshVisual> cloth;  // of the flag, in the colour of who holds the area
  FIELDS(dot, flag, cloth)

  enum class Holder : uint8_t { Right = 0, Left = 1, Nobody = 2 };
  Holder holder = Holder::Nobody;
  int leftScore = 0, rightScore = 0;  // 100 win

  void InitComplete() override;
  void OnUpdate() override;
  std::optional<Standing> Score() const override { return Standing{leftScore, rightScore}; }
  bool IsOver() const override { return leftScore >= Full || rightScore >= Full; }
  void TellAll() override;
  void Hear(const PlayerInfo& by, const BaseMessage& message) override;
  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  std::optional<Vec3> Prey(const PlayerControllerManager& fighter) const override;

 private:
  static constexpr int Full = 100;
  struct Sample {
    TextureController* picture;
    PiexlStruct pixel;
    Vec3 place{0};
  };
  void FindSamples();
  void MarkBorder();
  void Compare(float left, float right);
  float Covered(int side) const;  // 0..1; 0 left, 1 right
  void Hold(Holder side);
  void TellScore();
  void OnTakeOverAreaColor(Holder side);
  void Show();

  const SceneInfo* area = nullptr;
  std::vector<Sample> samples;
  std::vector<Ref<MeshVisual>> border;
  float DelyTime = 0;
  Holder lastAllSendColor = Holder::Nobody;  // the one that the others have heard of
};
