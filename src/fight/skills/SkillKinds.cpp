/*
 * Maps the number of a skill's kind to the class that runs it, the slot of the fighter it goes
 * into, its traits and, for guns, how shots look. Equipping looks a row up with SkillKind::Of,
 * makes the class by its name, puts it into the slot and follows the traits. Classes are named as
 * text, so the compiler can't check them: a name here must be the one under which the class
 * registers itself, as "PaoPaoGunSkill" does. HasKind asks beforehand whether both sides agree.
 */
#include "fight/skills/SkillKinds.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/BaseSkill.h"

namespace {

using P = PlayerControllerManager;
using A = AppendObjectController;
using S = SkillEnums;
using K = SkillKind;
using enum SkillKind::Traits;

// Saves repeating the slot, since what it makes goes into attackSkill, and adds a shot. Fields of
// the shot that a row doesn't name keep their defaults. Rows written without it, such as S::Brush,
// can use the same slot but leave the whole shot at its default.
constexpr SkillKind Gun(S kind, const char* className, uint8_t traits, const K::Shot& shot) {
  return {kind, className, &P::attackSkill, traits, shot};
}

// The search takes the first match, so a kind entered twice would use its upper row; otherwise the
// order is free. Several kinds may share a class and differ only in their data: PlaceSkill serves
// traps, turrets and mines. A class may also go into different slots, as InkinessSkill does for
// S::MoshuiWuran and S::Smoke. Kinds with the same slot replace each other: a fighter who gets a
// turret loses his grenade. A new kind needs its row here and a registered class.
constexpr SkillKind Kinds[] = {
    Gun(S::Bullet, "MachineGunSkill", Plain, {.flashes = true, .scatters = true, .mount = &A::waterGunNativeTransform}),
    Gun(S::XunLi, "XuliSkill", SecondRow, {.flashes = true, .charges = true, .mount = &A::xuliNativeTransform}),
    Gun(S::ShakeInk, "BrushSkill", SecondRow, {.drips = true, .fall = {0.9f, 3, 8}, .mount = &A::brushNativeTransform}),
    {S::Brush, "BrushSkill", &P::attackSkill, SecondRow},
    {S::FengHouPao, "FengHouPaoSkill", &P::activeSkill},
    {S::WuDi, "WuDiSkill", &P::activeSkill},
    {S::HuoJianPao, "HuoJianPaoSkill", &P::activeSkill},
    {S::Grenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    Gun(S::PaoPao, "PaoPaoGunSkill", Plain, {.drips = true, .flashes = true, .mount = &A::waterGunNativeTransform}),
    Gun(S::Gatling, "GatlingSkill", Plain,
        {.drips = true, .flashes = true, .charges = true, .fall = {0.92f, 3, 10}, .mount = &A::gatlingNativeTransform}),
    {S::ChangeGun, "ChangeGunSkill", &P::activeSkill, Detached},
    Gun(S::LongJuanFeng, "LongJuanFengSkill", Plain, {.flashes = true, .mount = &A::waterGunNativeTransform}),
    {S::AlwaysGrenade, "AlwaysGrenadeSkill", &P::activeSkill},
    {S::LiquidGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::MucusGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::LandmindGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::DenonAttack, "DenonAttackSkill", &P::activeSkill},
    {S::Attraction, "ParticleCannonSkill", &P::activeSkill},
    {S::PaoPaoTujin, "PaoPaoTujinSkill", &P::grenadeSkill, KeepsCost},
    {S::PlaceItem, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::BuffPools, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::HitFloor, "HitFloorSkill", &P::activeSkill},
    {S::ControlledBomb, "ControlledBombSkill", &P::grenadeSkill, KeepsCost},
    {S::JingZhiHuaXianJing, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::QiangTuiYinLang, "LoudSpeakerBackSkill", &P::activeSkill},
    {S::Turret, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::BiologicalBomb, "BiologicalBombSkill", &P::activeSkill},
    {S::InkMine, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::FlowerTrap, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::Haike, "HackerSkill", &P::activeSkill},
    {S::FearBomb, "FearbombSkill", &P::activeSkill},
    {S::MoshuiWuran, "InkinessSkill", &P::activeSkill, KeepsCost},
    {S::IceBomb, "IceBombSkill", &P::activeSkill},
    {S::Cardiotonic, "CardiotonicSkill", &P::grenadeSkill},
    {S::SpringTrap, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::CarePackage, "SupplyPackageSkill", &P::grenadeSkill, KeepsCost},
    {S::Refrigerator, "RefrigeratorSkill", &P::grenadeSkill, KeepsCost},
    Gun(S::Zliudanpao, "ZliudanpaoSkill", Plain,
        {.drips = true, .flashes = true, .charges = true, .mount = &A::LDPNativeTransform}),
    Gun(S::BrushPenShakeInk, "BrushPenSkill", SecondRow, {.drips = true, .mount = &A::brushNativeTransform}),
    {S::BrushPenContinuously, "BrushPenSkill", &P::attackSkill, SecondRow},
    {S::Immortal, "PassiveSkill", &P::PassiveSkill},
    {S::Tenacity, "PassiveSkill", &P::PassiveSkill},
    {S::Firstaid, "PassiveSkill", &P::PassiveSkill},
    {S::Guard, "PassiveSkill", &P::PassiveSkill},
    {S::Smoke, "InkinessSkill", &P::grenadeSkill, KeepsCost},
    {S::Runwild, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::Treatment, "SupplyPackageSkill", &P::grenadeSkill, KeepsCost},
    {S::Mania, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::Supervision, "SupervisionSkill", &P::activeSkill},
    {S::TeamPower, "TeamPowerSkill", &P::activeSkill},
    Gun(S::DoubleGun, "DoubleGunSkill", Plain,
        {.flashes = true, .scatters = true, .mount = &A::waterGunNativeTransform}),
    Gun(S::GatlingGun, "GatlingGunSkill", Plain,
        {.drips = true, .flashes = true, .fall = {0.92f, 3, 10}, .mount = &A::gatlingNativeTransform}),
    Gun(S::ChuanJiaDan, "ChuanJiaDanSkill", Plain, {.flashes = true, .mount = &A::xuliNativeTransform}),
    {S::Detection, "DetectionSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::Transfer, "TransferSkill", &P::grenadeSkill, KeepsCost},
    {S::PaoPaoYanbao, "PaoYanBaoSkill", &P::grenadeSkill, KeepsCost},
    {S::PaoPaoHuiXuan, "PaoPaoHuiXuanSkill", &P::activeSkill},
    {S::HighPressureProjectile, "HighPressureProjectileSkill", &P::activeSkill},
    {S::MaiChong, "FengHouMaiChongSkill", &P::activeSkill},
    {S::EnergyShield, "EnergyShieldSkill", &P::activeSkill},
    {S::ProtectEnergy, "ProtectEnergySkill", &P::activeSkill},
};
// A weapon that only looks like one.
constexpr SkillKind OtherKind{S::InkLeakage, nullptr, &P::attackSkill};

}  // namespace

// False in two cases: the number has no row, so that Of gives OtherKind without a class name, or
// the row names a class that nobody registered. The name is tested first, so IsRegistered is never
// asked about a null pointer.
bool BaseSkill::HasKind(int skillEnum) {
  const SkillKind& kind = SkillKind::Of(skillEnum);
  return kind.className && IsRegistered(kind.className);
}

// Always gives a kind that lives as long as the program, so callers may keep the reference. For a
// number without a row it is OtherKind, whose kind field then says InkLeakage and not the number
// asked for, and whose className is null; test that before using it as text.
const SkillKind& SkillKind::Of(int skillEnum) {
  const auto known = std::ranges::find(Kinds, static_cast<S>(skillEnum), &SkillKind::kind);
  return known == std::end(Kinds) ? OtherKind : *known;
}
