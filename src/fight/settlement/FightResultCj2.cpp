/*
 * Show opens the page with the ids and the step that comes after it; FightResultCj::Show first
 * reads the ids from a server's message. ShowAchieve then starts SetAchieve for one id after the
 * other and reveals the Sure button at the end. LoadItem puts lines below each other, and for this
 * it shares UIList and itemHeigt with SetAchieve, which resets both for each achievement it finds.
 */
#include "fight/settlement/FightResultCj2.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "engine/net/game_object.h"
#include "engine/scene/tween.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<FightResultCjMono> registered;
static constexpr int Gold = 1, Diamonds = 2;

void FightResultCj2::Show(std::vector<int> achievements, std::function<void()> next) {
  // No window is opened in this case, and next itself may be empty.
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
    // callBack belongs to this page, so it runs before Close.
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
    // SetAchieve runs alongside and isn't awaited, so each id has 3 seconds from its start. With
    // three ids the button comes after 0.5 + 3 * 3 = 9.5 seconds.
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
  View->LVBg->SetActive(true);
  // The list is emptied before its lines are destroyed, so it keeps none that are gone.
  for (const Ref<UIWrapper>& line : std::exchange(UIList, {})) line->Object().DestroyNow();
  // The first line goes to 80, the next ones to 40, 0 and so on.
  itemHeigt = 80;
  Tween::Fade(View->Desc->Object(), 1, 0.5f).From(0);
  co_await Seconds(0.5);
  UIWrapper& line = *LoadItem();
  line["Icon"]->Hide();
  line["Text"]->SetText(Format("获得成就点：{}", row->Achievement));
}

Ref<UIWrapper> FightResultCj2::LoadItem() {
  constexpr float Outside = -150, Apart = 40;
  const Ref<SceneObject> line = SceneObject::Copy(*View->Item, View->Achieve);
  // Each line starts 150 to the left at its final height and slides to x = 0.
  line->SetLocalPosition({Outside, itemHeigt, 0});
  line->SetActive(true);
  Tween::MoveLocalX(line, 0, 0.2f);
  itemHeigt -= Apart;
  return UIList.emplace_back(line->GetOrAdd<UIWrapper>());
}

bool FightResultCj2::CreateIconItem(const Item& it, int iValue, int iParam) {
  const auto type = static_cast<TbItemType>(it.Type);
  const bool isMoney = type == TbItemType::货币 && (it.ID == Gold || it.ID == Diamonds);
  // This check comes before LoadItem, so a refused item leaves neither a line nor a gap.
  if (!isMoney && (type != TbItemType::装备 || !ItemFacts::Exists(iParam))) return false;
  UIWrapper& line = *LoadItem();
  // Money has its icon by the item's own ID, something to wear by iParam.
  line["Icon"]->SetSprite(ItemFacts::Icon(isMoney ? it.ID : iParam));
  line["Text"]->SetText(Format("获得      {}", iValue));
  return true;
}

void FightResultCj2::ChangeEffect() {
  EffectRecoveryManager::ShowOn(View->LVBg, EffectRecoveryManager::GetEffectObject("LevelUp"));
}
