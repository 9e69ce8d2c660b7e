#include "character/chips/Chips.h"

#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "net/FightLinkUtil.h"

static const Scope always;  // pages are kept whether anybody waits for them or not

void Chips::Ask(std::string_view command, Json request, OnReply done) {
  FightLinkUtil::Send(command, request, {always, [done = std::move(done)](const Reply& reply) {
                                           if (reply && reply.json.Has("runepages"))
                                             GameCache::GameUserInfo->CharacterRunePageList =
                                                 CharacterService::ReadRunePages(reply.json["runepages"]);
                                           done(reply);
                                         }});
}

const CharacterRunePage* Chips::Page(int number) { return CharacterService::GetCharacterRunePage(number); }

int Chips::NextPage() {
  int last = 0;
  for (const CharacterRunePage& page : GameCache::GameUserInfo->CharacterRunePageList) last = std::max(last, page.Page);
  return last + 1;
}

const Attribute* Chips::AttributesOf(int chip) {
  const Item* const item = Item::GetItemByID(chip);
  return item ? GameCache::Attributes.Find(item->FuncParam) : nullptr;
}

std::string Chips::RuneProMsg(int chip) {
  std::string text;
  if (const Attribute* const row = AttributesOf(chip))
    for (const AttributeKind* const kind : AttributeKind::In(*row))
      text += Format("{}{}{}", text.empty() ? "" : "\n", kind->OfChips(), kind->Amount(row->*kind->value));
  return text;
}

std::vector<std::pair<const AttributeKind*, float>> Chips::Totals(const CharacterRunePage& page) {
  std::vector<std::pair<const AttributeKind*, float>> totals;
  for (const AttributeKind& kind : AttributeKind::All()) {
    float sum = 0;
    for (const RunePageRuneInfo& slot : page.RunePageRuneInfoList)
      if (const Attribute* const row = AttributesOf(slot.RuneID))
        for (const AttributeKind* const listed : AttributeKind::In(*row))
          if (listed == &kind) sum += row->*kind.value;
    if (sum != 0) totals.emplace_back(&kind, sum);
  }
  return totals;
}

std::vector<RunePageRuneItem> Chips::Stocks(const CharacterRunePage& page, int type) {
  std::vector<RunePageRuneItem> stocks = page.RunePageRuneItemList;
  std::erase_if(stocks, [type](const RunePageRuneItem& stock) {
    const Item* const chip = Item::GetItemByID(stock.RuneID);
    return stock.Num < 1 || stock.Effect < 0 || !chip || (type && chip->RuneType != type);
  });
  std::ranges::sort(stocks, std::greater(), [](const RunePageRuneItem& stock) {
    return std::pair(Item::GetItemByID(stock.RuneID)->RuneType, stock.RuneID);
  });
  return stocks;
}
