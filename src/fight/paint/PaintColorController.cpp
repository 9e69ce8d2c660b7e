/*
 * Keeps a picture for each object that takes ink and turns hits into pixels on it. OnCreated joins
 * meshes and sets shaders, then OnInit makes the pictures and registers them in a map, with two
 * lists in matching order beside it. Hits wait in a queue; OnFrame takes them out, and
 * HandleRayVertsOnece works out the stamp, adds points and lets the referee or the picture set the
 * ink. OnLateFrame applies the pictures every few frames. The first picture can also be written as
 * run-length text and read back, and PaintUtil derives picture sizes from mesh areas.
 */
#include "fight/paint/PaintColorController.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/net/web.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/link/SharedInk.h"
#include "fight/paint/PaintText.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/UGCMapTool.h"
#include "fight/paint/Unfold.h"

namespace {

const RegisterComponent<PaintColorController> registered;

constexpr int StampsPerFrame = 250;
constexpr int FramesPerUpload = 3;
constexpr const char *TextFolder = "roomdata/", *TextName = "1.txt";  // in the store on the web

template <class Visit>
void EachMaterial(const SceneObject& object, Visit&& visit) {
  // At least one round, so a visual with an empty list is still asked for its material 0.
  if (const Ref<Visual> visual = object.Get<Visual>())
    for (size_t i = 0; i < std::max<size_t>(visual->materials.size(), 1); ++i) visit(visual->OwnMaterial(i));
}

// One surface out of the solid parts below an object that has none of its own.
Ref<MeshVisual> JoinParts(SceneObject& object, int pixels) {
  // An object that has a MeshVisual keeps it, and the empty result tells the caller that nothing
  // was joined.
  const std::shared_ptr<Mesh> mesh = object.Get<MeshVisual>() ? nullptr : Unfold::TakeParts(object, pixels);
  if (!mesh) return {};
  object.SetLayer(SettingUtil::floorObjectLayer);
  const Ref<MeshVisual> surface = object.Add<MeshVisual>();
  surface->mesh = mesh;
  // The collider gets the same mesh as the visual, because OnInit measures the pixel size on the
  // collider's mesh.
  object.Add<MeshCollider>()->SetMesh(mesh);
  return surface;
}

// The mean length of a pixel's side on the mesh.
float PixelSize(const Mesh& mesh, const TextureController& picture) {
  float painted = 0;  // share of the picture that the mesh uses
  // Without a uv2 for every position the loop doesn't run, and the function falls back to 1.
  for (size_t i = 0; i + 2 < mesh.indices.size() && mesh.uv2.size() == mesh.positions.size(); i += 3) {
    const Vec2 corner = mesh.uv2[mesh.indices[i]], one = mesh.uv2[mesh.indices[i + 1]] - corner,
               other = mesh.uv2[mesh.indices[i + 2]] - corner;
    painted += std::abs(one.x * other.y - one.y * other.x) * 0.5f;
  }
  const float pixels = painted * static_cast<float>(picture.GetWidth()) * static_cast<float>(picture.GetHeight());
  // An area of 100 on half of a 200 x 100 picture is shared by 10000 pixels: sqrt(100 / 10000) =
  // 0.1.
  return pixels > 0 ? std::sqrt(PaintUtil::GetTotalArea(mesh) / pixels) : 1;
}

float ScaleOf(const SceneObject& object) {
  // The determinant is the factor by which volume grows, so its cube root is a mean scale: 1, 2
  // and 4 give 2. The abs keeps mirrored objects positive.
  return std::cbrt(std::abs(glm::determinant(glm::mat3(object.LocalToWorld()))));
}

// Never outside, where the rims of triangles may lead.
Vec2 PixelOf(Vec2 place, const TextureController& picture) {
  const Vec2 size(picture.GetWidth(), picture.GetHeight());
  // A coordinate of 1 on 512 pixels would give 512, one too far; it becomes 511.99, which rounds
  // down to the last pixel.
  return glm::clamp(place * size, Vec2(0), size - 0.01f);
}

}  // namespace

// What takes ink

