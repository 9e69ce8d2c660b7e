// Table texts: one row a line, its cells between "|". The columns are the row's FIELDS, in their order.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"

class TableUtil {
 public:
  // What the game's data bundle holds: every line is a row. A cell that is no number reads as 0; one whose member is no
  // number and no text is passed over.
  template <class Row>
  static std::vector<Row> ReadTableOfRS(std::string_view text) {
    std::vector<Row> rows;
    EachLine(text, [&](int line, std::string_view content) {
      ParseData(TypeOf<Row>(), &rows.emplace_back(), content, line);
    });
    return rows;
  }
  static void EachLine(std::string_view text, const std::function<void(int line, std::string_view content)>& call);
  static void ParseData(const Type& row, void* object, std::string_view line, int number = 0);

  // What is built into the application, by its path without ending: cells are trimmed, members of enumerations stand by
  // their names, and lines that begin with "#" or "//" are comments. Empty when there is no such table. A name that no
  // member has is a CellFault.
  template <class Row>
  static std::vector<Row> ReadTable(std::string_view path) {
    return ReadContent<Row>(BuiltInText(path));
  }
  template <class Row>
  static std::vector<Row> ReadContent(std::string_view text) {
    std::vector<Row> rows;
    EachLine(text, [&](int line, std::string_view content) {
      if (IsRow(content)) ReadItem(TypeOf<Row>(), &rows.emplace_back(), content, line);
    });
    return rows;
  }
  // The inverse of ReadContent.
  template <class Row>
  static std::string WriteContent(const std::vector<Row>& rows) {
    std::string text;
    for (const Row& row : rows) text += WriteItem(TypeOf<Row>(), &row) + "\r\n";
    return text;
  }

 private:
  static std::string BuiltInText(std::string_view path);
  static bool IsRow(std::string_view line);
  static void ReadItem(const Type& row, void* object, std::string_view line, int number);
  static std::string WriteItem(const Type& row, const void* object);
};
