/*
 * Works out what an item offers as plain bars and skills, then writes them into rows of a window.
 * Of takes the bars from one source, chosen by the item's kind: a weapon's own numbers, the added
 * attributes of a suit, or the attribute row of a single piece. OfOwn starts from that result and
 * swaps the skills. The skills are pointers into GameCache, not copies, so a result must not
 * outlive the tables. Both display methods go through Show, which pairs values and rows by
 * position.
 */
#include "ui/ItemDetails.h"

#include "data/ArtResource.h"
#include "data/AttributeKind.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/Skill.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<ItemProMono> bar;
static const RegisterComponent<SkillInfoMono> skill;

namespace {

// Of a full bar
constexpr float MaxAttackSpeed = 100, MaxInkConsumption = 100, MaxCoatingArea = 100;
// What suits improve, in the order in which it is shown.
constexpr PropertyInfoEnum SuitKinds[] = {PropertyInfoEnum::回墨效率, PropertyInfoEnum::耗墨效率,
                                          PropertyInfoEnum::复活时间, PropertyInfoEnum::能量回复,
                                          PropertyInfoEnum::移动速度};

// FuncParam counts as an attribute id only while Effect is filled. Null goes in and out, so the
// result of a failed item lookup can be passed straight on.
const Attribute* AttributesOf(const Item* item) {
  return item && !item->Effect.empty() ? GameCache::Attributes.Find(item->FuncParam) : nullptr;
}

std::vector<ItemDetails::Bar> WeaponBars(const Item& item) {
  return {{"攻击强度", static_cast<float>(item.AttackSpeed), MaxAttackSpeed},
          {"墨水消耗", static_cast<float>(item.InkCost), MaxInkConsumption},
          {"涂染面积", static_cast<float>(item.CoatingArea), MaxCoatingArea}};
}

std::vector<ItemDetails::Bar> BarsOf(const Attribute& row) {
  std::vector<ItemDetails::Bar> bars;
  for (const AttributeKind* const kind : AttributeKind::In(row)) {
    ItemDetails::Bar& bar = bars.emplace_back();
    UITool::AttributeToShow(row, std::to_string(static_cast<int>(kind->kind)), bar.name, bar.value, bar.full);
  }
  return bars;
}

// Adds up the suit's own row and those of its four parts, kind by kind: 5 from the hat and 3 from
// the shoes make one bar of 8. Rows may be null and then add nothing; a kind whose sum is 0 gets
// no bar.
std::vector<ItemDetails::Bar> SuitBars(const Item& suit) {
  std::vector<const Attribute*> rows = {AttributesOf(&suit)};
  if (const Emboitement* const set = GameCache::Emboitements.Find(suit.Emboitement))
    for (const int part : {set->Hat, set->Clothes, set->Shoes, set->Bag})
      rows.push_back(AttributesOf(Item::GetItemByID(part)));
  std::vector<ItemDetails::Bar> bars;
  for (const PropertyInfoEnum code : SuitKinds) {
    // Dereferenced at once, so whatever is added to SuitKinds must also be known to AttributeKind.
    const AttributeKind& kind = *AttributeKind::Find(static_cast<int>(code));
    float sum = 0;
    for (const Attribute* const row : rows) sum += row ? row->*kind.value : 0;
    if (sum != 0) bars.push_back({kind.Name(), sum, kind.fullBar});
  }
  return bars;
}

template <class Row, class Value, class Fill>
void Show(const std::vector<Ref<Row>>& rows, const std::vector<Value>& values, Fill fill) {
  // Runs over the rows, not the values: with five rows and three values, two rows hide; values
  // beyond the last row are not shown.
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Object().SetActive(i < values.size());
    if (i < values.size()) fill(*rows[i], values[i]);
  }
}

}  // namespace

ItemDetails ItemDetails::Of(int itemId) {
  ItemDetails details;
  const Item* const item = Item::GetItemByID(itemId);
  if (!item) return details;
  if (item->Is(TbItemSubType1::武器)) {
    details.bars = WeaponBars(*item);
    for (const int id : {item->SkillID2, item->SkillID3})
      if (const Skill* const known = GameCache::BaseSkills.Find(id)) details.skills.push_back(known);
  } else if (item->Is(TbItemSubType1::套装)) {
    details.bars = SuitBars(*item);
  } else if (const Attribute* const row = UITool::GetItemIsDressNoSuit(*item) ? AttributesOf(item) : nullptr) {
    details.bars = BarsOf(*row);
  }
  return details;
}

ItemDetails ItemDetails::OfOwn(int itemId) {
  ItemDetails details = Of(itemId);
  const std::string drawn = GameCache::GameUserInfo->roleConfig["recast"].String();  // "10001,3002,2001;..."
  for (const std::string_view entry : Split(drawn, ";")) {
    const auto fields = Split(entry, ",");
    // Other items' entries and those without exactly three fields are passed over.
    if (fields.size() != 3 || ToInt(fields[0]) != itemId) continue;
    // Replaces the skills from Of instead of adding to them: "10001,3002,2001" gives item 10001
    // the skills 3002 and 2001, in that order.
    details.skills.clear();
    for (const std::string_view id : {fields[1], fields[2]})
      if (const Skill* const known = GameCache::BaseSkills.Find(ToInt(id))) details.skills.push_back(known);
  }
  return details;
}

void ItemDetails::UpDateProListShow(const std::vector<Ref<ItemProMono>>& rows) const {
  Show(rows, bars, [](ItemProMono& row, const Bar& value) { row.Fill(value); });
}
void ItemDetails::ShowSkills(const std::vector<Ref<SkillInfoMono>>& rows) const {
  // The lists hold no null, because Of and OfOwn add a skill only once it was found.
  Show(rows, skills, [](SkillInfoMono& row, const Skill* value) { row.Fill(*value); });
}

void ItemProMono::Fill(const ItemDetails::Bar& value) {
  mProName->Set(value.name);
  mProNum->Set(std::to_string(Truncate(value.value)));
  // 150 of 100 fills the whole bar, though the number beside it still reads 150. A full of 0
  // leaves the bar empty instead of dividing by it.
  mProFill->SetFill(value.full > 0 ? std::clamp(value.value / value.full, 0.0f, 1.0f) : 0);
}

void SkillInfoMono::Fill(const Skill& value) {
  mItemName->Set(Trim(value.Name));
  UITool::SetScrolledText(mItemDec, value.Desc);
  mItemIcon->SetSprite(UIService::GetUISprite(ArtUrl(value.SkillIcon)));
}
