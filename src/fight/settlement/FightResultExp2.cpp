/*
 * The page compares the figures in FightResult12::Before with the present roleInfo, and takes the
 * gain and the rewards from the settlement. ShowExpAndStep runs the bar within the level or leaves
 * it to LevelUp, which runs it in two parts. Before must therefore still hold the old figures
 * while the page is open. Back leads on through callBack after the animations have had their time.
 */
#include "fight/settlement/FightResultExp2.h"

#include "core/Debuger.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "fight/settlement/AdditionShowUI.h"
#include "fight/settlement/CountingBar.h"
#include "fight/settlement/FightResult12.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemFacts.h"
#include "ui/ShowItemBaseMono.h"

static const RegisterComponent<FightResultExpMono> registered;

void FightResultExp2::Show(const Json& settlement, std::function<void()> next) {
  Open("fightresultexp", [=](FightResultExp2& page) {
    page._content = settlement;
    page.callBack = next;
  });
}

void FightResultExp2::OnStarted() {
  constexpr double UntilReady = 4;
  ShowExpAndStep();
  ShowNext();
  GetReward();
  GetAddition();
  View->Back->SetButtonEnable(false);
  // The longest way takes 1 second for the gain to fade in, 1.9 to fill the bar and 1 for the
  // rest, 3.9 in all. The button is bound after that.
  After(UntilReady, [this] {
    View->Back->SetButtonEnable(true);
    View->Back->BindClick([this] {
      if (callBack) callBack();
      Close();
    });
  });
}

// Over more than one level the figures don't tell the gain: the settlement does.
void FightResultExp2::ShowExpAndStep() {
  const LastRoleInfo& last = FightResult12::Before;
  const RoleInfo& now = *GameCache::GameUserInfo->roleInfo;
  // The end is counted on the old level's scale. From 80 of 100 to 30 in the next level it is 30 +
  // 100 = 130, so the gain is 50 and LevelUp gets 130 - 100 = 30.
  const int end = now.exp + (now.level == last.lastlevel ? 0 : last.lastupExp);
  View->Grade->Set(std::to_string(last.lastlevel));
  // The difference stands in when the settlement has no gexp.
  View->Gain->Set(Format(" + {}", _content["gexp"].Int(end - last.lastexp)));
  View->Bar->Set(last.lastexp, last.lastupExp);
  Tween::Fade(View->Gain->Object(), 1, 1).From(0).Ease(OutBack).Then([this, end, limit = last.lastupExp] {
    View->Gleam->SetActive(true);
    // Reaching the limit exactly is a new level too, with 0 carried over.
    end < limit ? View->Bar->RunTo(end, 2, 1) : LevelUp(end - limit);
  });
}

// What the next level is good for.
void FightResultExp2::ShowNext() {
  const RoleInfo& now = *GameCache::GameUserInfo->roleInfo;
  std::vector<std::string> opened;
  // At level 5 this collects what opens at 6, not what is open already.
  for (const FunctionOpenData& function : GameCache::functionOpenDataList)
    if (function.IsInThisVersion && function.OpenLevel == now.level + 1) opened.push_back(function.Name);
  // With 30 of 150 at level 5 it says that 120 more lead to level 6.
  std::string text = Format("再得{}经验升到{}级", now.upExp - now.exp, now.level + 1);
  if (!opened.empty()) text += Format("，开启{}", Join(opened, "、"));
  View->Next->Set(text);
}

// The bar fills up, and begins anew for the next level.
void FightResultExp2::LevelUp(int carried) {
  constexpr float ToTheEnd = 1.9f;
  AudioManager::PlayAudio(AudioName::角色升级);
  // Number and bar get the same time, so that both have arrived when the second part begins.
  View->Bar->RunTo(FightResult12::Before.lastupExp, ToTheEnd, ToTheEnd, [this, carried] {
    const RoleInfo& now = *GameCache::GameUserInfo->roleInfo;
    EffectRecoveryManager::ShowOn(View->LVBg, EffectRecoveryManager::GetEffectObject("LevelUp"));
    View->Grade->Set(std::to_string(now.level));
    // Set has to come before RunTo, as it brings the new limit: 30 carried over then fills a fifth
    // of 150.
    View->Bar->Set(0, now.upExp);
    View->Bar->RunTo(carried, 0.9f, 1);
  });
}

// "id,amount;...": days for what is worn, 0 for ever; pieces of everything else.
void FightResultExp2::GetReward() {
  // Counts the places filled, not the entries read, so a skipped entry leaves no gap.
  size_t row = 0;
  const std::string rewards = _content["rewards"].String();
  // In "12,3;20,0", if 12 is not worn and 20 is, the first shows X3 and the second 永久.
  for (const std::string_view entry : Split(rewards, ";")) {
    const auto parts = Split(entry, ",");
    const Item* const item = GameCache::Items.Find(ToInt(parts[0]));
    if (parts.size() < 2 || !item) {
      // An empty entry, as after a final semicolon, is passed over without a log line.
      if (!entry.empty()) Debuger::LogError("奖励有误：{}", entry);
      continue;
    }
    const auto icon = ItemFacts::Icon(item->ID);
    if (!icon) {
      Debuger::LogError("找不到资源：{}", item->Icon);
      continue;
    }
    // Rewards beyond the places on the page are not shown.
    if (row == View->Items.size()) break;
    UIWrapper& shown = *View->Items[row++];
    shown["Icon"]->SetSprite(icon);
    const bool worn = item->Type == static_cast<int>(TbItemType::装备);
    shown["Time/Text1"]->SetText(!worn                 ? Format("X{}", parts[1])
                                 : ToInt(parts[1]) < 1 ? "永久"
                                                       : Format("{}天", parts[1]));
    shown.Show();
  }
  // Needs at least one place in Items, even when there are no rewards.
  FitRow(*View->Items[0]->Object().Parent(), row);
}
