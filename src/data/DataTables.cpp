/*
 * Fills the shared tables in GameCache and its neighbours from text assets, driven by lists that
 * name each asset, its row type and the routine that fills it. Load goes through the main list in
 * order and stops at the first fault, while Check goes on and also tries the tables that are read
 * later. FillSpare fills single places from a text handed in. Rows pass through EachRow, which
 * parses a line, gives the row to the routine and adds the line number to a fault raised there;
 * LoadAsset then turns that into a TableFault naming the asset.
 */
#include "data/DataTables.h"

#include "core/Debuger.h"
#include "data/ActivityRows.h"
#include "data/ArtResource.h"
#include "data/ChipRows.h"
#include "data/CombatRows.h"
#include "data/DtsRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RankRows.h"
#include "data/RewardRows.h"
#include "data/SceneInfo.h"
#include "data/ShopRows.h"
#include "data/Skill.h"
#include "data/SmallTables.h"
#include "data/SpareRows.h"
#include "data/TableUtil.h"
#include "data/TextRows.h"

namespace {

// A fault whose line is known.
struct LineFault {
  // 0 when the fault concerns the whole table and not one line.
  int line;
  std::string what;
};

// The routine is a plain function pointer, so it can't carry state: each one knows its own
// destination. That lets the lists below be constants.
struct Table {
  std::string_view asset;
  TypeGetter columns;  // null: a form of its own
  void (*fill)(std::string_view text);
  bool optional = false;  // a missing one is an empty one
};

// One routine reads rows of all kinds: `take` gets each in turn, in the same place.
void EachRow(const Type& type, std::string_view text, void (*take)(void* row)) {
  // Room for one row, used again for each line. An array of char from new is aligned for ordinary
  // types of that size, so any such row can be built in it.
  const std::unique_ptr<char[]> place(new char[type.size]);
  TableUtil::EachLine(text, [&](int line, std::string_view content) {
    type.construct(place.get());
    // Ends the row's life at the end of each line, also when parsing or taking throws. Only the
    // object is destroyed here; the memory belongs to place.
    const std::unique_ptr<void, void (*)(void*)> row(place.get(), type.destroy);
    TableUtil::ParseData(type, row.get(), content, line);
    try {
      // The routine may move the contents out; the emptied row is still destroyed as usual.
      take(row.get());
    } catch (const CellFault& fault) {
      // Routines and Init methods raise a CellFault without knowing the line, so it is added here.
      throw LineFault{line, fault.what()};
    }
  });
}
template <class Row, class Take>
void EachRow(std::string_view text, Take) {
  // The callable's value is ignored: only its type is used, and a new one is made for each row.
  // That works only for lambdas without captures, and keeps the inner lambda convertible to a
  // plain function pointer.
  EachRow(TypeOf<Row>(), text, [](void* row) { Take()(std::move(*static_cast<Row*>(row))); });
}

// The container is a template argument and not a parameter, so each table gets a function of its
// own that fits Table::fill.
template <auto& Container, auto Init = nullptr>
void Fill(std::string_view text) {
  // Cleared first, so loading again replaces the rows, and the empty text of a missing optional
  // asset leaves an empty table.
  Container.Clear();
  using Row = typename std::remove_reference_t<decltype(Container)>::Row;
  EachRow<Row>(text, [](Row&& row) {
    // Init must come before Add because the key can depend on it, as InnateLevel's does.
    if constexpr (Init != nullptr) (row.*Init)();
    Container.Add(std::move(row));
  });
}

// The first of several items with one id counts.
void FillItems(std::string_view text) {
  GameCache::Items.Clear();
  EachRow<Item>(text, [](Item&& row) {
    // A repeated id is logged and dropped before Init, and loading goes on; it isn't treated as a
    // fault.
    if (GameCache::Items.Contains(row.ID)) {
      LogError(">>>>>>>>>>>>>>>>>>>>>>>>>>>>>>>>>it.ID  {}", row.ID);
      return;
    }
    row.Init();
    GameCache::Items.Add(std::move(row));
  });
}

void FillBuffs(std::string_view text) {
  GameCache::buffs.Clear();
  EachRow<Buff>(text, [](Buff&& row) {
    // Fighters tell each other of buffs in 16 bits.
    if (row.BuffID > std::numeric_limits<int16_t>::max())
      throw CellFault("BuffID", Format("{} is too large", row.BuffID));
    GameCache::buffs.Add(std::move(row));
  });
}

void FillFightBase(std::string_view text) {
  GameCache::FightBaseList.clear();
  // The pointer leads into the list that was just emptied. It stays null if a row fails below.
  GameCache::FightBaseData = nullptr;
  EachRow<FightBaseData>(text, [](FightBaseData&& row) {
    row.Init();
    GameCache::FightBaseList.push_back(std::move(row));
  });
  if (GameCache::FightBaseList.empty()) throw LineFault{0, "needs at least one row"};
  // Set only after the last push_back, since a growing list may move its rows.
  GameCache::FightBaseData = &GameCache::FightBaseList.front();
}

void FillRewards(std::string_view text) {
  GameCache::Reward.Clear();
  EachRow<Reward>(text, [](Reward&& row) { GameCache::Reward.Add(std::move(row)); });
}

// What is open when the table says nothing.
constexpr struct {
  // Level is the role level that opens the function. An entry with false, such as 符文, is listed
  // but not open.
  FunctionType type;
  int level;
  bool inThisVersion = true;
} BuiltInFunctions[] = {
    {FunctionType::七天登录, 0},    {FunctionType::大乱斗, 0},   {FunctionType::竞技场, 0}, {FunctionType::商城, 0},
    {FunctionType::邮箱, 0},        {FunctionType::背包, 0},     {FunctionType::军备, 0},   {FunctionType::每日任务, 5},
    {FunctionType::好友, 6},        {FunctionType::语音轮盘, 7}, {FunctionType::战阶, 8},   {FunctionType::战队, 9},
    {FunctionType::符文, 9, false}, {FunctionType::Bingo, 10},   {FunctionType::成就, 12},
};

void FillFunctions(std::string_view text) {
  GameCache::functionOpenDataList.Clear();
  EachRow<FunctionTypeData>(text, [](const FunctionTypeData& row) {
    // An empty icon column means 0 and isn't read as a number.
    const int icon = row.Icon.empty() ? 0 : Cell("Icon", row.Icon).Int();
    GameCache::functionOpenDataList.Add({row.Type, row.OpenLevel, row.IsOpen == 1, row.ID, icon, row.Name});
  });
  // The list below is used only if the table gave no row at all. A single row is enough to replace
  // it entirely.
  if (!GameCache::functionOpenDataList.empty()) return;
  // Stands in for the ids that the table would give: they count from 1 in the order of the list,
  // so 七天登录 gets 1.
  int id = 0;
  for (const auto& [type, level, inThisVersion] : BuiltInFunctions)
    GameCache::functionOpenDataList.Add(
        {static_cast<int>(type), level, inThisVersion, ++id, 0, std::string(EnumName(type))});
}

void FillBuffMatrix(std::string_view text) {
  // Built aside and moved over at the end, so a fault leaves the former matrix untouched.
  std::vector<std::vector<int>> matrix;
  TableUtil::EachLine(text, [&](int line, std::string_view content) {
    try {
      const Cells cells = Cell("matrix", content).Split("|");
      // The first line sets the width for all the others.
      const size_t width = matrix.empty() ? cells.size() : matrix.front().size();
      std::vector<int>& row = matrix.emplace_back();
      for (size_t i = 0; i < width; ++i) row.push_back(cells[i].Int());
      // Cells beyond the width are read only so that a bad number there is still noticed. After a
      // first line "1|0|2", the line "0|1|1|5" keeps 0, 1 and 1, and the 5 is merely tried.
      for (size_t i = width; i < cells.size(); ++i) cells[i].Int();
    } catch (const CellFault& fault) {
      throw LineFault{line, fault.what()};
    }
  });
  // Without a line there is no width either, and the log below reads the first row.
  if (matrix.empty()) throw LineFault{0, "needs at least one line"};
  GameCache::BuffMatrix = std::move(matrix);
  Debuger::Log("GameCache.BuffMatrix    矩阵一共有  {} 行 -{} 列 ", GameCache::BuffMatrix.size(),
               GameCache::BuffMatrix.front().size());
}

void FillPaintSizes(std::string_view text) {
  GameCache::UGCMeshDataPaintSizeDic.clear();
  TableUtil::EachLine(text, [](int line, std::string_view content) {
    try {
      const Cells parts = Cell("item", content).Split(";");
      const int size = ToInt(parts[1].Text());
      // emplace doesn't overwrite, so a second line for the same key shows as false and becomes a
      // fault, unlike a repeated item.
      if (!GameCache::UGCMeshDataPaintSizeDic.emplace(parts[0].Text(), size).second)
        throw CellFault("item", Format("{} is there twice", parts[0].Text()));
    } catch (const CellFault& fault) {
      throw LineFault{line, fault.what()};
    }
  });
}

void FillAreas(std::string_view text) {
  try {
    SceneInfo::Parse(text);
  } catch (const CellFault& fault) {
    // Parse gets the whole text at once, so no line can be named.
    throw LineFault{0, fault.what()};
  }
}

// Suits look for items, so items come first.
constexpr Table Tables[] = {
    {"tb_achive_base", TypeOf<AchieveBase>, Fill<GameCache::AchieveBaseDatas, &AchieveBase::InitReward>},
    {"tb_armament", TypeOf<Armament>, Fill<GameCache::luckyDraws>},
    {"tb_artresource", TypeOf<ArtResource>, Fill<GameCache::ArtResource>},
    {"tb_attribute_base", TypeOf<Attribute>, Fill<GameCache::Attributes>},
    {"tb_bingo", TypeOf<BingoReward>, Fill<GameCache::BingoReward>},
    {"tb_buff", TypeOf<Buff>, FillBuffs},
    {"tb_exp", TypeOf<LvExp>, Fill<GameCache::LvExp>},
    {"tb_fight_base", TypeOf<FightBaseData>, FillFightBase},
    {"tb_function_type", TypeOf<FunctionTypeData>, FillFunctions, true},
    {"tb_game_map", TypeOf<GameMap>, Fill<GameCache::Map>},
    {"tb_arm", TypeOf<Arm>, Fill<SmallTables::Mechs>, true},
    {"tb_online_box", TypeOf<Xnzxlh>, Fill<SmallTables::OnlineBoxes>, true},
    {"tb_rank_up", TypeOf<RankUp>, Fill<RankPlace::Steps>, true},
    {"tb_rank_acquire", TypeOf<RankAcquire>, Fill<RankPlace::Series>, true},
    {"tb_rune_open", TypeOf<RuneOpenInfo>, Fill<GameCache::runeopeninfos>, true},
    {"tb_rune_page", TypeOf<RunePageOpenInfo>, Fill<GameCache::runepageopeninfos>, true},
    {"tb_rune_draw", TypeOf<ParameterConfig>, Fill<GameCache::ndjopeninfos>, true},
    {"tb_recast", TypeOf<RecastNeed>, Fill<GameCache::RecastNeedDatas>, true},
    {"tb_giftbag", TypeOf<GiftBag>, Fill<GameCache::GiftBag>},
    {"tb_gold_shop", TypeOf<GoldShop>, Fill<GameCache::GoldShopDatas>, true},
    {"tb_grade_reward", TypeOf<GradeReward>, Fill<GameCache::GradeReward>, true},
    {"tb_guildjob", TypeOf<GuildJob>, Fill<GameCache::GuildJobS, &GuildJob::Init>},
    {"tb_guildlevel", TypeOf<GuildLevel>, Fill<GameCache::GuildLevelS, &GuildLevel::Init>},
    {"tb_init_hero", TypeOf<Hero>, Fill<GameCache::HeroDatas, &Hero::Init>},
    {"tb_innate", TypeOf<Innate>, Fill<GameCache::Innate>, true},
    {"tb_innate_level", TypeOf<InnateLevel>, Fill<GameCache::InnateLevel, &InnateLevel::Init>, true},
    {"tb_item", TypeOf<Item>, FillItems},
    {"tb_emboitement", TypeOf<Emboitement>, Fill<GameCache::Emboitements, &Emboitement::InitEquip>},
    {"tb_level_map", TypeOf<LevelMapData>, Fill<GameCache::LevelMapDataList, &LevelMapData::Init>},
    {"tb_monster", TypeOf<MonsterData>, Fill<GameCache::MonsterDataLists>},
    {"tb_recharge", TypeOf<Recharge>, Fill<GameCache::Recharge, &Recharge::Init>},
    {"tb_reward", TypeOf<Reward>, FillRewards},
    {"tb_shop", TypeOf<Shop>, Fill<GameCache::Shops, &Shop::InitPrice>},
    {"tb_sign_reward", TypeOf<SignReward>, Fill<GameCache::SignReward>, true},
    {"tb_skill", TypeOf<Skill>, Fill<GameCache::BaseSkills, &Skill::Init>},
    {"tb_task_base", TypeOf<TaskBase>, Fill<GameCache::TaskBase>},
    {"tb_trinket_lv", TypeOf<TrinketLv>, Fill<GameCache::trinketLvList, &TrinketLv::InitData>},
    {"tb_trinket_task", TypeOf<TrinketTask>, Fill<GameCache::trinketTaskList>},
    {"tb_vip", TypeOf<Vip>, Fill<GameCache::Vipdatas>, true},
    {"tb_weekend_battle", TypeOf<WeekendBattle>, Fill<GameCache::weekendBattleList, &WeekendBattle::Init>},
    {"npc", TypeOf<NPCData>, Fill<GameCache::NPCDatas>, true},
    {"levelmapTab", TypeOf<LevelMapTabData>, Fill<GameCache::LevelMapTabDataList>},
    {"tips", TypeOf<Tips>, Fill<GameCache::Tips>},
    {"guide", TypeOf<GuideData>, Fill<GameCache::GuideDatas>},
    {"newerguider", TypeOf<NewerGuiderData>, Fill<GameCache::NewerGuiderDatas>},
    {"RaidStarCondition", TypeOf<RaidStarCondition>, Fill<GameCache::RaidStar>},
    {"Ruleread", TypeOf<Ruleread>, Fill<GameCache::Ruleread>},
    {"mappaint", TypeOf<MapPaintData>, Fill<GameCache::MapPaintDatas>},
    {"BuffMatrix", nullptr, FillBuffMatrix},
    {"SceneInfo", nullptr, FillAreas, true},
    {"combination", TypeOf<Combination>, Fill<GameCache::CombinationDatas>},
    {"ugcelement", TypeOf<UgcElement>, Fill<GameCache::ugcelements>},
    {"ugcattbuite", TypeOf<UgcAttbuite>, Fill<GameCache::ugcattbuites>},
    {"ugcMeshData", nullptr, FillPaintSizes},
    {"DTSBombardment", TypeOf<DTSBombardment>, Fill<GameCache::DTSBombardmentList, &DTSBombardment::Init>, true},
    {"battlepattern", TypeOf<BattlePatternData>, Fill<GameCache::BattlePatternDatas>},
};

// Read by fights and windows when they need them: here only tried.
template <class Row>
void Try(std::string_view text) {
  // Runs the Init that a row type has, if any, and then lets the row go, so nothing is stored. The
  // form that takes a number is looked for first and gets 0, as no real value is at hand here.
  EachRow<Row>(text, [](Row&& row) {
    if constexpr (requires { row.Init(int64_t{0}); })
      row.Init(0);
    else if constexpr (requires { row.Init(); })
      row.Init();
  });
}
// Load passes these by; only Check runs them. Each entry needs its columns, because All calls them
// without testing for null.
constexpr Table LaterTables[] = {
    {"tb_dts_item_point", TypeOf<DTSMapItemData>, Try<DTSMapItemData>, true},
    {"tb_dts_circle_plan", TypeOf<DtsNarrowTimeData>, Try<DtsNarrowTimeData>, true},
    {"MapEvacuatePos", TypeOf<MapEvacuatePositionItemData>, Try<MapEvacuatePositionItemData>, true},
    {"tb_client_adparam", TypeOf<ActivityADData>, Try<ActivityADData>, true},
    {"PVEGuide", TypeOf<PVEGuide>, Try<PVEGuide>, true},
    {"PVEColor", TypeOf<PVEColor>, Try<PVEColor>, true},
};

void FillRoyaleBase(std::string_view text) {
  GameCache::DTSFightBaseData = nullptr;
  EachRow<DTSFightBaseData>(text, [](DTSFightBaseData&& row) {
    // Only the first row is kept, though later ones are still parsed. It is shared and constant,
    // so whoever holds the former row can go on using it after a refill.
    if (!GameCache::DTSFightBaseData)
      GameCache::DTSFightBaseData = std::make_shared<const DTSFightBaseData>(std::move(row));
  });
}

void AddNames(std::string_view text) {
  // Adds to the names that are already there, where the other routines start from an empty place.
  EachRow<Name>(text, [](const Name& row) { GameCache::firstName.push_back(row.Content); });
}

// What the data bundle doesn't have, by the places that it would fill.
constexpr Table SpareTables[] = {
    {"UpGradeReward", nullptr, Fill<GameCache::UpGradeReward>},
    {"ZhuchengGuiderDatas", nullptr, Fill<GameCache::ZhuchengGuiderDatas>},
    {"firstName", nullptr, AddNames},
    {"LiveRewards", nullptr, Fill<GameCache::LiveRewards>},
    {"Config", nullptr, Fill<GameCache::Config>},
    {"ItemAttributes", nullptr, Fill<GameCache::ItemAttributes>},
    {"smashShops", nullptr, Fill<GameCache::smashShops>},
    {"actTimes", nullptr, Fill<GameCache::actTimes>},
    {"actConditions", nullptr, Fill<GameCache::actConditions, &ActivityCondition::InitData>},
    {"achLevels", nullptr, Fill<GameCache::achLevels>},
    {"weekLoginRewards", nullptr, Fill<GameCache::weekLoginRewards>},
    {"DTSFightBaseData", nullptr, FillRoyaleBase},
};

std::optional<TableFault> LoadAsset(const Table& table, const DataTables::Source& source) {
  const std::optional<std::string> text = source(table.asset);
  if (!text && !table.optional) return TableFault{std::string(table.asset), 0, "is missing"};
  try {
    // An optional asset that is missing is still filled, with an empty text. This clears old rows
    // and lets FillFunctions put in its built-in list.
    table.fill(text.value_or(""));
  } catch (const LineFault& fault) {
    return TableFault{std::string(table.asset), fault.line, fault.what};
  }
  return {};
}

// Hands the fault back after logging it, so that Load can report and return in one step.
TableFault Report(TableFault fault) {
  LogError("Table {}, line {}: {}", fault.asset, fault.line, fault.what);
  return fault;
}

}  // namespace

