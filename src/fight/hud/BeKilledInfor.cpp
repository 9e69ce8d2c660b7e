#include "fight/hud/BeKilledInfor.h"

#include "core/GameCache.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "modes/MonstersManager.h"
#include "net/ServerAPI.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

static const RegisterComponent<BeKilledInfoMono> view;

namespace {

struct Cause {
  std::string icon, words;  // no words: nothing is known
};

struct Hazard {
  int id;
  const char* words;
  int report;  // what the server hears; 0: nothing
};
constexpr int Water = -1;
constexpr Hazard Hazards[] = {{Water, "落入水中", 2}, {-2, "火车撞死", 4}, {-3, "轰炸炸死", 0}};

std::string IconOf(int art) {
  const ArtResource* const row = GameCache::ArtResource.Find(art);
  return row ? row->Url : std::string();
}

Cause CauseOf(int id, int attacker) {
  for (const Hazard& hazard : Hazards)
    if (hazard.id == id) {
      constexpr float Deep = -6;  // metres; all water lies higher
      if (hazard.report) ServerAPI::FightOp(hazard.report, 1, "", "", 0, 0, "");
      return {{}, hazard.id == Water && GameCache::MainPlayer()->Position().y < Deep ? "从高空坠落" : hazard.words};
    }
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  if (style == FightStyle::闯关 || style == FightStyle::自制地图单人关卡) {
    const Ref<MonsterCtrl> monster = MonstersManager::Find(attacker);
    return {monster ? IconOf(monster->Data.IconID) : "", "被怪物击中"};
  }
  const auto hitBy = [](int icon, const std::string& name) { return Cause{IconOf(icon), Format("被{}击中", name)}; };
  if (const Skill* const skill = GameCache::BaseSkills.Find(id)) return hitBy(skill->SkillIcon, skill->Name);
  if (const Buff* const buff = GameCache::buffs.Find(id)) return hitBy(buff->ItemIcon, buff->BuffName);
  return {};
}

std::shared_ptr<Sprite> PictureOf(const Item& weapon) { return UIService::GetUISprite(IconOf(weapon.Icon)); }

}  // namespace

void BeKilledInfor::Show(int skillOrHazard, int attacker) {
  Hide();
  Cause cause = CauseOf(skillOrHazard, attacker);
  if (cause.words.empty()) return;
  Open("bekilledinfor",
       [cause = std::move(cause), attacker](BeKilledInfor& panel) {
         panel.IconName = cause.icon;
         panel.InfoStr = cause.words;
         panel.attacker = attacker;
       },
       {.fill = false});
}

void BeKilledInfor::Hide() {
  if (Instance) Instance->Close();
}

void BeKilledInfor::OnStarted() {
  constexpr float Shown = 10;
  if (!GameCache::MainPlayer()->PlayerInfo->Hp->IsDie()) return Close();  // it took so long to load that he is back
  ShowCause();
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) Run(showRandowWeapon());
  Object().Destroy(Shown);
}

void BeKilledInfor::ShowCause() {
  const RoomInfo::Seat killer = GameCache::RoomInfo->GetRoomUser(attacker, true);
  const Ref<PlayerControllerManager> fighter = killer ? GameCache::GetPlayerPCM(attacker) : nullptr;
  View->Image_KillInfoColor->SetColour(fighter ? fighter->PlayerInfo->SelfTrueColor()
                                               : GameCache::MainPlayer()->PlayerInfo->EnemyTrueColor());
  View->Killer->SetShow(static_cast<bool>(fighter));
  if (fighter) RTTManager::ShowHead(View->Killer, CharacterLook::Of(*killer).In(fighter->PlayerInfo->SelfTrueColor()));
  // Without a name the cause has the large letters.
  View->KillerName->SetText(fighter ? Plain(killer->name) : InfoStr);
  View->KillInfoInfor->SetText(fighter ? InfoStr : "");
  if (!fighter) View->KillerName->Object().GetRect()->SetAnchoredPosition({6, 0});  // alone it stands in the middle
  View->KillInfoWeapon->SetShow(!IconName.empty());
  if (!IconName.empty()) View->KillInfoWeapon->SetSprite(UIService::GetUISprite(IconName));
}

// The reels slow down, and stop two seconds before he is back, on what he will carry.
Routine BeKilledInfor::showRandowWeapon() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  co_await Seconds(1);
  View->KillInfo->SetActive(false);
  View->Rweapon->SetActive(true);
  Spin();
  for (const Ref<SceneObject>& shown : View->RockerImg) {
    for (const Ref<SceneObject>& lever : View->RockerImg) lever->SetActive(lever == shown);
    co_await Seconds(0.1);
  }
  for (double pause = 0.05; own && own->PlayerInfo->fTime > 2; pause += own->PlayerInfo->fTime <= 4 ? 0.02 : 0) {
    Spin();
    co_await Seconds(pause);
  }
  const Item* const won = Item::GetItemByID(GameCache::RoomInfo->GetSelfInfo()->UserEquips.WeaponID);
  if (!won) co_return;
  for (const Ref<UIWrapper>& reel : View->RweaponIcon) reel->SetShow(reel == View->RweaponIcon[1]);
  View->RweaponIcon[1]->SetSprite(PictureOf(*won));
  View->RweaponName->SetText(won->Name);
}

void BeKilledInfor::Spin() {
  std::vector<const Item*> weapons;
  for (const Item& item : GameCache::Items)
    if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器 && item.DTSlv == 0) weapons.push_back(&item);
  if (weapons.empty()) return;
  for (const Ref<UIWrapper>& reel : View->RweaponIcon)
    reel->SetSprite(PictureOf(*weapons[static_cast<size_t>(Random::Range(0, static_cast<int>(weapons.size())))]));
}
