/*
 * Lets a player at one transfer station choose another, or a spot on the map, and jump there. Show
 * notes the station he uses; OnStarted lists the others and picks the first. A choice of row or a
 * tap on the map moves the same sign, and Fly takes him to wherever it is.
 */
#include "modes/royale/ui/DTSMapListUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/MapView.h"
#include "fight/model/AppendObjectController.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "ui/TipUI.h"

static const RegisterComponent<DTSMapItem> row;
static const RegisterComponent<DTSMapListUIMono> view;

void DTSMapListUI::Show(Ref<DTSTransferController> station) {
  Open("dtsmaplist", [station](DTSMapListUI& window) { window.from = station; }, {.once = true});
}

void DTSMapListUI::OnStarted() {
  // A copy, so removing the station he stands at leaves All whole.
  places = DTSTransferController::All;
  std::erase(places, from);
  View->CloseBtn->BindClick([this] { CloseUI(); });
  View->FlyBtn->BindClick([this] { Fly(); });
  for (size_t i = 0; i < View->MapGroup.size(); ++i)
    View->MapGroup[i]->Object().GetOrAdd<UIWrapper>()->BindClick([this, i] {
      Debuger::Log("点击地图：{}", places[i]->Object().Name());
      Select(i);
    });
  MapView& map = *View->MapImage;
  DTSMapUI::MarkZone(map, View->CurrentArea, View->TargetArea);
  DTSMapUI::MarkMates(map, View->FightSigns);
  map.Mark(View->Sign, [this] { return sign; });
  map.tapped.Add(*this, [this](Vec2 place) {
    const Hit ground = View->MapImage->GroundAt(place);
    // This and the refusal below leave the former sign in place.
    if (!ground) return;
    if (!MapView::MayLand(ground)) return TipUI::Show("不可标记");
    sign = ground.point;
  });
  DTSPlayInfoItem::ShowAll(View->TeamGroup, GameCache::RoomInfo->MyDtsTeamGroup);
  // The dangers in the list depend on the next circle, so news of the zone redraws it.
  GameDelegateMgr::RegDTSNarrowCallBack(*this, [this](DTSNarrowType) { Refresh(); });
  if (!places.empty()) Select(0);
  OpenAnimation();
}

void DTSMapListUI::CloseUI() {
  CloseAnimation([this] { Close(); });
}

void DTSMapListUI::Select(size_t place) {
  constexpr float Around = 55, Beside = 8;  // metres
  selectItem = place;
  const Vec3 station = places[place]->Position();
  // A landing place is set with the choice, so he can fly without tapping the map.
  sign = station + Forward * Beside;
  View->MapImage->Look(station, Around);
  Refresh();
}

void DTSMapListUI::Refresh() {
  for (size_t i = 0; i < View->MapGroup.size(); ++i) {
    DTSMapItem& item = *View->MapGroup[i];
    item.Object().SetActive(i < places.size());
    // Rows beyond the stations are hidden and skipped, as places has no entry for them.
    if (i >= places.size()) continue;
    item.Num->Set(std::to_string(i + 1));
    item.Name->Set(places[i]->Object().Name());
    item.Chosen->SetActive(i == selectItem);
    // Looks at the next circle: a station inside the present one can already be marked.
    item.Dangerous->SetActive(!DTSNarrowSafetyRangeManager::Now().next.Holds(places[i]->Position()));
  }
}

void DTSMapListUI::Fly() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Ends without a word, while a fighter who can't act or sits in a mech gets a tip.
  if (!own || !sign || own->PlayerInfo->ORoomUserInfo->HpDieState != DieState::未死亡) return;
  if (own->PlayerInfo->IsCloudNotDoAct() || own->appendObjectController->JiJiaObject) return TipUI::Show("不能移动");
  own->flyController->Jump(*sign);
  Close();
}
