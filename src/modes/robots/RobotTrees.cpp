// What robots decide, by their weapon. The easy ones shoot wide, see half as far and use no ultimates.
#include "modes/robots/RobotActor.h"

namespace {

using namespace tree;
using R = RobotActor;

TreeNode Yes() { return Always(Status::Success); }
TreeNode No() { return Always(Status::Failure); }
TreeNode Use(RobotSkill skill) {
  return Sequence(Do([skill](R& r) { r.Choose(skill); }), Do(&R::SkillEBTStatus));
}

// A last shot, then into the ink.
TreeNode Hide() { return IfElse(&R::IsDynamicChange, Do(&R::AttackOnceToInkIn), Do(&R::InkIn)); }

TreeNode Chase() { return Do(&R::MoveToTargetPos); }

TreeNode Wander() {
  return Sequence(Do(&R::IsDynamicChange), Do([](R& r) {
                    if (!r.randomPos) r.randomPos = r.GetRadomMovePos();
                  }),
                  Do(&R::MoveToPos));
}

TreeNode GoHome() {
  return Sequence(Do([](R& r) { r.randomPos = r.GetHomePos(); }), Do(&R::MoveToPos));
}

// `first`: what comes before it looks around.
TreeNode Root(TreeNode first, TreeNode fight, TreeNode alone) {
  return Sequence(std::move(first), Do(&R::FindNearestArmyTarget),
                  IfElse(&R::HasTarget, IfElse(&R::IsInRange, std::move(fight), Chase()), std::move(alone)));
}

TreeNode Easy() {
  return Do([](R& r) { r.SetEasyPre(0.5f); });
}

// Guns

TreeNode ChooseAim(bool easy) {
  const int wide = easy ? 90 : 10;
  return Chance(
      {{wide, Do([](R& r) { r.Choose(SkillAim::Random); })}, {100 - wide, Do([](R& r) { r.Choose(SkillAim::Aim); })}});
}

TreeNode ChooseWeapon() {
  return Chance(
      {{90, Do([](R& r) { r.Choose(RobotSkill::Weapon); })}, {10, Do([](R& r) { r.Choose(RobotSkill::Grenade); })}});
}

TreeNode Shoot(bool easy, TreeNode chooseWeapon) {
  return Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::rotateToAngle), ChooseAim(easy), std::move(chooseWeapon),
                  Do(&R::SkillEBTStatus));
}

// Walks and paints at the same time.
TreeNode PaintTheWay() {
  return Parallel(Wander(), Selector(IfElse(&R::IsDynamicChange,
                                            Sequence(Do(&R::IsHasEnoughInkToAttack), Use(RobotSkill::Weapon)), No()),
                                     Hide()));
}

TreeNode Gun(bool easy, TreeNode first) {
  return Root(std::move(first), Selector(IfElse(&R::IsInkStatic, No(), Shoot(easy, ChooseWeapon())), Hide()),
              PaintTheWay());
}

TreeNode MachineGunUltimate() {
  return IfElse(&R::GetEnergyFull,
                IfElse([](R& r) { return r.getCurrentHpPre() <= 0.5f; }, Use(RobotSkill::Active), Yes()), Yes());
}

TreeNode SniperUltimate() {
  return IfElse(&R::GetEnergyFull,
                Sequence(Do(&R::GetXuliDazhaoTarget), Do(&R::rotateToAngle), Use(RobotSkill::Active)), Yes());
}

// The bubble gun keeps its ultimate for an opponent in range, and throws grenades as long as that lasts.
TreeNode BubbleGun(bool easy) {
  TreeNode weapon = IfElse(&R::GetIsActiveSkillTime, Do([](R& r) { r.Choose(RobotSkill::Grenade); }), ChooseWeapon());
  TreeNode shoot = Shoot(easy, std::move(weapon));
  if (!easy)
    shoot = Selector(IfElse(&R::GetEnergyFull, Sequence(Do(&R::rotateToAngle), Use(RobotSkill::Active)), No()),
                     std::move(shoot));
  return Root(easy ? Easy() : Yes(), Selector(IfElse(&R::IsInkStatic, No(), std::move(shoot)), Hide()), PaintTheWay());
}

// Brushes paint while they chase, and go home when they found no ink to hide in.

TreeNode Stroke() { return Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::AttackBrushSkill)); }

TreeNode HideBrush() {
  return IfElse(&R::IsDynamicChange, Sequence(Do(&R::AttackBrushSkillEnd), Do(&R::AttackOnceToInkIn)), Do(&R::InkIn));
}

TreeNode Withdraw(TreeNode home) {
  return Sequence(Do([](R& r) { r.curRobotStatue = RobotCurrentStatue::Escape; }), std::move(home),
                  Do([](R& r) { r.curRobotStatue = RobotCurrentStatue::DynamicChange; }));
}

TreeNode Brush(TreeNode first) {
  TreeNode attack = Sequence(IfElse(&R::GetIsSameWithLast, Yes(), Do(&R::rotateToAngle)),
                             Parallel(Stroke(), Sequence(Do(&R::IsHasEnoughInkToAttack), Chase())));
  TreeNode fight =
      Selector(IfElse(&R::IsInkStatic, No(), std::move(attack)), Selector(HideBrush(), Withdraw(GoHome())));
  TreeNode alone =
      Parallel(Wander(), Selector(IfElse(&R::IsDynamicChange, Stroke(), No()),
                                  Selector(HideBrush(), Withdraw(Sequence(GoHome(), Do(&R::WaitForBloodFull))))));
  return Root(std::move(first), std::move(fight), std::move(alone));
}

TreeNode BrushUltimate() { return IfElse(&R::GetEnergyFull, Use(RobotSkill::Active), Yes()); }

const bool registered[] = {
    Register("RobotRoot", Gun(false, MachineGunUltimate())), Register("RobotRoot_xuli", Gun(false, SniperUltimate())),
    Register("RobotRoot_brush", Brush(BrushUltimate())),     Register("RobotRoot_paopao", BubbleGun(false)),
    Register("Robot_Easy_Root", Gun(true, Easy())),          Register("Robot_Easy_Root_xuli", Gun(true, Easy())),
    Register("Robot_Easy_Root_brush", Brush(Easy())),        Register("Robot_Easy_Root_paopao", BubbleGun(true)),
};

}  // namespace
