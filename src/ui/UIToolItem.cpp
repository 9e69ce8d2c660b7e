// What the player owns and can pay.
#include "core/Debuger.h"
#include "data/AttributeKind.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

namespace {

// The index in this table is the position in the array that GetCharacterEquipList returns, so the
// order is part of the result. Positions 1 to 4 must stay in step with `covered` there, and
// position 6 with SuitSlot.
constexpr TbItemSubType1 Slots[] = {TbItemSubType1::武器, TbItemSubType1::头饰, TbItemSubType1::上衣,
                                    TbItemSubType1::鞋子, TbItemSubType1::背饰, TbItemSubType1::足迹,
                                    TbItemSubType1::套装, TbItemSubType1::护甲};
constexpr size_t SuitSlot = 6;

const std::vector<RoleItem>& Belongings() { return GameCache::GameUserInfo->roleItemList; }

}  // namespace

// The same id may stand in several entries, so their numbers are added up; an item not owned gives
// 0.
int UITool::GetItemNumber(int itemId) {
  int number = 0;
  for (const RoleItem& item : Belongings())
    if (item.itemId == itemId) number += item.num;
  return number;
}

bool UITool::GetIsInItemList(int itemId) { return GameCache::GameUserInfo->FindItem(itemId); }

// "12;31:32": one for everybody, one for men and its counterpart for women.
std::vector<int> UITool::GetGradeRewardIds(std::string_view text) {
  std::vector<int> ids;
  for (const std::string_view piece : Split(text, ";")) {
    if (piece.empty()) continue;
    const auto choices = Split(piece, Colons);
    // Sex 1 takes the first choice, others the second when there is one. "12;31:32" gives {12, 31}
    // for sex 1 and {12, 32} otherwise.
    ids.push_back(ToInt(choices[Role::Sex() == 1 ? 0 : choices.size() > 1 ? 1 : 0]));
  }
  return ids;
}

bool UITool::GetItemIsEquip(const Item& item) { return GetItemIsEquip(item.Subtype1); }

// The range test depends on the numeric order of the enum: a subtype put between 头饰 and 背饰 would
// count as dress too.
bool UITool::GetItemIsDressNoSuit(const Item& item) {
  return (item.Subtype1 >= static_cast<int>(TbItemSubType1::头饰) &&
          item.Subtype1 <= static_cast<int>(TbItemSubType1::背饰)) ||
         item.Is(TbItemSubType1::足迹);
}

bool UITool::GetItemIsMoneyType(const Item& item) { return item.ID == 1 || item.ID == 2; }

bool UITool::GetItemIsMapCues(const Item& item) {
  return item.ID >= static_cast<int>(Item_ID::线索天桥通道) && item.ID <= static_cast<int>(Item_ID::线索水上乐园);
}

void UITool::AttributeToShow(const Attribute& attribute, std::string_view attributeType, std::string& name,
                             float& value, float& max) {
  using enum PropertyInfoEnum;
  const AttributeKind* const kind = AttributeKind::Find(ToInt(attributeType));
  const bool counts = kind && kind->kind != 攻击速度 && kind->kind != 加特林攻击力;  // no fighter gets those
  name = kind ? kind->Name() : std::string(attributeType);
  // `kind->value` is a pointer to member that picks the field of `attribute` to read. `counts`
  // already implies that `kind` isn't null. An unknown type shows its raw text with 0 of 0.
  value = counts ? attribute.*kind->value : 0;
  max = kind ? kind->fullBar : 0;
}

bool UITool::CheckCostEnough(int priceId, std::string_view price) {
  const Role& role = *GameCache::GameUserInfo;
  const std::optional<double> cost = ParseFloat(price);
  // A price that can't be read as a number counts as not affordable.
  if (!cost) return false;
  const Item* const currency = Item::GetItemByID(priceId);
  // Ids 1 and 2 are money even without a table entry. Money is looked up in roleSocial, everything
  // else among the role's items.
  if (priceId == 1 || priceId == 2 || (currency && currency->Type == static_cast<int>(TbItemType::货币)))
    return *cost <= role.roleSocial->Amount(priceId);
  const RoleItem* const item = role.FindItem(priceId);
  // An item that isn't owned is never enough, not even at a price of 0.
  return item && *cost <= item->num;
}

