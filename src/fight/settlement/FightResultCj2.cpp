#include "fight/settlement/FightResultCj2.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "engine/net/game_object.h"
#include "engine/scene/tween.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<FightResultCjMono> registered;

void FightResultCj2::Show(std::vector<int> achievements, std::function<void()> next) {
  if (achievements.empty()) return next ? next() : void();
  Open("fightresultcj", [=](FightResultCj2& page) {
    page._achieveList = achievements;
    page.callBack = next;
  });
}

void FightResultCj::Show(const GameObject& content, std::function<void()> next) {
  std::vector<int> achievements;
  for (const GameObject::Ptr& one : content.GetObjects("arr")) achievements.push_back(one->GetInt("caid"));
  FightResultCj2::Show(std::move(achievements), std::move(next));
}

void FightResultCj2::OnStarted() {
  View->Sure->BindClick([this] {
    if (callBack) callBack();
    Close();
  });
  Run(ShowAchieve());
}

Routine FightResultCj2::ShowAchieve() {
  co_await Seconds(0.5);
  if (const auto effect = EffectRecoveryManager::GetEffectObject("honorcomplete_eff")) {
    effect->SetParent(View->TopLeft, Keep::Local);
    effect->SetActive(true);
  }
  for (const int id : _achieveList) {
    Run(SetAchieve(id));
    co_await Seconds(3);
  }
  View->Sure->Show();
}

Routine FightResultCj2::SetAchieve(int id) {
  const AchieveBase* const row = GameCache::AchieveBaseDatas.Find(id);
  if (!row) co_return;
  View->Icon->SetSprite(UIService::GetUISprite(ArtUrl(row->Icon)));
  View->Name->Set(row->Name);
  View->Desc->Set(UITool::GetAchieveConditionTargetDecs(*row)[2]);
  View->Points->Set(Format("获得成就点：{}", row->Achievement));
  View->Achieve->SetActive(false);
  Tween::Fade(View->Desc->Object(), 1, 0.5f).From(0);
  co_await Seconds(0.5);
  View->Achieve->SetActive(true);
  Tween::MoveLocalX(View->Achieve, 0, 0.2f).From(-150);
}
