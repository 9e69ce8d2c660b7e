/*
 * Answers questions about the logged-in role by setting its data against the rows in GameCache.
 * Look-ups that return pointers point into those shared lists, so a result is good only while the
 * list behind it stays unchanged. Talents and counters are kept as packed text in roleConfig and
 * are parsed afresh on each call, so they come back as copies. Without a logged-in role the
 * look-ups that need one give null or an empty record.
 */
#include "data/CharacterService.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/base/json.h"
#include "engine/base/random.h"

const RoleItem* CharacterService::GetCharacterItemByItemId(int itemId) {
  return GameCache::GameUserInfo ? GameCache::GameUserInfo->FindItem(itemId) : nullptr;
}

// A page that exists but is still locked gives null, just like a number that isn't there.
const CharacterRunePage* CharacterService::GetCharacterRunePage(int pgid) {
  if (!GameCache::GameUserInfo) return nullptr;
  for (const CharacterRunePage& page : GameCache::GameUserInfo->CharacterRunePageList)
    if (page.Page == pgid && page.Lock == 1) return &page;
  return nullptr;
}

std::vector<CharacterRunePage> CharacterService::ReadRunePages(const Json& pages) {
  std::vector<CharacterRunePage> read;
  Read(pages, read);
  return read;
}

std::vector<CharacterInnate> CharacterService::ReadTalents(std::string_view text) {
  std::vector<CharacterInnate> talents;
  // "1,3;2,5" gives talent 1 at level 3 and talent 2 at level 5. An entry without exactly two
  // fields is skipped.
  for (const std::string_view entry : Split(text, ";"))
    if (const auto fields = Split(entry, ","); fields.size() == 2)
      talents.push_back({.ID = ToInt(fields[0]), .InnateID = ToInt(fields[0]), .Level = ToInt(fields[1])});
  return talents;
}

std::optional<CharacterInnate> CharacterService::GetCharacterInnateByInnateID(int talent) {
  const Innate* const row = GameCache::Innate.Find(talent);
  // An empty result means that the talent isn't open to the role: no such row, nobody logged in,
  // or a role level below the row's.
  if (!row || !GameCache::GameUserInfo || GameCache::GameUserInfo->roleInfo->level < row->Level) return {};
  const std::string raised = GameCache::GameUserInfo->roleConfig["innate"].String();
  for (const CharacterInnate& known : ReadTalents(raised))
    if (known.InnateID == talent) return known;
  // Open but not yet raised: the talent comes back with level 0, which callers can tell from the
  // empty result above.
  return CharacterInnate{.ID = talent, .InnateID = talent};
}

const InnateLevel* CharacterService::GetInnateLevel(int talent, int level) {
  // The key must be built just as InnateLevel::Init builds it: talent 12 at level 3 is "12_3".
  return GameCache::InnateLevel.Find(Format("{}_{}", talent, level));
}

// Of two numbers the second counts.
float CharacterService::Percent(const InnateLevel& level) { return 100 * ToFloat(Split(level.Paramnum, ",").back()); }

const RuneOpenInfo* CharacterService::GetRuneOpenInfo(int type, int loc) {
  for (const RuneOpenInfo& slot : GameCache::runeopeninfos)
    if (slot.RuneType == type && slot.ID == loc) return &slot;
  return nullptr;
}

CharacterProperty CharacterService::GetCharacterProperty(ChaProperty property) {
  if (!GameCache::GameUserInfo) return {};
  const std::string text = GameCache::GameUserInfo->roleConfig[Format("cp{}", static_cast<int>(property))].String();
  const auto parts = Split(text, "|");
  // Parts that the text lacks become empty: "5|2" gives Value "5", Param "2" and no OperateTime.
  const auto part = [&](size_t index) { return index < parts.size() ? std::string(parts[index]) : std::string(); };
  return {.Value = part(0), .Param = part(1), .OperateTime = part(2)};
}

std::string CharacterService::RandomChineseName(int) {
  const auto& names = GameCache::firstName;
  return names.empty() ? std::string() : names[static_cast<size_t>(Random::Range(0, static_cast<int>(names.size())))];
}

int CharacterService::GetMaxValue(int type) {
  // Safe time, recovery, energy, hit points, speed, ink-fish speed, ink, attack.
  constexpr int Maxima[] = {42, 17, 56, 18, 28, 8, 9, 7};
  // Types count from 1 and the array from 0, so type 1 gives 42 and type 8 gives 7.
  return type >= 1 && type <= 8 ? Maxima[type - 1] : 0;
}
