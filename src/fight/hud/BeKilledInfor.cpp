/*
 * Works out what beat the player and shows it until he returns. SetInfo stores words and picture
 * in statics, Show opens the window if there are words, and OnStarted fills it once it has loaded,
 * so SetInfo has to come first. With random weapons a routine then spins three reels, and ends on
 * the weapon that the room already holds for him.
 */
#include "fight/hud/BeKilledInfor.h"

#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/SkillServers.h"
#include "net/ServerAPI.h"
#include "ui/UIService.h"

static const RegisterComponent<BeKilledInfoMono> view;

namespace {

struct Hazard {
  SpeSkillId id;
  const char* words;
  int report;  // what the server hears; 0: nothing
};
// The last hazard, the bombardment, has report 0, so it is shown but not sent to the server.
constexpr Hazard Hazards[] = {
    {SpeSkillId::落水, "落入水中", 2}, {SpeSkillId::撞火车, "火车撞死", 4}, {SpeSkillId::轰炸, "轰炸炸死", 0}};

std::string IconOf(int art) {
  const ArtResource* const row = GameCache::ArtResource.Find(art);
  // An unknown art id gives an empty name, and OnStarted then hides the picture.
  return row ? row->Url : std::string();
}

std::shared_ptr<Sprite> PictureOf(const Item& weapon) { return UIService::GetUISprite(IconOf(weapon.Icon)); }

}  // namespace

void BeKilledInfor::SetInfo(int skillID, int attackID) {
  // Cleared first: an id that nothing below knows leaves no words, and Show opens no window with
  // those of an earlier death.
  IconName = InfoStr = {};
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  // In these two modes any id from 0 up is put down to a monster, and attackID says which one.
  // Negative ids, such as -1 for water, still go on to the hazards.
  isMonsterKill = skillID >= 0 && (style == FightStyle::闯关 || style == FightStyle::自制地图单人关卡);
  if (isMonsterKill) {
    const Ref<MonsterCtrl> monster = MonstersManager::Find(attackID);
    if (monster) IconName = IconOf(monster->Data.IconID);
    // Set even if the monster is no longer found; then just the picture is missing.
    InfoStr = "被怪物击中";
    return;
  }
  for (const Hazard& hazard : Hazards) {
    if (hazard.id != static_cast<SpeSkillId>(skillID)) continue;
    InfoStr = hazard.words;
    if (hazard.report) ServerAPI::FightOp(hazard.report, 1, "", "", 0, 0, "");
  }
  const auto hitBy = [](int icon, const std::string& name) {
    IconName = IconOf(icon);
    InfoStr = Format("被{}击中", name);
  };
  // Skills go before buffs, so an id found in both tables is named as a skill.
  if (const Skill* const skill = SkillServers::GetSkillByID(skillID))
    hitBy(skill->SkillIcon, skill->Name);
  else if (const Buff* const buff = GameCache::buffs.Find(skillID))
    hitBy(buff->ItemIcon, buff->BuffName);
}

void BeKilledInfor::Show() {
  // Closes a window that is still open from the last time, even when there is nothing new to tell.
  HideWindow();
  if (!InfoStr.empty()) Open("bekilledinfor", {}, {.fill = false});
}

void BeKilledInfor::HideWindow() {
  if (Instance) Instance->Close();
}

void BeKilledInfor::OnStarted() {
  constexpr float Shown = 10;
  constexpr Vec2 Monster{130, 92};
  const PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
  if (!own.Hp->IsDie()) return Close();  // it took so long to load that he is back
  View->Image_KillInfoColor->SetColour(own.EnemyTrueColor());
  View->KillInfoWeapon->SetShow(!IconName.empty());
  if (!IconName.empty()) View->KillInfoWeapon->SetSprite(UIService::GetUISprite(IconName));
  // Monster pictures get a size of their own; for the others the layout's size stays.
  if (isMonsterKill) View->KillInfoWeapon->Object().GetRect()->SetSizeDelta(Monster);
  View->KillInfoInfor->SetText(InfoStr);
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) Run(showRandowWeapon());
  Object().Destroy(Shown);
}

// The reels slow down, and stop two seconds before he is back, on what he will carry.
Routine BeKilledInfor::showRandowWeapon() {
  // Held as a Ref over the waits and tested in each round, as the fighter may vanish while the
  // routine sleeps.
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  co_await Seconds(1);
  View->KillInfo->SetActive(false);
  View->Rweapon->SetActive(true);
  Spin();
  for (const Ref<SceneObject>& shown : View->RockerImg) {
    // Shows one picture of the lever at a time, 0.1 seconds each, and the last one stays.
    for (const Ref<SceneObject>& lever : View->RockerImg) lever->SetActive(lever == shown);
    co_await Seconds(0.1);
  }
  // Spins every 0.05 seconds while more than 4 are left on fTime. From then on each round adds
  // 0.02, as in 0.07, 0.09, 0.11, until fTime is down to 2.
  for (double pause = 0.05; own && own->PlayerInfo->fTime > 2; pause += own->PlayerInfo->fTime <= 4 ? 0.02 : 0) {
    Spin();
    co_await Seconds(pause);
  }
  // The prize comes from the room's record and not from the reels, which are for show. If it is
  // not found, they stay as they last fell.
  const Item* const won = Item::GetItemByID(GameCache::RoomInfo->GetSelfInfo()->UserEquips.WeaponID);
  if (!won) co_return;
  const std::shared_ptr<Sprite> still = View->RweaponIcon[3]->Get<Image>()->sprite;
  // The middle reel gets the weapon, the outer two the picture of the fourth icon.
  for (size_t reel = 0; reel < 3; ++reel) View->RweaponIcon[reel]->SetSprite(reel == 1 ? PictureOf(*won) : still);
  View->RweaponName->SetText(won->Name);
}

void BeKilledInfor::Spin() {
  std::vector<const Item*> weapons;
  for (const Item& item : GameCache::Items)
    if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器 && item.DTSlv == 0) weapons.push_back(&item);
  // An empty list has no index to draw.
  if (weapons.empty()) return;
  // Each reel draws on its own, so the same weapon can turn up twice.
  for (size_t reel = 0; reel < 3; ++reel)
    View->RweaponIcon[reel]->SetSprite(
        PictureOf(*weapons[static_cast<size_t>(Random::Range(0, static_cast<int>(weapons.size())))]));
}
