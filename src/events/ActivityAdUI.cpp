/*
 * Finds the first event of the poster type and, if it runs, loads the pictures and opens the
 * window whose bundle stands in Subactivity. OnStarted reads the poster rows, and Refresh steps
 * through them with m_index, once at the start and once for each press of mClose. After the last
 * row Refresh closes the window and calls CloseCallBack, which Show has put there.
 */
#include "events/ActivityAdUI.h"

#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/ListedText.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "engine/scene/scenes.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<ActivityAdUIMono> view;
static const Screens::Is screen("ActivityAdUI", [](int) { ActivityAdUI::Show(); });

void ActivityAdUI::Show(std::function<void()> callBack) {
  const auto finish = [callBack] {
    if (callBack) callBack();
  };
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::海报广告), &ActivityTime::Type);
  if (event == GameCache::actTimes.end() || !Runs(*event)) return finish();
  // "1;adposter"
  const std::string bundle = Lower(Piece(event->Subactivity, ";", Contains(event->Subactivity, ";") ? 1 : 0));
  // Its pictures may come when the player has gone on.
  UITool::LoadAdAssetBandle([=, scene = Scenes::Current()] {
    if (scene != Scenes::Current()) return;
    Open(bundle, [=](ActivityAdUI& window) { window.CloseCallBack = callBack; }, {.once = true}, finish);
  });
}

void ActivityAdUI::OnStarted() {
  const auto& tables = GameCache::DataAssetBundle;
  if (tables && tables->Has("tb_client_adparam"))
    m_list = TableUtil::ReadTableOfRS<ActivityADData>(tables->Text("tb_client_adparam"));
  // Has to happen before the first Refresh, since m_index counts only the rows that stay. If none
  // stays, that Refresh closes the window at once.
  std::erase_if(m_list,
                [](const ActivityADData& row) { return !TimeAction::IsBetweenTime(row.StartTime, row.EndTime); });
  View->mClose->BindClick([this] { Refresh(); });
  Refresh();
}

// Nobody else needs their pictures.
void ActivityAdUI::OnDestroyed() {
  GameCache::AdImageAssetBundle = nullptr;
  UISingletonMono::OnDestroyed();
}

void ActivityAdUI::Refresh() {
  // With two posters OnStarted shows row 0, the first press row 1, and the second press finds 2 ==
  // size and ends.
  if (m_index == m_list.size()) {
    // Taken out of the window first, so that the call after Close needs no member of it.
    const auto then = std::move(CloseCallBack);
    Close();
    if (then) then();
    return;
  }
  const ActivityADData& poster = m_list[m_index++];
  if (!poster.ImageName.empty()) View->mImage->SetTexture(UIService::GetAdUITexture(poster.ImageName));
  View->mWords->Set(poster.Words);
  // The number is copied, so the press doesn't depend on the row. At 0 or below a press does
  // nothing.
  View->mImage->Object().GetOrAdd<UIWrapper>()->BindClick([function = ToInt(poster.GoToType)] {
    if (function > 0) UITool::GetGotoByFunctionType(static_cast<FunctionType>(function));
  });
}
