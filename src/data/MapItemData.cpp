/*
 * Reads an item point from its comma-separated text through Cell, whose faults end the parse
 * before a point is returned.
 */
#include "data/MapItemData.h"

#include "data/Cell.h"

MapItemData MapItemData::Parse(std::string_view text) {
  const Cells fields = Cell("item point", text).Split(Commas);
  MapItemData point;
  size_t i = 0;
  for (int* const value : {&point.Id, &point.MapId, &point.SchemeId, &point.mapPosId, &point.ShowTime})
    *value = fields[i++].Int();
  point.SetItemIdListStr(std::string(fields[i].Text()));
  return point;
}

const std::string& MapItemData::ItemIdListStr() const { return itemIdListStr; }

void MapItemData::SetItemIdListStr(std::string text) {
  std::vector<CharacterItem> items;
  for (const Cell& entry : Cell("items", text).Split(Colons)) {
    const Cells parts = entry.Split("#");
    // "7#3" is three of item 7, and "7" alone is one.
    items.push_back({.ItemID = parts[0].Int(), .Qty = parts.size() > 1 ? parts[1].Int() : 1});
  }
  // Both members change only after every entry was read, so a faulty text leaves the old list and
  // its text in step.
  BoxCItemList = std::move(items);
  itemIdListStr = std::move(text);
}
