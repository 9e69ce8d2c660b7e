// How fast the game's tables are read: as they are, and a hundred times as much.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "data/DataTables.h"
#include "data/TableUtil.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

const Texts& Shipped() {
  // The folder is read once, at the first call, so reading files stays out of the measured loops.
  // Keys are file names without folder and extension.
  static const Texts texts = [] {
    Texts read;
    for (const auto& file : std::filesystem::directory_iterator(TABLES_FOLDER)) {
      std::ifstream input(file.path(), std::ios::binary);
      read[file.path().stem().string()].assign(std::istreambuf_iterator<char>(input), {});
    }
    return read;
  }();
  return texts;
}

// Every row `times` over, with keys of their own.
Texts Multiply(int times) {
  // Copy i of a row has its number raised by i * 20,000,000. The last of 100 copies adds
  // 1,980,000,000, which still fits an int as long as the shipped number is below some 167
  // million. Shipped keys below 20 million can't meet those of another copy.
  constexpr int Apart = 20'000'000;
  // Here the key is not in the first cell; the number is its place in the row, counted from 0.
  const std::map<std::string_view, size_t> otherKeys{{"tb_function_type", 1}, {"tb_guildjob", 2},
                                                     {"tb_innate_level", 1},  {"tb_rank_acquire", 2},
                                                     {"tb_rank_up", 1},       {"tb_recharge", 1}};
  Texts made = Shipped();
  for (const auto& [name, columns] : DataTables::All()) {
    const auto text = made.find(name);
    if (!columns || text == made.end() || name == "tb_buff") continue;  // buffs have no room for so many ids
    const auto other = otherKeys.find(name);
    const size_t key = other == otherKeys.end() ? 0 : other->second;
    std::string all;
    for (int i = 0; i < times; ++i)
      TableUtil::EachLine(text->second, [&](int, std::string_view line) {
        const std::vector<std::string_view> cells = Split(line, "|");
        for (size_t cell = 0; cell < cells.size(); ++cell) {
          if (cell) all += '|';
          // In copy 2 the key 1001 becomes 40001001 and the key "abc" becomes "abc_2". Other cells
          // stay as they are, so references still point to rows of copy 0 if their keys are
          // numbers.
          if (cell != key)
            all += cells[cell];
          else if (const auto number = ParseInt(cells[cell]))
            all += std::to_string(*number + i * Apart);
          else
            all += Format("{}_{}", cells[cell], i);
        }
        all += '\n';
      });
    // Replaced after the last copy, because the lines read above are views into the old text.
    text->second = std::move(all);
  }
  return made;
}

int64_t Size(const Texts& texts) {
  int64_t size = 0;
  for (const auto& [name, text] : texts) size += static_cast<int64_t>(text.size());
  return size;
}

void Load(benchmark::State& state) {
  // An empty listener keeps the printing of messages out of the measured time.
  SetLogListener([](LogLevel, std::string_view) {});
  const Texts texts = Multiply(static_cast<int>(state.range(0)));
  const auto source = [&](std::string_view name) {
    const auto found = texts.find(name);
    // The text is copied into the optional, so each load's time includes copying the tables.
    return found == texts.end() ? std::nullopt : std::optional(found->second);
  };
  for (auto _ : state)
    if (const auto fault = DataTables::Load(source)) {
      // A table with a fault ends the whole run, since the time of a broken load would mean
      // nothing.
      std::fprintf(stderr, "%s, line %d: %s\n", fault->asset.c_str(), fault->line, fault->what.c_str());
      std::exit(1);
    }
  // Counted in bytes, so that the runs with 1 and 100 copies can be compared by speed.
  state.SetBytesProcessed(state.iterations() * Size(texts));
}
BENCHMARK(Load)->Arg(1)->Arg(100)->Unit(benchmark::kMillisecond);

// The part of it that finds the lines and their cells.
void Split(benchmark::State& state) {
  // The same texts as Load with 100, so the two times can be set against each other. ::Split below
  // is the one for texts, not this function.
  const Texts texts = Multiply(100);
  for (auto _ : state)
    for (const auto& [name, text] : texts)
      TableUtil::EachLine(text, [](int, std::string_view line) { benchmark::DoNotOptimize(::Split(line, "|")); });
  state.SetBytesProcessed(state.iterations() * Size(texts));
}
BENCHMARK(Split)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
