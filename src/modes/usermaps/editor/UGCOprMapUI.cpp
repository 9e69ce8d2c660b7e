/*
 * Lets a player build a map by touch: EditorTouch turns fingers and wheel into events, BindMap
 * routes them, and a ray from the camera finds what lies below a pixel. What a gesture does
 * depends on the camera mode, on brush (the item to place) and on held (the thing that follows the
 * finger); 0 means none. Changes go to edited, after Remember() has kept the state that Undo
 * returns to. The camera's place is derived from middle, angles and distance, so LookFrom() must
 * follow a change of these. Unsaved work is kept on disk under the name in before.
 */
#include "modes/usermaps/editor/UGCOprMapUI.h"

#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/editor/AttributeRow.h"
#include "modes/usermaps/editor/UGCSetUI.h"
#include "ui/Loading.h"
#include "ui/MenuViews.h"
#include "ui/Msg.h"
#include "ui/Tabs.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<UGCOprMapMono> registered;
static const RegisterComponent<EditorTouch> touch;
static const RegisterComponent<MapEditor> editor;

namespace {

constexpr int Types[] = {1, 2, 3, 5};  // of elements, as the tabs have them

// What a new map is kept as until it has a name of its own.
constexpr const char* NoName = "未命名";

// To whole metres: blocks meet without gaps.
Vec3 Snap(Vec3 place) { return {std::round(place.x), std::round(place.y * 4) / 4, std::round(place.z)}; }

}  // namespace

// Fingers

float EditorTouch::Apart() const { return glm::distance(fingers.begin()->second, std::next(fingers.begin())->second); }

// A second finger counts as a drag at once, so that lifting it selects and places nothing. It also
// fires ended instead of began, which lets go of the thing that the first finger held. Only the
// next press by a single finger clears the flag.
void EditorTouch::OnPointerDown(const PointerEvent& event) {
  fingers[event.finger] = event.position;
  dragged = fingers.size() > 1;
  dragged ? ended() : began(event.position);
}
void EditorTouch::OnPointerClick(const PointerEvent& event) {
  if (!dragged) tapped(event.position);
}
void EditorTouch::OnPointerUp(const PointerEvent& event) {
  fingers.erase(event.finger);
  ended();
}
void EditorTouch::OnDrag(const PointerEvent& event) {
  // Small trembling stays a tap. Once the limit is passed, dragged stays set, so slower movement
  // later in the same drag still counts.
  constexpr float Steady = 2;  // pixels that a tap may move
  if (glm::length(event.moved) > Steady) dragged = true;
  if (fingers.size() < 2) {
    if (dragged) moved(event.position, event.moved);
    return;
  }
  const float before = Apart();
  fingers[event.finger] = event.position;
  // Fingers that go from 100 to 120 pixels apart zoom by 1.2, towards the point halfway between
  // them. A distance of a pixel or less is left out, as dividing by it would make the view leap.
  if (before > 1) zoomed((fingers.begin()->second + std::next(fingers.begin())->second) * 0.5f, Apart() / before);
}
bool EditorTouch::OnWheel(float lines) {
  constexpr float Line = 1.12f;
  // A power, so that turning back undoes turning forth: two lines give about 1.25, two lines back
  // about 0.8.
  zoomed(Pointers::Position(), std::pow(Line, lines));
  return true;
}

// Set-up

// Every other metre is darker: things snap to them.
static void MakeGrid() {
  // One mesh for all 3000 dark squares, which form a chessboard because odd columns start one
  // metre further. It is centred on the origin: the first square has its middle at x = -49.5, z =
  // -29.5. Above lifts it a little, since surfaces at the same height would flicker.
  constexpr int Long = 100, Wide = 60;
  constexpr float Above = 0.012f;
  const auto mesh = std::make_shared<Mesh>();
  const std::shared_ptr<Mesh> square = Mesh::Plane(Vec2(1));
  for (int x = 0; x < Long; ++x)
    for (int z = x % 2; z < Wide; z += 2)
      mesh->Append(*square, glm::translate(Mat4(1), Vec3(x - Long / 2 + 0.5f, Above, z - Wide / 2 + 0.5f)));
  MeshVisual& visual = *SceneObject::Make("Grid")->Add<MeshVisual>();
  visual.mesh = mesh;
  visual.OwnMaterial().Set("_Color", Colour::Hex("#5a6a83"));
}

