/*
 * Shows talents in rows by the role level they belong to, with the details of the chosen one and a
 * button to raise it. UpdateGrade redraws the window from the cache; opening, a click on a talent,
 * changes of role, currency or configuration and the reply to a raise lead there. Between redraws
 * the window itself remembers just the ID of the chosen talent.
 */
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
  GameDelegateMgr::RegRoleInfoChange(*this, [this] { UpdateGrade(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { UpdateGrade(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { UpdateGrade(); });
  UpdateGrade();
}

void InnateUI::UpdateGrade() {
  View->Value->Set(std::to_string(GameCache::GameUserInfo->roleSocial->InnatePoint));
  // Collects each level once, in the order in which the table first names it, which is also the
  // order of the rows.
  std::vector<int> levels;
  for (const Innate& talent : GameCache::Innate) {
    if (std::ranges::find(levels, talent.Level) == levels.end()) levels.push_back(talent.Level);
    // Zero means that nothing is chosen yet, so the first talent of the table is taken; later
    // redraws keep the choice.
    if (!chosen) chosen = talent.ID;
  }
  for (size_t i = 0; i < levels.size(); ++i) {
    // Row 0 is the model for the others. It is already filled when it is copied, but
    // UpdateListItem then sets or hides each cell of the copy.
    if (i == View->Content->ChildCount()) SceneObject::Copy(*View->Content->Child(0), View->Content);
    const InnateRowMono& row = *View->Content->Child(i)->Get<InnateRowMono>();
    // Hidden first; UpdateListItem turns it on again as soon as one talent of the row is not known
    // yet.
    row.OpenMsg->Object().SetActive(false);
    for (int cell = 1; cell <= static_cast<int>(row.Items.size()); ++cell) UpdateListItem(row, levels[i], cell);
  }
  if (const Innate* const talent = GameCache::Innate.Find(chosen)) UpdateInfo(*talent);
}

void InnateUI::UpdateListItem(const InnateRowMono& row, int level, int i) {
  const InnateItemMono& cell = *row.Items[static_cast<size_t>(i - 1)];
  // Only talents of this level count i down, because && skips the decrement for the others: with i
  // = 2 the first match makes it 1, the second makes it 0 and is found.
  const auto found =
      std::ranges::find_if(GameCache::Innate, [&](const Innate& talent) { return talent.Level == level && --i == 0; });
  cell.Object().SetActive(found != GameCache::Innate.end());
  if (found == GameCache::Innate.end()) return;
  const Innate& talent = *found;
  const auto known = CharacterService::GetCharacterInnateByInnateID(talent.ID);
  if (!known) row.OpenMsg->Object().SetActive(true);
  row.OpenMsg->Set(Format("等级{}解锁这些天赋", level));
  cell.Name->Set(talent.Name);
  cell.level->Set(known ? Format("{}/10", known->Level) : "");
  cell.Icon->SetSprite(UIService::GetUISprite(ArtUrl(talent.Icon)));
  cell.Icon->SetAlpha(known ? 1 : 0.45f);
  cell.Select->SetActive(talent.ID == chosen);
  cell.UIItem().BindClick([this, id = talent.ID] {
    chosen = id;
    UpdateGrade();
  });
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
  // The price of a raise stands in the row of the current level: going from 3 to 4 costs what row
  // 3 says. Without a row for the current level both prices read 0.
  const int points = now ? now->NeedEnergy : 0, gold = now ? now->NeedMoney : 0;
  View->NeedInnate->Set(price(points, money.InnatePoint));
  View->NeedMoney->Set(price(gold, money.copper));
  View->UpGradeText->Set(known ? "提 升" : "未解锁");
  // Without a row for the next level there is nothing to raise to. Owning exactly the price is
  // enough, as in the colours above.
  View->UpGrade->SetButtonEnable(known && next && money.InnatePoint >= points && money.copper >= gold);
}

void InnateUI::Raise() {
  const auto known = CharacterService::GetCharacterInnateByInnateID(chosen);
  if (!known) return;
  View->UpGrade->SetButtonEnable(false);
  // The request names the character's own record of the talent, not the talent's ID in the table.
  FightLinkUtil::Send("InnateUpGrade", Json::Of({{"ciid", known->ID}}),
                      {*this, [this](const Reply& reply) {
                         // Runs after a failure too, since UpdateInfo is what sets the button's
                         // state again after it was disabled above.
                         UpdateGrade();
                         if (reply)
                           EffectRecoveryManager::ShowOn(View->Icon->Object(),
                                                         EffectRecoveryManager::GetEffectObject("LevelUp"));
                       }});
}
