/*
 * Sends the requests about chips and puts the pages of a reply into the cache before the caller's
 * callback runs, so a window that redraws there already reads the new ones through Page. Stocks
 * and Gives prepare spare chips and their effects for display, from the page handed in and the
 * item and attribute tables.
 */
#include "character/chips/Chips.h"

#include "data/AttributeKind.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "net/FightLinkUtil.h"

static const Scope always;  // pages are kept whether anybody waits for them or not

void Chips::Ask(std::string_view command, Json request, OnReply done) {
  // `done` hears of failures too; the cached pages are replaced only by a successful reply that
  // has "runepages".
  FightLinkUtil::Send(command, request, {always, [done = std::move(done)](const Reply& reply) {
                                           if (reply && reply.json.Has("runepages"))
                                             GameCache::GameUserInfo->CharacterRunePageList =
                                                 CharacterService::ReadRunePages(reply.json["runepages"]);
                                           done(reply);
                                         }});
}

const CharacterRunePage* Chips::Page(int number) { return CharacterService::GetCharacterRunePage(number); }

// Counts on from the highest number and fills no gaps: pages 1 and 3 give 4, no pages give 1.
int Chips::NextPage() {
  int last = 0;
  for (const CharacterRunePage& page : GameCache::GameUserInfo->CharacterRunePageList) last = std::max(last, page.Page);
  return last + 1;
}

std::vector<RunePageRuneItem> Chips::Stocks(const CharacterRunePage& page, int type) {
  std::vector<RunePageRuneItem> stocks = page.RunePageRuneItemList;
  std::erase_if(stocks, [type](const RunePageRuneItem& stock) {
    const Item* const chip = Item::GetItemByID(stock.RuneID);
    return stock.Num < 1 || stock.Effect < 0 || !chip || (type && chip->RuneType != type);
  });
  // Chips without an item are gone by now, so the key may dereference the lookup. Higher types
  // come first, then higher IDs: (4, 12), (4, 9), (2, 50).
  std::ranges::sort(stocks, std::greater(), [](const RunePageRuneItem& stock) {
    return std::pair(Item::GetItemByID(stock.RuneID)->RuneType, stock.RuneID);
  });
  return stocks;
}

std::string Chips::Gives(const Item& chip, float own) {
  std::string text;
  if (const Attribute* const row = GameCache::Attributes.Find(chip.FuncParam))
    for (const AttributeKind* const kind : AttributeKind::In(*row))
      text +=
          Format("{}{}{}", text.empty() ? "" : "\n", kind->OfChips(), kind->Amount(own != 0 ? own : row->*kind->value));
  return text;
}
