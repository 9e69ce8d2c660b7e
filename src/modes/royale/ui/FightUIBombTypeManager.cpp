/*
 * Lets the player choose among the grenades in his bag and throw one. UpdateBombUIShow groups the
 * bag by item into kinds, and chosen remembers an item number, so the choice survives when the
 * list is rebuilt. Pressing the button readies the grenade skill, dragging passes the aim to the
 * fight's screen, and releasing throws; isPoingDown links press and release, so that a refused
 * press makes the release do nothing.
 */
#include "modes/royale/ui/FightUIBombTypeManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/skills/BaseSkill.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/ItemRow.h"

static const RegisterComponent<FightUIBombTypeManager> registered;
static const RegisterComponent<DTSThrowPress> press;

void DTSThrowPress::OnDrag(const PointerEvent& event) {
  const Vec2 screen(Screen::Width(), Screen::Height());
  // Scales pixels to a screen of 960 by 540, so that aiming feels alike at any resolution: 192
  // pixels across a width of 1920 count as 96 before the sensitivity.
  moved(event.moved * Vec2(960, 540) / screen * Vec2(SelectSensitivity_x, SelectSensitivity_y));
}

void FightUIBombTypeManager::OnStarted() {
  ScrollView->SetActive(false);
  ChangeBombBtn->BindClick([this] { onClickChangeBtn(); });
  BombTypeButton->down.Add(*this, [this] { StartWaitThrow(); });
  BombTypeButton->up.Add(*this, [this] { StartThrow(); });
  BombTypeButton->moved.Add(*this, [](Vec2 way) {
    if (FightBaseUI::BInstance) FightBaseUI::BInstance->TouchMoveForDts(way);
  });
  GameDelegateMgr::RegDTSFightBagChange(*this, [this] { UpdateBombUIShow(); });
  UpdateBombUIShow();
}

// The result points into kinds and is valid only until UpdateBombUIShow clears that list.
const FightUIBombTypeManager::Kind* FightUIBombTypeManager::Chosen() const {
  const auto kind = std::ranges::find(kinds, chosen, &Kind::item);
  return kind == kinds.end() ? nullptr : &*kind;
}

void FightUIBombTypeManager::UpdateBombUIShow() {
  kinds.clear();
  const uint8_t own = DtsItems::OwnSeat();
  for (const DTSItem* thing : DtsItems::HeldBy(own)) {
    if (thing->ItemType1 != static_cast<int>(TbItemSubType1::手雷)) continue;
    // Things of one item share an entry: two of one item and one of another make two kinds, with
    // two and one in things. No kind is ever without a thing.
    const auto known = std::ranges::find(kinds, thing->ItemId, &Kind::item);
    (known == kinds.end() ? kinds.emplace_back(thing->ItemId) : *known).things.push_back(thing->Index);
  }
  // Keeps the choice while any of it is left, then falls back on the first kind, or on -1 with no
  // grenades, which hides the whole control.
  if (!Chosen()) chosen = kinds.empty() ? -1 : kinds[0].item;
  const Kind* const kind = Chosen();
  Root->SetActive(kind != nullptr);
  if (const Item* const item = kind ? Item::GetItemByID(kind->item) : nullptr)
    Shown->Show(*item, static_cast<int>(kind->things.size()));
}

void FightUIBombTypeManager::onClickChangeBtn() {
  ScrollView->SetActive(!ScrollView->ActiveSelf());
  for (size_t i = 0; i < BombItem.size(); ++i) {
    ItemRow& row = *BombItem[i];
    row.Object().SetActive(i < kinds.size());
    if (i >= kinds.size()) continue;
    if (const Item* const item = Item::GetItemByID(kinds[i].item))
      row.Show(*item, static_cast<int>(kinds[i].things.size()));
    // Holds the item and not its position, which may mean another kind once the bag has changed.
    row.BindClick([this, item = kinds[i].item] {
      chosen = item;
      ScrollView->SetActive(false);
      UpdateBombUIShow();
    });
  }
}

// The chosen thing becomes the fighter's grenade.
void FightUIBombTypeManager::StartWaitThrow() {
  constexpr double Pause = 2;
  const Item* const item = Item::GetItemByID(chosen);
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // The two seconds count from the last real throw, not from the last press.
  if (!item || !own || Time::Now() - LastThrowTime < Pause) return;
  isPoingDown = true;
  own->ChangeGrenadeSkill(*item);
  if (own->grenadeSkill) own->grenadeSkill->UserSkill();
  Debuger::LogError("准备扔手雷");
}

// It costs the thing, and nothing else.
void FightUIBombTypeManager::StartThrow() {
  constexpr int Free = 0, Throws = 3;
  // Clears the flag as it reads it, so one press gives at most one throw.
  if (!std::exchange(isPoingDown, false)) return;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  const Kind* const kind = Chosen();
  // The bag may have changed while the button was held; then nothing is thrown and the display
  // catches up.
  if (!own || !own->grenadeSkill || !kind) return UpdateBombUIShow();
  LastThrowTime = Time::Now();
  Skill& row = own->grenadeSkill->Data;
  // The row belongs to the skill, so the cost is lifted just for the start and put back from
  // OriginSkillCostType right after. Without that, the skill would stay free.
  row.CostType = Free;
  own->grenadeSkill->UserSkillStart();
  row.CostType = row.OriginSkillCostType;
  GameDelegateMgr::CallDoOperation(Throws);
  // Any thing of the kind would do; the first one exists because a kind is created together with
  // its first thing.
  DtsItems::Throw(kind->things[0]);
  Debuger::LogError("手雷扔出去");
}
