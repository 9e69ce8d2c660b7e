// Lucky draws, the Bingo board, and gift codes.
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Shops.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Gifts = 31, Hammer = 70002, Ball = 70001;

// A new player may try both.
const NewRole first([](Player& player) {
  player.items[Hammer] = {3};
  player.items[Ball] = {5};
});

// By the odds of their rows.
const Armament* Pick(const std::vector<const Armament*>& pool) {
  // Takes a point in the sum of the odds and goes down the rows until it is used up: with odds 1,
  // 3 and 6, a point of 3.5 falls to 2.5 and then to -0.5, so the second row wins. The last row
  // catches a point that rounding leaves over. The pool mustn't be empty.
  float all = 0;
  for (const Armament* const row : pool) all += row->Odds;
  float left = Random::Range(0.0f, all);
  for (const Armament* const row : pool)
    if ((left -= row->Odds) < 0) return row;
  return pool.back();
}

// What the lobby promises who opens his first chest.
std::vector<const Armament*> NewWeapons(const Purse& purse, std::vector<const Armament*> pool) {
  // Works on its own copy of the pool, so the caller still has the full one for the later draws.
  std::erase_if(pool, [&purse](const Armament* row) {
    const Item* const item = Item::GetItemByID(row->Item);
    return !item || static_cast<TbItemSubType1>(item->Subtype1) != TbItemSubType1::武器 ||
           OwnsForEver(purse, row->Item);
  });
  return pool;
}

const Answer draw(Gifts, 4, [](Game& game, Link& link, const Json& request) {
  constexpr int Diamonds = 2, ForADouble = 40;
  constexpr int Most = 10;  // at once
  const int key = request["id"].Int(), count = request["num"].Int();
  const Item* const item = Item::GetItemByID(key);
  if (!item || count < 1 || count > Most) return link.Refuse("没有这种军备箱");
  game.Ask(*link.player);
  std::vector<const Armament*> pool;
  // The rows belong to this chest and to the role's sex. The pool points into the cached table and
  // copies nothing.
  for (const Armament& row : GameCache::luckyDraws)
    if (row.Type == item->FuncParam && row.Sxe == Role::Sex()) pool.push_back(&row);
  Purse purse(game, *link.player);
  // Checked before paying, so an empty chest costs nothing and Pick always has a row to return.
  if (pool.empty()) return link.Refuse("没有这种军备箱");
  if (!purse.Pay(key, count)) return link.Refuse(item->Name + "不足");
  // Has to be read before the count at the end, which makes this chest no longer the first of its
  // kind.
  const bool isFirst = CounterOf(purse.player.info["hammer"].String(), std::to_string(key)) < 1;
  const std::vector<const Armament*> weapons = NewWeapons(purse, pool);
  std::string prizes;
  for (int i = 0; i < count; ++i) {
    // Only the first of several draws gets a new weapon for certain, and only if there is one that
    // the player doesn't own for ever.
    const Armament& row = *Pick(isFirst && i == 0 && !weapons.empty() ? weapons : pool);
    // Asked anew for each prize, after the earlier ones were given. What is owned for ever is paid
    // out as 40 diamonds instead.
    const bool twice = OwnsForEver(purse, row.Item);
    purse.Give(twice ? Diamonds : row.Item, twice ? ForADouble : row.Num, twice ? 0 : row.day);
    // A prize reads "item,num,day", and a double has the payment behind it: "123,1,0,2,40".
    prizes += Format("{}{},{},{}", std::string_view(i ? ";" : ""), row.Item, row.Num, row.day);
    if (twice) prizes += Format(",{},{}", Diamonds, ForADouble);
    purse.Count("hammerItemNum", std::to_string(row.Item));
  }
  purse.Count("hammer", std::to_string(key), count);
  purse.Keep(Purse::ByWindow);
  link.Reply(Json::Of({{"succ", 1}, {"it", prizes}}));
});

// Bingo

constexpr int Side = 5, Highest = 40;

std::vector<std::string> Numbers(const Json& text) {
  std::vector<std::string> numbers;
  // A copy that outlives the loop, since Split gives views into it.
  const std::string list = text.String();
  for (const std::string_view number : Split(list, ";"))
    if (!number.empty()) numbers.emplace_back(number);
  return numbers;
}

// Shuffles 1 to 40 and keeps the first 25, so no number is on a board twice. Marks and lines are
// reset with it, because they mean nothing on another board.
void NewBoard(Purse& purse) {
  std::vector<std::string> all, lines;
  for (int number = 1; number <= Highest; ++number) all.push_back(std::to_string(number));
  for (size_t i = all.size() - 1; i > 0; --i)
    std::swap(all[i], all[static_cast<size_t>(Random::Range(0, static_cast<int>(i) + 1))]);
  all.resize(Side * Side);
  for (const BingoReward& row : GameCache::BingoReward) lines.push_back(Format("{},0", row.ID));
  purse.Info("bingo", Join(all, ";"));
  purse.Info("bingoinfo", "");
  purse.Info("bingoreward", Join(lines, ";"));
}

// Places 0 to 24 of a line: 1 to 5 across, 6 to 10 down, then from corner to corner.
std::array<int, Side> PlacesOf(int line) {
  std::array<int, Side> places{};
  for (int i = 0; i < Side; ++i)
    places[static_cast<size_t>(i)] = line <= Side       ? (line - 1) * Side + i
                                     : line <= 2 * Side ? i * Side + line - Side - 1
                                     : line == 11       ? i * (Side + 1)
                                                        : (i + 1) * (Side - 1);
  return places;
}

