/*
 * Unpacks the packed text columns of an item row into typed fields, and finds items, model paths
 * and the parts of an outfit through the tables in GameCache. Init must run once per row, since
 * animations and renewal prices are appended without clearing.
 */
#include "data/Item.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"

void Item::Init() {
  InitFunc();
  InitSkillID();
  InitJHAnimation();
  InitRenewPrize();
}

void Item::InitFunc() {
  if (Effect.empty()) return;
  const Cells parts = Cell("Effect", Effect).Split(Semicolons);
  // The first part is stored for each subtype; the second is read according to the subtype.
  AdditionType = parts[0].Int();
  switch (static_cast<TbItemSubType1>(Subtype1)) {
    case TbItemSubType1::经验卡:
    case TbItemSubType1::金币卡: {
      const Cells values = parts[1].Split(Commas);
      Addition = values[0].Int();
      AdditionParam = values[1].Int();
      break;
    }
    case TbItemSubType1::能量药剂:
      AdditionRatio = parts[1].Float();
      break;
    case TbItemSubType1::复活铭牌:
      RescueTime = parts[1].Split(Commas)[0].Float();
      break;
    case TbItemSubType1::护甲: {
      const Cells values = parts[1].Split(Commas);
      // Turns a fraction into whole percent: 0.5 becomes 50.
      Addition = static_cast<int>(values[0].Float() * 100.0f);
      AdditionParam = values[1].Int();
      break;
    }
    default:
      FuncNo = parts[0].Int();
      FuncParam = parts[1].Int();
  }
}

void Item::InitSkillID() {
  if (Skills.empty()) return;
  // The second and third slots are crossed: "2,501" sets SkillID3 and "3,502" sets SkillID2. The
  // plain form uses the same order.
  int* const slots[] = {&SkillID1, &SkillID3, &SkillID2, &SkillID4, &SkillID5};  // by key 1 to 5
  const Cells entries = Cell("Skills", Skills).Split(Semicolons);
  for (const Cell& entry : entries) {
    const Cells fields = entry.Split(Commas);
    const std::string_view key = fields[0].Text();
    if (key.size() == 1 && key[0] >= '1' && key[0] <= '5') {
      *slots[key[0] - '1'] = fields[1].Int();
    } else if (fields.size() == 1) {
      // The plain form: only the ids, in their order.
      for (size_t i = 0; i < 3; ++i) *slots[i] = entries[i].Int();
      if (entries.size() == 4) SkillID4 = entries[3].Int();
    }
  }
}

void Item::InitJHAnimation() {
  if (!RCAction.empty()) GetJHAnimation();
}

void Item::GetJHAnimation() {
  // The list is the part after the first semicolon. There "run:4#5,jump" gives run with effects 4
  // and 5, and jump with none.
  for (const Cell& action : Cell("RCAction", RCAction).Split(Semicolons)[1].Split(Commas)) {
    const Cells fields = action.Split(Colons);
    JHNameAndEff& part = JHNameEffs.emplace_back();
    part.JHName = fields[0].Text();
    if (fields.size() == 2)
      for (const Cell& effect : fields[1].Split("#")) part.JHEffs.push_back(effect.Int());
  }
}

void Item::InitRenewPrize() {
  if (renewtype != 1) return;
  for (const Cell& offer : Cell("renewprices", renewprices).Split(";")) {
    // Skips empty pieces, such as the one after a closing semicolon, which would otherwise become
    // an offer.
    if (offer.Empty()) continue;
    const Cells fields = offer.Split(",");
    RenewPriceDataList.push_back({fields[0].Int(), fields[1].Int(), fields[2].Int(), fields[3].Int()});
  }
}

Item* Item::GetItemByID(int id) { return GameCache::Items.Find(id); }

std::string Item::GetModelUrl() const {
  // Looked up at each call, so ArtResource must be loaded by then; an unknown model gives an empty
  // path.
  const ArtResource* const model = GameCache::ArtResource.Find(Model);
  return model ? model->Url : std::string();
}

void Emboitement::InitEquip() {
  if (IdList.empty()) return;
  for (const Cell& piece : Cell("IdList", IdList).Split(";")) {
    // Needs GameCache::Items to be filled already. Unknown ids are skipped, and of two items of
    // the same kind the later one stays.
    const Item* const item = Item::GetItemByID(piece.Int());
    if (!item) continue;
    if (item->Is(TbItemSubType1::头饰)) Hat = item->ID;
    if (item->Is(TbItemSubType1::上衣)) Clothes = item->ID;
    if (item->Is(TbItemSubType1::鞋子)) Shoes = item->ID;
    if (item->Is(TbItemSubType1::背饰)) Bag = item->ID;
  }
}
