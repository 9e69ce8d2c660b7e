// tables SOURCES OUT: turns the game's tables from the form in which people write them into the texts that the client
// reads, and checks them with the client's own loader.
//
//   # Weapons                                         a comment
//   @ ID | Name | Icon | Type | Subtype1 | Skills     the columns of the rows that follow; others stay empty
//   10001 | 机枪 | gun_splash | 1 | 101 | 1,1001;2,1002
//
// Pictures, models, effects and sounds stand by their names: their rows in tb_artresource are made here.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <numeric>
#include <set>

#include "data/DataTables.h"
#include "data/GameData.h"
#include "data/TextRows.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "fight/skills/BaseSkill.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view Art = "tb_artresource", Item = "tb_item";

// A column whose cells name rows of another table. A cell may hold several entries between the separators; the row's
// key is then one of the entry's parts between commas. 0 names nothing.
struct Link {
  std::string_view table, column, target, separators = {};
  // For "1,1001;2,1002" with the separator ";" and part 1 the keys are 1001 and 1002.
  size_t part = 0;
  std::string_view orTarget = {};  // may hold the row, too
};
constexpr std::string_view Rewards = "#;&";
// Each table named here must be one that the game knows, since the checks look it up without a
// test. The order matters, too: NumberArt gives out numbers along this list, so a new link to Art
// can shift the numbers of those behind it. No link may begin in tb_artresource, because NumberArt
// adds rows there while it goes through the linked table.
constexpr Link Links[] = {
    {"tb_achive_base", "Icon", Art},
    {"tb_achive_base", "Title", Item, "#"},
    {"tb_achive_base", "Reward", Item, Rewards},
    {"tb_arm", "ID", Item},
    {"tb_arm", "Model", Art},
    {"tb_armament", "Item", Item},
    {"tb_bingo", "Reward", Item, Rewards},
    {"tb_buff", "OverNextBuff", "tb_buff"},
    {"tb_buff", "ItemMode", Art},
    {"tb_buff", "ItemIcon", Art},
    {"tb_buff", "Effects", Art},
    {"tb_exp", "Reward", Item, Rewards},
    {"tb_function_type", "Icon", Art},
    {"tb_game_map", "Revealmap", Art},
    {"tb_game_map", "ModelID", Art},
    {"mappaint", "MapID", "tb_game_map"},
    {"PVEColor", "MapID", "tb_game_map"},
    {"PVEGuide", "Icon", Art},
    {"tb_giftbag", "itemId", Item, ",:"},
    {"tb_innate", "Icon", Art},
    {"tb_init_hero", "equip", Item, ","},
    {"tb_init_hero", "Emboitement", "tb_emboitement"},
    {"tb_item", "Model", Art},
    {"tb_item", "Icon", Art},
    {"tb_item", "Emboitement", "tb_emboitement"},
    {"tb_item", "Skills", "tb_skill", ";", 1},
    {"tb_emboitement", "IdList", Item, ";"},
    {"tb_level_map", "reward", Item, Rewards},
    {"tb_monster", "IconID", Art},
    {"tb_monster", "MonsterModel", Art},
    {"tb_online_box", "Reward", Item},
    {"tb_recharge", "ExtendItem", Item, Rewards},
    {"tb_reward", "Rewardinfo", Item, Rewards},
    {"tb_shop", "ItemId", Item},
    {"tb_shop", "Prices", Item, ";"},
    {"tb_shop", "GivePrices", Item, ";"},
    {"tb_skill", "SkillIcon", Art},
    {"tb_skill", "SkillVoice", Art, "#"},
    {"tb_skill", "SkillEffect1", Art},
    {"tb_skill", "SkillEffect2", Art},
    {"tb_skill", "SkillEffect3", Art},
    {"tb_skill", "DyeingIMGID", Art},
    {"tb_skill", "BuffIDPool", "tb_buff", ",", 0, Item},  // or the weapon that one swaps for
    {"tb_task_base", "Icon", Art},
    {"tb_task_base", "reward", Item, Rewards},
    {"tb_trinket_lv", "free_reward", Item, Rewards},
    {"tb_trinket_lv", "vip_reward", Item, Rewards},
    {"tb_weekend_battle", "target_reward", Item, Rewards},
    {"tb_weekend_battle", "rankings_award", Item, Rewards},
    {"tb_weekend_battle", "award_win", Item, Rewards},
    {"tb_weekend_battle", "award_fail", Item, Rewards},
    {"ugcelement", "Model", Art},
    {"ugcelement", "Monster", "tb_monster"},
    {"ugcelement", "Designontrol", "ugcattbuite", ","},
    {"DTSBombardment", "UseSkills", "tb_skill"},
    {"tb_dts_item_point", "Info", Item, ";"},
};

