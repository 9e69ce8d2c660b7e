// A table cell, or a piece of one, that holds several values.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A value that the table's reader can't use; says which column.
class CellFault : public std::runtime_error {
 public:
  CellFault(std::string_view column, const std::string& what);
};

class Cells;

[[noreturn]] void ThrowTwice(std::string_view key);  // of a table

class Cell {
 public:
  Cell(std::string_view column, std::string_view text) : column(column), text(text) {}
  bool Empty() const { return text.empty(); }
  std::string_view Text() const { return text; }
  // Empty pieces count.
  Cells Split(std::string_view separators) const;
  // Anything but a number is a fault.
  int Int() const;
  int64_t Long() const;
  float Float() const;

 private:
  std::string_view column, text;
};

class Cells {
 public:
  Cells(std::string_view column, std::vector<Cell> pieces) : column(column), pieces(std::move(pieces)) {}
  size_t size() const { return pieces.size(); }
  auto begin() const { return pieces.begin(); }
  auto end() const { return pieces.end(); }
  const Cell& operator[](size_t index) const;  // a missing piece is a fault

 private:
  std::string_view column;
  std::vector<Cell> pieces;
};

// Texts in Chinese tables part their values in both ways.
inline constexpr std::string_view Semicolons = ";；", Commas = ",，", Colons = ":：";
