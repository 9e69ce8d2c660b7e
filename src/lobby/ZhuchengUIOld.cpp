/*
 * Sets up the older lobby's buttons: the sliding list, the saved sensitivity of the stick, the
 * glow on the arena's button and the tag of a running event. The static methods can be called from
 * elsewhere and reach the window through Instance.
 */
#include "lobby/ZhuchengUIOld.h"

#include "core/Debuger.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "engine/device/device.h"
#include "engine/ui/widgets.h"
#include "events/badges/UITag.h"
#include "fight/hud/FightJoy.h"
#include "lobby/LobbyBar.h"
#include "lobby/ZhuChengUI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Screens.h"

static const RegisterComponent<ZhuchengUIOld> registered;

void ZhuchengUIOld::OnStarted() {
  LobbyBar::BindSlide(ListBg, ListBtn, ListEjectBtn, 290, 0.3f);
  FightRightJoy->SelectSensitivity_x = PrefsService::getXsec();
  FightRightJoy->SelectSensitivity_y = PrefsService::getYsec();
  JJCEff = EffectRecoveryManager::ShowOn(JJCBtn->Object(), EffectRecoveryManager::GetEffectObject("JJC_Icon_Effect"),
                                         {-46, -2, -2});
  // Must follow the line that makes the effect, since without one it returns at once.
  SetJJCEff();
  if (const ActivityTime* const mayDay = RunningEvent(ActivityTimeType::劳动节活动))
    WuYiActivetyBtn->Object().GetBelow<UITag>()->Watch(TagEnum::活动通用, mayDay->ID);
}

void ZhuchengUIOld::SetJJCEff() {
  constexpr struct {
    FunctionType function;
    int level;  // from which on it isn't new
  } Early[] = {
      {FunctionType::商城, 5}, {FunctionType::每日任务, 8}, {FunctionType::好友, 10}, {FunctionType::成就, 15}};
  if (!Instance || !Instance->JJCEff) return;
  // One entry is enough. At level 6 the shop no longer counts, as its bound is 5, but the daily
  // tasks still do if their flag is set. From level 15 on the glow is always off.
  Instance->JJCEff->SetActive(std::ranges::any_of(Early, [](const auto& early) {
    return GameCache::GameUserInfo->roleInfo->level < early.level && PrefsService::GetGuiderFuncOpen(early.function);
  }));
}

// Only the check differs between the two lobbies; the way back is shared.
void ZhuchengUIOld::LeaveOrBackToRoom() { ZhuChengUI::LeaveOrBackToRoom(CheckLeaveRoomToGuide); }

bool ZhuchengUIOld::CheckLeaveRoomToGuide() {
  using F = FunctionType;
  constexpr F Taught[] = {F::商城, F::邮箱,  F::军备, F::每日任务, F::好友, F::语音轮盘,
                          F::符文, F::Bingo, F::战队, F::成就,     F::战阶};
  return std::ranges::any_of(Taught, FunctionOpenData::IsNew);
}

void ZhuchengUIOld::EneterDaBaChang() { Screens::Open("ShootingRange"); }

void ZhuchengUIOld::UpdateKey() {
  // A shortcut for when logging is on; it is ignored while a text is being written, or every b
  // would leave the lobby.
  if (Debuger::EnableLog && !Keys::Writing() && Keys::WentDown('b')) EneterDaBaChang();
}