void MapEditor::OnStarted() {
  MakeGrid();
  UGCOprMapUI::Show(Loading::Finish);
}

void UGCOprMapUI::Show(std::function<void()> ready) {
  Open("ugcoprmap", [ready = std::move(ready)](UGCOprMapUI&) { ready(); }, {.once = true});
}

// The order matters. The list needs its row function before Fill gives it a length, and edited
// must have begun before ChooseBrush clears the selection, which looks things up there. The offer
// of unsaved work comes last, when the map that it may replace is already shown.
void UGCOprMapUI::OnStarted() {
  before = GameCache::RoomInfo->ugcChangeMapName;
  const Ref<SceneObject> things = SceneObject::FindActive("UGCItemTotal");
  edited.Begin(things, before.empty() ? std::nullopt : DeviceIO::Load(DeviceIO::Own, before));
  View->Content->SetOnInitializeItem(
      [this](Ref<SceneObject> node, int i) { FillRow(*node, palette[static_cast<size_t>(i)]); });
  BindMap();
  BindButtons();
  View->Types->Open([this](int tab) { Fill(Types[tab]); });
  ChooseBrush(0);
  TurnView(UGCCameraStatue::相机静止);
  LookFrom();
  OfferUnsaved();
}

void UGCOprMapUI::BindMap() {
  EditorTouch& touch = *View->Touch;
  touch.tapped.Add(*this, [this](Vec2 pixel) { Tap(pixel); });
  // A thing is caught only in the still mode and with no brush chosen. Otherwise held stays 0, and
  // a drag moves or turns the view even when it starts on a thing.
  touch.began.Add(*this, [this](Vec2 pixel) {
    if (UgcCameraStatue == UGCCameraStatue::相机静止 && !brush) CatchItemBegin(pixel);
  });
  touch.moved.Add(*this, [this](Vec2 pixel, Vec2 by) { Move(pixel, by); });
  touch.ended.Add(*this, [this] { held = 0; });
  touch.zoomed.Add(*this, [this](Vec2 pixel, float times) { Zoom(pixel, times); });
}

void UGCOprMapUI::BindButtons() {
  View->Drop->mMenuBtn->BindClick([this] { ChooseBrush(0); });
  // Goes round the three modes, which count from 1: 1 % 3 + 1 = 2, then 3, then 3 % 3 + 1 = 1
  // again.
  View->Camera->BindClick(
      [this] { TurnView(static_cast<UGCCameraStatue>(static_cast<int>(UgcCameraStatue) % 3 + 1)); });
  View->Undo->BindClick([this] { Undo(); });
  View->Rorate->BindClick([this] {
    edited.Remember();
    edited.Turn(selected, 45);
    // The turned thing can take up other bounds, so its frame is built anew.
    frame.Show(edited.Object(selected));
  });
  View->Del->BindClick([this] { Remove(); });
  View->Set->BindClick(UGCSetUI::Show);
  View->Back->BindClick([this] { Leave(); });
}

void UGCOprMapUI::OnFrame() {
  constexpr int Delete = 127;
  constexpr double Pause = 4;  // seconds
  // keepAt starts at 0, so the first frame already passes; after that there are four seconds
  // between attempts. It comes before the check for the settings window, so work is kept while
  // that is open too.
  if (Time::Real() >= keepAt) {
    keepAt = Time::Real() + Pause;
    KeepUnsaved();
  }
  // While the settings are open, keys belong to them: a Backspace in the name field would
  // otherwise remove the selected thing.
  if (UGCSetUI::Instance) return;
  if (Keys::Held(Keys::Control) && Keys::WentDown('z')) Undo();
  if (selected && (Keys::WentDown(Delete) || Keys::WentDown(Keys::Backspace))) Remove();
}

