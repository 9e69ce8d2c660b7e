/*
 * Runs one map window in two modes. OnStarted reads isSignFly, does the wiring that both share,
 * and then hands over to ShowLanding before the fight or ShowFight during it. Nodes are bound to
 * functions rather than to fixed places, so a later change of a seat, the zone or a mate reaches
 * the map without another call. A tap goes through Tap into chosen, and Sign carries it on to the
 * server and into the own seat, from which the marks are read. The static Mark functions do the
 * same binding for other windows' maps.
 */
#include "modes/royale/ui/DTSMapUI.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/hud/MapView.h"
#include "modes/royale/DTSMapItemManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsAirdropManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"
#include "modes/royale/ui/DTSPlayInfoItem.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/TipUI.h"

static const RegisterComponent<DTSMapUIMono> registered;

namespace {

constexpr float Closest = 60, Everything = 240;  // metres from the middle to the edge
constexpr float Sliding = 0.3f;                  // seconds

RoomInfo::Seat OwnSeat() { return GameCache::RoomInfo->GetSelfInfo(); }

// The seat is read when the returned function is called, not here: a sign set or withdrawn later
// is seen, and a seat without one yields nothing.
MapView::Where MarkOf(const RoomInfo::Seat& seat) {
  return [seat] { return seat->isSignPoint ? std::optional(seat->SceneFlyPoint) : std::nullopt; };
}

// A mate who is down still has a place; one who is dead, or has no controller, has none.
MapView::Where PlaceOf(const RoomInfo::Seat& seat) {
  return [seat] {
    return seat->pcm && seat->HpDieState != DieState::死亡 ? std::optional(seat->pcm->Position()) : std::nullopt;
  };
}

void Hide(const std::vector<Ref<SceneObject>>& nodes) {
  for (const Ref<SceneObject>& node : nodes) node->SetActive(false);
}

}  // namespace

void DTSMapUI::Open(bool isLanding) {
  // The mode has to be in the window before OnStarted, which chooses the layout and the visible
  // buttons by it.
  UISingletonMono::Open("dtsmapui", [isLanding](DTSMapUI& window) { window.isSignFly = isLanding; }, {.once = true});
}
void DTSMapUI::Show() { Open(false); }

Routine DTSMapUI::ChooseLanding() {
  constexpr int Longest = 10, LongestLoad = 5;  // seconds
  constexpr int Music = 60036;
  AudioManager::ChangeMusic(Music);
  Open(true);
  // Loading may take up to five seconds. If the window still isn't there the countdown runs all
  // the same, which is why Instance is tested again at each step.
  co_await Until([end = Time::Now() + LongestLoad] { return Instance || Time::Now() > end; });
  // Both ends count: 10 down to 0 makes eleven steps of a second, and the 0 is shown for a second
  // too.
  for (int left = Longest; left >= 0; --left) {
    if (Instance) Instance->View->CountDownText->Set(std::to_string(left));
    co_await Seconds(1);
  }
  if (Instance) Instance->Leave();
}

void DTSMapUI::Leave() {
  // The object outlives this call by Sliding seconds, the same length that Slides gets in
  // OnStarted, so that there is something left to animate.
  CloseAnimation({});
  Object().Destroy(Sliding);
}

