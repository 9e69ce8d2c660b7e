/*
 * Changes a player in place and notes what was changed, while a copy from the start waits in case
 * the change isn't kept. Pay, Give and the setters write to the live player and note keys or item
 * ids; KeepForLater turns the notes into pushes, saves the player and sets kept, and Keep sends
 * the pushes afterwards. Counting goes through Counts, which raises today's counters and the
 * lasting ones and then tells OnCount with the same purse, so that what listeners write to the
 * player is kept or undone with the rest.
 */
#include "host/Purse.h"

#include "data/AchieveCmdKey.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int64_t Day = 24 * 3600;
constexpr int Gold = 1, Diamonds = 2;

// Built at the first call, because Credits objects in other files may register before this file's
// own statics exist.
std::map<int, Purse::Credits::Call>& AllCredits() {
  static std::map<int, Purse::Credits::Call> credits;
  return credits;
}

bool IsCurrency(int id) {
  const Item* const item = Item::GetItemByID(id);
  return id == Gold || id == Diamonds || (item && item->Type == static_cast<int>(TbItemType::货币));
}

// Other currencies lie in one text: {"rs3":5}.
Json Others(const Player& player) { return Json::Parse(player.social["rs"].String()).value_or(Json::Of({})); }

Json Only(const std::set<std::string>& keys, const Json& from) {
  Json some = Json::Of({});
  for (const std::string& key : keys) some.Set(key, from[key]);
  return some;
}

// Clients take single counters by the names that they know. Any other comes with all the rest.
Json Changed(const std::set<std::string>& keys, Json counters) {
  const auto known = [](const std::string& key) { return std::ranges::count(AchieveCmdKey::ConfigKeyList, key) > 0; };
  // An empty set passes all_of, so a record without changes goes out as an empty object, not as
  // all counters.
  return std::ranges::all_of(keys, known) ? Only(keys, counters) : counters.Set(AchieveCmdKey::Refush, 1);
}

}  // namespace

Purse::Credits::Credits(int item, Call call) { AllCredits()[item] = call; }

int VouchersOf(const Player& player) {
  int vouchers = 0;
  for (const auto& [id, held] : player.items)
    if (const GiftBag* const gift = GameCache::GiftBag.Find(id); gift && gift->Selectquantity > 0) vouchers += held.num;
  return vouchers;
}

std::string ItemText(int id, const Holding& held) {
  return Format("{},{},{},{},{}", id, held.num, held.wear, held.since, held.expiry);
}

// An entry counts only with its comma right behind the name: in "12,5;1,3" the entry 1 is 3, not
// 5. What isn't there is 0.
int CounterOf(const std::string& text, std::string_view what) {
  if (what.empty()) return ToInt(text);
  if (what[0] == '#') {
    const auto numbers = Split(text, ",");
    const auto place = static_cast<size_t>(ToInt(what.substr(1)));
    return place < numbers.size() ? ToInt(numbers[place]) : 0;
  }
  for (const std::string_view entry : Split(text, ";"))
    if (entry.starts_with(what) && entry.substr(what.size()).starts_with(","))
      return ToInt(entry.substr(what.size() + 1));
  return 0;
}

static std::string WithCounter(const std::string& old, std::string_view what, int value) {
  if (what.empty()) return std::to_string(value);
  if (what[0] == '#') {
    const auto place = static_cast<size_t>(ToInt(what.substr(1)));
    std::vector<std::string> numbers;
    for (const std::string_view number : Split(old, ",")) numbers.push_back(std::to_string(ToInt(number)));
    // A list that is too short is filled with zeros: "4" with 7 at "#2" becomes "4,0,7".
    numbers.resize(std::max(numbers.size(), place + 1), "0");
    numbers[place] = std::to_string(value);
    return Join(numbers, ",");
  }
  std::string text;
  const std::string start = std::string(what) + ",";
  for (const std::string_view entry : Split(old, ";"))
    if (!entry.empty() && !entry.starts_with(start)) text += std::string(entry) + ";";
  // The changed entry moves to the end: "1,3;8,2" with 4 for 1 becomes "8,2;1,4".
  return text + start + std::to_string(value);
}