void PaintColorController::OnCreated() {
  Instance = this;
  // Joining comes before OnInit, which needs the collider and the materials that it creates. Only
  // a ground joined here gets its skylight baked.
  if (CreateWidth > 0)
    if (const Ref<MeshVisual> ground = JoinParts(Object(), CreateWidth / 2)) ground->BakeSkylight(1024);
  ResetPaintShader(Object());
  // The shader is set even without a size, while the pictures wait for somebody else's call of
  // OnInit.
  if (CreateWidth < 1) return;
  std::vector<Paintable> objects{{Object(), CreateWidth, CreateHeight}};
  if (UserMadeItems && GameCache::isUGCForTestVersion == 1)
    for (const Paintable& item : UserMadeItems()) {
      JoinParts(*item.object, item.width / 2);
      ResetPaintShader(*item.object);
      objects.push_back(item);
    }
  OnInit(objects);
}

void PaintColorController::OnInit(const std::vector<Paintable>& objects) {
  for (const Paintable& paintable : objects) {
    // An object that is registered again gets a fresh picture but no second entry in the lists.
    // The lists point into the map: growth of an unordered_map leaves such pointers good, erasing
    // an entry would not.
    const auto [known, added] = paintTextureAndControllerDic.try_emplace(paintable.object.Get());
    Surface& surface = known->second;
    surface.object = paintable.object;
    if (added) painted.push_back(surface.object), pictures.push_back(&surface.picture);
    const auto texture = surface.picture.InitWithRect(paintable.width / 2, paintable.height / 2, {});
    texture->name = surface.object->Name() + "Tex";
    // Mesh areas are in the object's own units, so the scale turns the pixel's side into a length
    // in the world. Without a collider mesh pixelSize keeps its value, 1 at first.
    if (const Ref<MeshCollider> collider = surface.object->Get<MeshCollider>(); collider && collider->mesh)
      surface.pixelSize = PixelSize(*collider->mesh, surface.picture) * ScaleOf(*surface.object);
    if (!isTestOfNotPaint)
      EachMaterial(*surface.object, [&](Material& material) { material.Set("_MainTex", texture); });
  }
  MapToolInit();
}

void PaintColorController::MapToolInit() {
  const Ref<UGCMapTool> tool = Object().Add<UGCMapTool>();
  tool->OnInitForPiexl(painted, pictures);
  // Pixel data that was already waiting can be applied only now that the tool knows the pictures.
  const std::vector<PiexlIndex>& waiting = GameCache::RoomInfo->willDetailPiexlDataOfWatchBattle;
  if (!waiting.empty()) tool->RecievePiexlMapData(waiting);
}

void PaintColorController::ResetPaintShader(SceneObject& object) {
  const RoomInfo& room = *GameCache::RoomInfo;
  const Colour sides[] = {room.LeftColor.ToColor(), room.RightColor.ToColor(), room.CenterColor.ToColor()};
  EachMaterial(object, [&](Material& material) {
    material.shader = "ink";
    for (int side = 0; side < 3; ++side) {
      const Colour channel{side == 0 ? 1.0f : 0.0f, side == 1 ? 1.0f : 0.0f, side == 2 ? 1.0f : 0.0f};
      // In team fights the ink is plain red, green or blue, and these stand for the left, right
      // and centre colour. In a free-for-all each channel stands for itself, so painted colours
      // show unchanged.
      material.Set(Format("_Color_{}", side + 1), QXFight::IsFreeForAll() ? channel : sides[side]);
    }
  });
}

const PaintColorController::Surface* PaintColorController::Find(const SceneObject& object) const {
  const auto known = paintTextureAndControllerDic.find(&object);
  // Another object may stand where a painted one was.
  return known != paintTextureAndControllerDic.end() && known->second.object ? &known->second : nullptr;
}

TextureController* PaintColorController::GetTextController(const SceneObject& object) const {
  const Surface* const surface = Find(object);
  // The lookup is const, yet callers paint on what they get, hence the cast.
  return surface ? const_cast<TextureController*>(&surface->picture) : nullptr;
}

