// The ink of a map: a picture for everything that takes ink, and the stamps that wait to be set. Stands on the map's
// floor.
#pragma once

#include <deque>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"
#include "fight/paint/RayVerts.h"
#include "fight/paint/TextureController.h"

class Material;

class PaintColorController : public Component {
 public:
  static inline Ref<PaintColorController> Instance;

  // Twice the size of the floor's picture, as PaintUtil::GetCreateSize gives it; 0: others tell by OnInit what takes
  // ink. On an object without a mesh of its own, everything solid below it becomes one.
  int CreateWidth = 512, CreateHeight = 512;
  bool isTestOfNotPaint = false;  // the ink is there, but doesn't show
  FIELDS(CreateWidth, CreateHeight, isTestOfNotPaint)

  struct Paintable {
    Ref<SceneObject> object;
    int width, height;  // twice the size of its picture
  };
  void OnInit(const std::vector<Paintable>& objects);
  // Set by the room of user-made maps: which of its items take ink as the scene begins, once the ground is whole.
  static inline std::vector<Paintable> (*UserMadeItems)() = nullptr;

  // In order of registration: the floor first.
  const std::vector<TextureController*>& Pictures() const { return pictures; }
  TextureController* GetTextController(const SceneObject& object) const;  // null when it takes no ink
  // Up to four pixels around a point; none when nothing there takes ink.
  static std::vector<QxColor> PixelsAt(const Hit& hit);

  // Ink that lands in one of the next frames.
  void AddListInQueueWithRayVerts(const RayVerts& hit);
  void AddListInQueueWithRayVerts(std::span<const RayVerts> hits);
  // At once, for nobody. `place` in 0..1, `radius` in pixels.
  void DefaultPaintColor(Vec2 place, const QxColor& colour, const SceneObject& object, int radius);
  void ResetAllColor();
  // The pixels of a stamp: |dx| + |dy| <= radius. Valid until the next call.
  static std::span<const PiexlStruct> GetAround(Vec2 pixel, int radius, const TextureController& picture);

  // The floor's ink as text in a store on the web, and back where nobody painted since: runs of a colour's letter and
  // the run's length, "a3zb". For patches.
  void UploadTxtToCloud();
  void DownloadTxtFromCloud();
  Routine Upload_ToTxt(std::string text, std::string name);
  Routine Download_FromCloud(std::string name);
  static std::vector<QxColor> ByFightGetQxColorDic();  // the colours in the order of their letters, from "a" on
  void InitByteTexture(const std::string& text, std::string& letters, std::vector<int>& lengths);
  void SetPiexlByDownload(const std::string& letters, const std::vector<int>& lengths);

  // How its materials show ink: a channel for each side, or the colours as they are painted.
  static void ResetPaintShader(SceneObject& object);

  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  struct Surface {
    Ref<SceneObject> object;
    TextureController picture;
    float pixelSize = 1;  // metres
  };
  const Surface* Find(const SceneObject& object) const;
  void MapToolInit();
  void HandleRayVertsOnece(const RayVerts& hit);

  std::unordered_map<const SceneObject*, Surface> paintTextureAndControllerDic;
  std::vector<Ref<SceneObject>> painted;
  std::vector<TextureController*> pictures;  // of those, in their order
  std::deque<RayVerts> alreadyDetaiQueue;
  int lastApplyCount = 0;
};

// How large the pictures of things are.
class PaintUtil {
 public:
  static constexpr float UsualPixel = 0.79f;  // metres, on the arenas: points for ink are meant for one of these

  // So that a pixel covers 0.8 x 0.8. Half of that looks finer.
  static int GetCreateSize(const struct Mesh& mesh);
  static int GetCreateSizeWithTotalArea(float area);
  static float GetTotalArea(const Mesh& mesh);
  // Of an item in user-made maps: mechanisms have their area in the table, the others their size.
  static int SizeOfItem(const std::string& item, bool isMechanism);
};
