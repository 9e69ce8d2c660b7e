// Chips: what a player owns, his pages, the machine that gives more of them; and new skills for weapons.
#include "data/ChipRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int Gold = 1, Diamonds = 2;

// A player's chips as they are worked on during one request. Of reads them from player.more, the
// handlers change this copy, and nothing lasts until Keep writes it back. A slot that isn't in a
// page's map is still closed; one that holds 0 is open and empty.
struct ChipBox {
  struct Page {
    std::string name;
    std::map<int, int> slots;  // opened ones by their place, and the chip in each; 0: none
  };
  std::map<int, int> owned;
  std::vector<Page> pages;
  // A page number from 1, not an index into pages.
  int chosen = 1;      // counts in fights
  int64_t freeAt = 0;  // Unix seconds: the next draw for nothing

  static ChipBox Of(const Player& player);
  void Keep(Player& player) const;
  Json ForClient() const;
  // How many of a chip this page could still take; other pages don't matter.
  int Left(const Page& page, int chip) const;
  void OpenReached(const Player& player);
};

// Null for a place that has no row, so callers with a number from a request have to check it.
const RuneOpenInfo* SlotRow(int place) { return GameCache::runeopeninfos.Find(place); }
bool IsChip(int id) {
  const Item* const item = Item::GetItemByID(id);
  return item && item->RuneType > 0;
}

// A slot of each type, and a plain chip for it.
ChipBox Beginning() {
  ChipBox box;
  box.pages.push_back({"芯片页1"});
  // Slots up to order 4 are open from the start, whatever the player's level.
  for (const RuneOpenInfo& row : GameCache::runeopeninfos)
    if (row.Runeorder <= 4) box.pages[0].slots[row.ID] = 0;
  for (const Item& item : GameCache::Items)
    if (item.RuneType > 0 && item.Color == 1) box.owned[item.ID] = 1;
  return box;
}

// Who has a slot's level needn't pay for it.
void ChipBox::OpenReached(const Player& player) {
  // try_emplace leaves slots alone that are there already, so the chips in them stay. That lets
  // this run on every load.
  const int level = player.info["level"].Int();
  for (const RuneOpenInfo& row : GameCache::runeopeninfos)
    if (row.OpenLv <= level)
      for (Page& page : pages) page.slots.try_emplace(row.ID);
}

ChipBox ChipBox::Of(const Player& player) {
  const Json& kept = player.more["chips"];
  // Without saved pages the player gets the beginner's box, made anew on each call until some
  // request keeps it.
  if (!kept.Has("pages")) {
    ChipBox box = Beginning();
    box.OpenReached(player);
    return box;
  }
  ChipBox box{.chosen = kept["chosen"].Int(1), .freeAt = kept["freeAt"].Long()};
  for (const Json& chip : kept["owned"].Items()) box.owned[chip["id"].Int()] = chip["n"].Int();
  for (const Json& entry : kept["pages"].Items()) {
    Page& page = box.pages.emplace_back(Page{entry["name"].String()});
    for (const Json& slot : entry["slots"].Items()) page.slots[slot["at"].Int()] = slot["chip"].Int();
  }
  // Levels may have risen since the last Keep, so reached slots are added on loading and saved
  // with the next change.
  box.OpenReached(player);
  return box;
}

void ChipBox::Keep(Player& player) const {
  // Chips whose number has fallen to 0 are left out, so sold ones vanish from the record here.
  Json chips = Json::List({}), all = Json::List({});
  for (const auto& [id, num] : owned)
    if (num > 0) chips.Add(Json::Of({{"id", id}, {"n", num}}));
  for (const Page& page : pages) {
    Json slots = Json::List({});
    for (const auto& [place, chip] : page.slots) slots.Add(Json::Of({{"at", place}, {"chip", chip}}));
    all.Add(Json::Of({{"name", page.name}, {"slots", slots}}));
  }
  player.more.Set("chips", Json::Of({{"owned", chips}, {"pages", all}, {"chosen", chosen}, {"freeAt", freeAt}}));
}

