#include "events/ActivityAdUI.h"

#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "engine/scene/scenes.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<ActivityAdUIMono> view;
static const Screens::Is screen("ActivityAdUI", [](int) { ActivityAdUI::Show(); });

std::vector<ActivityADData> ActivityAdUI::Posters() {
  std::vector<ActivityADData> list;
  const auto& tables = GameCache::DataAssetBundle;
  if (!RunningEvent(ActivityTimeType::海报广告) || !tables || !tables->Has("tb_client_adparam")) return list;
  list = TableUtil::ReadTableOfRS<ActivityADData>(tables->Text("tb_client_adparam"));
  // Nobody is led to a closed door.
  std::erase_if(list, [](const ActivityADData& row) {
    return !TimeAction::IsBetweenTime(row.StartTime, row.EndTime) ||
           !FunctionOpenData::IsEnoughToOpenFun(static_cast<FunctionType>(ToInt(row.GoToType)));
  });
  return list;
}

void ActivityAdUI::Show(std::function<void()> callBack) {
  std::vector<ActivityADData> posters = Posters();
  if (posters.empty()) {
    if (callBack) callBack();
    return;
  }
  // Its pictures may come when the player has gone on.
  UITool::LoadAdAssetBandle([=, scene = Scenes::Current()] {
    if (scene != Scenes::Current()) return;
    Open(
        "adposter", [=](ActivityAdUI& window) { window.list = posters, window.callBack = callBack; }, {.once = true},
        [=] {
          if (callBack) callBack();
        });
  });
}

void ActivityAdUI::OnStarted() {
  View->mClose->BindClick([this] { Next(); });
  Next();
}

void ActivityAdUI::Next() {
  if (next == list.size()) {
    const auto then = std::move(callBack);
    Close();
    if (then) then();
    return;
  }
  const ActivityADData& poster = list[next++];
  if (!poster.ImageName.empty()) View->mImage->SetTexture(UIService::GetAdUITexture(poster.ImageName));
  View->mWords->Set(poster.Words);
  const int function = ToInt(poster.GoToType);
  const FunctionOpenData* const target = GameCache::functionOpenDataList.Find(function);
  View->mGo->SetShow(target != nullptr);
  if (target) View->mName->Set("去看看" + target->Name);
  const auto go = [function] {
    if (function > 0) UITool::GetGotoByFunctionType(static_cast<FunctionType>(function));
  };
  View->mGo->BindClick(go);
  View->mImage->Object().GetOrAdd<UIWrapper>()->BindClick(go);
}