void UGCOprMapUI::Undo() {
  if (!edited.Undo()) return Msg::ShowMsgErr("没有可以撤销的了");
  // The selected thing may not exist in the state returned to, so the selection is dropped.
  Select(0);
}

void UGCOprMapUI::Remove() {
  if (!edited.MayRemove(selected)) return Msg::ShowMsgErr("复活点不能删除");
  edited.Remember();
  edited.Remove(selected);
  Select(0);
}

// Work

void UGCOprMapUI::Leave() {
  // Runs at once when nothing is changed, else after the player agrees. The name is copied and the
  // window checked, because the window may be gone by the time of the answer. Without Saved(), a
  // later frame could write the unsaved copy again after it was removed.
  const auto leave = [window = Ref<UGCOprMapUI>(this), name = before.empty() ? NoName : before] {
    if (window) window->edited.Saved();  // nothing is left to keep
    DeviceIO::Remove(DeviceIO::Unsaved, name);
    MapAction::EnterMain(LoadingType::退出战斗);
  };
  edited.IsChanged() ? TishiSelectUI::Warn("没有保存的修改会丢失，确定离开吗？", leave) : leave();
}

// For who is thrown out without being asked.
void UGCOprMapUI::KeepUnsaved() {
  if (!edited.IsChanged()) return;
  // The name is changed in a copy, since the settings window may already have put a new one into
  // the edited map. Filing under before lets OfferUnsaved, Save and Leave find the same entry.
  UserMap map = edited.map;
  map.name = before.empty() ? NoName : before;
  DeviceIO::SaveDataToText(DeviceIO::Unsaved, map);
}

void UGCOprMapUI::OfferUnsaved() {
  const std::string name = before.empty() ? NoName : before;
  std::optional<UserMap> kept = DeviceIO::Load(DeviceIO::Unsaved, name);
  if (!kept) return;
  // KeepUnsaved filed a new map under NoName; cleared here, or the placeholder would turn into the
  // map's real name.
  if (before.empty()) kept->name.clear();
  TishiSelectUI::Warn(
      "上次有没保存的修改，要接着做吗？", [name] { DeviceIO::Remove(DeviceIO::Unsaved, name); },
      [window = Ref<UGCOprMapUI>(this), kept = *kept] {
        if (!window) return;
        // Makes taking up the kept work a step that can be undone, back to the map as it was
        // loaded.
        window->edited.Remember();
        window->edited.Show(kept);
      },
      "不要了", "接着做");
}

bool UGCOprMapUI::Save() {
  if (!DeviceIO::SaveDataToText(DeviceIO::Own, edited.map, before)) return false;
  // Uses the old name, under which the unsaved copy was filed, and so has to come before the next
  // line changes it. When writing the map fails, neither the copy nor the name is touched.
  DeviceIO::Remove(DeviceIO::Unsaved, before.empty() ? NoName : before);
  before = GameCache::RoomInfo->ugcChangeMapName = edited.map.name;
  edited.Saved();
  frame.Show(nullptr);
  // The picture shows the map, and no window.
  const Ref<::Camera> eye = ::Camera::Main();
  if (!eye) return true;
  const auto target = Texture::MakeTarget(Screen::Width(), Screen::Height()),
             picture = Texture::Make(Screen::Width(), Screen::Height());
  // Drawn once into a texture, then the camera is given back to the screen. If no pixels can be
  // read, the map merely gets no new picture; the save still counts as done.
  eye->target = target;
  eye->Draw();
  eye->target = nullptr;
  if (const std::vector<uint8_t> pixels = target->Read(); !pixels.empty()) {
    picture->Write(pixels);
    DeviceIO::SaveOneTexture(DeviceIO::Own, edited.map.name, *picture);
  }
  frame.Show(edited.Object(selected));
  return true;
}

// What can be built