// Every page may use all that is owned.
int ChipBox::Left(const Page& page, int chip) const {
  // With 3 owned and 2 of them on this page, 1 is left, even if another page wears some too. Since
  // this is computed each time, a chip taken out of a slot needs no booking back.
  const auto held = owned.find(chip);
  int left = held == owned.end() ? 0 : held->second;
  for (const auto& [place, worn] : page.slots) left -= worn == chip;
  return left;
}

Json ChipBox::ForClient() const {
  Json list = Json::List({});
  for (size_t i = 0; i < pages.size(); ++i) {
    Json slots = Json::List({}), stocks = Json::List({});
    // Closed slots aren't in the map and so aren't sent, which is why Open can be 1 throughout.
    // Places without a row are skipped.
    for (const auto& [place, chip] : pages[i].slots)
      if (const RuneOpenInfo* const row = SlotRow(place))
        slots.Add(Json::Of(
            {{"Type", row->RuneType}, {"Loc", place}, {"Order", row->Runeorder}, {"Open", 1}, {"RuneID", chip}}));
    for (const auto& [chip, num] : owned)
      if (const int left = Left(pages[i], chip); left > 0) stocks.Add(Json::Of({{"RuneID", chip}, {"Num", left}}));
    // Pages are numbered from 1 for the client, matching what PageOf expects back.
    const int number = static_cast<int>(i) + 1;
    list.Add(Json::Of({{"ID", number},
                       {"Page", number},
                       {"PageName", pages[i].name},
                       {"Lock", 1},
                       {"RunePageRuneInfoList", slots},
                       {"RunePageRuneItemList", stocks}}));
  }
  return list;
}

const LoginPart pages([](Game&, const Player& player, Json& reply) {
  reply.Set("runepages", ChipBox::Of(player).ForClient());
});

const LevelUp moreSlots([](Purse& purse) {
  // Loading the box already opens the slots of the new level, so it is enough to send it; nothing
  // is saved here.
  purse.Push(3, Json::Of({{"runepages", ChipBox::Of(purse.player).ForClient()}}));
});

// What the chosen page improves counts in fights.
const SeatPart attributes([](const Player& player, Json& seat) {
  const ChipBox box = ChipBox::Of(player);
  std::string text;
  // A chosen number outside the pages gives an empty text rather than a read past the end.
  if (box.chosen >= 1 && box.chosen <= static_cast<int>(box.pages.size()))
    for (const auto& [place, chip] : box.pages[static_cast<size_t>(box.chosen) - 1].slots)
      if (const Item* const item = Item::GetItemByID(chip))
        text += Format("{}{}", text.empty() ? "" : ",", item->FuncParam);
  seat.Set("runeTp", text);
});

// Keeps what a request did, and answers with all pages.
void Answered(Purse& purse, Link& link, const ChipBox& box, Json reply = Json::Of({})) {
  // The box goes into the player before the purse keeps its changes, so both what was paid and
  // what was bought are there by then. Handlers must have done all their checks before they call
  // this.
  box.Keep(*link.player);
  purse.Keep();
  reply.Set("succ", 1);
  reply.Set("runepages", box.ForClient());
  link.Reply(std::move(reply));
  purse.game.rooms.Refresh(link.player->id);  // chips count in the next fight
}

// Takes the client's page number, from 1, and gives null for any other. The pointer leads into
// box.pages, so it mustn't be used after a page has been added.
ChipBox::Page* PageOf(ChipBox& box, int number) {
  return number >= 1 && number <= static_cast<int>(box.pages.size()) ? &box.pages[static_cast<size_t>(number) - 1]
                                                                     : nullptr;
}

