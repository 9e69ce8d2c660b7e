/*
 * Unpacks text columns that hold several numbers into the single fields that fights and outfits
 * read. Each Init works once per row and does nothing when called again.
 */
#include "data/CombatRows.h"

namespace {
// Values are matched by position alone, so the order of the pointers in each call is the format of
// the column. Parts beyond the last pointer aren't read.
void Unpack(std::string_view column, std::string_view text, std::initializer_list<float*> values) {
  const Cells parts = Cell(column, text).Split(Semicolons);
  size_t i = 0;
  for (float* const value : values) *value = parts[i++].Float();
}
}  // namespace

void FightBaseData::Init() {
  if (IsInit) return;
  InitMoveSpeed();
  InitHuiMo();
  InitWurang();
  InitJingHua();
  InitEvenKill();
  // Set last, so that a fault in a column doesn't leave a half-read row marked as done.
  IsInit = true;
}

void FightBaseData::InitMoveSpeed() {
  Unpack("AllMoveSpeed", AllMoveSpeed,
         {&ZhongliMoveSp, &DifangMoveSp, &YoufangMoveSp, &MoyuZhongliMoveSp, &MoyuDiFangMoveSp, &MoyuYouFangMoveSp});
}
void FightBaseData::InitHuiMo() {
  Unpack("AllHuiMo", AllHuiMo,
         {&PeopleZhongLiHuiMo, &PeopleDiFangiHuiMo, &PeopleYouFangHuiMo, &SPZhongLiHuiMo, &SPDiFangHuiMo,
          &SPYouFangHuiMo});
}
void FightBaseData::InitWurang() { Unpack("AllWurang", AllWurang, {&PeopleDiFangWurang, &SPDiFangWuRang}); }
void FightBaseData::InitJingHua() { Unpack("AllJingHua", AllJingHua, {&PeopleYouFangJingHua, &SPYouFangJingHua}); }
void FightBaseData::InitEvenKill() {
  // This column may be empty; the six kill values then stay 0.
  if (!AllKillEnemy.empty())
    Unpack("AllKillEnemy", AllKillEnemy,
           {&NormalKill, &TwoEvenKill, &ThreeEvenKill, &FourEvenKill, &FiveEvenKill, &EvenKill});
}

void Hero::Init() {
  if (IsInit) return;
  // Commas here, where the fight columns have semicolons.
  const Cells parts = Cell("equip", equip).Split(Commas);
  size_t i = 0;
  for (int* const part : {&WeaponId, &TireId, &ClothId, &ShoesId, &Pendant}) *part = parts[i++].Int();
  IsInit = true;
}
