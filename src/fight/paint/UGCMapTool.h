// The ink of a map as a list of stamps, so that somebody else can lay it. Stands beside the map's paint controller.
#pragma once

#include <map>

#include "data/PiexlIndex.h"
#include "fight/paint/PaintColorController.h"

class UGCMapTool : public Component {
 public:
  static inline Ref<UGCMapTool> Instance;  // the newest one

  std::vector<PiexlIndex> currentWillSendPiexlList;  // each stamp once

  // Each object with its picture.
  void OnInitForPiexl(const std::vector<Ref<SceneObject>>& willPaintObjectList,
                      const std::vector<TextureController*>& TexList);
  // To the list above.
  void SetAllListToDicForPiexl(int16_t x, int16_t y, const RayVerts& rayVerts);
  void SetAllListToDicForPiexl(const std::vector<RayVerts>& rayVertsList);
  // Lays them all. What can't be on this map is left out.
  void RecievePiexlMapData(const std::vector<PiexlIndex>& piexlList);

  void OnCreated() override { Instance = this; }

 private:
  std::vector<Ref<SceneObject>> paintObjectList;
  std::vector<TextureController*> pictures;
  std::map<uint8_t, QxColor> colorDic;  // by seat, as they sat when the first list came
};