const Answer wear("WearRune", [](Game& game, Link& link, const Json& request) {
  // The client's numbers, 1 to 5; their order matters.
  enum { PutIn = 1, TakeOut, Exchange, TakeAllOut, PutAnywhere };
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  ChipBox::Page* const page = PageOf(box, request["rpid"].Int());
  if (!page) return link.Refuse("芯片页不存在");
  const int kind = request["tp"].Int(), chip = request["rid"].Int();
  // Comes before the slot is looked up, because emptying a whole page needs no place.
  if (kind == TakeAllOut) {
    for (auto& [place, worn] : page->slots) worn = 0;
    return Answered(purse, link, box);
  }
  const auto slot = page->slots.find(request["loc"].Int());
  if (slot == page->slots.end()) return link.Refuse("芯片位还没有开启");
  if (kind == TakeOut) {
    slot->second = 0;
    return Answered(purse, link, box);
  }
  if (kind != PutIn && kind != Exchange && kind != PutAnywhere) return link.Refuse("");
  // PutIn and Exchange may replace what is in the slot, but this kind needs an empty one.
  if (kind == PutAnywhere && slot->second) return link.Refuse("没有空的芯片位！");
  const Item* const item = Item::GetItemByID(chip);
  if (!item || item->RuneType != SlotRow(slot->first)->RuneType) return link.Refuse("芯片类型不符");
  // Chips already on this page count as used, the one in this very slot included: with 2 owned and
  // 1 worn here, one more can go in.
  if (box.Left(*page, chip) < 1) return link.Refuse("没有这个芯片");
  slot->second = chip;
  Answered(purse, link, box);
});

const Answer openSlot("UserGoldOpenRune", [](Game& game, Link& link, const Json& request) {
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  ChipBox::Page* const page = PageOf(box, request["crpid"].Int());
  const RuneOpenInfo* const row = SlotRow(request["loc"].Int());
  if (!page || !row) return link.Refuse("芯片位不存在");
  // His client hasn't heard of it yet: he has reached its level since, or lost the answer.
  if (page->slots.contains(row->ID)) return Answered(purse, link, box);
  // Slots of a type open in their order: the one with order 3 needs those with 1 and 2 on the same
  // page. Slots of other types don't matter.
  for (const RuneOpenInfo& before : GameCache::runeopeninfos)
    if (before.RuneType == row->RuneType && before.Runeorder < row->Runeorder && !page->slots.contains(before.ID))
      return link.Refuse("请先开启前面的芯片位！");
  if (!purse.Pay(row->PriceType, row->PriceNum)) return link.Refuse("资源不足");
  page->slots[row->ID] = 0;
  Answered(purse, link, box);
});

const Answer openPage("OpenRunePage", [](Game& game, Link& link, const Json& request) {
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  const int number = request["page"].Int();
  const RunePageOpenInfo* const row = GameCache::runepageopeninfos.Find(number);
  // Pages are bought one after the other: who has 2 can open number 3 and no other.
  if (!row || number != static_cast<int>(box.pages.size()) + 1) return link.Refuse("芯片页不存在");
  if (!purse.Pay(Diamonds, row->PriceNum)) return link.Refuse("钻石不足");
  ChipBox::Page page{Format("芯片页{}", number)};
  // A new page starts with the first slots only, all empty. Slots that were paid for on the first
  // page don't come along; those reached by level are added by OpenReached below.
  for (const auto& [place, chip] : box.pages[0].slots)
    if (SlotRow(place) && SlotRow(place)->Runeorder <= 4) page.slots[place] = 0;
  box.pages.push_back(std::move(page));
  box.OpenReached(*link.player);
  Answered(purse, link, box);
});

const Answer name("ChangeRunePageName", [](Game& game, Link& link, const Json& request) {
  enum { Rename = 1, Choose };
  constexpr size_t LongestName = 14;
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  const int number = request["page"].Int();
  ChipBox::Page* const page = PageOf(box, number);
  if (!page) return link.Refuse("芯片页不存在");
  if (request["tp"].Int() == Choose) {
    // The choice is stored twice: in the box, where the fight's attributes read it, and in the
    // player's config.
    box.chosen = number;
    purse.Config("runePage", number);
  } else {
    // Any kind but Choose is taken as a new name. The old one stays if the new one is refused.
    const auto next = WrittenName(request["name"], LongestName);
    if (!next) return link.Refuse("名字长度不合适");
    page->name = *next;
  }
  Answered(purse, link, box);
});