std::optional<TableFault> DataTables::Load(const Source& source) {
  for (const Table& table : Tables)
    if (auto fault = LoadAsset(table, source)) return Report(std::move(*fault));
  Debuger::Log("LoadData--Finish");
  return {};
}

bool DataTables::FillSpare(const std::string& place, const std::string& text) {
  const auto table = std::ranges::find(SpareTables, place, &Table::asset);
  // An unknown place gives false without a log entry; a text with a fault gives false too, but is
  // logged.
  if (table == std::end(SpareTables)) return false;
  // This source ignores the name it is asked for and always has a text, so "is missing" can't come
  // up here.
  auto fault = LoadAsset(*table, [&](std::string_view) { return std::optional(text); });
  if (fault) Report(std::move(*fault));
  // Still right after the move above: a moved-from optional keeps its state, and only the fault
  // inside has been emptied.
  return !fault;
}

// Gathers at most one fault for each table, as a routine stops at its first. The main tables go
// through their real routines, so a check also replaces what GameCache holds.
std::vector<TableFault> DataTables::Check(const Source& source) {
  std::vector<TableFault> faults;
  // The two lists differ in length and so in type; spans let one loop walk both.
  for (const std::span<const Table> tables : {std::span<const Table>(Tables), std::span<const Table>(LaterTables)})
    for (const Table& table : tables)
      if (auto fault = LoadAsset(table, source)) faults.push_back(std::move(*fault));
  return faults;
}

std::vector<std::pair<std::string_view, const Type*>> DataTables::All() {
  std::vector<std::pair<std::string_view, const Type*>> all;
  // Null marks a table with a form of its own, such as BuffMatrix, which has no columns to show.
  // The order is that of loading, and the spare places aren't listed.
  for (const Table& table : Tables) all.emplace_back(table.asset, table.columns ? &table.columns() : nullptr);
  for (const Table& table : LaterTables) all.emplace_back(table.asset, &table.columns());
  return all;
}
