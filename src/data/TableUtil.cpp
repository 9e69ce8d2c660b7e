/*
 * Turns lines of text into rows and back, led by each row's field descriptions instead of code per
 * row type. EachLine cuts and numbers the lines; ParseData then reads those of the data bundle,
 * and ReadItem those of built-in tables, where enumerations and lists count too. Both hand plain
 * cells to FillMember, which writes at the field's offset in the object. Object and Type must
 * therefore belong together, as nothing checks it.
 */
#include "data/TableUtil.h"

#include "data/Cell.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"

namespace {

const char* const NoNumber = "Line {}: {} is \"{}\", which is no number; it reads as 0";

// Serves the warning alone; the value is read the same way whatever this returns. Blank cells
// pass, so empty columns don't fill the log.
bool IsNumberText(const Type& type, std::string_view text) {
  if (Trim(text).empty()) return true;
  return type.kind == Kind::Float ? ParseFloat(text).has_value() : ParseInt(text).has_value();
}

// A member of an enumeration; several between ";" are joined bit by bit. An empty text is the member "无".
void ReadEnum(const Field& field, int32_t& value, std::string_view text, int line) {
  std::vector<std::string_view> names = Split(text, ";");
  std::erase(names, "");
  if (names.size() < 2) names = {names.empty() ? "无" : text};
  int32_t joined = 0, member = 0;
  for (const std::string_view name : names) {
    if (!FromText(field.type(), &member, name))
      throw CellFault(Format("line {}, {}", line, field.name), Format("\"{}\" is no {}", name, field.type().name));
    // Members worth 1 and 4 join to 5.
    joined |= member;
  }
  // Stored only once all names are found, so a fault leaves the member as it was.
  value = joined;
}

// Text, whole numbers of 16 and 32 bits, floats: the only kinds a cell of the data bundle fills.
void FillMember(const Field& field, void* object, std::string_view cell, int line) {
  const Type& type = field.type();
  void* member = static_cast<char*>(object) + field.offset;
  if (type.kind == Kind::Text) {
    *static_cast<std::string*>(member) = cell;
    return;
  }
  if (type.kind != Kind::Int && type.kind != Kind::Float) return;
  // Declared out here because cell may view its characters until the end of the function.
  std::string number;  // 1,000.5 is a number
  if (type.kind == Kind::Float && Contains(cell, ",")) cell = number = Replace(std::string(cell), ",", "");
  if (LogEnabled() && !IsNumberText(type, cell)) LogWarning(NoNumber, line, field.name, cell);
  if (type.kind == Kind::Float) {
    *static_cast<float*>(member) = ToFloat(cell);
  } else if (type.size == 2) {
    // A value that doesn't survive the cast becomes 0: 32767 stays, while 40000 would wrap to
    // -25536.
    const int value = ToInt(cell);
    *static_cast<int16_t*>(member) = value == static_cast<int16_t>(value) ? static_cast<int16_t>(value) : int16_t{0};
  } else {
    *static_cast<int32_t*>(member) = ToInt(cell);
  }
}

}  // namespace

void TableUtil::EachLine(std::string_view text, const std::function<void(int, std::string_view)>& call) {
  int number = 0;
  while (!text.empty()) {
    size_t end = 0;
    while (end < text.size() && text[end] != '\n' && text[end] != '\r') ++end;
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(end);
    // "\r\n" is one break, not two. The minimum covers a last line without a break, where nothing
    // is left to remove.
    text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<size_t>(1, text.size()));
    // Empty lines count though they aren't passed on, so the numbers in messages match the text.
    ++number;
    if (!line.empty()) call(number, line);
  }
}

void TableUtil::ParseData(const Type& row, void* object, std::string_view line, int number) {
  const std::vector<std::string_view> cells = Split(line, "|");
  for (size_t i = 0; i < std::min(cells.size(), row.fields.size()); ++i)
    FillMember(row.fields[i], object, cells[i], number);
}

std::string TableUtil::BuiltInText(std::string_view path) {
  if (BuiltIn::Has(path)) return BuiltIn::Text(path);
  LogWarning("资源 <{0}> 读取失败!", path);
  return {};
}

bool TableUtil::IsRow(std::string_view line) {
  line = Trim(line);
  return !line.empty() && !line.starts_with('#') && !line.starts_with("//");
}

void TableUtil::ReadItem(const Type& row, void* object, std::string_view line, int number) {
  const std::vector<std::string_view> cells = Split(line, "|");
  // Unlike ParseData, this visits each field: a missing cell reads as an empty one and overwrites
  // the default.
  for (size_t i = 0; i < row.fields.size(); ++i) {
    const Field& field = row.fields[i];
    const std::string_view cell = i < cells.size() ? Trim(cells[i]) : std::string_view();
    char* const member = static_cast<char*>(object) + field.offset;
    // ReadEnum writes 32 bits, which would spill into the neighbours of a smaller enumeration.
    if (const Type& type = field.type(); type.kind == Kind::Enum && type.size == sizeof(int32_t)) {
      ReadEnum(field, *reinterpret_cast<int32_t*>(member), cell, number);
    } else if (type.kind == Kind::List && type.element().kind == Kind::Int) {
      auto& list = *reinterpret_cast<std::vector<int>*>(member);
      list.clear();
      for (const std::string_view piece : Split(cell, ";"))
        if (const int value = ToInt(piece)) list.push_back(value);
    } else {
      FillMember(field, object, cell, number);
    }
  }
}

std::string TableUtil::WriteItem(const Type& row, const void* object) {
  std::string line;
  for (const Field& field : row.fields) {
    if (&field != &row.fields.front()) line += '|';
    line += ToText(field.type(), static_cast<const char*>(object) + field.offset);
  }
  return line;
}