// The machine

constexpr int64_t FreeEvery = 8 * 3600;

int DrawChip(bool atLeastGood) {
  // The index is the quality. Each chip weighs the full figure of its quality, so two chips of
  // quality 1 weigh 136 together.
  constexpr int Odds[] = {0, 68, 0, 26, 0, 6};  // percent by quality
  std::vector<std::pair<int, int>> chips;
  int all = 0;
  // Each chip is stored with the running total up to and including it. Chips weighing 68, 26 and 6
  // get 68, 94 and 100; a pick of 70 isn't below 68 but is below 94, so it takes the second. A
  // chip of weight 0 repeats the total before it and can't be picked.
  for (const Item& item : GameCache::Items)
    if (item.RuneType > 0 && (!atLeastGood || item.Color > 1))
      chips.emplace_back(item.ID, all += Odds[std::clamp(item.Color, 0, 5)]);
  const int pick = Random::Range(0, all);
  for (const auto& [id, until] : chips)
    if (pick < until) return id;
  // Reached when there is nothing to pick from; the caller takes 0 as a failure.
  return 0;
}

const Answer freeTime("GetFreeTime", [](Game&, Link& link, const Json&) {
  // Seconds still to wait, and 0 once the time has passed.
  const int64_t left = std::max<int64_t>(0, ChipBox::Of(*link.player).freeAt - Now() / 1000);
  link.Reply(Json::Of({{"succ", 1}, {"ft", left}}));
});

const Answer draw("GetRune", [](Game& game, Link& link, const Json& request) {
  const bool ten = request["tp"].Int() == 2;
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  const ParameterConfig* const price = GameCache::ndjopeninfos.Find(ten ? 3 : 2);
  if (!price) return link.Refuse("扭蛋机坏了");
  // A single draw is free once freeAt has passed, and the next wait counts from now, so free draws
  // don't pile up. Ten at once are always paid for and leave freeAt as it is.
  if (!ten && box.freeAt <= Now() / 1000)
    box.freeAt = Now() / 1000 + FreeEvery;
  else if (!purse.Pay(price->Type, price->Value))
    return link.Refuse("钻石不足");
  Json drawn = Json::List({});
  for (int i = 0; i < (ten ? 10 : 1); ++i) {
    // Index 9 is reached only when ten are drawn, so a single draw has no such promise.
    const int chip = DrawChip(i == 9);  // one of ten is a good one
    if (!chip) return link.Refuse("扭蛋机坏了");
    ++box.owned[chip];
    drawn.Add(Json::Of({{"id", chip}, {"n", 1}}));
  }
  purse.Count("chips", {}, ten ? 10 : 1);
  Answered(purse, link, box, Json::Of({{"arr", drawn}}));
});

const Answer sell("SaleItem", [](Game& game, Link& link, const Json& request) {
  const int chip = request["ciid"].Int(), num = request["num"].Int();
  Purse purse(game, *link.player);
  ChipBox box = ChipBox::Of(*link.player);
  if (!IsChip(chip) || num < 1) return link.Refuse("没有这个芯片");
  // Worn ones stay.
  for (const ChipBox::Page& page : box.pages)
    if (box.Left(page, chip) < num) return link.Refuse("芯片正在使用中");
  box.owned[chip] -= num;
  purse.Give(Gold, Item::GetItemByID(chip)->SalePrice * num);
  Answered(purse, link, box);
});

// New skills for a weapon: drawn for stones and gold, and the weapon's at once, whether the answer arrives or not.
// "10001,3002,2001;..."

constexpr const char* Recast = "recast";

// A weapon's two drawn skills; 0 stands for none.
struct Pair {
  int special = 0, grenade = 0;
};

