#include "modes/usermaps/editor/UGCOprMapUI.h"

#include "core/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "modes/usermaps/MapStore.h"
#include "modes/usermaps/editor/AttributeRow.h"
#include "modes/usermaps/editor/UGCSetUI.h"
#include "startup/Loading.h"
#include "ui/Msg.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<UGCOprMapMono> registered;
static const RegisterComponent<EditorTouch> touch;
static const RegisterComponent<MapEditor> editor;

namespace {

enum Element : int { Floor = 1, Thing = 2, Mechanism = 3, Monster = 5 };

// To whole metres: blocks meet without gaps.
Vec3 Snap(Vec3 place) { return {std::round(place.x), std::round(place.y * 4) / 4, std::round(place.z)}; }

}  // namespace

// Fingers

void EditorTouch::OnPointerDown(const PointerEvent& event) {
  dragged = false;
  began(event.position);
}
void EditorTouch::OnPointerClick(const PointerEvent& event) {
  if (!dragged) tapped(event.position);
}
void EditorTouch::OnDrag(const PointerEvent& event) {
  constexpr float Steady = 2;  // pixels that a tap may move
  if (glm::length(event.moved) > Steady) dragged = true;
  if (dragged) moved(event.position, event.moved);
}

// Set-up

void MapEditor::OnStarted() { UGCOprMapUI::Show(Loading::Finish); }

void UGCOprMapUI::Show(std::function<void()> ready) {
  Open("ugcoprmap", [ready = std::move(ready)](UGCOprMapUI&) { ready(); }, {.once = true});
}

void UGCOprMapUI::OnStarted() {
  before = GameCache::RoomInfo->ugcChangeMapName;
  const Ref<SceneObject> things = SceneObject::FindActive("UGCItemTotal");
  edited.Begin(things, before.empty() ? std::nullopt : MapStore::Load(MapStore::Own, before));
  for (const auto& [tab, type] :
       {std::pair(View->Floor, Floor), {View->Objs, Thing}, {View->Organ, Mechanism}, {View->Monster, Monster}})
    tab->BindClick([this, type = type] { Fill(type); });
  View->Content->SetOnInitializeItem([this](Ref<SceneObject> node, int i) {
    const int item = palette[static_cast<size_t>(i)];
    UIWrapper& row = *node->GetOrAdd<UIWrapper>();
    const UgcElement& element = *GameCache::ugcelements.Find(item);
    constexpr float Raised = 8;  // where its measures stand below
    row["Name"]->SetText(element.Name);
    row["Name"]->Object().GetRect()->SetAnchoredPosition({0, element.Long ? Raised : 0});
    row["Size"]->SetText(element.Long ? Format("{}×{}×{}", element.Long, element.Wide, element.high) : "");
    row["Chosen"]->SetShow(item == brush);
    row.BindClick([this, item] {
      brush = item;
      Select(0);
      View->Content->Refresh();
    });
  });
  View->Touch->tapped.Add(*this, [this](Vec2 pixel) { Tap(pixel); });
  View->Touch->began.Add(*this, [this](Vec2 pixel) {
    const Hit hit = Below(pixel);
    held = hit && view == UGCCameraStatue::相机静止 && !brush ? EditedMap::At(hit.Object()) : 0;
    if (held) Select(held);
  });
  View->Touch->moved.Add(*this, [this](Vec2 pixel, Vec2 by) { Move(pixel, by); });
  View->Touch->ended.Add(*this, [this] { held = 0; });
  View->Drop->BindClick([this] {
    brush = 0;
    View->Content->Refresh();
  });
  View->Camera->BindClick([this] { TurnView(static_cast<UGCCameraStatue>((static_cast<int>(view) + 1) % 3)); });
  View->Rorate->BindClick([this] { edited.Turn(selected, 45); });
  View->Del->BindClick([this] {
    if (!edited.MayRemove(selected)) return Msg::ShowMsgErr("复活点不能删除");
    edited.Remove(selected);
    Select(0);
  });
  View->Set->BindClick(UGCSetUI::Show);
  View->Back->BindClick([] {
    TishiSelectUI::Show("没有保存的修改会丢失，确定离开吗？", [] { MapAction::EnterMain(LoadingType::退出战斗); });
  });
  Fill(Floor);
  Select(0);
  TurnView(UGCCameraStatue::相机静止);
  LookFrom();
}

