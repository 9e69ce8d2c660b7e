/*
 * Reads and writes maps as text, and knows what can be set about each item. AttributesOf is the
 * centre of it: its order is that of the values in attbuiteChange and of the fields after the
 * first five in a record, so Get, Set, the parser and the writer agree only through it. An item's
 * kind comes from its row in GameCache, so the tables have to be there before a map is read.
 */
#include "modes/usermaps/UGCData.h"

#include <algorithm>
#include <cmath>

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/base/text.h"

namespace {

// The order and length of these lists are part of the stored text. A new order gives old values
// another meaning, and a longer list for monsters makes the parser refuse maps written before.
constexpr UGCAttribute ControlData[] = {autoInk, moveType, autoEdge};  // blocks
constexpr UGCAttribute UGCMonsterData[] = {dropType, refreshTime, attackType};
constexpr UGCAttribute FlyTableData[] = {flyTargetID};  // what has a partner
constexpr UGCAttribute ClockTableData[] = {rotateDirection, rotateSpeed};
constexpr UGCAttribute SpongeTableData[] = {scaleTime, reverTime, hitCount};
constexpr UGCAttribute FanTableData[] = {moveDirection, moveDistance, moveBackTime};

// What nobody set up, where that isn't 0.
constexpr std::pair<UGCAttribute, int> Unset[] = {{moveDistance, 1}, {moveBackTime, 3}, {scaleTime, 2},
                                                  {reverTime, 3},    {hitCount, 2},     {rotateSpeed, 1}};

enum Element : int { Floor = 1, Thing = 2, Mechanism = 3, Hidden = 4, Monster = 5 };

// Both ends belong to the range. A mechanism between them, such as 127, has nothing to set.
constexpr struct {
  int first, last;
  std::span<const UGCAttribute> attributes;
} Mechanisms[] = {{126, 126, FlyTableData},
                  {128, 128, FlyTableData},
                  {129, 130, ClockTableData},
                  {131, 131, SpongeTableData},
                  {132, 134, FanTableData}};

// A part that is no number counts as 0, but fewer than three parts, or one beyond `most` either
// way, refuse the whole vector.
std::optional<Vec3> ReadVector(std::string_view text, float most) {
  const std::vector<std::string_view> parts = Split(text, ",");
  Vec3 vector{0};
  if (parts.size() < 3) return {};
  for (int i = 0; i < 3; ++i) {
    const double number = ParseFloat(parts[static_cast<size_t>(i)]).value_or(0);
    if (std::abs(number) > most) return {};
    vector[i] = static_cast<float>(number);
  }
  return vector;
}

std::optional<UGCData> ReadRecord(const std::vector<std::string_view>& fields) {
  if (fields.size() < 5) return {};
  // An item that can't be read becomes a Header, which is skipped anywhere but at the front. An id
  // outside of int is refused below, before the cast could change it.
  const int64_t id = ParseInt(fields[0]).value_or(0), item = ParseInt(fields[1]).value_or(UGCData::Header);
  const auto place = ReadVector(fields[2], UserMap::Farthest), angles = ReadVector(fields[3], 360),
             scale = ReadVector(fields[4], UserMap::Largest);
  if (!place || !angles || !scale || id < 0 || id > std::numeric_limits<int>::max()) return {};
  return UGCData{static_cast<int>(id), static_cast<int>(item), *place, *angles, *scale, {}};
}

std::string TextOf(Vec3 vector) {
  return Format("{},{},{}", FloatText(vector.x), FloatText(vector.y), FloatText(vector.z));
}

std::string Common(const UGCData& record) {
  return Format("{};{};{};{};{}", record.dataID, record.ugcItem, TextOf(record.ugcPosition), TextOf(record.ugcEuler),
                TextOf(record.ugcScale));
}

}  // namespace

// One thing

std::span<const UGCAttribute> UGCData::AttributesOf(int item) {
  const UgcElement* const row = GameCache::ugcelements.Find(item);
  // An item without a row counts as a block, and so has the settings of one.
  const int itemType = row ? row->Type : Floor;
  if (itemType == Floor || itemType == Thing) return ControlData;
  if (itemType == Monster) return UGCMonsterData;
  for (const auto& [first, last, attributes] : Mechanisms)
    if (item >= first && item <= last) return attributes;
  return {};
}

bool UGCData::IsMonster(int item) {
  const UgcElement* const row = GameCache::ugcelements.Find(item);
  return row && row->Type == Monster;
}

bool UGCData::IsKnown(int item) {
  // Header is left out on purpose: a second one within a map is passed over.
  return item == Relive1 || item == Relive2 || (item != Header && GameCache::ugcelements.Find(item));
}

// Gives the length of the list when the attribute isn't in it; Get and Set compare with that.
static size_t PlaceOf(std::span<const UGCAttribute> attributes, int id) {
  return static_cast<size_t>(std::ranges::find(attributes, id) - attributes.begin());
}

static int UnsetValue(int attribute) {
  const auto found = std::ranges::find(Unset, attribute, [](const auto& entry) { return entry.first; });
  return found == std::end(Unset) ? 0 : found->second;
}

