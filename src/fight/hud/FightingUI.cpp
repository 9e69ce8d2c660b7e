/*
 * Runs the main screen of a fight, from its opening beside the visible area to the updates while
 * the fight lasts. OnCreated finds the nodes, adds the key and minimap components and parks the
 * window; OnStarted then fits it to the rules of the room, and MoveToScreen brings it into view.
 * From there OnFrame drives the rest: quick things such as ink, scores and the respawn text each
 * frame, slower ones through EachSecond. Nearly all of it reads GameCache::RoomInfo and the own
 * fighter's PlayerInfo, so the room has to be known before the window is created.
 */
#include "fight/hud/FightingUI.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightJoy.h"
#include "fight/hud/FightKeys.h"
#include "fight/hud/FlyUIController.h"
#include "fight/hud/MapView.h"
#include "fight/hud/NowSituationUI.h"
#include "fight/skills/BaseSkill.h"
#include "ui/AudioManager.h"
#include "ui/ScreenScaleManager.h"
#include "ui/Screens.h"

void FightingUI::Show() { OpenAs<FightingUI>(); }

void FightingUI::OnCreated() {
  // Set before the components are added further down, since FlyUIController reaches the minimap
  // through Instance when it starts.
  Instance = this;
  UILogic::OnCreated();
  FindNodes();
  UIWrapper& window = *Window();
  UIHead = window["HeadImg"];
  UIDLDHead = window["DLDHeadImg"];
  UIRightTop = window["RightTop"];
  UIReliveTime = window["ReliveTime"];
  UIGold = window["gold"];
  UIShop = window["shop"];
  // Both head blocks have a clock of their own. OnStarted shows just one of the blocks, so the
  // clock must come from that same one.
  UITime = (*(GameCache::RoomInfo->IsDaLuanDouMode() ? UIDLDHead : UIHead))["Time"];
  Object().Add<FightKeys>();
  Object().Add<FlyUIController>();
  Init();
  MoveToOut();
}

void FightingUI::Init() {
  FightBaseUI::Init();
  PlaceBlocks();
}

void FightingUI::PlaceBlocks() {
  // Place gets the getter of the saved position, not a value. The two head blocks share one
  // setting, as they are never shown together.
  Place(UIMiniMap, PrefsService::GetMiniMapPos);
  Place(UIHead, PrefsService::GetHeadImgPos);
  Place(UIDLDHead, PrefsService::GetHeadImgPos);
  Place(UIRightTop, PrefsService::GetRightTopPos);
}

void FightingUI::OnStarted() {
  InitWithPlayer();
  HideWarnings();
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  // Brawls count for single fighters, so they swap the two-sided block for the one with a kill
  // count under each head.
  UIHead->SetShow(!brawl);
  UIDLDHead->SetShow(brawl);
  ShowMap();
  (*UIRightTop)["List"]->BindClick([] { NowSituationUI::Show(); });
  (*Window())["Set"]->BindClick([] { Screens::Open("SetUI"); });
  const RoomInfo& room = *GameCache::RoomInfo;
  const FightRules& rules = room.Rules();
  for (const char* const score : {"LeftScore", "RightScore"}) (*UIHead)[score]->SetShow(!rules.hasBoard);
  (*UIHead)["Share"]->SetShow(!rules.hasBoard && rules.lead > 0);
  (*UIHead)["Share/Left"]->SetImageColor(room.LeftColor.ToColor().Alpha(1));
  (*UIHead)["Share/Right"]->SetImageColor(room.RightColor.ToColor().Alpha(1));
  UpdateFightTimeUI();
}

void FightingUI::MoveToScreen() {
  Object().SetLocalPosition(Vec3(0));
  // Rules without a goal leave this null, and then nothing is announced.
  if (const char* const goal = GameCache::RoomInfo->Rules().goal) Call(goal, 0, 6);
}
// Two screen widths to the right puts even a full-width window out of sight while its nodes can
// still be filled.
void FightingUI::MoveToOut() { Object().SetLocalPosition({2 * Screen::Width(), 0, 0}); }

// Controls

void FightingUI::ActivtSkill() {
  const std::shared_ptr<BaseSkill> ultimate = Own()->activeSkill;
  if (ultimate) ultimate->UserSkill();
}

void FightingUI::CloseUIJoyOp() {
  // The sticks are let go before the lock is set, so that no direction held at that moment goes on
  // steering.
  ReleaseSticks();
  // The lock is entered under this screen as its holder. OpenUIJoyOp takes back that same entry
  // and leaves those of other holders, such as a freezing buff, in place.
  OwnInfo()->locks.Add(*this);
}
void FightingUI::OpenUIJoyOp() { OwnInfo()->locks.Remove(*this); }

