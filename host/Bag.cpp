// What players wear, use and open, and the titles that they have earned.
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Settlement.h"
#include "host/Subject.h"

namespace host {

namespace {

// Handles what players do with their belongings: wearing, opening gifts, using cards and choosing
// titles. The handlers check the request, change the player's items or texts through a Purse and
// keep it before they answer. Clothes that have run out are taken off at login and replaced where
// possible. Cards move from the bag into a text in the player's config, from which UseCards takes
// their bonus after a fight and counts them down.
constexpr int Bag = 4;
constexpr int64_t Day = 24 * 3600;

// An expiry of 0 means for ever; otherwise it is a time in seconds, and at that very second the
// thing is already over.
bool Lasts(const Holding& held) { return held.num > 0 && (held.expiry == 0 || held.expiry > Now() / 1000); }

bool Fits(const Item& item, const Player& player) {
  return item.Sex == static_cast<int>(GameSex::通用) || item.Sex == player.info["sex"].Int();
}

// Whether the suit's set has a part of this kind. A suit without a set, or a part without an item,
// covers nothing.
bool Covers(const Item& suit, int kind) {
  if (const Emboitement* const set = GameCache::Emboitements.Find(suit.Emboitement))
    for (const int part : {set->Hat, set->Clothes, set->Shoes, set->Bag})
      if (const Item* const item = Item::GetItemByID(part); item && item->Subtype1 == kind) return true;
  return false;
}

// A suit that covers the place has to go, or nobody would see the new piece.
bool MustGo(const Item& worn, const Item& next) {
  if (worn.Subtype1 == next.Subtype1) return true;
  // Asked of the worn piece alone: a new hat removes a suit with a hat, but a new suit leaves a
  // worn hat marked as worn.
  return worn.Is(TbItemSubType1::套装) && Covers(worn, next.Subtype1);
}

// Kind and id of each worn piece, as in "102,2005;103,3001". Ids without an item are left out.
std::string Equips(const Player& player) {
  std::string text;
  for (const auto& [id, held] : player.items)
    if (const Item* const item = held.wear ? Item::GetItemByID(id) : nullptr)
      text += Format("{}{},{}", text.empty() ? "" : ";", item->Subtype1, id);
  return text;
}

// Reads the wear marks, so it has to come after all of them are set. The info and the client get
// the same text.
void TellClothes(Purse& purse) {
  const std::string text = Equips(purse.player);
  purse.player.info.Set("Equipids", text);
  purse.Push(3, Json::Of({{"equipids", text}}));
}

const Answer wear(Bag, 2, [](Game& game, Link& link, const Json& request) {
  Player& player = *link.player;
  const int id = request["itemId"].Int();
  const Item* const next = Item::GetItemByID(id);
  const auto held = player.items.find(id);
  if (!next || held == player.items.end() || !Lasts(held->second)) return link.Refuse("没有这个物品");
  if (next->Type != static_cast<int>(TbItemType::装备) || !Fits(*next, player)) return link.Refuse("这个不能穿");
  Purse purse(game, player);
  // The piece itself is passed over, so that wearing it again changes nothing. Each piece taken
  // off is touched as well as the new one.
  for (auto& [other, worn] : player.items)
    if (const Item* const item = worn.wear && other != id ? Item::GetItemByID(other) : nullptr)
      if (MustGo(*item, *next)) worn.wear = 0, purse.Touch(other);
  player.items[id].wear = 1;
  purse.Touch(id);
  TellClothes(purse);
  purse.Keep();
  link.Done();
  // Comes last, when the new clothes are already in the player's info.
  game.rooms.Refresh(player.id);
});

// What he has for that place for ever; 0: nothing.
int Instead(const Player& player, int kind) {
  // The first match wins. Things with an expiry don't count, so the replacement can't run out in
  // its turn.
  for (const auto& [id, held] : player.items)
    if (const Item* const item = Item::GetItemByID(id);
        item && item->Subtype1 == kind && held.num > 0 && held.expiry == 0 && Fits(*item, player))
      return id;
  return 0;
}

// What has run out isn't worn any more. The next room tells him.
const AtLogin undress([](Game& game, Link& link) {
  enum Part { Weapon = 1, Hat, Clothes, Shoes };  // nobody is without
  constexpr int FirstKind = 101;
  Player& player = *link.player;
  Purse purse(game, player);
  Json notices = Json::List({});
  for (auto& [id, held] : player.items) {
    // Null for whatever isn't worn or still lasts, so the loop goes on to the next.
    const Item* const item = held.wear && !Lasts(held) ? Item::GetItemByID(id) : nullptr;
    if (!item) continue;
    held.wear = 0, purse.Touch(id);
    // Kind 102 gives 102 - 101 + 1 = 2, a hat. Kinds after the shoes, from 105 on, get no
    // replacement and next stays 0.
    const int part = item->Subtype1 - FirstKind + Weapon, next = part <= Shoes ? Instead(player, item->Subtype1) : 0;
    // Instead returns an id that is in the items, so this adds no entry to the map while the loop
    // runs over it.
    if (next) player.items[next].wear = 1, purse.Touch(next);
    notices.Add(Json::Of({{"oen", item->Name}, {"oeid", next}, {"oes", player.info["sex"]}, {"oety", part}}));
  }
  // Nothing had run out, so he is told nothing.
  if (notices.Items().empty()) return;
  TellClothes(purse);
  purse.Push(3, Json::Of({{"outTimeItem", notices}}));
  purse.Keep();
});

// Gifts

const LoginPart vouchers([](Game&, const Player& player, Json& reply) {
  // Takes out the social part, adds to it and puts it back, so that what the reply already holds
  // there is kept.
  Json social = reply["social"];
  reply.Set("social", social.Set("GiftCertificates", VouchersOf(player)));
});

const Answer open(Bag, 6, [](Game& game, Link& link, const Json& request) {
  const int id = request["itemId"].Int();
  const GiftBag* const gift = GameCache::GiftBag.Find(id);
  Purse purse(game, *link.player);
  if (!gift || !purse.Pay(id, 1)) return link.Refuse("礼包不存在！");
  // Three lists that belong together by position. Where the later ones are too short, a number
  // counts as 1 and the days as 0.
  const auto items = Split(gift->itemId, ","), numbers = Split(gift->Number, ","), days = Split(gift->Time, ",");
  const bool oneOfThem = gift->Selectquantity > 0;
  // A negative index becomes 0 before the cast, which would otherwise make it a huge number.
  const auto chosen = static_cast<size_t>(std::max(0, request["index"].Int()));
  if (oneOfThem && chosen >= items.size()) return link.Refuse("请先选择一件");
  for (size_t i = 0; i < items.size(); ++i) {
    if (oneOfThem && i != chosen) continue;
    const auto choices = Split(items[i], ":");
    // An entry like "5001:5002" has the man's item first and the woman's second; one without a
    // colon is for both.
    const bool woman = link.player->info["sex"].Int() != 1 && choices.size() > 1;
    purse.Give(ToInt(choices[woman]), i < numbers.size() ? ToInt(numbers[i]) : 1, i < days.size() ? ToInt(days[i]) : 0);
  }
  purse.Keep(Purse::Shown);
  link.Done();
});

// Cards: more experience or gold, for some fights or some hours. "120001,5;120002,1767600000"

constexpr const char* Cards = "eacBuff";

// Decides how the number kept beside a card is read: as the second at which it ends, or as fights
// that are left.
bool ForHours(const Item& card) {
  return card.Subtype2 == static_cast<int>(TbItemSubType2::经验卡持续时间) ||
         card.Subtype2 == static_cast<int>(TbItemSubType2::金币卡持续时间);
}

std::map<int, int64_t> CardsOf(const Player& player) {
  std::map<int, int64_t> cards;
  const std::string text = player.config[Cards].String();
  for (const std::string_view entry : Split(text, ";"))
    if (const auto pair = Split(entry, ","); pair.size() == 2) cards[ToInt(pair[0])] = ToLong(pair[1]);
  return cards;
}

// Cards with nothing left disappear here, so callers just set them to 0.
void KeepCards(Purse& purse, const std::map<int, int64_t>& cards) {
  std::string text;
  for (const auto& [id, left] : cards)
    if (left > 0) text += Format("{}{},{}", text.empty() ? "" : ";", id, left);
  purse.Config(Cards, text.empty() ? "0" : text);  // an empty text would change nothing
}

const Answer use(Bag, 1, [](Game& game, Link& link, const Json& request) {
  const Item* const card = Item::GetItemByID(request["itemId"].Int());
  const bool isCard = card && (card->Is(TbItemSubType1::经验卡) || card->Is(TbItemSubType1::金币卡));
  Purse purse(game, *link.player);
  if (!isCard || !purse.Pay(card->ID, 1)) return link.Refuse("没有这个物品");
  auto cards = CardsOf(*link.player);
  // A card that isn't running yet enters the map with 0.
  int64_t& left = cards[card->ID];
  // Time is added to the end of a running card, or to now if it is over: with one hour left, a
  // card of two hours gives three. Fights are simply added, 5 and 10 to 15.
  left = ForHours(*card) ? std::max(left, Now() / 1000) + card->AdditionParam * 3600 : left + card->AdditionParam;
  KeepCards(purse, cards);
  purse.Keep();
  link.Done();
});

// Titles

void WearTitle(Game& game, Link& link, const std::string& title) {
  Purse purse(game, *link.player);
  purse.Info("title", title);
  purse.Keep();
  link.Done();
  game.rooms.Refresh(link.player->id);
}

const Answer title(Bag, 7, [](Game& game, Link& link, const Json& request) {
  const std::string id = std::to_string(request["itemId"].Int());
  // Commas around both keep title 12 from being found in 112. The id went through a number, so it
  // can't bring commas of its own.
  if (!Contains("," + link.player->info["titleinfo"].String() + ",", "," + id + ","))
    return link.Refuse("还没有获得这个称号");
  WearTitle(game, link, id);
});
const Answer noTitle(Bag, 8, [](Game& game, Link& link, const Json&) { WearTitle(game, link, "0"); });

const Answer others(Bag, [](Game&, Link& link, const Json&) { link.Refuse("没有这个物品"); });

// Something of everything, so that every button has a use from the first day on.
const NewRole things([](Player& player) {
  constexpr int Gift = 70041, Choice = 70043, ExperienceCard = 120001, GoldCard = 120011, Stone = 110001,
                Rainbow = 10005;
  const int64_t now = Now() / 1000;
  player.items[Gift] = {2, 0, now, 0};
  player.items[Choice] = player.items[ExperienceCard] = player.items[GoldCard] = {1, 0, now, 0};
  player.items[Stone] = {6, 0, now, 0};
  // The one thing here that runs out, after three days; the others have an expiry of 0.
  player.items[Rainbow] = {1, 0, now, now + 3 * Day};
});

}  // namespace

// Adds up the bonus of the cards that count for this fight and uses them up by one fight. Cards of
// the same kind add to each other, and their ids are listed in counted.
CardBonus UseCards(Purse& purse, const FightReport& report) {
  CardBonus bonus;
  auto cards = CardsOf(purse.player);
  if (cards.empty()) return bonus;
  for (auto& [id, left] : cards) {
    const Item* const card = Item::GetItemByID(id);
    if (!card) continue;
    const auto kind = static_cast<TbItemSubType2>(card->Subtype2);
    const bool forWins = kind == TbItemSubType2::胜利经验卡持续场次 || kind == TbItemSubType2::胜利金币卡持续场次;
    const bool forFriends = kind == TbItemSubType2::好友经验卡持续场次 || kind == TbItemSubType2::好友金币卡持续场次;
    // A card whose condition isn't met gives nothing and loses nothing: one for wins waits through
    // a lost fight.
    if ((forWins && !report.won) || (forFriends && report.people < 2)) continue;
    if (ForHours(*card) && left < Now() / 1000) {
      left = 0;
      continue;
    }
    (card->Is(TbItemSubType1::经验卡) ? bonus.experience : bonus.gold) += card->Addition;
    bonus.counted += (bonus.counted.empty() ? "" : ",") + std::to_string(id);
    // Counted down after its bonus was added, so the last fight still brings it. Cards for hours
    // end by the clock alone.
    if (!ForHours(*card)) --left;
  }
  KeepCards(purse, cards);
  return bonus;
}

}  // namespace host
