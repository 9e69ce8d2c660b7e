// What the fight's clock brings: the last minute, the last ten seconds, the end.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FinishUI.h"
#include "fight/hud/PotUI.h"
#include "fight/settlement/DLDFinishUI2.h"
#include "fight/settlement/FightResult12.h"
#include "fight/skills/BaseSkill.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/CountdownUI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/RTTManager.h"

bool FightingUI::IsGameTimeOver() const {
  // No fight counts as over, and this is asked before the fight itself is.
  return isFinished || ends || !Fight::Now() || Fight::Now()->isGameTimeOver();
}

void FightingUI::UpdateFightTimeUI() {
  const Fight& fight = *Fight::Now();
  const float shown = GameCache::RoomInfo->Rules().countsUp ? fight.ServerMSGClockTime : fight.downTime();
  // Parts of a second are cut off, so 59.9 shows as 59, and a clock that has run below zero stays
  // at 0.
  UITime->SetText(UtilTool::GetTimeFormat(std::max(0, Truncate(shown)), UtilTool::TimeType::分));
}

void FightingUI::OnlyTenSecond() {
  const FightRules& rules = GameCache::RoomInfo->Rules();
  // 10.9 is cut to 10, so this begins just under eleven seconds.
  if (Truncate(Fight::Now()->downTime()) > 10 || _isCountDown || rules.countsUp) return;
  _isCountDown = true;
  constexpr int Horn = 60116;
  // A brawl gets words alone; the countdown, whose end leads to WaitGuiderFenshuClose, is for the
  // other fights.
  if (rules.brawl) return Call("还有十秒！", Horn, 2.5);
  CountdownUI::Show(
      [] {
        // The screen may be gone by the time the countdown calls back.
        if (Instance) Instance->WaitGuiderFenshuClose();
      },
      [] { return Fight::Now() ? Fight::Now()->downTime() : 0; }, UITime->Object());
}

// The results follow the banner. Without a fight server this client has them.
void FightingUI::WaitGuiderFenshuClose() {
  // The order of the two matters: a call while the game isn't running returns before the exchange
  // and leaves ends as it was. After that the first call gets through, unless EndFightUI has set
  // ends already.
  if (!ScenesManager::IsGameRun() || std::exchange(ends, true)) return;
  UpdateFightTimeUI();
  FinishUI::Show([] {
    if (Instance) Instance->GoFinishFight();
  });
}

void FightingUI::GoFinishFight() {
  Debuger::Log("GoFinishFight---------");
  FinishFight();
}

static void TakeBackGuns() {
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->changeGunSkill) fighter->changeGunSkill->GameOverSkillEnd();
}

void FightingUI::FinishFight() {
  // Several ways lead here, and the closing steps must run once.
  if (std::exchange(isFinished, true)) return;
  UpdatePersonalWarStituationUI();
  PotUI::Close();
  FinishUI::CloseWindows();
  TakeBackGuns();
  if (!GameCache::RoomInfo->IsDaLuanDouMode()) return FightResult12::Show();
  // A brawl alone comes this far: its state is set to ended, the referee finishes, and the routine
  // then waits for the server's result.
  ScenesManager::SetGameStaue(GameStaue::结束);
  Fight::Now()->referee->Finish();
  Run(WaitContent());
}

void FightingUI::ShowResult(const Json& content) {
  // The first result stays and later ones are ignored. It may come before FinishFight; then
  // WaitContent finds it there and needn't wait.
  if (_jContent.IsNull()) _jContent = content;
}

bool FightingUI::HasResult() const { return !_jContent.IsNull(); }

// The server tells how a brawl ended.
Routine FightingUI::WaitContent() {
  co_await Until([this] { return HasResult(); });
  FinishUI::Show([content = _jContent] { DLDFinishUI2::Show(content); });
}

