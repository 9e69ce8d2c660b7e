/*
 * Announces newly reached achievements in a panel that slides up, one after the other. Show
 * appends ids to the window's list, mIndex remembers how far it was read, and StartShow moves on
 * at a press of the close button or when the reading time is over. With nothing left to show it
 * closes the window.
 */
#include "events/achievements/AchieveGetUI.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "events/achievements/AchieveUI2.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<AchieveGetUIMono> view;
// The lobby opens it when something is new; it takes what was not told yet.
static const Screens::Is screen("AchieveGetUI", [](int) {
  AchieveGetUI::Show(std::exchange(GameCache::GameUserInfo->lastRoleInfo.showAchieveIds, {}));
});

void AchieveGetUI::Show(const std::vector<int>& ids) {
  Open("achievegetui",
       [ids](AchieveGetUI& window) { window.mIdList.insert(window.mIdList.end(), ids.begin(), ids.end()); },
       {.once = true});
}

void AchieveGetUI::OnStarted() {
  View->mCloseBtn->BindClick([this] { StartShow(); });
  View->mGotoBtn->BindClick([this] {
    Close();
    AchieveUI2::Show();
  });
  StartShow();
}

void AchieveGetUI::StartShow() {
  // Most limits the entries read, unknown ids included: of four ids the fourth isn't shown, even
  // if the first is missing from the table.
  constexpr size_t Most = 3;
  constexpr float Below = -200, Place = -100, Reading = 2.5f;
  // After a press the old timer would still be due and could cut the next achievement short.
  timer.Stop();
  // What it slides over can be pressed meanwhile.
  const Ref<Group> panel = View->mItemObj->GetOrAdd<Group>();
  panel->SetTakesTouches(false);
  const AchieveBase* data = nullptr;
  while (!data && mIndex < std::min(Most, mIdList.size())) data = GameCache::AchieveBaseDatas.Find(mIdList[mIndex++]);
  if (!data) return Close();
  View->mAchieveNameText->Set(Format("你达成了<color=#FDE663FF>{}</color>成就", data->Name));
  View->mAchieveIcon->SetSprite(UIService::GetUISprite(ArtUrl(data->Icon)));
  Tween::MoveLocalY(View->mItemObj, Place, 0.5f).From(Below).Then([panel] { panel->SetTakesTouches(true); });
  timer = After(Reading, [this] { StartShow(); });
}