int UGCData::Get(int attribute) const {
  const std::span<const UGCAttribute> known = AttributesOf(ugcItem);
  const size_t i = PlaceOf(known, attribute);
  // What was stored goes first, then the value for what nobody set, and 0 for what the item
  // doesn't have: a new sponge gives 2 for scaleTime and 0 for moveType. This needs attbuiteChange
  // to be no longer than the item's list.
  return i < attbuiteChange.size() ? attbuiteChange[i] : i < known.size() ? UnsetValue(attribute) : 0;
}

void UGCData::Set(int attribute, int value) {
  const std::span<const UGCAttribute> known = AttributesOf(ugcItem);
  const size_t place = PlaceOf(known, attribute);
  if (place >= known.size()) return;
  // Fills all places up to the full list first, so that the chosen one exists and the others keep
  // their meaning. On a new sponge, hitCount 5 stores 2, 3, 5.
  for (size_t i = attbuiteChange.size(); i < known.size(); ++i) attbuiteChange.push_back(UnsetValue(known[i]));
  attbuiteChange[place] = value;
}

void UGCData::ChooseFirst() {
  // Takes what stands before the first comma, of either width: "3,5,7" gives 3. An attribute
  // without a row, such as a partner's id, stays as it is.
  for (const UGCAttribute attribute : AttributesOf(ugcItem))
    if (const UgcAttbuite* const row = GameCache::ugcattbuites.Find(attribute))
      Set(attribute, ToInt(Split(row->Value.empty() ? row->ValueDesc : row->Value, ",，")[0]));
}

// The map

bool UserMap::IsName(std::string_view name) {
  constexpr size_t Longest = 12;
  // Letters are counted, not bytes, so twelve Chinese ones pass. Neither ";" nor "|" can be in a
  // name, or it would break up the map's text.
  const std::u32string letters = ToCodepoints(name);
  const auto isPlain = [](char32_t letter) {
    return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z') ||
           (letter >= 0x4e00 && letter <= 0x9fff);
  };
  return !letters.empty() && letters.size() <= Longest && std::ranges::all_of(letters, isPlain);
}

std::optional<UserMap> UserMap::ParseUGCListFromString(std::string_view text) {
  // The five fields that all records share, then type, num, name, music and environ.
  constexpr size_t HeaderFields = 10;
  UserMap map;
  bool isFirst = true;
  for (const std::string_view entry : Split(text, "|")) {
    if (entry.empty()) continue;
    const std::vector<std::string_view> fields = Split(entry, ";");
    std::optional<UGCData> record = ReadRecord(fields);
    // One bad record refuses the whole map. Things that are passed over as unknown don't count
    // towards the limit.
    if (!record || map.things.size() >= MostRecords) return {};
    if (std::exchange(isFirst, false)) {
      if (record->ugcItem != UGCData::Header || fields.size() != HeaderFields || !IsName(fields[7])) return {};
      map.type = ToInt(fields[5]);
      map.num = ToInt(fields[6]);
      map.name = fields[7];
      map.music = ToInt(fields[8]);
      map.environ = ToInt(fields[9]);
      if (map.type < 17 || map.type > 19 || map.num < 1 || map.num > 8) return {};
      continue;
    }
    if (!UGCData::IsKnown(record->ugcItem)) continue;  // the rest of the map is there
    const std::span<const UGCAttribute> attributes = UGCData::AttributesOf(record->ugcItem);
    // Blocks and things with a partner are read without what was set, if not all of it is there.
    const bool mayLack = attributes.empty() || attributes[0] == autoInk || attributes[0] == flyTargetID;
    // A block has three settings, so 8 fields are whole: with 6 it is read as if it had none,
    // while a monster with 6 refuses the map.
    const size_t whole = 5 + attributes.size(), count = mayLack && fields.size() != whole ? 5 : whole;
    if (fields.size() < count) return {};
    for (size_t i = 5; i < count; ++i) {
      const auto number = ParseInt(fields[i]);
      if (!number) return {};
      // Brought within bounds as 64 bits, before the cast to int could cut it.
      record->attbuiteChange.push_back(static_cast<int>(std::clamp<int64_t>(*number, -100000, 100000)));
    }
    map.things.push_back(std::move(*record));
  }
  // A text without any record has no header either, and is no map.
  return isFirst ? std::nullopt : std::optional(std::move(map));
}

std::string UserMap::UGCDataListToString() const {
  const UGCData header{.ugcItem = UGCData::Header, .ugcScale = Vec3(0)};
  std::string text = Format("{};{};{};{};{};{}", Common(header), type, num, name, music, environ);
  for (const UGCData& thing : things) {
    std::string record = Common(thing);
    for (const UGCAttribute attribute : UGCData::AttributesOf(thing.ugcItem))
      record += Format(";{}", thing.Get(attribute));
    if (UGCData::IsMonster(thing.ugcItem)) Debuger::Log("UGCMonsterData：{}", record);
    text += "|" + record;
  }
  return text;
}

bool UserMap::IsEndless() const {
  constexpr int Turf = 17;
  return type != Turf && std::ranges::none_of(things, UGCData::IsMonster, &UGCData::ugcItem);
}

int UserMap::NextId() const {
  // Starts from 0, so an empty map gives 1, and 0 stays free for a partner that nobody chose. Gaps
  // below the highest id aren't filled.
  int last = 0;
  for (const UGCData& thing : things) last = std::max(last, thing.dataID);
  return last + 1;
}
