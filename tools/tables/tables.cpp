// tables SOURCES OUT: turns the game's tables from the form in which people write them into the texts that the client
// reads, and checks them with the client's own loader.
//
//   # Weapons                                  a comment
//   @ ID | Name | Type | Subtype1 | Skills     the columns of the rows that follow; others stay empty
//   10001 | 机枪 | 1 | 101 | 1,1001;2,1002
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "data/DataTables.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace fs = std::filesystem;

namespace {

int faults = 0;

void Fault(const fs::path& file, int line, std::string_view what) {
  std::fprintf(stderr, "%s:%d: %.*s\n", file.c_str(), line, static_cast<int>(what.size()), what.data());
  ++faults;
}

struct Table {
  fs::path source;
  std::string text;
  std::vector<int> lines;  // of the source, by line of the text
};

// The place of each named column in the row.
std::vector<size_t> ReadColumns(const Type& row, std::string_view names, const fs::path& file, int line) {
  std::vector<size_t> columns;
  for (const std::string_view name : Split(names, "|")) {
    const Field* const field = row.Find(Trim(name));
    if (!field) Fault(file, line, Format("{} has no column \"{}\"", row.name, Trim(name)));
    columns.push_back(field ? static_cast<size_t>(field - row.fields.data()) : 0);
  }
  return columns;
}

Table Convert(const fs::path& file, const Type* row) {
  Table table{file, {}, {}};
  std::ifstream input(file);
  std::vector<size_t> columns;
  int number = 0;
  for (std::string line; std::getline(input, line);) {
    ++number;
    const std::string_view content = Trim(line);
    if (content.empty() || content[0] == '#') continue;
    if (row && content[0] == '@') {
      columns = ReadColumns(*row, content.substr(1), file, number);
      continue;
    }
    std::string made(content);
    if (row) {
      std::vector<std::string> cells;
      const std::vector<std::string_view> values = Split(content, "|");
      if (values.size() > columns.size())
        Fault(file, number, Format("{} cells for {} columns", values.size(), columns.size()));
      for (size_t i = 0; i < std::min(values.size(), columns.size()); ++i) {
        cells.resize(std::max(cells.size(), columns[i] + 1));
        cells[columns[i]] = Trim(values[i]);
      }
      made = Join(cells, "|");
    }
    table.text += made + "\n";
    table.lines.push_back(number);
  }
  return table;
}

void WriteIfChanged(const fs::path& file, const std::string& text) {
  std::ifstream old(file, std::ios::binary);
  if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
  fs::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << text;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) return std::fprintf(stderr, "usage: tables SOURCES OUT\n"), 2;
  const fs::path sources = argv[1], out = argv[2];
  std::map<std::string, Table, std::less<>> tables;
  for (const auto& [name, row] : DataTables::All()) {
    const fs::path file = sources / (std::string(name) + ".txt");
    tables[std::string(name)] = fs::exists(file) ? Convert(file, row) : Table{file, {}, {}};
  }
  for (const TableFault& fault :
       DataTables::Check([&](std::string_view name) { return std::optional(tables.find(name)->second.text); })) {
    const Table& table = tables.find(fault.asset)->second;
    const size_t line = static_cast<size_t>(fault.line) - 1;
    Fault(table.source, line < table.lines.size() ? table.lines[line] : 0, fault.what);
  }
  if (faults) return 1;
  for (const auto& [name, table] : tables) WriteIfChanged(out / "Data" / "Data" / (name + ".txt"), table.text);
}
