// The rows of a table in its order, found by a key.
#pragma once

#include <deque>
#include <list>
#include <string>
#include <unordered_map>

#include "data/Cell.h"
#include "engine/base/fields.h"
#include "engine/base/text.h"

// FIELDS of a row whose table ends with the columns of whoever edits it. The game uses none of them.
#define FIELDS_CLOSED(...)                \
  std::string AppendTime{}, ModifyTime{}; \
  int Inure = 0, Effect = 0;              \
  FIELDS(__VA_ARGS__, AppendTime, ModifyTime, Inure, Effect)

template <class RowType, auto KeyMember>
class KeyedTable {
 public:
  using Row = RowType;
  using Key = std::remove_cvref_t<decltype(std::declval<Row&>().*KeyMember)>;

  KeyedTable() = default;
  KeyedTable(KeyedTable&&) = default;  // no copies: the index points at the rows
  KeyedTable& operator=(KeyedTable&&) = default;

  // A key that is there already is a fault, and changes nothing.
  Row& Add(Row row) {
    const Key key = row.*KeyMember;
    const auto [place, added] = index.emplace(key, nullptr);
    if (!added) ThrowTwice(Format("{}", key));
    rows.push_back(std::move(row));
    place->second = &rows.back();
    return rows.back();
  }
  bool Contains(const Key& key) const { return index.contains(key); }
  Row* Find(const Key& key) const {  // null when there is none
    const auto found = index.find(key);
    return found == index.end() ? nullptr : static_cast<Row*>(found->second);
  }
  // For keys that must be there: a missing one ends the callback that asked.
  Row& operator[](const Key& key) const {
    if (Row* row = Find(key)) return *row;
    ThrowMissing(__PRETTY_FUNCTION__);
  }
  size_t size() const { return rows.size(); }
  bool empty() const { return rows.empty(); }
  auto begin() { return rows.begin(); }
  auto end() { return rows.end(); }
  auto begin() const { return rows.begin(); }
  auto end() const { return rows.end(); }
  void Clear() {
    index.clear();
    rows.clear();
  }

 private:
  std::list<Row> rows;
  std::unordered_map<Key, void*> index;  // of rows; all tables with such keys share its code
};

// Rows that share a value of one column, in the order in which the values first appear.
template <class RowType, auto GroupMember>
class GroupedTable {
 public:
  using Row = RowType;
  struct Group {
    int key;
    std::deque<Row> rows;
  };
  Row& Add(Row row) {
    Group* group = FindGroup(row.*GroupMember);
    if (!group) group = &groups.emplace_back(Group{row.*GroupMember, {}});
    group->rows.push_back(std::move(row));
    return group->rows.back();
  }
  const std::deque<Row>* Find(int key) const {  // null when there is none
    for (const Group& group : groups)
      if (group.key == key) return &group.rows;
    return nullptr;
  }
  size_t size() const { return groups.size(); }
  bool empty() const { return groups.empty(); }
  auto begin() const { return groups.begin(); }
  auto end() const { return groups.end(); }
  void Clear() { groups.clear(); }

 private:
  Group* FindGroup(int key) {
    for (Group& group : groups)
      if (group.key == key) return &group;
    return nullptr;
  }
  std::deque<Group> groups;
};