void FightingUI::SetMaiChongSec() { FightRightJoy->SelectSensitivity_x = FightRightJoy->SelectSensitivity_y = 0.03f; }

void FightingUI::StartFightEffect() { Pulse(UIFight->Object(), (*UIFight)["Effect"]->Object(), 1.2f, 2); }

void FightingUI::OnInitWithWatchStyle() {
  for (const Ref<UIWrapper>& node :
       {UILeftJoy1, UILeftJoy2, UIRightJoy, UICross, UIJump, UIFight, UIBomb, UIChange, UISkill})
    node->Hide();
}

int FightingUI::ReliveChange() const { return reliveChange; }

void FightingUI::HideAllUI() {
  // Hides the controls by the same list that onlookers use, so a new control needs adding there
  // alone.
  OnInitWithWatchStyle();
  for (const Ref<UIWrapper>& node : {UIMiniMap, UIHead, UIDLDHead, UIReliveTime, UIRightTop}) node->Hide();
  for (const char* const voice : {"FightVoiceChatOp", "YoumeTalk"}) (*Window())[voice]->Hide();
  (*Window())["Set"]->Object().GetRect()->SetAnchoredPosition({34, -34});  // the map's corner is free
}

void FightingUI::CloseUp() {
  constexpr std::pair<const char*, float> Places[] = {
      {"Set", 218.0f}, {"FightVoiceChatOp", 268.0f}, {"YoumeTalk", 318.0f}};
  for (const auto& [node, left] : Places) {
    Rect& place = *(*Window())[node]->Object().GetRect();
    // Just the distance from the left changes; the height stays as the layout has it.
    place.SetAnchoredPosition({left, place.AnchoredPosition().y});
  }
}

// Each frame

void FightingUI::OnFrame() {
  // The updates below use OwnInfo() without asking again, so nothing may run before the own
  // fighter exists.
  if (!OwnInfo()) return;
  // Once the time is up the numbers stay as they were, and the warnings are kept hidden.
  if (IsGameTimeOver()) return HideWarnings();
  AutoMove();
  UpdateInk();
  UpdateInkUI();
  UpdateEnergy();
  UpdateBombCD();
  UpdateMoScoreUI();
  UpdateReliveTime();
  ShowPot();
  // lastUpdateTime starts at -1, so the first frame that gets here already counts as a full second
  // and fills the texts at once.
  if (Time::Now() - lastUpdateTime >= 1) EachSecond();
  changeTime -= Time::Delta();
  NoEnoughTip();
  ShowGrenadeTip();
  ShowChangeCue();
}

void FightingUI::EachSecond() {
  // Counted from the real time of this call, not from the planned one. After a call at 11.3 the
  // next comes at 12.3 or later, and a long stall leads to one call, not to several in a row.
  lastUpdateTime = Time::Now();
  OnlyTenSecond();
  OnlyOneMinute();
  TellWhoIsNear();
  TellWhoIsFirst();
  UpdateFightTimeUI();
  UpdatePersonalWarStituationUI();
  UpdateEnergyUI();
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->ORoomUserInfo) {
      // No check for the mode is needed here, since DLDUpdateKill does nothing outside brawls.
      DLDUpdateKill(fighter->PlayerInfo->ORoomUserInfo->Loc(), fighter->PlayerInfo->PKill);
      fighter->head->SetUIHeadDropLine(fighter->IsOnline);
    }
}

void FightingUI::UpdatePersonalWarStituationUI() {
  const PlayerInfo& info = *OwnInfo();
  for (const auto& [name, value] :
       {std::pair("Kill", info.PKill), {"Die", info.PDie}, {"Score", Truncate(info.PScore)}})
    (*UIRightTop)[Format("{}/Value", name)]->SetText(std::to_string(value));
}