void UGCOprMapUI::Fill(int type) {
  palette.clear();
  for (const UgcElement& row : GameCache::ugcelements)
    if (row.Type == type) palette.push_back(row.ID);
  View->Content->Init(static_cast<int>(palette.size()));
  View->Content->ScrollTo(0);
}

void UGCOprMapUI::FillRow(SceneObject& node, int item) {
  UIWrapper& row = *node.GetOrAdd<UIWrapper>();
  // Not checked for null: the palette takes its numbers from this same table.
  const UgcElement& element = *GameCache::ugcelements.Find(item);
  const bool isChosen = item == brush;
  row["Name"]->SetText(element.Name);
  row["Size"]->SetText(element.Long ? Format("{}×{}×{}", element.Long, element.Wide, element.high) : "");
  for (const char* const text : {"Name", "Size"})
    row[text]->SetTextColor(isChosen ? Colour(1, 1, 1, 1) : Colour::Hex("#1b2447"));
  // Set in both cases, as a node may be filled again for another item or after the choice has
  // changed.
  row["Chosen"]->SetShow(isChosen);
  const std::shared_ptr<Texture> picture = pictures.Of(item);
  row["Picture"]->SetShow(picture != nullptr);
  if (picture) row["Picture"]->SetTexture(picture);
  row.BindClick([this, item] { ChooseBrush(item); });
}

// 0: none, fingers move what is there.
void UGCOprMapUI::ChooseBrush(int item) {
  // Must be set before Refresh(), because FillRow compares each item with it to mark the chosen
  // one.
  brush = item;
  const UgcElement* const element = GameCache::ugcelements.Find(item);
  View->Drop->mMenuImage->Object().SetActive(item != 0);
  View->Drop->mMenuSelImage->Object().SetActive(item == 0);
  View->HintText->Set(element ? Format("点地面放下“{}”", element->Name) : "选一样东西放下，或者拖动地图上的东西");
  View->Content->Refresh();
  Select(0);
}

// The map

Hit UGCOprMapUI::Below(Vec2 pixel) const {
  constexpr float Depth = 400;
  const ::Camera::Line look = ::Camera::Main()->RayThroughScreen(pixel);
  return Physics::Ray(look.origin, look.direction, Depth);
}

void UGCOprMapUI::Tap(Vec2 pixel) {
  const Hit hit = Below(pixel);
  if (!hit) return;
  if (!brush) return Select(EditedMap::At(hit.Object()));
  edited.Remember();
  // Add returns 0 when it places nothing. Snap rounds height to quarters of a metre, unlike the
  // other two: (2.6, 1.2, -3.4) becomes (3, 1.25, -3).
  const int placed = edited.Add(brush, Snap(hit.point));
  if (!placed) return Msg::ShowMsgErr(edited.map.things.size() >= UserMap::MostRecords ? "地图已经满了" : "这里放不了");
  ChooseBrush(0);  // the next press takes hold of what is there
  // Has to follow ChooseBrush, which clears the selection.
  Select(placed);
}

Ref<SceneObject> UGCOprMapUI::CatchItemBegin(Vec2 fingerPoint) {
  const Hit hit = Below(fingerPoint);
  held = hit ? EditedMap::At(hit.Object()) : 0;
  if (held) {
    // Remembered once at the press and not in Move, so that a whole drag is undone in one step.
    edited.Remember();
    Select(held);
  }
  return edited.Object(held);
}

