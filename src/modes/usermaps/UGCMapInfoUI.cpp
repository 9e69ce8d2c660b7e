/*
 * Runs the screen of the player's own maps and starts a trial fight on one of them. The list holds
 * only names; a map is loaded from the device each time it is selected or a button needs it, so
 * what is on the device counts. The selected name is the state that all parts share: rows compare
 * themselves with it, and the buttons reach the map through it. A trial first describes a local
 * room and stores the map for the fight, and only then starts loading.
 */
#include "modes/usermaps/UGCMapInfoUI.h"

#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/net/web.h"
#include "engine/ui/widgets.h"
#include "fight/paint/PaintText.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/MapPlan.h"
#include "modes/usermaps/UgcMapListUI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<UGCMapInfoMono> registered;
static const Screens::Is screen("UGCMapInfoUI", [](int) { UGCMapInfoUI::Show(); });

static const char* ModeOf(int type) { return type == 17 ? "涂地大战" : type == 18 ? "多人关卡" : "单人关卡"; }

void UGCMapInfoUI::Show() { Open("ugcmapinfo", {}, {.once = true}); }

void UGCMapInfoUI::OnStarted() {
  View->Back->BindClick([this] { Close(); });
  View->Add->BindClick([] { MapAction::EnterUGCCreate(); });
  View->Change->BindClick([this] {
    if (const auto map = Chosen()) MapAction::EnterUGCChangeCreate(map->name);
  });
  View->Test->BindClick([this] {
    if (const auto map = Passable()) MapTest::Begin(*map);
  });
  View->Del->BindClick([this] { Delete(); });
  View->Upl->BindClick([this] { Upload(); });
  View->Others->BindClick(UgcMapListUI::Show);
  // Rows look up their name by index, so Refresh must replace mapList before it gives Content the
  // new count. The click keeps its own copy of the name, because the list can be replaced later.
  View->Content->SetOnInitializeItem([this](Ref<SceneObject> node, int i) {
    const std::string& name = mapList[static_cast<size_t>(i)];
    UIWrapper& row = *node->GetOrAdd<UIWrapper>();
    row["Name"]->SetText(name);
    row["ID"]->SetText(Format("0{}", i + 1));
    row["Chosen"]->SetShow(name == mapName);
    row.BindClick([this, name] { Select(name); });
  });
  mapName = GameCache::RoomInfo->ugcChangeMapName;  // he comes from it
  Refresh();
}

// A selected name that is no longer listed, as after Delete, is cleared. Select then runs with an
// empty name, which hides the picture and empties the facts.
void UGCMapInfoUI::Refresh() {
  mapList = DeviceIO::Names(DeviceIO::Own);
  if (!std::ranges::count(mapList, mapName)) mapName.clear();
  View->Content->Init(static_cast<int>(mapList.size()));
  View->Empty->SetActive(mapList.empty());
  Select(mapName);
}

// The name is set before the rows are refreshed, or the mark would stay on the old row. A stored
// picture is preferred; without one a plan is drawn from the map itself. A map that fails to load
// is shown like no selection, though its row stays marked.
void UGCMapInfoUI::Select(const std::string& name) {
  mapName = name;
  View->Content->Refresh();
  const std::optional<UserMap> map = name.empty() ? std::nullopt : DeviceIO::Load(DeviceIO::Own, name);
  std::shared_ptr<Texture> picture = map ? DeviceIO::Picture(DeviceIO::Own, name) : nullptr;
  if (map && !picture) picture = DrawPlan(*map);
  View->Picture->Object().SetActive(picture != nullptr);
  if (picture) View->Picture->SetTexture(picture);
  View->Facts->Set(map ? Format("{}   {}件", ModeOf(map->type), map->things.size()) : "");
}

// No selection and a map that can't be loaded end in the same message, so callers just stop on an
// empty result.
std::optional<UserMap> UGCMapInfoUI::Chosen() const {
  std::optional<UserMap> map = mapName.empty() ? std::nullopt : DeviceIO::Load(DeviceIO::Own, mapName);
  if (!map) Msg::ShowMsgErr("请选择地图！");
  return map;
}

std::optional<UserMap> UGCMapInfoUI::Passable() const {
  std::optional<UserMap> map = Chosen();
  // An empty result goes straight back: Chosen has already shown its message, and a second one
  // would cover the reason.
  if (!map || !map->IsEndless()) return map;
  Msg::ShowMsgErr("关卡里还没有怪物，先去编辑里放几只！");
  return {};
}

void UGCMapInfoUI::Delete() {
  if (!Chosen()) return;
  DeviceIO::Remove(DeviceIO::Own, mapName);
  Msg::ShowMsgSucc("删除成功！");
  Refresh();
}

void UGCMapInfoUI::Upload() {
  const auto map = Passable();
  if (!map) return;
  const std::string text = map->UGCDataListToString(), address = PaintText::store + "ugc/" + EscapeQuery(mapName);
  const WebRequest::Options mine{.headers = {{"Session", GameCache::credential}}};
  // The name and the picture's address are copied into the reply handler, since another map may be
  // selected before the answer comes.
  WebRequest::Put(address + ".txt", Bytes(text.begin(), text.end()), mine)
      .Then(*this, [name = mapName, picture = address + ".jpg", mine](const WebRequest& request) {
        constexpr int Taken = 403;
        if (!request.Ok())
          return Msg::ShowMsgErr(request.Status() == Taken ? "已有同名地图，请换个名字" : "上传失败！");
        // The picture follows only after the text was accepted, so a refused name sends none. A
        // map without a stored picture is uploaded as text alone.
        if (const auto bytes = Files::Read(DeviceIO::FileOf(DeviceIO::Own, name, ".jpg")))
          WebRequest::Put(picture, *bytes, mine);
        Msg::ShowMsgSucc("上传成功！");
      });
}

// Levels are passed alone.
void MapTest::Begin(const UserMap& map) {
  constexpr int FirstStyle = 1000;  // maps count them without it
  // A map of type 17 is fought in style 1017.
  const auto style = static_cast<FightStyle>(FirstStyle + map.type);
  RoomInfo& room = RoomInfo::MakeLocal(style);
  room.mapId = 0;
  // The first name tells the scene which map to build. The second is what this screen reads when
  // it opens, so the same map is selected again after the fight.
  room.ugcMapName = room.ugcChangeMapName = map.name;
  Screens::back = "UGCMapInfoUI";
  room.AddSelf();
  // The player already has a place through AddSelf: with a num of 4, three robots join.
  if (style == FightStyle::自制地图占地) room.AddRobots(map.num - 1);
  // The scene looks among the played maps before the own ones. This must be written before loading
  // begins, or an older copy of the same name would be built.
  DeviceIO::SaveDataToText(DeviceIO::Played, map);  // as it is now
  MapAction::EnterUGCLoad();
}
