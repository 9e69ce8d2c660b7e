/*
 * Lists the levels that players shared and starts a trial of the one that is clicked. The server's
 * reply fills the list, whose rows read it by index and fetch their pictures one by one. A click
 * downloads the level among the played maps, loads it from there and hands it to the same trial
 * that own maps use.
 */
#include "modes/usermaps/UgcMapListUI.h"

#include "core/GameEnums.h"
#include "engine/ui/widgets.h"
#include "modes/usermaps/DeviceIO.h"
#include "modes/usermaps/UGCMapInfoUI.h"
#include "net/FightLinkUtil.h"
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
  // A row filled again with the same name keeps its picture and asks for nothing. For another name
  // the old picture is hidden until the new one arrives.
  if (std::exchange(shown, name) == name) return;
  mapImage->Object().SetActive(false);
  DeviceIO::FetchPicture(*this, name, [this, name](std::shared_ptr<Texture> picture) {
    if (name != shown) return;  // the row shows another map by now
    mapImage->SetTexture(std::move(picture));
    mapImage->Object().SetActive(true);
  });
}

void UgcMapListUI::Show() { Open("ugcmaplist", {}, {.once = true}); }

void UgcMapListUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int i) {
    const Json& map = maps[static_cast<size_t>(i)];
    node->Get<UgcMapListItemMono>()->Show(map);
    // The name is copied into the click, as the entry it comes from goes away when a new reply
    // replaces the list.
    node->GetOrAdd<UIWrapper>()->BindClick([this, name = map["name"].String()] { Try(name); });
  });
  // The list stays empty until the reply sets the entries and their count together.
  View->Content->Init(0);
  const auto ask = [](OnReply done) {
    const int type = static_cast<int>(FightStyle::自制地图单人关卡);
    FightLinkUtil::Send("SearchUgcMap", Json::Of({{"type", type}}), std::move(done));
  };
  View->Empty->GetOrAdd<EmptyList>()->Ask(ask, [this](const Json& reply) {
    maps = reply["mArr"].Items();
    View->Empty->SetActive(maps.empty());
    View->Content->Init(static_cast<int>(maps.size()));
  });
}

void UgcMapListUI::Try(const std::string& name) {
  DeviceIO::Fetch(*this, name, [name](bool isThere) {
    // A failed download and a file that can't be read both end as an empty level, and so in one
    // message.
    const std::optional<UserMap> level = isThere ? DeviceIO::Load(DeviceIO::Played, name) : std::nullopt;
    level ? MapTest::Begin(*level) : Msg::ShowMsgErr("这个关卡打不开");
  });
}