void FightingUI::UpdateMoScoreUI() {
  const RoomInfo& room = *GameCache::RoomInfo;
  (*UIHead)["LeftScore"]->SetText(std::to_string(room.LeftScore));
  (*UIHead)["RightScore"]->SetText(std::to_string(room.RightScore));
  (*UIRightTop)["Life/Value"]->SetText(std::to_string(Truncate(OwnInfo()->Hp->Cur())));
  // Rules with no lead have neither the bar of shares nor the calls about who is ahead.
  if (!room.Rules().lead) return;
  const int all = room.LeftScore + room.RightScore;
  constexpr int Enough = 40;  // before that the border would jump
  // 30 to 10 makes 40, which is not above Enough, so the border aims at the middle; 33 to 11 makes
  // 44 and aims at 0.75.
  const float share = all > Enough ? static_cast<float>(room.LeftScore) / static_cast<float>(all) : 0.5f;
  const Ref<Image> border = (*UIHead)["Share/Left"]->Get<Image>();
  // The border covers a part of the remaining way each frame, a fifth of it at 0.05 seconds. The
  // cap at 1 keeps a frame longer than a quarter of a second from overshooting, and the clamp
  // leaves both colours at least a tenth.
  border->SetFill(border->fill + (std::clamp(share, 0.1f, 0.9f) - border->fill) * std::min(1.0f, Time::Delta() * 4));
  if (!room.isWatchBattleStyle) TellLead(room.LeftScore, room.RightScore);
}

// Not each time that a drop decides: the lead must be clear, and the last call a while ago.
void FightingUI::TellLead(int left, int right) {
  const int clear = GameCache::RoomInfo->Rules().lead;
  constexpr double Quiet = 20, Apart = 10;  // seconds
  constexpr int Taken = 60114, Lost = 60115;
  // Between the two limits the old leader stays. With clear = 5, 12 to 6 gives 1, 12 to 15 keeps
  // 1, and 12 to 18 gives -1.
  const int now = left - right > clear ? 1 : right - left > clear ? -1 : lead;
  if (now == lead || !ScenesManager::IsGameRun()) return;
  // The new leader is stored before the checks for silence. A change that falls into a quiet time
  // is therefore dropped, not announced late, and the first lead of a fight passes without a call.
  const bool first = std::exchange(lead, now) == 0;
  if (first || Fight::Now()->ServerMSGClockTime < Quiet || Time::Now() - leadTold < Apart) return;
  leadTold = Time::Now();
  // Odd groups are on the left. Group 2 with now = -1 gives false == false, so the own side has
  // taken the lead.
  const bool own = (OwnInfo()->Group % 2 == 1) == (now > 0);
  Call(own ? "反超！我们领先了" : "被反超了！快追回来", own ? Taken : Lost);
}

void FightingUI::UpdateReliveTime() {
  const bool waits = OwnInfo()->Hp->IsDie() && reliveChange > 0;  // levels end with the last life
  UIReliveTime->SetShow(waits);
  if (waits) (*UIReliveTime)["Time"]->SetText(Format("距离复活时间还有  {}  秒", Truncate(OwnInfo()->fTime)));
}

// A grenade that can be thrown reminds of itself.
void FightingUI::ShowGrenadeTip() {
  constexpr float Pause = 5;
  // Goes on below zero while the ink is too low, so the reminder comes as soon as there is enough,
  // and then again after Pause.
  bombTime -= Time::Delta();
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  const std::shared_ptr<BaseSkill> grenade = Own()->grenadeSkill;
  if (bombTime > 0 || !grenade || !grenade->IsEnoughInk(false)) return;
  if (style == FightStyle::训练关卡1 || style == FightStyle::新手引导) return;
  bombTime = Pause;
  Pulse(UIBomb->Object().Parent(), (*UIBomb)["Effect"]->Object(), 1.4f, 2);
}

// The map from above: the player is an arrow, his mates are dots.
void FightingUI::ShowMap() {
  const Ref<UIWrapper> picture = (*UIMiniMap)["MiniImg/MapImg"];
  MapView& map = *picture->Object().GetOrAdd<MapView>();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  // The marker asks through this function instead of keeping a position. Null while the fighter is
  // dead or gone means that there is nothing to show.
  map.MarkTurning((*picture)["Own"]->Object(), [own]() -> Ref<SceneObject> {
    if (!own || own->PlayerInfo->Hp->IsDie()) return nullptr;
    return own->Object();
  });
  // The arrow is set by now; in a brawl there are no mates to mark.
  if (GameCache::RoomInfo->IsDaLuanDouMode()) return;
  size_t count = 0;
  const std::vector<SceneObject*>& dots = (*picture)["Mates"]->Object().Children();
  for (const auto& [id, mate] : GameCache::playerDic) {
    // The layout decides how many mates can be shown. With three dots and four mates, the last one
    // in playerDic gets none.
    if (!mate || mate == own || mate->PlayerInfo->Group != own->PlayerInfo->Group || count == dots.size()) continue;
    map.Mark(*dots[count++], [mate]() -> std::optional<Vec3> {
      if (!mate || mate->PlayerInfo->Hp->IsDie()) return {};
      return mate->Position();
    });
  }
}