void DTSMapUI::OnStarted() {
  Slides(Object(), {600, 0}, Sliding, Linear, Linear);
  View->BackBtn->BindClick([this] { Leave(); });
  // In the fight a tap only fills chosen; nothing is sent until this button is pressed.
  View->SignBtn->BindClick([this] {
    if (chosen) Sign(*chosen);
  });
  View->CancleSignBtn->BindClick([this] { CancelSign(); });
  View->MapImage->tapped.Add(*this, [this](Vec2 place) { Tap(place); });
  View->slider->changed.Add(*this, [this](float share) { Zoom(share); });
  DTSPlayInfoItem::ShowAll(View->TeamGroup, GameCache::RoomInfo->MyDtsTeamGroup);
  const bool leads = OwnSeat() && OwnSeat()->isCaptain;
  View->JumpTimeUI->SetActive(isSignFly);
  View->SignWarn->SetActive(isSignFly && leads);
  View->WaitWarn->SetActive(isSignFly && !leads);
  // Before the fight these have no use: a captain's tap signs at once, and ChooseLanding closes
  // the window when the time is up.
  for (const Ref<UIWrapper>& button : {View->BackBtn, View->SignBtn, View->CancleSignBtn}) button->SetShow(!isSignFly);
  View->FlySignItem->SetActive(false);
  Hide(View->SignList);
  Hide(View->FightPointList);
  Hide(View->Airdrops);
  isSignFly ? ShowLanding() : ShowFight();
}

// Where each team lands, in its colour; the own one has its number.
void DTSMapUI::ShowLanding() {
  for (const Ref<SceneObject>& node : {View->TargetAreaRect, View->CurrentAreaRect, View->LineImg})
    node->SetActive(false);
  std::vector<Vec3> boxes;
  for (const DTSMapItemData& box : DtsItems::Boxes(GameCache::RoomInfo->DtsItemPlan)) boxes.push_back(box.MapPosition);
  ShowBoxes(boxes);
  const RoomInfo::Seat own = OwnSeat();
  // One copy of the template for each captain. As MarkOf holds the seat, a copy follows its
  // captain when he chooses another place.
  for (const RoomInfo::Seat& captain : GameCache::RoomInfo->DtsCaptainUsers) {
    const Ref<SceneObject> mark = SceneObject::Copy(*View->FlySignItem, View->FlySignItem->Parent());
    const bool isOwn = own && captain->teamNumber == own->teamNumber;
    for (const char* const part : {"SignColor", "SighBG"})
      mark->Find(part)->Get<Image>()->SetColour(captain->selfColor.Alpha(1));
    mark->Find("SighBG")->SetActive(isOwn);
    mark->Find("NumText")->SetActive(isOwn);
    mark->Find("NumText")->Get<Text>()->Set(std::to_string(captain->teamNumber));
    View->MapImage->Mark(mark, MarkOf(captain));
  }
}

void DTSMapUI::ShowBoxes(const std::vector<Vec3>& places) {
  for (const Vec3& place : places)
    View->MapImage->Mark(SceneObject::Copy(*View->BoxItem, View->BoxItem->Parent()), [place] { return place; });
}

void DTSMapUI::ShowFight() {
  MapView& map = *View->MapImage;
  if (DTSMapItemManager::Instance) ShowBoxes(DTSMapItemManager::Instance->boxes);
  MarkZone(map, View->CurrentAreaRect, View->TargetAreaRect);
  MarkAirdrops(map, View->Airdrops);
  MarkMates(map, View->FightPointList);
  const RoomInfo::Seats& team = GameCache::RoomInfo->MyDtsTeamGroup;
  const RoomInfo::Seat own = OwnSeat();
  for (size_t i = 0; i < std::min(team.size(), View->SignList.size()); ++i) {
    const MapView::Where told = MarkOf(team[i]);
    // The own mark prefers the tapped place, even one that hasn't been sent, and falls back on the
    // signed one once chosen is empty. Mates show only what their seats say.
    const MapView::Where shown = team[i] != own ? told : [this, told] { return chosen ? chosen : told(); };
    map.Mark(View->SignList[i], shown);
    if (team[i] == own) map.Line(View->LineImg, PlaceOf(own), shown);
  }
}

void DTSMapUI::MarkZone(MapView& map, Ref<SceneObject> current, Ref<SceneObject> target) {
  // Pairs each node with a member of Zone. Both functions call Now() anew, so the rings move and
  // shrink with the zone; the pointer to the member is copied into them because the loop variable
  // is gone by then.
  for (const auto& [node, circle] : {std::pair(current, &Zone::now), {target, &Zone::next}})
    map.Ring(
        node, [circle = circle] { return std::optional((DTSNarrowSafetyRangeManager::Now().*circle).centre); },
        [circle = circle] { return (DTSNarrowSafetyRangeManager::Now().*circle).radius; });
}

