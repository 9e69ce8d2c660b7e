/*
 * Offers the season box and fetches what is in it. Held reads the player's role config and finds
 * the matching reward row; both Waits and OnStarted rely on it, so the window closes itself when
 * nothing is left. A click plays the effect, then asks the server, and the opened box appears
 * after a good reply.
 */
#include "lobby/ZJBoxOpenUI.h"

#include "core/Debuger.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UIService.h"

static const RegisterComponent<ZJBoxOpenMono> registered;

namespace {

constexpr int RankSeason = 2;  // of ActivityTime

struct SeasonBox {
  int season = 0, step = 0;
  const Reward* reward = nullptr;  // null: none is left
};

// "season,step,claimed"
SeasonBox Held() {
  constexpr int Boxes = 9;
  const std::string text = GameCache::GameUserInfo->roleConfig["rankSeas"].String();
  const auto parts = Split(text, ",");
  // A text of "3,5,0" means season 3, step 5, not yet claimed. A third part other than 0, or fewer
  // than three parts, gives an empty box.
  if (parts.size() < 3 || ToInt(parts[2]) != 0) return {};
  SeasonBox box{ToInt(parts[0]), ToInt(parts[1])};
  // A step without a reward row leaves the pointer null, which counts as no box. The pointer leads
  // into GameCache's table and isn't owned here.
  if (const auto* const rows = GameCache::Reward.Find(Boxes))
    for (const Reward& row : *rows)
      if (ToInt(row.Condition) == box.step) box.reward = &row;
  return box;
}

}  // namespace

bool ZJBoxOpenUI::Waits() { return Held().reward != nullptr; }
void ZJBoxOpenUI::Show() { Open("zjboxopen", {}, {.once = true}); }

void ZJBoxOpenUI::OnStarted() {
  const SeasonBox box = Held();
  if (!box.reward) return Close();
  const auto season = std::ranges::find_if(
      GameCache::actTimes, [&](const ActivityTime& time) { return time.Type == RankSeason && time.Num == box.season; });
  // A season missing from the times is named by its number, so season 3 becomes 第3赛季.
  const std::string name = season == GameCache::actTimes.end() ? Format("第{}赛季", box.season) : season->Name;
  View->ZJBoxOpen_BoxName->Set(name + UIService::GetStep(box.step) + "阶宝箱");
  // The id is captured by value, so the click doesn't depend on the reward row still being there.
  View->ZJBoxOpen_BoxBtn->BindClick([this, reward = box.reward->ID] { OpenBox(reward); });
  View->ZJBoxOpen_OpenBoxClose->BindClick([this] { Close(); });
  Tween::Scale(View->hasBoxEff, 1.15f, 0.8f).Loops(-1, Loop::BackAndForth);
}

// It stays closed until the server has given what is in it.
void ZJBoxOpenUI::OpenBox(int reward) {
  constexpr int SeasonReward = 17;
  constexpr double Burst = 0.5;
  using Effects = EffectRecoveryManager;
  Effects::ShowOn(View->ZJBoxOpen_Box->Object(), Effects::GetEffectObject("Order_battle_Box_open"));
  // The request waits half a second to let the effect play first.
  After(Burst, [this, reward] {
    ServerAPI::RewardOP(SeasonReward, reward, {*this, [this](const Reply& reply) {
                                                 // After a failed reply the closed box and its button
                                                 // stay, so the player can try again.
                                                 if (!reply) return;
                                                 Debuger::Log("赛季奖励领取成功");
                                                 View->ZJBoxOpen_Box->Hide();
                                                 View->ZJBoxOpen_OpenBox->Show();
                                                 View->ZJBoxOpen_BoxBtn->Hide();
                                               }});
  });
}