std::vector<QxColor> PaintColorController::PixelsAt(const Hit& hit) {
  const TextureController* const picture = Instance && hit ? Instance->GetTextController(hit.Object()) : nullptr;
  const std::optional<Vec2> place = picture ? UVTools::GetUV(hit) : std::nullopt;
  if (!place) return {};
  const auto last = [](float pixel, int size) {
    return std::clamp(static_cast<int>(std::nearbyint(pixel)), 0, size - 1);
  };
  // The nearest border between pixels picks the block: 10.7 rounds to 11 and reads columns 10 and
  // 11, while 10.2 rounds to 10 and reads 9 and 10. At 0 only one column or row is left.
  const Vec2 pixel = PixelOf(*place, *picture);
  const int x = last(pixel.x, picture->GetWidth()), y = last(pixel.y, picture->GetHeight());
  return picture->GetRangePiexls(std::max(x - 1, 0), std::max(y - 1, 0), x ? 2 : 1, y ? 2 : 1);
}

void PaintColorController::AddListInQueueWithRayVerts(const RayVerts& hit) { alreadyDetaiQueue.push_back(hit); }

// Stamps

void PaintColorController::AddListInQueueWithRayVerts(std::span<const RayVerts> hits) {
  alreadyDetaiQueue.insert(alreadyDetaiQueue.end(), hits.begin(), hits.end());
}

void PaintColorController::OnFrame() {
  // Oldest first, so later ink lies over earlier ink. Anything beyond 250 stays queued for the
  // next frame.
  for (int i = 0; i < StampsPerFrame && !alreadyDetaiQueue.empty(); ++i) {
    HandleRayVertsOnece(alreadyDetaiQueue.front());
    alreadyDetaiQueue.pop_front();
  }
}

void PaintColorController::HandleRayVertsOnece(const RayVerts& hit) {
  // Such a stamp is dropped, not put back: the caller removes it from the queue in any case.
  if (!GameCache::MainPlayer() || !hit.rayGameObject) return;
  PlayerInfo* const painter = hit.pInfo.Get();
  if (painter && SharedInk::IsToldByOthers(*painter)) return;
  // Points and the referee are only for stamps where this holds; others just set their colour. It
  // also guarantees that painter isn't null where it is dereferenced below.
  const bool counts = painter && painter->ORoomUserInfo && painter->RunsHere();
  const Surface* const surface = Find(*hit.rayGameObject);
  if (!surface) return Debuger::LogError("不存在这个物体对应的图片，请查找  : {}", hit.rayGameObject->Name());
  TextureController* const picture = GetTextController(*hit.rayGameObject);
  // Turns a length into pixels: a reach of 1.5 at 0.5 per pixel gives 3. hit.round is the least,
  // and it raises the upper limit if it is larger, since std::clamp needs its bounds in order.
  const int radius = std::clamp(static_cast<int>(hit.reach / surface->pixelSize), hit.round,
                                std::max(hit.round, SharedInk::MostAround));
  const Vec2 pixel = PixelOf(hit.rayHitCoord, *picture);
  // The span points into GetAround's shared buffer, so nothing may call GetAround again before the
  // last use of it below.
  const std::span<const PiexlStruct> stamp = GetAround(pixel, radius, *picture);
  if (counts && GameCache::RoomInfo->MFightStyle() != FightStyle::大逃杀) {
    // Points go by ground, not by pixels: at 0.395 the side is 0.5, and a pixel is worth a quarter
    // of InkScorePlus. They are added before the stamp is set, while the picture still holds the
    // old ink.
    const float side = surface->pixelSize / PaintUtil::UsualPixel, worth = hit.InkScorePlus * side * side;
    // One by one: stamps of a splat overlap, and what is won on the ground has to be what is won in points.
    for (const PiexlStruct& one : stamp) picture->AddMoScore({&one, 1}, *painter, worth);
  }
  const Ref<Fight> fight = counts ? Fight::Now() : nullptr;
  const InkSpot spot{*picture, static_cast<int>(pixel.x), static_cast<int>(pixel.y), radius};
  // When the referee's Paint returns true, the stamp is not set here.
  if (!fight || !fight->referee->Paint(spot, *painter)) picture->SetPiexls(stamp, hit.rayHitColor);
}

void PaintColorController::DefaultPaintColor(Vec2 place, const QxColor& colour, const SceneObject& object, int radius) {
  TextureController* const picture = GetTextController(object);
  if (!picture) return Debuger::LogError("不存在这个物体对应的图片，请查找  : {}", object.Name());
  // The radius is used as given, without regard to pixelSize, and the ink shows with the next
  // ApplyTex.
  picture->SetPiexls(GetAround(PixelOf(place, *picture), radius, *picture), colour);
}