void CountIn(Json& counters, const Counted& counted) {
  const std::string old = counters[counted.key].String();
  const int before = CounterOf(old, counted.what);
  // A record keeps the higher of both; a plain count adds. When the value stays, no entry is
  // written, not even a zero.
  const int now = counted.record ? std::max(before, counted.now) : before + counted.by;
  if (now != before) counters.Set(counted.key, WithCounter(old, counted.what, now));
}

Purse::~Purse() {
  // The whole player goes back, with changes that were made to him directly while the purse lived.
  if (!kept) player = before;
}

int64_t Purse::Has(int item) const {
  if (item == Gold) return player.social["copper"].Int();
  if (item == Diamonds) return player.social["diamond"].Int();
  if (IsCurrency(item)) return Others(player)[Format("rs{}", item)].Int();
  const auto held = player.items.find(item);
  const bool has = held != player.items.end() && (held->second.expiry == 0 || held->second.expiry > Now() / 1000);
  return has ? held->second.num : 0;
}

bool Purse::Pay(int item, int num) {
  if (num < 0 || Has(item) < num) return false;
  if (num == 0) return true;
  if (IsCurrency(item)) {
    const auto left = static_cast<int>(Has(item)) - num;
    if (item > Diamonds) {
      Social("rs", Others(player).Set(Format("rs{}", item), left).Text());
    } else {
      Social(item == Gold ? "copper" : "diamond", left);
      Count("cost", std::to_string(item), num);
    }
    return true;
  }
  player.items[item].num -= num;
  changed[item] = 0;
  return true;
}

void Purse::Give(int id, int num, int days) {
  if (num <= 0 && days <= 0) num = 1;
  // A registered credit is asked before the currencies and does the whole gift itself; only the
  // note of the number is made here.
  if (const auto credit = AllCredits().find(id); credit != AllCredits().end()) {
    changed[id] += num;
    return credit->second(*this, num);
  }
  if (IsCurrency(id)) {
    // Added in 64 bits and then capped: 2147483600 and 100 more make 2147483647 and don't wrap
    // around.
    const int64_t now = std::min<int64_t>(Has(id) + num, std::numeric_limits<int>::max());
    if (id > Diamonds)
      Social("rs", Others(player).Set(Format("rs{}", id), now).Text());
    else
      Social(id == Gold ? "copper" : "diamond", now);
    changed[id] += num;
    if (id <= Diamonds) Count("add", std::to_string(id), num);
    return;
  }
  const int64_t now = Now() / 1000;
  const auto held = player.items.find(id);
  const Item* const row = Item::GetItemByID(id);
  const bool isPart = row && row->Type == static_cast<int>(TbItemType::装备);
  if (isPart && held != player.items.end() && held->second.num > 0 && held->second.expiry == 0) {
    constexpr int ForADouble = 40, ForADay = 100;
    isReplaced = true;
    // Seven days of a part that he owns for ever make 700 gold; the part for ever makes 40
    // diamonds.
    return days > 0 ? Give(Gold, ForADay * days) : Give(Diamonds, ForADouble);
  }
  changed[id] = 0;
  if (held == player.items.end() || held->second.num <= 0) {
    // A used-up holding starts anew, with its number and term, but keeps its wear.
    const int wear = held == player.items.end() ? 0 : held->second.wear;
    player.items[id] = {isPart ? 1 : std::max(num, 1), wear, now, days > 0 ? now + days * Day : 0};
    if (row && row->Subtype1 == static_cast<int>(TbItemSubType1::战斗语音)) Count("voice", "#0");
    return;
  }
  Holding& holding = held->second;
  // A part's number stays, and only its term changes. Two days left and 7 more make 9; a term that
  // has run out starts from now; one for ever stays so.
  if (!isPart) holding.num += std::max(num, 1);
  if (days <= 0)
    holding.expiry = 0;
  else if (holding.expiry > 0)
    holding.expiry = std::max(holding.expiry, now) + days * Day;
}

void Purse::Give(const std::vector<RewardShowData>& rewards) {
  for (const RewardShowData& reward : rewards) Give(reward.ItemId, reward.ItemNum, reward.ItemTime);
}

