/*
 * Holds one fixed table that ties each kind to a member of Attribute, its sign, unit and bar
 * length. A caller reads the number with row.*kind.value and writes it with Amount. Find and In
 * return pointers into the static table, which stay valid.
 */
#include "data/AttributeKind.h"

// The sign comes from the kind, so the amount is given without one: 5 of 复活时间 becomes "-5%".
std::string AttributeKind::Amount(float amount) const { return Format("{}{}{}", sign, FloatText(amount), unit); }

const std::vector<AttributeKind>& AttributeKind::All() {
  using enum PropertyInfoEnum;
  // Find goes by position, so an entry put in the middle would shift all later kinds. Where the
  // last value is left out, fullBar is 0.
  static const std::vector<AttributeKind> all = {
      {移动速度, &Attribute::Speed1, '+', "%", 40},
      {复活时间, &Attribute::Safetime, '-', "%", 80},
      {能量回复, &Attribute::Energy, '+', "%", 80},
      {回墨效率, &Attribute::Recover, '+', "%", 60},
      {耗墨效率, &Attribute::Ink, '-', "%", 30},
      {伤害, &Attribute::Attack, '+', "%", 10},
      {附加血量, &Attribute::Blood, '+', "", 100},
      {储墨量, &Attribute::Inkstorage, '+', "%", 9},
      {射程, &Attribute::Range, '+', "%"},
      {生命回复, &Attribute::HealthRegen, '+', ""},
      {攻击速度, &Attribute::Aspd, '+', "%"},
      {机枪攻击力, &Attribute::MachineGun, '+', "%"},
      {狙击枪攻击力, &Attribute::SniperRifle, '+', "%"},
      {刷子攻击力, &Attribute::Brush, '+', "%(适用于甩动)"},
      {加特林攻击力, &Attribute::Gatling, '+', "%"},
      {泡泡枪攻击力, &Attribute::Shotgun, '+', "%"},
  };
  return all;
}

const AttributeKind* AttributeKind::Find(int kind) {
  const auto& all = All();
  // Kinds count from 1: 1 is the first entry, 16 the last, while 0 and 17 give null.
  return kind >= 1 && kind <= static_cast<int>(all.size()) ? &all[static_cast<size_t>(kind) - 1] : nullptr;
}

std::vector<const AttributeKind*> AttributeKind::In(const Attribute& row) {
  std::vector<const AttributeKind*> kinds;
  for (const std::string_view code : Split(row.Type, ","))
    if (const AttributeKind* const kind = Find(ToInt(code))) kinds.push_back(kind);
  return kinds;
}