void PaintColorController::ResetAllColor() {
  for (TextureController* const picture : pictures) {
    // Applied at once instead of waiting for OnLateFrame. Stamps still in the queue are kept and
    // land afterwards.
    picture->ResetAllColor();
    picture->ApplyTex();
  }
}

// Rows from the middle outwards, the upper one of a pair first: the score looks at the middle of the list.
std::span<const PiexlStruct> PaintColorController::GetAround(Vec2 pixel, int radius, const TextureController& picture) {
  static std::vector<PiexlStruct> aroundArray;
  aroundArray.clear();
  const int width = picture.GetWidth(), height = picture.GetHeight();
  radius = std::max(radius, 0);
  const int column = static_cast<int>(std::floor(pixel.x)), row = static_cast<int>(std::floor(pixel.y));
  for (int i = 0; i <= radius; ++i) {
    const int up = row + i, down = row - i, side = radius - i;
    // A row i away from the middle has radius - i columns on either side: radius 2 gives 5 + 2 x 3
    // + 2 x 1 = 13 pixels, fewer where the picture ends.
    for (int x = std::max(column - side, 0); x <= std::min(column + side, width - 1); ++x) {
      if (up >= 0 && up < height) aroundArray.push_back({x, up});
      // For i = 0 both rows are the same one. Listing it twice would hand its pixels to the score
      // twice.
      if (down != up && down >= 0 && down < height) aroundArray.push_back({x, down});
    }
  }
  return aroundArray;
}

void PaintColorController::OnLateFrame() {
  // The count starts at 0, so the first round of ApplyTex comes on the fourth call and the next
  // ones on every third.
  if (lastApplyCount >= FramesPerUpload) {
    for (TextureController* const picture : pictures) picture->ApplyTex();
    lastApplyCount = 0;
  }
  ++lastApplyCount;
}

// As text

std::vector<QxColor> PaintColorController::ByFightGetQxColorDic() {
  // The position in this list is what a letter means. The text doesn't name its mode, so it has to
  // be read back in a mode with the same list.
  std::vector<QxColor> colours;
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::大逃杀)
    for (int team = 0; team < TeamColours::DtsTeams; ++team) colours.push_back(TeamColours::GetDTSQxColor(team));
  else if (style == FightStyle::大乱斗 || GameCache::RoomInfo->IsDaLuanDouMode())
    for (int seat = 1; seat <= TeamColours::BrawlSeats; ++seat) colours.push_back(TeamColours::GetDLDQxColor(seat));
  else
    colours = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}};
  return colours;
}

void PaintColorController::UploadTxtToCloud() {
  Debuger::Log("----分析上传开始----");
  if (pictures.empty()) return;
  const std::vector<QxColor> letters = ByFightGetQxColorDic(), pixels = pictures[0]->GetAllPiexl();
  std::string text;
  // Each turn takes one whole run of equal pixels: three of the first colour and a bare one become
  // "a3z", as a run of 1 gets no number.
  for (size_t begin = 0, end = 0; begin < pixels.size(); begin = end) {
    while (end < pixels.size() && pixels[end] == pixels[begin]) ++end;
    const char letter = PaintText::LetterOf(pixels[begin], letters);
    // LetterOf gives the same letter for bare ground and for unknown ink. One unknown ink stops
    // the whole upload, or it would be stored as bare ground.
    if (letter == PaintText::Bare && !pixels[begin].isNonColor())
      return LogError("no letter for the ink {}", pixels[begin].ToString());
    text += letter;
    if (end - begin > 1) text += std::to_string(end - begin);
  }
  Debuger::Log("{}", text);
  Run(Upload_ToTxt(text, TextName));
}

Routine PaintColorController::Upload_ToTxt(std::string text, std::string name) {
  const WebRequest request = WebRequest::Put(PaintText::store + TextFolder + name, Bytes(text.begin(), text.end()));
  co_await Until([request] { return request.Done(); });
  // A failure is only logged; there is no second try.
  LogInfo("{}", request.Ok() ? "Upload complete!" : Format("{} {}", request.Status(), request.Error()));
}

void PaintColorController::DownloadTxtFromCloud() { Run(Download_FromCloud(TextName)); }