// Numbers of art that stands by its name. The gaps are needed: the picture of an empty gauge is the number after it.
constexpr int FirstArt = 5000000, ArtStep = 10;

// Cells stand at the index of their field in `columns`, not in the order of the source. A row may
// be shorter than the list of fields, so its size must be checked before a cell is read. `rows`
// and `lines` run side by side and have to grow together.
struct Table {
  fs::path source;
  const Type* columns = nullptr;  // null: a form of its own, whole lines
  std::vector<std::vector<std::string>> rows;
  std::vector<int> lines;  // of the source, by row

  // The index is the distance of the found field from the first one. It needs a table with
  // `columns` and a name that is among them.
  size_t Column(std::string_view name) const {
    return static_cast<size_t>(columns->Find(name) - columns->fields.data());
  }
  // Row i becomes line i + 1 of the text; main relies on this to lead the loader's faults back to
  // the source.
  std::string Text() const {
    std::string text;
    for (const std::vector<std::string>& row : rows) text += Join(row, "|") + "\n";
    return text;
  }
};
std::map<std::string, Table, std::less<>> tables;
// Faults are counted and not thrown, so one run can show many of them; main looks at the count
// before it goes on.
int faults = 0;

void Fault(const fs::path& file, int line, std::string_view what) {
  std::fprintf(stderr, "%s:%d: %.*s\n", file.c_str(), line, static_cast<int>(what.size()), what.data());
  ++faults;
}

// The place of each named column in the row.
std::vector<size_t> ReadColumns(const Type& row, std::string_view names, const fs::path& file, int line) {
  std::vector<size_t> columns;
  for (const std::string_view name : Split(names, "|")) {
    const Field* const field = row.Find(Trim(name));
    if (!field) Fault(file, line, Format("{} has no column \"{}\"", row.name, Trim(name)));
    // An unknown name still takes a place, so that the cells after it meet their own columns. The
    // fault counted above keeps main from writing anything.
    columns.push_back(field ? static_cast<size_t>(field - row.fields.data()) : 0);
  }
  return columns;
}

// `columns`: those of the rows before the first line of names.
Table Read(const fs::path& file, const Type* row, std::vector<size_t> columns = {}) {
  Table table{file, row, {}, {}};
  std::ifstream input(file);
  int number = 0;
  for (std::string line; std::getline(input, line);) {
    ++number;
    const std::string_view content = Trim(line);
    if (content.empty() || content[0] == '#' || content.starts_with("//")) continue;
    if (row && content[0] == '@') {
      // Each line of names replaces the one before, so a source can change its columns halfway.
      columns = ReadColumns(*row, content.substr(1), file, number);
      continue;
    }
    std::vector<std::string> cells;
    if (row) {
      const std::vector<std::string_view> values = Split(content, "|");
      if (values.size() > columns.size())
        Fault(file, number, Format("{} cells for {} columns", values.size(), columns.size()));
      for (size_t i = 0; i < std::min(values.size(), columns.size()); ++i) {
        // With the columns 0 and 3 the row grows to one cell and then to four; cells 1 and 2 stay
        // empty. Fewer values than columns are allowed, more are a fault.
        cells.resize(std::max(cells.size(), columns[i] + 1));
        cells[columns[i]] = Trim(values[i]);
      }
    } else {
      cells.emplace_back(content);
    }
    table.rows.push_back(std::move(cells));
    table.lines.push_back(number);
  }
  return table;
}

