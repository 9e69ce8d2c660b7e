// What robots decide, by their weapon. Those of beginners see half as far, take twice as long and don't use their
// ultimate.
#include "modes/robots/RobotActor.h"

namespace {

using namespace tree;
using R = RobotActor;

// Yes and No fill the branch of an IfElse where nothing is to be done: Yes lets a Sequence go on,
// No sends a Selector to its next choice.
TreeNode Yes() { return Always(Status::Success); }
TreeNode No() { return Always(Status::Failure); }
TreeNode UseUltimate() { return Sequence(Do(&R::AttackSkillThree), Do(&R::SkillEBTStatus)); }

// A last shot, then into the ink.
TreeNode Hide() { return IfElse(&R::IsDynamicChange, Do(&R::AttackOnceToInkIn), Do(&R::InkIn)); }

TreeNode Chase() { return Do(&R::MoveToTargetPos); }

TreeNode Wander() {
  // A place that still waits in randomPos is kept; MoveToPos takes it out when it sets off.
  return Sequence(Do(&R::IsDynamicChange), Do([](R& r) {
                    if (!r.randomPos) r.randomPos = r.GetRadomMovePos();
                  }),
                  Do(&R::MoveToPos));
}

TreeNode GoHome() {
  // Unlike Wander, this replaces a place that is already waiting.
  return Sequence(Do([](R& r) { r.randomPos = r.GetHomePos(); }), Do(&R::MoveToPos));
}

// `first`: what comes before it looks around.
TreeNode Root(TreeNode first, TreeNode fight, TreeNode alone) {
  // `first` has to succeed, or the Sequence ends before any target is looked for. Without a target
  // it does `alone`; with one out of range it chases, and in range it fights.
  return Sequence(std::move(first), Do(&R::FindNearestArmyTarget),
                  IfElse(&R::HasTarget, IfElse(&R::IsInRange, std::move(fight), Chase()), std::move(alone)));
}

// Yes when the energy isn't full, since a failure here would stop Root.
TreeNode Ultimate(TreeNode use) { return IfElse(&R::GetEnergyFull, std::move(use), Yes()); }

TreeNode Easy() {
  return Do([](R& r) { r.SetEasyPre(0.5f); });
}

// Guns

TreeNode ChooseAim(bool easy) {
  // The weights add up to 100: beginners aim at random in 90 of 100 shots, the others in 10.
  const int wide = easy ? 90 : 10;
  return Chance({{wide, Do(&R::AttackSkillRandom)}, {100 - wide, Do(&R::AttackSkillAim)}});
}

TreeNode ChooseSkill() { return Chance({{90, Do(&R::AttackSkillOne)}, {10, Do(&R::AttackSkillTwo)}}); }

TreeNode Shoot(bool easy, TreeNode choose) {
  // The order matters: without enough ink the Sequence fails at once, before any turning, and the
  // Selector in Gun goes on to Hide.
  return Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::rotateToAngle), ChooseAim(easy), std::move(choose),
                  Do(&R::SkillEBTStatus));
}

// Walks and paints at the same time.
TreeNode PaintTheWay() {
  return Parallel(
      Wander(),
      Selector(IfElse(&R::IsDynamicChange,
                      Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::AttackSkillOne), Do(&R::SkillEBTStatus)), No()),
               Hide()));
}

TreeNode Gun(TreeNode first, TreeNode attack) {
  // While IsInkStatic holds, No makes the attack fail, so that it stays with Hide instead of
  // coming out to shoot.
  return Root(std::move(first), Selector(IfElse(&R::IsInkStatic, No(), std::move(attack)), Hide()), PaintTheWay());
}

// Its ultimate is for when it is badly hurt.
TreeNode MachineGun() {
  // Above half of its health the answer is Yes, so that the full energy is saved and the fight
  // goes on.
  const auto hurt = [](R& r) { return r.getCurrentHpPre() <= 0.5f; };
  return Gun(Ultimate(IfElse(hurt, UseUltimate(), Yes())), Shoot(false, ChooseSkill()));
}

TreeNode Sniper() {
  return Gun(Ultimate(Sequence(Do(&R::GetXuliDazhaoTarget), Do(&R::rotateToAngle), UseUltimate())),
             Shoot(false, ChooseSkill()));
}

// Its ultimate is for whom it fights, and while that lasts it throws grenades.
TreeNode ThrowOrShoot() { return IfElse(&R::GetIsActiveSkillTime, Do(&R::AttackSkillTwo), ChooseSkill()); }
TreeNode Bubbles() {
  // No leads on to Shoot while the energy isn't full.
  return Gun(Yes(), Selector(IfElse(&R::GetEnergyFull, Sequence(Do(&R::rotateToAngle), UseUltimate()), No()),
                             Shoot(false, ThrowOrShoot())));
}

// Brushes paint while they chase, and go home when they found no ink to hide in.

TreeNode Stroke() { return Sequence(Do(&R::IsHasEnoughInkToAttack), Do(&R::AttackBrushSkill)); }

TreeNode HideBrush() {
  // The stroke is ended before the last shot, as both use the same weapon.
  return IfElse(&R::IsDynamicChange, Sequence(Do(&R::AttackBrushSkillEnd), Do(&R::AttackOnceToInkIn)), Do(&R::InkIn));
}

TreeNode Withdraw(TreeNode home) {
  // Escape is what MoveToPos looks at: it then drops its time limit and is content with 2 m. The
  // last step sets the state back once `home` has succeeded.
  return Sequence(Do([](R& r) { r.curRobotStatue = RobotCurrentStatue::Escape; }), std::move(home),
                  Do([](R& r) { r.curRobotStatue = RobotCurrentStatue::DynamicChange; }));
}

TreeNode Brush(TreeNode first) {
  // GetIsSameWithLast spares it the turn before the stroke. Both branches of the Parallel ask for
  // ink, since neither waits for the other's answer.
  TreeNode attack = Sequence(IfElse(&R::GetIsSameWithLast, Yes(), Do(&R::rotateToAngle)),
                             Parallel(Stroke(), Sequence(Do(&R::IsHasEnoughInkToAttack), Chase())));
  TreeNode fight =
      Selector(IfElse(&R::IsInkStatic, No(), std::move(attack)), Selector(HideBrush(), Withdraw(GoHome())));
  // With nobody around it also waits at home for its health; the withdrawal from a fight above
  // ends on arrival.
  TreeNode alone =
      Parallel(Wander(), Selector(IfElse(&R::IsDynamicChange, Stroke(), No()),
                                  Selector(HideBrush(), Withdraw(Sequence(GoHome(), Do(&R::WaitForBloodFull))))));
  return Root(std::move(first), std::move(fight), std::move(alone));
}

// Filled during static initialisation, so that the trees are registered under these names before
// the program's main part runs. The array itself is just a means to make the calls.
const bool registered[] = {
    Register("RobotRoot", MachineGun()),
    Register("RobotRoot_xuli", Sniper()),
    Register("RobotRoot_brush", Brush(Ultimate(UseUltimate()))),
    Register("RobotRoot_paopao", Bubbles()),
    Register("Robot_Easy_Root", Gun(Easy(), Shoot(true, ChooseSkill()))),
    Register("Robot_Easy_Root_xuli", Gun(Easy(), Shoot(true, ChooseSkill()))),
    Register("Robot_Easy_Root_brush", Brush(Easy())),
    Register("Robot_Easy_Root_paopao", Gun(Easy(), Shoot(true, ThrowOrShoot()))),
};

}  // namespace