Routine PaintColorController::Download_FromCloud(std::string name) {
  constexpr double Pause = 0.05;
  const WebRequest request = WebRequest::Get(PaintText::store + TextFolder + name, {.limit = 8 << 20});
  co_await Until([request] { return request.Done(); });
  // On failure the routine ends before it touches the picture.
  if (!request.Ok()) {
    LogInfo("{} {}", request.Status(), request.Error());
    co_return;
  }
  Debuger::Log("Upload complete!");
  std::string letters;
  std::vector<int> lengths;
  InitByteTexture(request.Text(), letters, lengths);
  co_await Seconds(Pause);
  SetPiexlByDownload(letters, lengths);
}

// Appends one entry per run to each list, so both have to come in empty. "a3zb" gives "azb" with
// the lengths 3, 1 and 1.
void PaintColorController::InitByteTexture(const std::string& text, std::string& letters, std::vector<int>& lengths) {
  Debuger::Log("----解析----{}", text);
  for (size_t i = 0; i < text.size();) {
    const char letter = text[i++];
    if (letter < 'a' || letter > 'z') continue;
    const size_t digits = std::min(text.find_first_not_of("0123456789", i), text.size()) - i;
    letters += letter;
    // A missing number or a 0 becomes a run of 1.
    lengths.push_back(std::max(1, ToInt(std::string_view(text).substr(i, digits))));
    i += digits;
  }
  Debuger::Log("----解析结束----");
}

void PaintColorController::SetPiexlByDownload(const std::string& letters, const std::vector<int>& lengths) {
  if (pictures.empty()) return;
  TextureController& picture = *pictures[0];
  const std::vector<QxColor> colours = ByFightGetQxColorDic();
  const int size = picture.GetWidth() * picture.GetHeight();
  int pixel = 0;
  for (size_t run = 0; run < std::min(letters.size(), lengths.size()); ++run) {
    // Cut to what is left of the picture, so a text that is too long can't write past the end.
    const int end = pixel + std::clamp(lengths[run], 0, size - pixel);
    const auto ink = static_cast<size_t>(letters[run] - 'a');
    // A letter beyond the list, such as z with three colours, sets nothing but still moves on: in
    // "a3zb" the first colour goes to pixels 0 to 2, pixel 3 is left alone and the second goes to
    // 4.
    for (; ink < colours.size() && pixel < end; ++pixel)
      picture.SetPiexlWithBeginIndexAfterReconnect(pixel, colours[ink]);
    pixel = end;
  }
  picture.ApplyTex();
}

// Sizes

float PaintUtil::GetTotalArea(const Mesh& mesh) {
  float area = 0;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    const Vec3 corner = mesh.positions[mesh.indices[i]];
    // Half the length of the cross product is the triangle's area: sides of 3 and 4 at a right
    // angle give 12 / 2 = 6. The object's scale isn't included.
    area += glm::length(glm::cross(mesh.positions[mesh.indices[i + 1]] - corner,
                                   mesh.positions[mesh.indices[i + 2]] - corner)) *
            0.5f;
  }
  return area;
}

int PaintUtil::GetCreateSize(const Mesh& mesh) {
  constexpr float Area = 41367.33f, Size = 512;
  // The size grows with the root of the area, so four times Area gives 1024, not 2048.
  return static_cast<int>(Size * std::sqrt(GetTotalArea(mesh) / Area));
}

int PaintUtil::SizeOfItem(const std::string& item, bool isMechanism) {
  constexpr int Unknown = 32;
  const auto known = GameCache::UGCMeshDataPaintSizeDic.find(item);
  // Mechanisms without an entry get this size too, with no conversion from an area.
  if (known == GameCache::UGCMeshDataPaintSizeDic.end()) return Unknown;
  return isMechanism ? GetCreateSizeWithTotalArea(static_cast<float>(known->second)) : known->second;
}

// 0.1578 is about 41367.33 / (512 x 512), so this agrees with GetCreateSize up to rounding; an
// area of 2000 gives 112. OnInit halves the size, which makes a pixel 4 x 0.1578 = 0.63 in area,
// or 0.79 a side, if the mesh fills the picture.
int PaintUtil::GetCreateSizeWithTotalArea(float area) { return static_cast<int>(std::sqrt(area / 0.1578f)); }
