// What the server tells of the player: profile, money, belongings.
#include "core/Debuger.h"
#include "core/SystemTime.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/Take.h"
#include "economy/GetItemUI.h"
#include "economy/draw/Unseen.h"
#include "net/SocketLogic.h"
#include "net/ZOBRSDKManager.h"
#include "ui/Msg.h"

namespace {

// What each push does. Patches replace it by these names.
struct RoleInfoChangeLogic {
  static void RoleInfoChange(const Json& push);
};
struct CurrencyChangeLogic {
  static void CurrencyChange(const Json& push);
};
struct RoleItemChangeLogic {
  static void RoleItemChange(const Json& push);
};

// A number of the profile, and where its value from before goes.
struct Number {
  const char* key;
  int RoleInfo::* value;
  // Stays null where the old value isn't kept; RoleInfoChange tests for it before it writes.
  int LastRoleInfo::* before = nullptr;
};
constexpr Number ProfileNumbers[] = {
    {"level", &RoleInfo::level, &LastRoleInfo::lastlevel},
    {"exp", &RoleInfo::exp, &LastRoleInfo::lastexp},
    {"sex", &RoleInfo::sex},
    {"color", &RoleInfo::color},
    {"eyeColor", &RoleInfo::eyeColor},
    {"gm", &RoleInfo::gm},
    {"step", &RoleInfo::step, &LastRoleInfo::laststep},
    {"stepScore", &RoleInfo::stepScore},
    {"stepExp", &RoleInfo::stepExp, &LastRoleInfo::laststepExp},
    {"emboitement", &RoleInfo::emboitement},
    {"upExp", &RoleInfo::upExp, &LastRoleInfo::lastupExp},
    {"stepUpExp", &RoleInfo::stepUpExp, &LastRoleInfo::laststepUpExp},
};
constexpr std::pair<const char*, std::string RoleInfo::*> ProfileTexts[] = {
    {"name", &RoleInfo::name},
    {"icon", &RoleInfo::icon},
    {"guide", &RoleInfo::guide},
    {"func", &RoleInfo::func},
    {"voices", &RoleInfo::voices},
    {"bingo", &RoleInfo::bingo},
    {"bingoreward", &RoleInfo::bingoreward},
    {"bingoinfo", &RoleInfo::bingoinfo},
    {"title", &RoleInfo::title},
    {"titleinfo", &RoleInfo::titleinfo},
};

void RoleInfoChangeLogic::RoleInfoChange(const Json& push) {
  // Without a profile to write to, the push is dropped; RoleItemChange puts its own aside instead.
  if (!GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return;
  RoleInfo& info = *GameCache::GameUserInfo->roleInfo;
  LastRoleInfo& last = GameCache::GameUserInfo->lastRoleInfo;
  // Has to be read before the loop, which overwrites info.level; the comparison further down would
  // otherwise find no rise.
  const int levelBefore = info.level;
  for (const auto& [key, value, before] : ProfileNumbers) {
    // Take writes over the value, so the old one is copied first. With level 11 stored and 12
    // taken, info.level ends at 12 and lastlevel at 11.
    const int old = info.*value;
    if (Take(push, key, info.*value) && before) last.*before = old;
  }
  for (const auto& [key, value] : ProfileTexts) Take(push, key, info.*value);
  if (push.Has("equipids")) info.SetEquipids(push["equipids"].String());
  for (const Json& notice : push["outTimeItem"]) GameCache::outTimeItem.push_back(notice);
  if (push.Has("runepages"))
    GameCache::GameUserInfo->CharacterRunePageList = CharacterService::ReadRunePages(push["runepages"]);
  Take(push, "guildId", GameCache::MyGuild->ID);  // the rest follows

  // The calls come last, so that listeners find the whole push already written. A level that stays
  // or falls isn't reported to the SDK.
  if (info.level > levelBefore) ZOBRSDKManager::Instance->SubGameData(SDKSubType::升级上报);
  if (push.Has("voices")) GameDelegateMgr::CallVoiceChange();
  if (push.Has("equipids")) GameDelegateMgr::CallEquipChange();
  if (push.Has("bingo") || push.Has("bingoreward") || push.Has("bingoinfo")) GameDelegateMgr::CallBingoChange(push);
  GameDelegateMgr::CallRoleInfoChange();
}

void CurrencyChangeLogic::CurrencyChange(const Json& push) {
  if (!GameCache::GameUserInfo || !GameCache::GameUserInfo->roleSocial) return;
  RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  LastRoleInfo& last = GameCache::GameUserInfo->lastRoleInfo;
  const auto copper = social.copper, diamond = social.diamond;
  if (Take(push, "copper", social.copper)) last.lastMoney = copper;
  if (Take(push, "diamond", social.diamond)) last.lastDiamond = diamond;
  Take(push, "vip", social.vip);
  Take(push, "InnatePoint", social.InnatePoint);
  Take(push, "GiftCertificates", social.GiftCertificates);
  if (push.Has("monthCard")) social.SetMonthCard(push["monthCard"].String());
  Take(push, "hasBuyItems", social.hasBuyItems);
  Take(push, "buy", social.buy);
  Take(push, "rs", social.rs);
  GameDelegateMgr::CallCurrencyChange();
}

// "id,count,worn,since,expiry": the holding as it is now.
std::optional<RoleItem> ReadItem(std::string_view entry) {
  // All five fields must be there and be numbers, or nothing is returned and the caller skips the
  // entry. "7,2,0,100,0" gives two of item 7, not worn, since 100, expiry 0; "7,2,0" gives
  // nothing. Further fields are ignored.
  const std::vector<std::string_view> fields = Split(entry, ",");
  std::array<int64_t, 5> numbers;
  for (size_t i = 0; i < numbers.size(); ++i) {
    const auto number = i < fields.size() ? ParseInt(fields[i]) : std::nullopt;
    if (!number) return {};
    numbers[i] = *number;
  }
  return RoleItem{
      0,         static_cast<int>(numbers[0]), static_cast<int>(numbers[1]), static_cast<int>(numbers[2]), numbers[3],
      numbers[4]};
}

// What the player got: more of it, or for longer. A part that is renewed is shown with its count and new term.
std::optional<RoleItem> GainOf(const RoleItem& now, const Item& row, const RoleItem* before) {
  // A title is logged but not counted as a gain, so neither window shows it.
  if (row.Is(TbItemSubType1::称号)) {
    Debuger::Log("-->>> 获得称号：{}", row.Name);
    return {};
  }
  RoleItem gain = now;
  if (!before) return now.num > 0 ? std::optional(gain) : std::nullopt;
  // An expiry of zero or less means no end. A holding without end can't get longer, while one with
  // an end does so by a later end or by losing it.
  const bool longer = before->expiretime > 0 && (now.expiretime > before->expiretime || now.expiretime <= 0);
  // From 3 to 5 the gain is 2. With an unchanged or smaller count, only equipment with a longer
  // term goes on, and keeps its full count.
  if (now.num > before->num) {
    gain.num = now.num - before->num;
  } else if (!longer || row.Type != static_cast<int>(TbItemType::装备)) {
    return {};
  }
  // A term still running is shown by what was added, counted from now: at time 1000, an expiry
  // moved from 1500 to 2100 gives 1600, thus 600 seconds more. If the old term is over, the new
  // expiry stands as it is.
  if (longer && now.expiretime > 0 && before->expiretime > SystemTime::syncTimeSecond())
    gain.expiretime = SystemTime::syncTimeSecond() + now.expiretime - before->expiretime;
  return gain;
}

void RoleItemChangeLogic::RoleItemChange(const Json& push) {
  // Belongings that arrive before the player's data are put aside in toldEarly instead of being
  // dropped.
  if (!GameCache::GameUserInfo) return SocketLogic::Instance->toldEarly.push_back(push);
  std::vector<RoleItem> stored, gains;
  Role& role = *GameCache::GameUserInfo;
  enum Tip { Shown = 1, ByWindow = 2 };  // of draws
  const int tip = push["tip"].Int();
  // Read before the list is filled below, or it would be false even for the first filling.
  const bool isFirst = role.roleItemList.empty();  // all belongings after a login: no news to anybody
  const std::string items = push["items"].String();
  for (const std::string_view entry : Split(items, "#")) {
    if (entry.empty()) continue;
    const std::optional<RoleItem> item = ReadItem(entry);
    if (!item) {
      LogWarning("Items: \"{}\" is no holding", entry);
      continue;
    }
    const Item* const row = Item::GetItemByID(item->itemId);
    if (!row) {
      Debuger::LogError("客户端找不到数据：{}", item->itemId);
      continue;
    }
    // The gain is measured against the list as it was before this push, so storing waits until the
    // entries are read. Currency may be a gain but is skipped right after and doesn't enter the
    // list.
    if (const auto gain = tip ? GainOf(*item, *row, role.FindItem(item->itemId)) : std::nullopt) gains.push_back(*gain);
    if (row->Type == static_cast<int>(TbItemType::货币)) continue;
    std::erase(stored, *item);
    stored.push_back(*item);
  }
  // With "all" set to 1 the push is the complete list, and what it doesn't mention goes. This
  // comes before the return for empty items, so that an empty complete list clears everything.
  const auto isGone = [&](const RoleItem& item) { return std::ranges::find(stored, item) == stored.end(); };
  if (push["all"].Int() == 1) std::erase_if(role.roleItemList, isGone);
  if (items.empty()) return;
  for (const RoleItem& item : stored) {
    // Erasing first lets the new holding take the place of an equal one instead of standing beside
    // it.
    std::erase(role.roleItemList, item);
    role.roleItemList.push_back(item);
  }
  if (!isFirst) {
    GameDelegateMgr::CallItemChange(stored);
    GameDelegateMgr::CallActivityChange();
  }
  if (tip == Shown) GetItemUI::Show(gains);
  if (tip == ByWindow) Unseen::Come(gains);
  if (push["replace"].Int() == 1) Msg::Show("以下物品已永久拥有现转化为对等的<color=#a0ff3a>钻石金币</color>！");
}

const SocketLogic::OnPush role(3, RoleInfoChangeLogic::RoleInfoChange),
    currency(5, CurrencyChangeLogic::CurrencyChange), items(6, RoleItemChangeLogic::RoleItemChange);

}  // namespace
