/*
 * Plays the change of rank after a battle as a bar that runs from the old experience to the new.
 * The old values come from FightResult12::Before and the new ones from the role info, so both must
 * be up to date before the page starts. A change of step takes two runs, the second started by the
 * end of the first.
 */
#include "fight/settlement/RightFightResultExp2.h"

#include "data/GameCache.h"
#include "data/RankRows.h"
#include "data/Role.h"
#include "fight/settlement/CountingBar.h"
#include "fight/settlement/FightResult12.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UIService.h"

static const RegisterComponent<RankResultExpMono> registered;

void RightFightResultExp2::Show(std::function<void()> next) {
  Open("rankfightresultexp", [=](RightFightResultExp2& page) { page.callBack = next; });
}

void RightFightResultExp2::OnStarted() {
  View->Back->BindClick([this] {
    // Looked up at the press, and it may be empty; then the page just closes.
    if (callBack) callBack();
    Close();
  });
  ShowExpAndStep();
}

void RightFightResultExp2::ShowStep(int step) {
  View->Name->Set(step ? UIService::GetStep(step) + "阶" : std::string("还没有战阶"));
  View->Step->SetShow(step != 0);
  if (step) View->Step->SetSprite(UIService::GetUISprite(UIService::GetStepSpriteName(step)));
}

void RightFightResultExp2::ShowNewStep() {
  ShowStep(GameCache::GameUserInfo->roleInfo->step);
  EffectRecoveryManager::ShowOn(View->Step->Object(), EffectRecoveryManager::GetEffectObject("Order_battle_Box_open"));
}

// The bar runs to its end, and shows the new step from there: from its beginning after a rise, from its top after a
// drop.
void RightFightResultExp2::ShowExpAndStep() {
  constexpr float ToTheEnd = 1.9f;
  const LastRoleInfo& last = FightResult12::Before;
  const RoleInfo& now = *GameCache::GameUserInfo->roleInfo;
  const int points = RankPlace{now.step, now.stepExp}.PointsFrom({last.laststep, last.laststepExp});
  View->Points->Set(Format("{}{}", std::string_view(points < 0 ? "" : "+"), points));
  View->Points->SetColour(points < 0 ? Colour::Bytes(255, 143, 143, 255) : Colour::Bytes(255, 213, 74, 255));
  // A single win or loss is no series. A stepScore of 3 reads 3连胜, and -2 reads 2连败.
  View->Series->Set(std::abs(now.stepScore) < 2
                        ? std::string()
                        : Format("{}连{}", std::abs(now.stepScore), std::string_view(now.stepScore > 0 ? "胜" : "败")));
  // Without a step there are no points to show, so both texts are replaced by what the first win
  // brings.
  if (now.step == 0) {
    View->Points->Set("");
    View->Series->Set("赢一场就能得到" + UIService::GetStep(1) + "阶");
  }
  CountingBar& bar = *View->Bar;
  bar.Set(last.laststepExp, last.laststepUpExp);
  ShowStep(last.laststep);
  const bool drops = now.step<last.laststep, rises = now.step> last.laststep;
  // Within the same step one run is enough, unless the experience has reached the old limit.
  if (!drops && !rises && now.stepExp < last.laststepUpExp) return bar.RunTo(now.stepExp, 2, 1);

  AudioManager::PlayAudio(drops ? AudioName::战阶下滑 : AudioName::角色升级);
  // After a drop the new step shows at once, after a rise when the bar is full.
  if (drops) ShowNewStep();
  bar.RunTo(drops ? 0 : last.laststepUpExp, ToTheEnd, ToTheEnd, [this, drops, rises] {
    // This runs after the function has returned, so it reads the role again instead of using its
    // locals.
    const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
    ShowNewStep();
    View->Bar->Set(drops ? role.stepUpExp : 0, role.stepUpExp);
    // With the step unchanged, experience past the limit counts on from zero: 120 of 100 fills the
    // bar, then runs to 20.
    View->Bar->RunTo(drops || rises ? role.stepExp : role.stepExp - role.stepUpExp, 0.9f, 1);
  });
}