void FightingUI::LookFromAbove(float halfHeight) {
  const Ref<SceneObject> above = SceneObject::FindActive("ImgCamera");
  const Ref<CameraFlowFighting> view = LiveForEver::CameraFlow;
  if (!above || !view) return;
  // Switched off before the camera is placed by hand, so that the two don't both move it.
  view->SetEnabled(false);
  view->Object().SetPosition(above->Position());
  view->Object().SetRotation(above->Rotation());
  Camera& eye = *view->Get<Camera>();
  eye.orthographic = true;
  // Half of what is seen from top to bottom: 45 shows 90 units.
  eye.orthographicSize = halfHeight;
}

Routine FightingUI::EndFightUI(bool isWin, std::function<void()> action) {
  constexpr int Side = 700;
  // From here IsGameTimeOver holds, and WaitGuiderFenshuClose won't bring its banner over this
  // ending.
  ends = true;
  LiveForEver::Instance->NameAndTitles->SetActive(false);
  for (SceneObject* const part : Object().Children()) part->SetActive(false);
  LookFromAbove(45);
  TakeBackGuns();
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    fighter->rpcPlayerManager->GameOverToHuman();
    FightResult12::Freeze(*fighter);
  }
  const Ref<UIWrapper> modelImg = (*Window())["ModelImg1"];
  const PlayerInfo& own = *OwnInfo();
  const CharacterLook look = CharacterLook::Of(*own.ORoomUserInfo).In(own.SelfTrueColor());
  CharacterModel::Make(*this, look, [=, stage = std::to_string(own.UserId)](const Ref<SceneObject>& figure) {
    // Shown even if no figure came, because the routine below waits for just this; otherwise
    // action would never be called.
    modelImg->Show();
    if (!figure) return;
    modelImg->SetTexture(RTTManager::CreateUnit(stage, Side, Side, {0, 1, 7}, {0, 180, 0}, figure));
    RTTManager::GetUnit(stage)->RTTCamera()->fieldOfView = 30;
    if (const auto hands = figure->GetBelow<EquipsController>()) hands->PoseWithEmptyHands(isWin ? "Win" : "Lose");
    if (const auto hair = figure->GetBelow<HairController>()) {
      // The arm type is the remainder: 23 and 10 would give 3. Subtype1 divides, so it can't be 0.
      if (const Item* const weapon = Item::GetItemByID(look.worn.WeaponID))
        hair->SetArmType(weapon->Subtype2 % weapon->Subtype1);
      isWin ? hair->SetWin() : hair->SetLose();
    }
  });
  co_await Until([modelImg] { return modelImg->IsShow(); });
  if (action) action();
}

// Everybody turns on him.
void FightingUI::TellWhoIsNear() {
  constexpr int Horn = 60116;
  const int wanted = GameCache::RoomInfo->Rules().kills;
  // 0 means that no number of kills wins this fight.
  if (wanted == 0) return;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    // Exactly one short: where 10 win, a fighter with 9 is named.
    if (!fighter || fighter->PlayerInfo->PKill != wanted - 1 || nearest == id) continue;
    nearest = id;
    const bool own = fighter->PlayerInfo->IsMain();
    Call(own ? "再击败一个就赢了！" : Format("小心！{}再击败一个就赢了", fighter->PlayerInfo->ORoomUserInfo->name),
         Horn, 2.5);
  }
}

namespace {

struct Placing {
  Ref<PlayerInfo> first;  // who has beaten most; empty: nobody alone
  int ahead = 0;          // of the own fighter: how many the best of the others has more
};

Placing PlacingOf(const PlayerInfo& own) {
  Placing now;
  // As most begins at 0, a fighter without a kill only equals it, and nobody is first until
  // somebody has beaten one.
  int most = 0, others = 0;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    PlayerInfo& info = *fighter->PlayerInfo;
    if (&info != &own) others = std::max(others, info.PKill);
    if (info.PKill < most) continue;
    // Reaching the same number empties first again. Kills of 3, 5 and 5 make the first fighter the
    // leader, then the second, then nobody.
    now.first = info.PKill > most ? Ref<PlayerInfo>(info) : nullptr;
    most = info.PKill;
  }
  // Negative while the own fighter leads alone: 7 against 5 gives -2. 0 is a tie.
  now.ahead = others - own.PKill;
  return now;
}

}  // namespace