std::vector<RewardShowData> Purse::Gained() const {
  const auto held = [](const Player& player, int id) {
    const auto found = player.items.find(id);
    return found == player.items.end() ? 0 : found->second.num;
  };
  std::vector<RewardShowData> gains;
  // Things are compared with the copy, so one that was paid and given back doesn't show, nor does
  // a part whose term got longer. Currencies show what was given, without subtracting what was
  // paid.
  for (const auto& [id, money] : changed)
    if (const int gain = IsCurrency(id) ? money : held(player, id) - held(before, id); gain > 0)
      gains.push_back({id, gain, 0});
  return gains;
}

void Purse::Experience(int more) {
  const int old = player.info["level"].Int();
  int exp = player.info["exp"].Int() + more, level = old, need = player.info["upExp"].Int(100);
  // Each level costs 50 more than the one before: level 4 with 90 of 100 and 170 more has 260,
  // pays 100 and 150, and ends at level 6 with 10 of 200.
  for (; exp >= need; need += 50) exp -= need, ++level;
  Info("level", level);
  Info("upExp", need);
  Info("exp", exp);
  if (level != old) LevelUp::Tell(*this);
}

void Purse::Info(std::string_view key, Json value) {
  player.info.Set(key, std::move(value));
  info.emplace(key);
}

void Purse::Social(std::string_view key, Json value) {
  player.social.Set(key, std::move(value));
  social.emplace(key);
}

void Purse::Record(int push, std::string_view key, Json value) {
  Json& told = records.try_emplace(push, Json::Of({})).first->second;
  // Copied here first, since the next line moves the value away.
  told.Set(key, value);
  player.records.Set(key, std::move(value));
}

void Purse::Config(std::string_view key, Json value) {
  player.config.Set(key, std::move(value));
  config.emplace(key);
}

int Purse::Count(std::string_view key, std::string_view what, int by) { return Counts({key, what, by, 0}); }
void Purse::CountStyle(std::string_view key, int style, int by) {
  for (const int which : {style, -1}) Count(key, std::to_string(which), by);
}

int Purse::Best(std::string_view key, std::string_view what, int value) { return Counts({key, what, 0, value, true}); }

int Purse::Counts(Counted counted) {
  Json today = player.records["dayConfig"];
  CountIn(today, counted);
  player.records.Set("dayConfig", today);
  CountIn(player.config, counted);
  config.emplace(counted.key);
  dayConfig.emplace(counted.key);
  const int now = CounterOf(player.config[counted.key].String(), counted.what);
  // A plain count tells listeners the new total; a record tells the value that was offered, even
  // if a higher one stands.
  if (!counted.record) counted.now = now;
  OnCount::Tell(*this, counted);
  return now;
}

Purse::Pushes Purse::KeepForLater(Tip tip) {
  Pushes all;
  // Done before the pushes are built, since Social adds a key that the money's push below has to
  // carry.
  if (const int vouchers = VouchersOf(player); vouchers != VouchersOf(before)) Social("GiftCertificates", vouchers);
  if (!info.empty()) all.emplace_back(3, Only(info, player.info));
  if (!social.empty()) all.emplace_back(5, Only(social, player.social));
  std::string items;
  for (const auto& [id, gained] : changed) {
    if (IsCurrency(id) && gained <= 0) continue;
    // Money goes as the amount gained, a thing as it is now. A thing at zero is erased only after
    // its text is written, so the client still hears the 0.
    items += (items.empty() ? "" : "#") + ItemText(id, IsCurrency(id) ? Holding{gained} : player.items[id]);
    if (!IsCurrency(id) && player.items[id].num <= 0) player.items.erase(id);
  }
  if (!items.empty())
    all.emplace_back(6, Json::Of({{"items", items}, {"tip", static_cast<int>(tip)}, {"replace", isReplaced ? 1 : 0}}));
  std::ranges::move(records, std::back_inserter(all));
  std::ranges::move(pushes, std::back_inserter(all));
  if (!config.empty() || !dayConfig.empty())
    all.emplace_back(25, Json::Of({{"config", Changed(config, player.config)},
                                   {"dayConfig", Changed(dayConfig, player.records["dayConfig"])}}));
  game.host.state.Save(player);
  // Only after Save: if that throws, the destructor still puts the copy back, and no push has gone
  // out.
  kept = true;
  return all;
}

void Purse::Keep(Tip tip) {
  for (const auto& [command, push] : KeepForLater(tip)) game.Push(player.id, command, push);
}

}  // namespace host
