// What robots decide, by their weapon. Those of beginners shoot wide, see half as far and use neither grenades nor
// ultimates.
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

// With an opponent before its eyes, when there is one.
TreeNode Try(bool (R::*wants)(), RobotSkill skill) {
  const auto look = [](R& r) { return r.HasTarget() ? r.rotateToAngle() : Status::Success; };
  return Selector(Sequence(Do(wants), Do(look), Use(skill)), Yes());
}
TreeNode Tricks() {
  return Sequence(Try(&R::WantsUltimate, RobotSkill::Active), Try(&R::WantsGrenade, RobotSkill::Grenade));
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

TreeNode Shoot(bool easy) {
  return Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::rotateToAngle), ChooseAim(easy), Use(RobotSkill::Weapon));
}

// Walks and paints at the same time.
TreeNode PaintTheWay() {
  return Parallel(Wander(), Selector(IfElse(&R::IsDynamicChange,
                                            Sequence(Do(&R::IsHasEnoughInkToAttack), Use(RobotSkill::Weapon)), No()),
                                     Hide()));
}

TreeNode Gun(bool easy, TreeNode first) {
  return Root(std::move(first), Selector(IfElse(&R::IsInkStatic, No(), Shoot(easy)), Hide()), PaintTheWay());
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
  // At arm's length there is no time to turn first.
  const auto mayRoll = [](R& r) { return r.GetDistanceToTarget() < 2.5f || r.GetIsSameWithLast(); };
  TreeNode attack = Sequence(IfElse(mayRoll, Yes(), Do(&R::rotateToAngle)),
                             Parallel(Stroke(), Sequence(Do(&R::IsHasEnoughInkToAttack), Chase())));
  TreeNode fight =
      Selector(IfElse(&R::IsInkStatic, No(), std::move(attack)), Selector(HideBrush(), Withdraw(GoHome())));
  TreeNode alone =
      Parallel(Wander(), Selector(IfElse(&R::IsDynamicChange, Stroke(), No()),
                                  Selector(HideBrush(), Withdraw(Sequence(GoHome(), Do(&R::WaitForBloodFull))))));
  return Root(std::move(first), std::move(fight), std::move(alone));
}

const bool registered[] = {
    Register("RobotRoot", Gun(false, Tricks())),
    Register("RobotRoot_brush", Brush(Tricks())),
    Register("Robot_Easy_Root", Gun(true, Easy())),
    Register("Robot_Easy_Root_brush", Brush(Easy())),
};

}  // namespace