// Numbers in the place of the names of pictures, models, effects and sounds.
void NumberArt() {
  Table& art = tables.find(Art)->second;
  const size_t id = art.Column("ID"), url = art.Column("Url");
  std::map<std::string, std::string, std::less<>> numbers;
  for (const std::vector<std::string>& row : art.rows)
    if (url < row.size()) numbers.emplace(row[url], row[id]);
  int next = FirstArt;
  for (const Link& link : Links) {
    if (link.target != Art || !link.separators.empty()) continue;
    Table& table = tables.find(link.table)->second;
    const size_t column = table.Column(link.column);
    for (std::vector<std::string>& row : table.rows) {
      if (column >= row.size() || row[column].empty() || ParseInt(row[column])) continue;
      // The first new name gets 5000000, the second 5000010; a name that is known leaves `next` as
      // it is.
      const auto [number, added] = numbers.emplace(row[column], std::to_string(next));
      if (added) {
        std::vector<std::string>& made = art.rows.emplace_back(std::max(id, url) + 1);
        made[id] = number->second;
        made[url] = number->first;
        // 0 stands for a row without a source line and keeps `lines` as long as `rows`.
        art.lines.push_back(0);
        next += ArtStep;
      }
      row[column] = number->second;
    }
  }
}

void CheckLinks() {
  // The views point into the cells of `tables`, which must not change while they are in use. The
  // first cell of a row is taken as its key.
  std::map<std::string_view, std::set<std::string_view>> keys;
  for (const auto& [name, table] : tables)
    for (size_t i = 0; i < table.rows.size(); ++i)
      if (!keys[name].insert(table.rows[i][0]).second && name == Item)  // the game only logs these
        Fault(table.source, table.lines[i], Format("ID: {} is there twice", table.rows[i][0]));
  for (const Link& link : Links) {
    const Table& table = tables.find(link.table)->second;
    const size_t column = table.Column(link.column);
    for (size_t i = 0; i < table.rows.size(); ++i) {
      if (column >= table.rows[i].size()) continue;
      const std::string_view cell = table.rows[i][column];
      // Without separators the whole cell is the one entry. It is split at commas all the same, so
      // part 0 is what stands before the first one.
      for (const std::string_view entry : link.separators.empty() ? std::vector{cell} : Split(cell, link.separators)) {
        const std::vector<std::string_view> parts = Split(entry, ",");
        // An entry with too few parts gives an empty key and passes, like 0.
        const std::string_view key = link.part < parts.size() ? Trim(parts[link.part]) : "";
        if (!key.empty() && key != "0" && !keys[link.target].contains(key) && !keys[link.orTarget].contains(key))
          Fault(table.source, table.lines[i], Format("{}: {} is not in {}", link.column, key, link.target));
      }
    }
  }
}

void CheckNumbers(const Table& table) {
  if (!table.columns) return;
  for (size_t i = 0; i < table.rows.size(); ++i)
    for (size_t j = 0; j < table.rows[i].size(); ++j) {
      const std::string& cell = table.rows[i][j];
      const Field& field = table.columns->fields[j];
      const Kind kind = field.type().kind;
      // Empty cells pass whatever their kind, and cells of other kinds than Int and Float aren't
      // looked at.
      if (!cell.empty() && ((kind == Kind::Int && !ParseInt(cell)) || (kind == Kind::Float && !ParseFloat(cell))))
        Fault(table.source, table.lines[i], Format("{}: \"{}\" is no number of its kind", field.name, cell));
    }
}

// Sounds have fixed numbers; their names are those of the files in `folder`.
void CheckSounds(const fs::path& folder) {
  std::set<std::string> clips;
  for (const auto& entry : fs::directory_iterator(folder)) clips.insert(entry.path().stem().string());
  const Table& art = tables.find(Art)->second;
  const size_t url = art.Column("Url"), volume = art.Column("Param");
  for (size_t i = 0; i < art.rows.size(); ++i) {
    const std::vector<std::string>& row = art.rows[i];
    // A key that is no number becomes 0 and lies outside the range below, as do the numbers from
    // 5000000 up that NumberArt gives.
    const int id = ParseInt(row[0]).value_or(0);
    if (id != 6004 && (id < 60001 || id > 63006)) continue;
    if (url >= row.size() || !clips.contains(row[url])) Fault(art.source, art.lines[i], "Url: there is no such sound");
    if (volume < row.size() && !row[volume].empty() && !ParseFloat(row[volume]))
      Fault(art.source, art.lines[i], Format("Param: \"{}\" is no volume", row[volume]));
  }
}

