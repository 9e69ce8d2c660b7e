#include "modes/usermaps/UgcMapListUI.h"

#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/net/web.h"
#include "engine/ui/widgets.h"
#include "fight/paint/PaintText.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/UGCMapInfoUI.h"
#include "net/ServerAPI.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<UgcMapListItemMono> row;
static const RegisterComponent<UgcMapListMono> view;
static const Screens::Is screen("UgcMapListUI", [](int) { UgcMapListUI::Show(); });

void UgcMapListItemMono::Show(const Json& map) {
  const std::string name = map["name"].String();
  mapName->Set(Plain(name));
  if (std::exchange(shown, name) == name) return;
  mapImage->Object().SetActive(false);
  DeviceIO::FetchPicture(*this, name, [this, name](std::shared_ptr<Texture> picture) {
    if (name != shown) return;  // the row shows another map by now
    mapImage->SetTexture(std::move(picture));
    mapImage->Object().SetActive(true);
  });
}

void UgcMapListUI::ShowLevels() {
  Open("ugcmaplist", [](UgcMapListUI& window) { window.isAlone = true; }, {.once = true});
}

void UgcMapListUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int i) {
    const Json& map = maps[static_cast<size_t>(i)];
    node->Get<UgcMapListItemMono>()->Show(map);
    node->GetOrAdd<UIWrapper>()->BindClick([this, name = map["name"].String()] { isAlone ? Try(name) : Choose(name); });
  });
  View->Content->Init(0);
  const auto ask = [this](OnReply done) {
    constexpr int64_t LargestAnswer = 1 << 20;
    WebRequest::Get(PaintText::store + "ugc/list", {.limit = LargestAnswer})
        .Then(*this, [done](const WebRequest& request) {
          done({request.Ok() ? Outcome::Done : Outcome::Lost, Json::Parse(request.Text()).value_or(Json())});
        });
  };
  View->Empty->GetOrAdd<EmptyList>()->Ask(ask, [this](const Json& reply) {
    constexpr int FirstStyle = 1000;  // maps count them without it
    const FightStyle style = isAlone ? FightStyle::自制地图单人关卡 : GameCache::RoomInfo->MFightStyle();
    const int type = static_cast<int>(style) - FirstStyle;
    maps.clear();
    for (const Json& map : reply)
      if (map["type"].Int() == type) maps.push_back(map);
    View->Empty->SetActive(maps.empty());
    View->Content->Init(static_cast<int>(maps.size()));
  });
}

void UgcMapListUI::Choose(const std::string& name) {
  ServerAPI::RoomCmdOpr(CmdRoom::ChangeRoomInfo, Json::Of({{"ugcMapName", name}}), {*this, [this](const Reply& reply) {
                                                                                      if (reply) Close();
                                                                                    }});
}

void UgcMapListUI::Try(const std::string& name) {
  DeviceIO::Fetch(*this, name, [name](bool isThere) {
    const std::optional<UserMap> level = isThere ? DeviceIO::Load(DeviceIO::Played, name) : std::nullopt;
    level ? MapTest::Begin(*level) : Msg::ShowMsgErr("这个关卡打不开");
  });
}