void DTSMapUI::MarkMates(MapView& map, const std::vector<Ref<SceneObject>>& nodes) {
  const RoomInfo::Seats& team = GameCache::RoomInfo->MyDtsTeamGroup;
  Hide(nodes);
  // Nodes beyond the size of the team stay hidden, as do mates beyond the number of nodes.
  for (size_t i = 0; i < std::min(team.size(), nodes.size()); ++i) {
    nodes[i]->Get<Image>()->SetColour(team[i] == OwnSeat() ? Colour{1, 1, 1, 1} : team[i]->selfColor.Alpha(1));
    // Hands over the object instead of a position, since the mark turns with it. Null stands for a
    // mate who is dead or has no controller.
    map.MarkTurning(nodes[i], [seat = team[i]]() -> Ref<SceneObject> {
      if (!seat->pcm || seat->HpDieState == DieState::死亡) return nullptr;
      return seat->pcm->Object();
    });
  }
}

void DTSMapUI::MarkAirdrops(MapView& map, const std::vector<Ref<SceneObject>>& nodes) {
  for (size_t i = 0; i < nodes.size(); ++i) map.Mark(nodes[i], [i] { return DtsAirdropManager::PlaceOf(i); });
}

void DTSMapUI::MarkSign(MapView& map, Ref<SceneObject> sign, Ref<SceneObject> line) {
  const RoomInfo::Seat own = OwnSeat();
  if (!own) return;
  map.Mark(sign, MarkOf(own), true);
  map.Line(line, PlaceOf(own), MarkOf(own));
}

void DTSMapUI::Zoom(float share) {
  const Ref<PlayerControllerManager> player = GameCache::MainPlayer();
  // The tapped place comes first, then the player, but only in the fight; otherwise the map keeps
  // its present middle.
  const Vec3 middle = chosen ? *chosen : player && !isSignFly ? player->Position() : View->MapImage->Middle();
  // A share of 0 shows 240 metres to the edge, 1 shows 60, and 0.5 lies between them at 150.
  View->MapImage->Look(middle, Lerp(Everything, Closest, share));
}

// Marks

void DTSMapUI::Tap(Vec2 place) {
  // Before the fight only the captain chooses for his team; taps of the others end here.
  if (isSignFly && !(OwnSeat() && OwnSeat()->isCaptain)) return;
  const Hit ground = View->MapImage->GroundAt(place);
  if (!ground) return;
  if (!MapView::MayLand(ground)) return TipUI::Show("不可标记");
  chosen = ground.point;
  // Before the fight there is no button to confirm with, so the tap itself signs.
  if (isSignFly) Sign(ground.point);
}

// Where no server decides, nobody has to agree.
void DTSMapUI::Sign(Vec3 point) {
  // Seat and point are held by value because this may run long after the call, when the reply
  // comes. The height is dropped: the server gets only x and z as well.
  const auto mark = [seat = OwnSeat(), point] {
    seat->SceneFlyPoint = {point.x, 0, point.z};
    seat->isSignPoint = true;
  };
  // With a referee here the sign counts at once; otherwise the seat changes only after a good
  // reply, and a failed one leaves the old sign standing.
  if (DtsReferee::Now()) mark();
  ServerAPI::DtsRoomOPSign(isSignFly, point.x, point.z, {*this, [mark](const Reply& reply) {
                                                           if (!reply) return;
                                                           mark();
                                                           TipUI::Show("标记成功");
                                                         }});
}

void DTSMapUI::CancelSign() {
  // Both have to go: with chosen left, the own mark would stay on the map although the seat has no
  // sign. This doesn't wait for the server.
  chosen.reset();
  if (const RoomInfo::Seat own = OwnSeat()) own->isSignPoint = false;
  ServerAPI::DtsRoomOPCancelSign(isSignFly);
}
