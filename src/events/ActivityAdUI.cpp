#include "events/ActivityAdUI.h"

#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/Role.h"
#include "data/TableUtil.h"
#include "engine/assets/bundle.h"
#include "engine/scene/scenes.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<PosterMono> poster;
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
  View->mHello->Set(Format("{}，今天有这些", Plain(GameCache::GameUserInfo->roleInfo->name)));
  for (size_t i = 0; i < View->mPosters.size(); ++i) {
    View->mPosters[i]->Object().SetActive(i < list.size());
    if (i < list.size()) View->mPosters[i]->Fill(list[i]);
  }
  for (const Ref<UIWrapper>& button : {View->mClose, View->mSure})
    button->BindClick([this] {
      const auto then = std::move(callBack);
      Close();
      if (then) then();
    });
}

void PosterMono::Fill(const ActivityADData& poster) {
  if (!poster.ImageName.empty()) mImage->SetTexture(UIService::GetAdUITexture(poster.ImageName));
  mWords->Set(poster.Words);
  const int function = ToInt(poster.GoToType);
  const FunctionOpenData* const target = GameCache::functionOpenDataList.Find(function);
  mGo->SetShow(target != nullptr);
  if (target) mName->Set("去看看" + target->Name);
  const auto go = [function] {
    if (function > 0) UITool::GetGotoByFunctionType(static_cast<FunctionType>(function));
  };
  mGo->BindClick(go);
  mImage->Object().GetOrAdd<Button>();
  mImage->Object().GetOrAdd<UIWrapper>()->BindClick(go);
}