// Columns that name files: where these lie in the content.
constexpr struct {
  std::string_view table, column, folder;
} Drawn[] = {
    {"tb_skill", "SkillEffect1", "Effects"}, {"tb_skill", "SkillEffect2", "Effects"},
    {"tb_skill", "SkillEffect3", "Effects"}, {"tb_buff", "Effects", "Effects"},
    {"tb_item", "Icon", "UI/Icons"},         {"tb_skill", "SkillIcon", "UI/Icons"},
    {"tb_buff", "ItemIcon", "UI/Icons"},     {"tb_game_map", "Revealmap", "UI/Icons"},
    {"tb_monster", "IconID", "UI/Icons"},    {"tb_achive_base", "Icon", "UI/Icons"},
    {"tb_task_base", "Icon", "UI/Icons"},    {"tb_function_type", "Icon", "UI/Icons"},
};
// Models of what one wears, by its subtype.
constexpr std::pair<int, std::string_view> Worn[] = {
    {101, "Model/Equips"}, {103, "Model/Cloths"}, {104, "Model/Shoes"}};

// Goes the way back from NumberArt: the cells hold numbers by now, so `names` leads from the
// number to the Url, and that is looked for among the file names without their endings.
void CheckArt(const fs::path& content) {
  const Table& art = tables.find(Art)->second;
  const size_t url = art.Column("Url");
  std::map<std::string_view, std::string> names;
  for (const std::vector<std::string>& row : art.rows)
    if (url < row.size()) names[row[0]] = row[url];
  std::map<std::string_view, std::set<std::string>> files;
  const auto check = [&](const Table& table, size_t row, std::string_view column, std::string_view folder) {
    const size_t cell = table.Column(column);
    const auto named = cell < table.rows[row].size() ? names.find(table.rows[row][cell]) : names.end();
    // An empty cell or an unknown number isn't reported here; CheckLinks is the one that reports
    // numbers that lead nowhere.
    if (named == names.end()) return;
    const auto [known, isNew] = files.try_emplace(folder);
    if (isNew)
      for (const auto& entry : fs::directory_iterator(content / folder)) known->second.insert(entry.path().stem());
    if (!known->second.contains(named->second))
      Fault(table.source, table.lines[row], Format("{}: there is no \"{}\" in {}", column, named->second, folder));
  };
  for (const auto& [name, column, folder] : Drawn) {
    const Table& table = tables.find(name)->second;
    for (size_t i = 0; i < table.rows.size(); ++i) check(table, i, column, folder);
  }
  const Table& items = tables.find(Item)->second;
  const size_t type = items.Column("Subtype1");
  // The Model of an item is looked for in the folder of its subtype, for 101 in Model/Equips;
  // items of subtypes that aren't in Worn are passed over.
  for (size_t i = 0; i < items.rows.size(); ++i)
    for (const auto& [worn, folder] : Worn)
      if (type < items.rows[i].size() && ParseInt(items.rows[i][type]) == worn) check(items, i, "Model", folder);
}

void CheckSkills() {
  const Table& skills = tables.find("tb_skill")->second;
  const size_t kind = skills.Column("SkillEnum");
  // Here a missing cell is a fault, unlike in CheckNumbers, and one that is no number is asked for
  // as -1.
  for (size_t i = 0; i < skills.rows.size(); ++i)
    if (kind >= skills.rows[i].size() || !BaseSkill::HasKind(ParseInt(skills.rows[i][kind]).value_or(-1)))
      Fault(skills.source, skills.lines[i], "SkillEnum: no fighter can do this");
}

