/*
 * Reads numbers out of table cells and throws a CellFault when the text doesn't fit. Split hands
 * the column on to each piece, so a fault deep inside still names it. Cells are views, so the
 * strings they were made from must outlive them.
 */
#include "data/Cell.h"

#include "engine/base/text.h"

CellFault::CellFault(std::string_view column, const std::string& what)
    : std::runtime_error(Format("{}: {}", column, what)) {}

void ThrowTwice(std::string_view key) { throw CellFault("key", Format("{} is there twice", key)); }

Cells Cell::Split(std::string_view separators) const {
  std::vector<Cell> pieces;
  for (const std::string_view piece : ::Split(text, separators)) pieces.emplace_back(column, piece);
  return {column, std::move(pieces)};
}

int64_t Cell::Long() const {
  if (const auto number = ParseInt(text)) return *number;
  throw CellFault(column, Format("\"{}\" is no whole number", text));
}

int Cell::Int() const {
  const int64_t number = Long();
  // 3000000000 doesn't survive the cast unchanged, so it is refused.
  if (number == static_cast<int32_t>(number)) return static_cast<int32_t>(number);
  throw CellFault(column, Format("{} is too large", text));
}

float Cell::Float() const {
  if (const auto number = ParseFloat(text)) return static_cast<float>(*number);
  throw CellFault(column, Format("\"{}\" is no number", text));
}

const Cell& Cells::operator[](size_t index) const {
  if (index < pieces.size()) return pieces[index];
  // The message counts from one: index 2 of two pieces asks for value 3.
  throw CellFault(column, Format("has {} values, value {} is needed", pieces.size(), index + 1));
}
