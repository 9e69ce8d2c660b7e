#include "data/CombatRows.h"

namespace {
void Unpack(std::string_view column, std::string_view text, std::initializer_list<float*> values) {
  const Cells parts = Cell(column, text).Split(Semicolons);
  size_t i = 0;
  for (float* const value : values) *value = parts[i++].Float();
}
}  // namespace

void FightBaseData::Init() {
  if (IsInit) return;
  Unpack("AllMoveSpeed", AllMoveSpeed,
         {&ZhongliMoveSp, &DifangMoveSp, &YoufangMoveSp, &MoyuZhongliMoveSp, &MoyuDiFangMoveSp, &MoyuYouFangMoveSp});
  Unpack("AllHuiMo", AllHuiMo,
         {&PeopleZhongLiHuiMo, &PeopleDiFangiHuiMo, &PeopleYouFangHuiMo, &SPZhongLiHuiMo, &SPDiFangHuiMo,
          &SPYouFangHuiMo});
  Unpack("AllWurang", AllWurang, {&PeopleDiFangWurang, &SPDiFangWuRang});
  Unpack("AllJingHua", AllJingHua, {&PeopleYouFangJingHua, &SPYouFangJingHua});
  if (!AllKillEnemy.empty())
    Unpack("AllKillEnemy", AllKillEnemy,
           {&NormalKill, &TwoEvenKill, &ThreeEvenKill, &FourEvenKill, &FiveEvenKill, &EvenKill});
  IsInit = true;
}

void Hero::Init() {
  if (IsInit) return;
  const Cells parts = Cell("equip", equip).Split(Commas);
  size_t i = 0;
  for (int* const part : {&WeaponId, &TireId, &ClothId, &ShoesId, &Pendant}) *part = parts[i++].Int();
  IsInit = true;
}