std::array<int, 8> UITool::GetCharacterEquipList() {
  return GetCharacterEquipList(GameCache::GameUserInfo->roleInfo->Equipids);
}

std::array<int, 8> UITool::GetCharacterEquipList(std::string_view equipids) {
  std::array<int, 8> worn{};
  for (const std::string_view entry : Split(equipids, ";")) {
    const auto pair = Split(entry, ",");
    const auto slot = std::ranges::find(Slots, static_cast<TbItemSubType1>(ToInt(pair[0])));
    // Entries read "subtype,id". One without an id or with a subtype outside Slots is skipped, and
    // a later entry for the same slot replaces the earlier one.
    if (pair.size() > 1 && slot != std::end(Slots)) worn[static_cast<size_t>(slot - Slots)] = ToInt(pair[1]);
  }
  const Item* const suit = Item::GetItemByID(worn[SuitSlot]);
  const Emboitement* const set = suit ? GameCache::Emboitements.Find(suit->Emboitement) : nullptr;
  if (!set) return worn;
  const int covered[] = {set->Hat, set->Clothes, set->Shoes, set->Bag};
  // A set's pieces go over the single ones, shifted by one because position 0 is the weapon. A set
  // with Hat 501, Clothes 502 and zeros for the rest changes positions 1 and 2 and leaves 3 and 4
  // as worn.
  for (size_t i = 0; i < std::size(covered); ++i)
    if (covered[i]) worn[i + 1] = covered[i];
  return worn;
}

namespace {

// Mind the sense of `off`: 0 means switched on.
struct DayModelEntry {
  int role, off;
};
// Anything but exactly two parts is dropped, such as the empty piece after a closing semicolon.
std::vector<DayModelEntry> ReadDayModels(std::string_view text) {
  std::vector<DayModelEntry> entries;
  for (const std::string_view entry : Split(text, ";"))
    if (const auto pair = Split(entry, ":"); pair.size() == 2) entries.push_back({ToInt(pair[0]), ToInt(pair[1])});
  return entries;
}

}  // namespace

// The first entry of the role decides; without one the answer is false.
bool UITool::GetDayModelIDandIson(std::string_view dayModel) {
  for (const DayModelEntry& entry : ReadDayModels(dayModel))
    if (entry.role == GameCache::GameUserInfo->roleId) return entry.off == 0;
  return false;
}

// Rewrites the whole list: "3:0;5:1" with id 5 switched on becomes "3:0;5:0;". A role not yet
// listed goes to the end.
std::string UITool::SetDayModelIDandIson(std::string_view oldDayModel, int id, bool ison) {
  std::vector<DayModelEntry> entries = ReadDayModels(oldDayModel);
  auto own = std::ranges::find(entries, id, &DayModelEntry::role);
  // Inserting may move the vector's storage, so `own` has to be taken anew from the result.
  if (own == entries.end()) own = entries.insert(own, {id, 0});
  own->off = !ison;
  std::string text;
  for (const DayModelEntry& entry : entries) text += Format("{}:{};", entry.role, entry.off);
  return text;
}

void UITool::CheckTrinketLevelUp() {
  const RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  // Without an earlier card there is nothing to compare; an equal or lower level opens no window
  // either.
  if (!social.LastMonthCard || social.LastMonthCard->vipLevel >= social.CurMonthCard->vipLevel) return;
  Debuger::Log("月卡等级有提升");
  Screens::Open("TrinketLevelUpUI");
}

bool UITool::IsMonthCardVip() {
  const auto& card = GameCache::GameUserInfo->roleSocial->CurMonthCard;
  return card && card->isVip;
}