void UGCOprMapUI::Move(Vec2 pixel, Vec2 by) {
  // In units of the interface instead of pixels, so the same gesture has the same effect on
  // screens of other resolutions.
  const Vec2 way = by / Interface::PixelsPerUnit();
  if (UgcCameraStatue == UGCCameraStatue::相机旋转) {
    constexpr float DegreesAUnit = 0.35f;
    // A drag of 100 units turns by 35 degrees. The height stays between 10 and 88 degrees, so the
    // view neither reaches the horizon nor looks straight down.
    angles = {angles.x + way.x * DegreesAUnit, std::clamp(angles.y - way.y * DegreesAUnit, 10.0f, 88.0f)};
    return LookFrom();
  }
  const Ref<SceneObject> thing = held ? edited.Object(held) : nullptr;
  if (thing) {
    // Onto whatever lies below the finger, itself left out.
    thing->SetActive(false);
    const Hit ground = Below(pixel);
    thing->SetActive(true);
    if (ground) edited.Move(held, Snap(ground.point));
    return frame.Show(thing);
  }
  // The farther the camera, the more a drag covers: at distance 36 a unit is 0.072 metres, so 100
  // units move 7.2. The way is turned by the camera's heading and subtracted, so that the ground
  // goes along with the finger.
  const float metres = distance / 500;
  PanTo(middle - AngleAxis(angles.x, Up) * Vec3(way.x, 0, way.y) * metres);
  LookFrom();
}

// Height is always 0, even when Zoom aims at the top of a block. The limits reach ten metres
// beyond the grid on each side.
void UGCOprMapUI::PanTo(Vec3 point) { middle = glm::clamp(point, Vec3(-60, 0, -40), Vec3(60, 0, 40)); }

void UGCOprMapUI::LookFrom() {
  // The camera stands back from middle and also lower by 0.12 of the distance, about 4.3 metres at
  // 36, which makes middle appear above the centre of the screen.
  const Quat turn = Euler({angles.y, angles.x, 0});
  constexpr float Raised = 0.12f;  // the palette covers the lower part of the screen
  ::Camera::Main()->Object().Place(middle - turn * (Forward + Up * Raised) * distance, turn);
}

// What lies there stays there.
void UGCOprMapUI::Zoom(Vec2 pixel, float times) {
  constexpr float Nearest = 6, Farthest = 75;  // metres
  const float before = std::exchange(distance, std::clamp(distance / times, Nearest, Farthest));
  // Going from 36 to 30 gives 30 / 36, so middle moves a sixth of the way to the point hit. At a
  // limit the ratio is 1 and nothing shifts. The ray must be cast before LookFrom(), while the
  // camera still stands where the player saw that point.
  if (const Hit ground = Below(pixel)) PanTo(Lerp(ground.point, middle, distance / before));
  LookFrom();
}

void UGCOprMapUI::TurnView(UGCCameraStatue next) {
  static constexpr const char* Names[] = {"相机静止", "相机移动", "相机旋转"};
  UgcCameraStatue = next;
  View->CameraText->Set(Names[static_cast<int>(next) - 1]);
}

// What is chosen

void UGCOprMapUI::Select(int id) {
  selected = id;
  frame.Show(edited.Object(id));
  ShowProInfo();
}

void UGCOprMapUI::ShowProInfo() {
  UGCData* const record = edited.Find(selected);
  View->ItemPro->SetActive(record != nullptr);
  View->Hint->SetActive(!record);
  if (!record) return;
  // Respawn points have no row in the table; they get a fixed name and no attributes.
  const UgcElement* const row = GameCache::ugcelements.Find(record->ugcItem);
  View->ItemName->Set(row ? row->Name : record->ugcItem == UGCData::Relive1 ? "左方复活点" : "右方复活点");
  View->Del->SetShow(edited.MayRemove(selected));
  const std::vector<std::string_view> attributes =
      row ? Split(row->Designontrol, ",，") : std::vector<std::string_view>();
  for (size_t i = 0; i < View->Pros.size(); ++i) {
    // Rows beyond the item's attributes get 0: with two attributes, that is the third row onwards.
    // Attributes beyond the last row aren't shown.
    const int attribute = i < attributes.size() ? ToInt(attributes[i]) : 0;
    View->Pros[i]->Show(attribute, record->Get(attribute), [this, id = selected, attribute](int value) {
      edited.Remember();
      // Looked up again by number, since the record may have been removed or the selection changed
      // after the row was filled.
      if (UGCData* const chosen = edited.Find(id)) chosen->Set(attribute, value);
    });
  }
}