// Tables that are built into the application: their rows have every column, and need no loader.
void CheckBuiltIn(const fs::path& folder) {
  const struct {
    const char* name;
    const Type& row;
    std::string_view key;
    bool needed;
  } builtIn[] = {
      {"ServerData", TypeOf<ServerData>(), "ID", true},
      {"area", TypeOf<ServerData>(), "ID", true},
      {"ConfigData", TypeOf<ConfigData>(), "Name", false},
      {"GuiderData", TypeOf<GuiderData>(), "ID", true},
  };
  for (const auto& [name, row, key, needed] : builtIn) {
    // These sources need no line of names: 0, 1, 2 and so on put each cell at the field of the
    // same index.
    std::vector<size_t> columns(row.fields.size());
    std::iota(columns.begin(), columns.end(), 0);
    const Table table = Read(folder / (std::string(name) + ".txt"), &row, columns);
    if (needed && table.rows.empty()) Fault(table.source, 0, "needs at least one row");
    CheckNumbers(table);
    std::set<std::string_view> keys;
    const size_t column = table.Column(key);
    for (size_t i = 0; i < table.rows.size(); ++i) {
      // Only rows with all cells go on to the search for duplicates, since a short one may not
      // reach the key column.
      if (table.rows[i].size() < columns.size())
        Fault(table.source, table.lines[i], Format("{} cells for {} columns", table.rows[i].size(), columns.size()));
      else if (!keys.insert(table.rows[i][column]).second)
        Fault(table.source, table.lines[i], Format("{}: {} is there twice", key, table.rows[i][column]));
    }
  }
}

void WriteIfChanged(const fs::path& file, const std::string& text) {
  std::ifstream old(file, std::ios::binary);
  // A file with the same bytes isn't touched, so it keeps its time of change.
  if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
  fs::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << text;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) return std::fprintf(stderr, "usage: tables SOURCES OUT\n"), 2;
  const fs::path sources = argv[1], out = fs::path(argv[2]) / "Data" / "Data";
  const auto known = DataTables::All();
  // Each known table gets an entry, even without a source, so that later lookups find it and an
  // empty text is written for it.
  for (const auto& [name, columns] : known) tables[std::string(name)] = {{}, columns, {}, {}};
  for (const auto& entry : fs::directory_iterator(sources)) {
    const std::string name = entry.path().stem().string();
    // The digits at the end are cut off: "table12" takes the columns of "table" but is kept under
    // its full name.
    const std::string kind = name.substr(0, name.find_last_not_of("0123456789") + 1);  // one table for each map
    const auto found = std::ranges::find_if(known, [&](const auto& one) { return one.first == kind; });
    if (found == known.end()) {
      Fault(entry.path(), 0, "the game has no such table");
      continue;
    }
    tables[name] = Read(entry.path(), found->second);
  }
  // Stops here because an unknown column name has put cells in the wrong place, and the checks
  // below would report faults that only follow from it.
  if (faults) return 1;
  NumberArt();
  CheckLinks();
  for (const auto& [name, table] : tables) CheckNumbers(table);
  CheckSounds(sources / ".." / "Audio");
  CheckArt(sources / "..");
  CheckSkills();
  CheckBuiltIn(sources / ".." / "BuiltIn" / "builtin" / "Data");
  for (const TableFault& fault :
       DataTables::Check([](std::string_view name) { return std::optional(tables.find(name)->second.Text()); })) {
    const Table& table = tables.find(fault.asset)->second;
    const size_t line = static_cast<size_t>(fault.line) - 1;
    Fault(table.source, line < table.lines.size() ? table.lines[line] : 0, fault.what);
  }
  // Nothing is written unless all checks pass, so the output of an earlier run stays as it was.
  if (faults) return 1;
  for (const auto& [name, table] : tables) WriteIfChanged(out / (name + ".txt"), table.Text());
  // Takes away the texts of tables whose source is gone. Any other file here whose stem is no
  // table name goes, too, so the folder must not be used for anything else.
  if (fs::exists(out))
    for (const auto& entry : fs::directory_iterator(out))
      if (!tables.contains(entry.path().stem().string())) fs::remove(entry.path());
}