std::map<int, Pair> RecastOf(const Player& player) {
  std::map<int, Pair> skills;
  // A copy that outlives the loop, since the entries are views into it. Entries without exactly
  // three fields are passed over.
  const std::string text = player.config[Recast].String();
  for (const std::string_view entry : Split(text, ";"))
    if (const auto fields = Split(entry, ","); fields.size() == 3)
      skills[ToInt(fields[0])] = {ToInt(fields[1]), ToInt(fields[2])};
  return skills;
}

void GiveSkills(Purse& purse, int weapon, const Pair& drawn) {
  // All weapons share one text, so it is read, changed for this one and written whole; otherwise
  // the others would lose their skills.
  auto skills = RecastOf(purse.player);
  skills[weapon] = drawn;
  std::string text;
  for (const auto& [id, pair] : skills)
    if (pair.special) text += Format("{}{},{},{}", text.empty() ? "" : ";", id, pair.special, pair.grenade);
  purse.Config(Recast, text);
}

// Whatever weapons of the shops have.
int AnySkill(int Item::* place, int except) {
  // A set, so a skill that many weapons have is as likely as one that a single weapon has. place
  // says which of an Item's skill fields is meant.
  std::set<int> all;
  for (const Item& item : GameCache::Items)
    if (item.Is(TbItemSubType1::武器) && item.DTSlv == 0 && item.*place && item.*place != except)
      all.insert(item.*place);
  // If there is no other skill to be had, the present one stays.
  return all.empty() ? except : *std::next(all.begin(), Random::Range(0, static_cast<int>(all.size())));
}

const Answer randomSkills("RandomGetSkill", [](Game& game, Link& link, const Json& request) {
  const int id = request["ciid"].Int();
  const Item* const weapon = Item::GetItemByID(id);
  Purse purse(game, *link.player);
  if (!weapon || !weapon->Is(TbItemSubType1::武器) || purse.Has(id) < 1) return link.Refuse("没有这件武器");
  // The price depends on the weapon's kind and quality; a weapon without such a row can't be
  // recast.
  const auto price = std::ranges::find_if(GameCache::RecastNeedDatas, [weapon](const RecastNeed& row) {
    return row.Type == weapon->Subtype2 && row.Star == weapon->Color;
  });
  if (price == GameCache::RecastNeedDatas.end()) return link.Refuse("这件武器不能洗练");
  if (!purse.Pay(price->ItemId, price->ItemNum)) return link.Refuse("洗练石不足!");
  if (!purse.Pay(Gold, price->GoldNum)) return link.Refuse("金币不足!");
  // What the weapon has now is its last drawn pair, or its own skills where nothing was drawn.
  // These are kept out of the draw so that it brings something new.
  const auto before = RecastOf(*link.player)[id];
  const Pair drawn{AnySkill(&Item::SkillID2, before.special ? before.special : weapon->SkillID2),
                   AnySkill(&Item::SkillID3, before.grenade ? before.grenade : weapon->SkillID3)};
  GiveSkills(purse, id, drawn);
  purse.Keep();
  link.Reply(Json::Of({{"succ", 1}, {"skillId", drawn.special}, {"grenadeSkillID", drawn.grenade}}));
  game.rooms.Refresh(link.player->id);
});

const Answer keepSkills("ReplaceEquipSkill", [](Game&, Link& link, const Json& request) {
  // Changes nothing: randomSkills has already stored the pair. This only confirms that the client
  // asks for the one that is stored, and refuses a pair that a later draw has replaced.
  const Pair has = RecastOf(*link.player)[request["ciid"].Int()];
  const Pair asked{request["skillId"].Int(), request["grenadeSkillID"].Int()};
  if (!has.special || has.special != asked.special || has.grenade != asked.grenade) return link.Refuse("技能已失效");
  link.Done();
});

const SeatPart recastSkills([](const Player& player, Json& seat) {
  // Skills are stored for every recast weapon, but only one that is still held and worn brings
  // them to the seat.
  for (const auto& [weapon, skills] : RecastOf(player))
    if (const auto held = player.items.find(weapon); held != player.items.end() && held->second.wear) {
      seat.Set("wqd", skills.special);
      seat.Set("fwq", skills.grenade);
    }
});

}  // namespace

}  // namespace host
