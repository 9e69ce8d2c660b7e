/*
 * Opens the same "modelselect" layout as StepModelSelectUI, with other logic for the reward, the
 * buttons and the creation of a team. The base class drives it: its OnStarted() calls
 * RefreshRewardBtn() at once and BindButtons() when the panels are in, and both end in this class.
 */
#include "lobby/rankteam/RankModelSelectUI.h"

#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/TeamInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "lobby/rankteam/ZhanJieSaiRoomController.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const Screens::Is screen("RankModelSelectUI", [](int) { RankModelSelectUI::Show(); });

void RankModelSelectUI::Show(std::function<void()> opencallback) {
  // Names its own component type instead of using the base's Show(), which would make a
  // StepModelSelectUI; the cast below relies on that type.
  OpenWindow("modelselect", ComponentTypeOf<RankModelSelectUI>(),
             [opencallback = std::move(opencallback)](UILogic& window) {
               static_cast<RankModelSelectUI&>(window).opencallback = opencallback;
             },
             {}, {.once = true});
}

void RankModelSelectUI::OnCreated() {
  // This Instance hides the base's member of the same name, so it has to be set separately.
  Instance = this;
  StepModelSelectUI::OnCreated();
}

void RankModelSelectUI::OnEnabled() {
  StepModelSelectUI::OnEnabled();
  // Takes the camera back from where ZhanJieSaiRoomController::SetViewPos() sent it.
  if (ZhanJieSaiRoomController::Instance) Tween::Move(ZhanJieSaiRoomController::Instance->CCam, Vec3(0), 0.5f);
}

void RankModelSelectUI::ZJRewardBtnInfo() {
  // Asks for the lowest waiting reward, then falls back to the next one to reach. Both are null
  // when every reward is taken or the table has no rows.
  const auto [waits, next] = RefreshData(true);
  if (_m_rwEff) _m_rwEff->SetActive(waits != nullptr);
  const Reward* const shown = waits ? waits : next;
  if (!shown) return View->Bottom_BtnText->Set("已达最高阶");
  const int step = ToInt(shown->Condition);
  UITool::DrawHead(View->Bottom_HeadIcon, *GameCache::GameUserInfo->roleInfo);
  ShowHeadStep(step);
  View->Bottom_HeadMsg->Set(Format("达到{}阶可获得", UIService::GetStep(step)));
  DrawReward(*shown);
}

void RankModelSelectUI::RefreshRewardBtn() { ZJRewardBtnInfo(); }

void RankModelSelectUI::ReFushInfo() {
  // The base binds first, so that the bindings below have the last word on the buttons they share.
  StepModelSelectUI::BindButtons();
  View->MoreFlistBtn->BindClick([] { Screens::Open("RankFriendListUI"); });
  (*View->MoreFlistBtn)["Text"]->SetText("队友");
  if (ZhanJieSaiRoomController::Instance) return;  // on the stage the way back leads to the lobby
  View->BackBtn->BindClick([this] { Close(); });
}

// The ready room opens when the team is there.
void RankModelSelectUI::Create(TeamMatchType type) {
  const Json request = Json::Of({{"mtp", -1}, {"tp", type == TeamMatchType::Solo ? 1 : 0}, {"gid", Role::OwnId()}});
  FightLinkUtil::Send("CreatRankTeam", request, [](const Reply& reply) { UITool::JoinTeamFaild(reply); });
}