bool UGCOprMapUI::Save() {
  if (!MapStore::Save(MapStore::Own, edited.map, before)) return false;
  before = GameCache::RoomInfo->ugcChangeMapName = edited.map.name;
  // The picture shows the map, and no window.
  constexpr int Width = 640, Height = 360;
  const Ref<::Camera> eye = ::Camera::Main();
  if (!eye) return true;
  const auto target = Texture::MakeTarget(Width, Height), picture = Texture::Make(Width, Height);
  eye->target = target;
  eye->Draw();
  eye->target = nullptr;
  if (const std::vector<uint8_t> pixels = target->Read(); !pixels.empty()) {
    picture->Write(pixels);
    MapStore::SavePicture(MapStore::Own, edited.map.name, *picture);
  }
  return true;
}

// What can be built

void UGCOprMapUI::Fill(int type) {
  palette.clear();
  for (const UgcElement& row : GameCache::ugcelements)
    if (row.Type == type) palette.push_back(row.ID);
  View->Content->Init(static_cast<int>(palette.size()));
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
  const int placed = edited.Add(brush, Snap(hit.point));
  if (!placed) return Msg::ShowMsgErr(edited.map.things.size() >= UserMap::MostRecords ? "地图已经满了" : "这里放不了");
  Select(placed);
}

void UGCOprMapUI::Move(Vec2 pixel, Vec2 by) {
  const Vec2 way = by / Interface::PixelsPerUnit();
  if (view == UGCCameraStatue::相机旋转) {
    constexpr float DegreesAUnit = 0.35f;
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
    return;
  }
  const float metres = distance / 500;
  middle -= AngleAxis(angles.x, Up) * Vec3(way.x, 0, way.y) * metres;
  middle = glm::clamp(middle, Vec3(-60, 0, -40), Vec3(60, 0, 40));
  LookFrom();
}

void UGCOprMapUI::LookFrom() {
  const Quat turn = Euler({angles.y, angles.x, 0});
  ::Camera::Main()->Object().Place(middle - turn * Forward * distance, turn);
}

void UGCOprMapUI::TurnView(UGCCameraStatue next) {
  static constexpr const char* Names[] = {"相机静止", "相机移动", "相机旋转"};
  view = next;
  View->CameraText->Set(Names[static_cast<int>(next)]);
}

// What is chosen

void UGCOprMapUI::Select(int id) {
  selected = id;
  ShowProInfo();
}

void UGCOprMapUI::ShowProInfo() {
  MapRecord* const record = edited.Find(selected);
  View->ItemPro->SetActive(record != nullptr);
  View->Hint->SetActive(!record);
  if (!record) return;
  const UgcElement* const row = GameCache::ugcelements.Find(record->item);
  View->ItemName->Set(row ? row->Name : record->item == MapRecord::Relive1 ? "左方复活点" : "右方复活点");
  View->Del->SetShow(edited.MayRemove(selected));
  const std::vector<std::string_view> attributes =
      row ? Split(row->Designontrol, ",，") : std::vector<std::string_view>();
  for (size_t i = 0; i < View->Pros.size(); ++i) {
    const int attribute = i < attributes.size() ? ToInt(attributes[i]) : 0;
    View->Pros[i]->Show(attribute, record->Get(attribute), [this, id = selected, attribute](int value) {
      if (MapRecord* const chosen = edited.Find(id)) chosen->Set(attribute, value);
    });
  }
}