const AtLogin board([](Game& game, Link& link) {
  if (!Numbers(link.player->info["bingo"]).empty()) return;
  Purse purse(game, *link.player);
  NewBoard(purse);
  purse.Keep();
});

const Answer bingo(Gifts, 5, [](Game& game, Link& link, const Json& request) {
  constexpr size_t LinesOfABoard = 3;
  const int count = request["num"].Int();
  if (count != 1 && count != 5) return link.Refuse("没有足够的Bingo球");
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  // Makes sure of a board before paying, since the lines below index into its 25 numbers.
  if (Numbers(purse.player.info["bingo"]).empty()) NewBoard(purse);
  if (!purse.Pay(Ball, count)) return link.Refuse("没有足够的Bingo球");
  const std::vector<std::string> numbers = Numbers(purse.player.info["bingo"]);
  std::vector<std::string> marked = Numbers(purse.player.info["bingoinfo"]), drawn, won;
  // Each ball brings another number, and none that is marked.
  std::vector<std::string> left;
  // Only hits are remembered between requests, so a number that missed the board can come again
  // later, though not twice in the same request.
  for (int number = 1; number <= Highest; ++number)
    if (const std::string text = std::to_string(number); !std::ranges::count(marked, text)) left.push_back(text);
  for (int i = 0; i < count && !left.empty(); ++i) {
    const auto pick = left.begin() + Random::Range(0, static_cast<int>(left.size()));
    drawn.push_back(*pick);
    if (std::ranges::count(numbers, *pick)) marked.push_back(*pick);
    left.erase(pick);
  }
  std::string lines, prizes;
  size_t full = 0;
  for (const BingoReward& row : GameCache::BingoReward) {
    const int place = ToInt(row.Position);
    const bool isFull = std::ranges::all_of(
        PlacesOf(place), [&](int at) { return std::ranges::count(marked, numbers[static_cast<size_t>(at)]); });
    // Whether this line's reward was given before; the stored 1 keeps it from being given again.
    const bool had = CounterOf(purse.player.info["bingoreward"].String(), std::to_string(row.ID)) == 1;
    // Old and new lines both count towards the three that finish a board.
    full += isFull || had;
    lines += Format("{}{},{}", std::string_view(lines.empty() ? "" : ";"), row.ID, isFull || had ? 1 : 0);
    if (!isFull || had) continue;
    won.push_back(std::to_string(place));
    const SexRewards both = ReadRewards({"Reward", row.Reward}, {.lenient = true});
    for (const RewardShowData& prize : Role::Sex() == 1 ? both.man : both.woman) {
      purse.Give(prize.ItemId, prize.ItemNum, prize.ItemTime);
      prizes += Format("{}{},{},{}", std::string_view(prizes.empty() ? "" : ";"), prize.ItemId, prize.ItemNum,
                       prize.ItemTime);
    }
  }
  // A finished board is replaced along with its marks, so what was gathered above is written only
  // while the board goes on.
  if (full >= LinesOfABoard) {
    NewBoard(purse);
  } else {
    purse.Info("bingoinfo", Join(marked, ";"));
    purse.Info("bingoreward", lines);
  }
  purse.Count("bingo", "#0", count);
  if (!won.empty()) purse.Count("bingo", "#1", static_cast<int>(won.size()));
  purse.Keep(Purse::ByWindow);
  Json reply = Json::Of({{"succ", 1}, {"num", Join(drawn, ";")}});
  // The client is told of places and prizes only when a line was completed.
  if (!won.empty()) reply.Set("index", Join(won, ";")), reply.Set("it", prizes);
  link.Reply(reply);
});

// For looking at an advert.
const Answer advert(Gifts, 6, [](Game& game, Link& link, const Json&) {
  constexpr int Gold = 1, Pays = 50, ADay = 5;
  Purse purse(game, *link.player);
  // Counted first, so the number below includes this advert: the fifth makes 5 and pays, the sixth
  // makes 6 and is refused.
  purse.Count("advert");
  if (CounterOf(purse.player.records["dayConfig"]["advert"].String(), {}) > ADay)
    return link.Refuse("今天的广告奖励已领完");
  purse.Give(Gold, Pays);
  purse.Keep(Purse::Shown);
  link.Done();
});

// Codes that stand on the box. Each counts once for a player.
constexpr struct {
  std::string_view code;
  int item, num;
} Codes[] = {{"MOHAI2026", 70041, 1}, {"ZHANGYU", 70002, 2}, {"HAPPYNEWYEAR", 2, 60}};

const Answer code(Gifts, 2, [](Game& game, Link& link, const Json& request) {
  const std::string typed = Upper(Trim(request["code"].String()));
  const auto known = std::ranges::find(Codes, typed, [](const auto& row) { return row.code; });
  if (known == std::end(Codes)) return link.Refuse("礼包码不正确");
  Purse purse(game, *link.player);
  const std::string used = purse.player.more["codes"].String();
  // The commas on both sides make whole codes match, so a code that is merely part of a used one
  // isn't taken for it.
  if (Contains("," + used + ",", "," + typed + ",")) return link.Refuse("这个礼包码已经用过了");
  purse.player.more.Set("codes", used.empty() ? typed : used + "," + typed);
  purse.Give(known->item, known->num);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

}  // namespace host