// A crown on his picture, and a word to whom it concerns.
void FightingUI::TellWhoIsFirst() {
  constexpr int Taken = 60114, Lost = 60115;
  constexpr double Quiet = 20, Apart = 10;  // seconds
  if (!GameCache::RoomInfo->Rules().brawl || !ScenesManager::IsGameRun()) return;
  const Placing now = PlacingOf(*OwnInfo());
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->ORoomUserInfo)
      (*UIDLDHead)[Format("Item/Image{}/Crown", fighter->PlayerInfo->ORoomUserInfo->Loc())]->SetShow(
          now.first && now.first->UserId == id);
  // The own fighter gets no crown over his head. This comes before the returns below, so that a
  // tie takes the crown away at once.
  ShowCrown(now.first && !now.first->IsMain() ? now.first->pcm : nullptr);
  // A tie leaves first as it was, so a leader who is caught and pulls ahead again isn't announced
  // anew.
  if (!now.first || now.first->UserId == first) return;
  // Noted before the quiet times are checked: a change that falls into them is remembered, but not
  // told later.
  const int before = std::exchange(first, now.first->UserId);
  if (Fight::Now()->ServerMSGClockTime < Quiet || Time::Now() - leadTold < Apart) return;
  // A change between two others is no news to this player; he hears of it when he takes the lead
  // or loses it.
  if (!now.first->IsMain() && before != OwnInfo()->UserId) return;
  leadTold = Time::Now();
  now.first->IsMain() ? Call("你是第一名了！守住它", Taken)
                      : Call(Format("{}超过了你！追回来", now.first->ORoomUserInfo->name), Lost);
}

// Everybody sees whom to stop, unless he hides.
void FightingUI::ShowCrown(const Ref<PlayerControllerManager>& on) {
  constexpr float Above = 2.35f;
  const bool seen = on && !on->PlayerInfo->Hp->IsDie() && on->PlayerInfo->Form() != SelfMode::墨鱼;
  // Made when it is first needed. After that the same crown is hidden, shown and hung on whoever
  // leads.
  if (!crown && seen) crown = EffectRecoveryManager::GetEffectObject("first_crown");
  if (!crown) return;
  crown->SetActive(seen);
  if (!seen) return;
  crown->SetParent(on->Object());
  crown->SetLocalPosition(Up * Above);
}

// What it takes to win is said when it can still be done.
static std::string LastMinuteOfBrawl(const PlayerInfo& own) {
  constexpr int Possible = 6;
  const int ahead = PlacingOf(own).ahead;
  if (ahead < 0) return "最后一分钟，守住第一名！";
  // One more than the gap, since drawing level isn't first: 5 against 8 is a gap of 3 and needs 4.
  // A gap of 5 still names a number, 6 doesn't.
  return ahead < Possible ? Format("最后一分钟，再击败{}个就第一！", ahead + 1) : "最后一分钟！";
}

void FightingUI::OnlyOneMinute() {
  constexpr int Horn = 60116, LastMinuteMusic = 60033;
  constexpr float Minute = 60;
  const Fight& fight = *Fight::Now();
  // The exchange stands last, so the flag isn't used up before the minute has come. The music
  // changes in all fights that get past this; the words below are for fewer.
  if (!ScenesManager::IsGameRun() || fight.downTime() > Minute || std::exchange(isOneMinute, true)) return;
  AudioManager::ChangeMusic(LastMinuteMusic);
  // Some go on, and some have no more than this minute.
  if (GameCache::RoomInfo->Rules().countsUp || fight.ServerMSGClockTime + fight.downTime() <= Minute) return;
  if (GameCache::RoomInfo->Rules().brawl) return Call(LastMinuteOfBrawl(*OwnInfo()), Horn, 3);
  // lead is counted for the odd groups, so even ones turn its sign: -3 means 3 ahead for group 2.
  const int own = OwnInfo()->Group % 2 == 1 ? lead : -lead;
  Call(own > 0 ? "最后一分钟，守住！" : own < 0 ? "最后一分钟，还能翻盘！" : "最后一分钟！", Horn, 2.5);
}
