/*
 * Compares what the player holds with a price, and checks the characters of a text. The text form
 * of a price is split and passed to the numeric form, which shows the message itself when
 * something is short. A false result therefore needs no second message for a shortage.
 */
#include "ui/GameCacheTool.h"

#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

bool GameCacheTool::CheckResource(int itemid, int num) {
  const Item* const item = Item::GetItemByID(itemid);
  const Role& role = *GameCache::GameUserInfo;
  // An unknown item is refused without a message.
  if (!item) return false;
  const auto type = static_cast<TbItemType>(item->Type);
  if (type == TbItemType::货币) {
    // Currencies are counted in roleSocial, not among the items.
    if (role.roleSocial->Amount(itemid) >= num) return true;
    if (itemid == static_cast<int>(Item_ID::钻石))
      TishiSelectUI::Show("钻石不足，是否需要跳转到充值界面购买钻石？", [] { Screens::Open("RechargeUI"); });
    else
      Msg::ShowMsgErr(item->Name + "不足！");
    return false;
  }
  // An item that the player doesn't hold at all is left to the server.
  const RoleItem* const owned = type == TbItemType::道具 ? role.FindItem(itemid) : nullptr;
  // Types other than 道具 also arrive here with null, and pass unchecked.
  if (!owned || owned->num >= num) return true;
  Msg::ShowMsgErr(item->Name + "不足！");
  return false;
}

bool GameCache::CheckResource(int itemid, int num) { return GameCacheTool::CheckResource(itemid, num); }

bool GameCacheTool::CheckResource(std::string_view cost) {
  const auto pieces = Split(cost, ";");
  // "2;100" asks for 100 of item 2. A missing or unreadable number, as in "2", gives false and no
  // message.
  const auto id = ParseInt(pieces[0]), num = pieces.size() > 1 ? ParseInt(pieces[1]) : std::nullopt;
  return id && num && CheckResource(static_cast<int>(*id), static_cast<int>(*num));
}

bool GameCacheTool::isLegalNumber(std::string_view str) {
  // Compared by code point, since a Chinese character takes several bytes. An empty text passes.
  return std::ranges::all_of(ToCodepoints(str), [](char32_t c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || IsChineseLetter(c);
  });
}

// The basic block of unified ideographs; Chinese punctuation and the rarer characters of the
// extension blocks lie outside it.
bool GameCacheTool::IsChineseLetter(char32_t code) { return code >= 0x4e00 && code <= 0x9fff; }
