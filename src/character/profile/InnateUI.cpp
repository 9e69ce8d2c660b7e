#include "character/profile/InnateUI.h"

#include "data/ArtResource.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<InnateItemMono> item;
const RegisterComponent<InnateRowMono> row;
const RegisterComponent<InnateUIMono> view;
const Screens::Is screen("InnateUI", [](int) { InnateUI::Show(); });

std::string Bonus(const InnateLevel* level) {
  return Format("+（{}）%", level ? FloatText(CharacterService::Percent(*level)) : "--");
}

}  // namespace

void InnateUI::Show() { Open("innate", {}, {.once = true}); }

void InnateUI::OnStarted() {
  AudioManager::ChangeMusic(AudioName::背包);
  OpenByScale();
  View->CloseBtn->BindClick([this] { CloseByScale([this] { Close(); }); });
  View->UpGrade->BindClick([this] { Raise(); });
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Refresh(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { Refresh(); });
  Refresh();
}

void InnateUI::Refresh() {
  View->Value->Set(std::to_string(GameCache::GameUserInfo->roleSocial->InnatePoint));
  std::vector<int> levels;
  for (const Innate& talent : GameCache::Innate) {
    if (std::ranges::find(levels, talent.Level) == levels.end()) levels.push_back(talent.Level);
    if (!chosen) chosen = talent.ID;
  }
  for (size_t i = 0; i < levels.size(); ++i) {
    if (i == View->Content->ChildCount()) SceneObject::Copy(*View->Content->Child(0), View->Content);
    FillRow(*View->Content->Child(i)->Get<InnateRowMono>(), levels[i]);
  }
  if (const Innate* const talent = GameCache::Innate.Find(chosen)) UpdateInfo(*talent);
}

void InnateUI::FillRow(const InnateRowMono& row, int level) {
  std::vector<const Innate*> talents;
  for (const Innate& talent : GameCache::Innate)
    if (talent.Level == level) talents.push_back(&talent);
  const auto isLocked = [](const Innate* talent) {
    return !CharacterService::GetCharacterInnateByInnateID(talent->ID);
  };
  row.OpenMsg->Object().SetActive(std::ranges::any_of(talents, isLocked));
  row.OpenMsg->Set(Format("等级{}解锁这些天赋", level));
  for (size_t i = 0; i < row.Items.size(); ++i) {
    const InnateItemMono& cell = *row.Items[i];
    cell.Object().SetActive(i < talents.size());
    if (i >= talents.size()) continue;
    const Innate& talent = *talents[i];
    const auto known = CharacterService::GetCharacterInnateByInnateID(talent.ID);
    cell.Name->Set(talent.Name);
    cell.level->Set(known ? Format("{}/10", known->Level) : "");
    cell.Icon->SetSprite(UIService::GetUISprite(ArtUrl(talent.Icon)));
    cell.Icon->SetAlpha(known ? 1 : 0.45f);
    cell.Select->SetActive(talent.ID == chosen);
    cell.UIItem().BindClick([this, id = talent.ID] {
      chosen = id;
      Refresh();
    });
  }
}

void InnateUI::UpdateInfo(const Innate& talent) {
  const auto known = CharacterService::GetCharacterInnateByInnateID(talent.ID);
  const int level = known ? known->Level : 0;
  const InnateLevel* const now = CharacterService::GetInnateLevel(talent.ID, level);
  const InnateLevel* const next = CharacterService::GetInnateLevel(talent.ID, level + 1);
  const RoleSocial& money = *GameCache::GameUserInfo->roleSocial;
  View->ProName->Set(talent.Name);
  View->Level->Set(Format("LV  {}", level));
  View->Msg->Set(talent.Desc);
  View->Icon->SetSprite(UIService::GetUISprite(ArtUrl(talent.Icon)));
  View->CurLevel->Set(Bonus(now));
  View->NextLevel->Set(Bonus(next));
  const auto price = [](int needed, int owned) {
    return Format("<color={}>{}</color>", owned < needed ? "#ff0000" : "#ffeb04", needed);
  };
  const int points = next ? now->NeedEnergy : 0, gold = next ? now->NeedMoney : 0;
  View->NeedInnate->Set(price(points, money.InnatePoint));
  View->NeedMoney->Set(price(gold, money.copper));
  View->UpGradeText->Set(known ? "提 升" : "未解锁");
  View->UpGrade->SetButtonEnable(known && next && money.InnatePoint >= points && money.copper >= gold);
}

void InnateUI::Raise() {
  View->UpGrade->SetButtonEnable(false);
  FightLinkUtil::Send("InnateUpGrade", Json::Of({{"ciid", chosen}}),
                      {*this, [this](const Reply& reply) {
                         Refresh();
                         if (reply)
                           EffectRecoveryManager::ShowOn(View->Icon->Object(),
                                                         EffectRecoveryManager::GetEffectObject("LevelUp"));
                       }});
}
