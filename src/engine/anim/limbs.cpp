/*
 * Turns bones on top of their current pose, once per inverse kinematics phase: first two-bone
 * limbs, then chains, then the short swings after hits, so that each sees the result of those
 * before it. Limbs and chains are in the lists from OnEnabled to OnDisabled. Each effect takes
 * back its last turn through BoneTurn, solves, and keeps the result, so turns don't pile up on
 * bones that nothing else moves.
 */
#include "engine/anim/limbs.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/scene/engine.h"

namespace {

std::vector<TwoBoneLimb*> limbs;
std::vector<Chain*> chains;
const RegisterComponent<TwoBoneLimb> limbType;
const RegisterComponent<Chain> chainType;

struct Swing {
  Ref<SceneObject> bone;
  Vec3 axis;
  float degrees, seconds, age;
  BoneTurn turn;
};
std::vector<Swing> swings;

// The turn stands on the left, so its axis is one of the world and not of the bone.
void TurnInWorld(SceneObject& bone, Quat turn) { bone.SetRotation(turn * bone.Rotation()); }

// Out fast, back slowly.
void Step(Swing& swing) {
  SceneObject& bone = *swing.bone;
  swing.turn.Restore(bone);
  swing.age += Time::Delta();
  const float passed = swing.age / swing.seconds;
  if (passed >= 1) return;
  // For 0.5 seconds the peak comes at 0.1. At 0.05 `out` is 0.5, which eases to half the angle.
  const float out = passed < 0.2f ? passed / 0.2f : (1 - passed) / 0.8f;
  TurnInWorld(bone, AngleAxis(swing.degrees * out * out * (3 - 2 * out), swing.axis));
  swing.turn.Keep(bone);
}

const InPhase solve(Phase::InverseKinematics, [] {
  for (TwoBoneLimb* limb : limbs) Guarded("limb", [&] { limb->Solve(); });
  for (Chain* chain : chains) Guarded("chain", [&] { chain->Solve(); });
  // Step has already put the bone back when a swing's time is over, so it can simply go. Lost
  // bones must go before Step uses them.
  std::erase_if(swings, [](const Swing& swing) { return !swing.bone || swing.age >= swing.seconds; });
  for (Swing& swing : swings) Step(swing);
});
const InPhase stop(Phase::Stop, [] { swings.clear(); });

}  // namespace

// An unchanged rotation means that nothing wrote to the bone since Keep, so the old turn is
// undone. Otherwise the new rotation is the pose to start from.
void BoneTurn::Restore(SceneObject& bone) {
  if (bone.LocalRotation() == after) bone.SetLocalRotation(before);
  before = bone.LocalRotation();
}
void BoneTurn::Keep(const SceneObject& bone) { after = bone.LocalRotation(); }

void TwoBoneLimb::OnEnabled() { limbs.push_back(this); }
void TwoBoneLimb::OnDisabled() {
  std::erase(limbs, this);
  Restore();
}

void TwoBoneLimb::Restore() {
  if (root) rootTurn.Restore(*root);
  if (joint) jointTurn.Restore(*joint);
  if (tip) tipTurn.Restore(*tip);
}

void TwoBoneLimb::Solve() {
  Restore();
  if (!root || !joint || !tip) return;
  if (target && positionWeight > 0) {
    const Vec3 start = root->Position(), middle = joint->Position(), end = tip->Position();
    const Vec3 goal = Lerp(end, target->Position(), positionWeight);
    const float upper = glm::distance(start, middle), lower = glm::distance(middle, end);
    // Keeps the triangle from going quite straight or flat: bones of 0.4 and 0.3 reach from 0.1001
    // to 0.6999.
    const float reach = std::clamp(glm::distance(start, goal), std::abs(upper - lower) + 1e-4f, upper + lower - 1e-4f);
    // A straight limb has no plane to bend in, so the hint and then the joint's right axis stand
    // in.
    Vec3 axis = Normalise(glm::cross(middle - start, end - middle));
    if (hint && axis == Vec3(0)) axis = Normalise(glm::cross(hint->Position() - start, end - start));
    if (axis == Vec3(0)) axis = joint->RightAxis();
    // Law of cosines: with both bones and the reach at 1, the joint's angle is 60 degrees. Coming
    // from 90, it closes by 30.
    const float wanted = glm::degrees(
        std::acos(std::clamp((upper * upper + lower * lower - reach * reach) / (2 * upper * lower), -1.0f, 1.0f)));
    TurnInWorld(*joint, AngleAxis(Angle(start - middle, end - middle) - wanted, axis));
    // The joint's turn has moved the tip, so its position is read again before the root aims it at
    // the goal.
    TurnInWorld(*root, FromTo(tip->Position() - start, goal - start));
    if (hint) {
      // Round the line from root to tip, until the joint lies on the hint's side.
      const Vec3 line = Normalise(goal - start);
      const auto side = [&](Vec3 point) { return point - start - line * glm::dot(point - start, line); };
      TurnInWorld(*root, FromTo(side(joint->Position()), side(hint->Position())));
    }
  }
  // Comes after the other turns, which carry the tip along.
  if (target && rotationWeight > 0) tip->SetRotation(Slerp(tip->Rotation(), target->Rotation(), rotationWeight));
  rootTurn.Keep(*root);
  jointTurn.Keep(*joint);
  tipTurn.Keep(*tip);
}

void Chain::OnEnabled() { chains.push_back(this); }
void Chain::OnDisabled() {
  std::erase(chains, this);
  Restore();
}

// Lists the bones from the tip's parent upwards, at most `length` of them; the tip itself isn't
// turned.
std::vector<SceneObject*> Chain::Restore() {
  std::vector<SceneObject*> bones;
  for (Ref<SceneObject> bone = tip ? tip->Parent() : nullptr; bone && std::ssize(bones) < length; bone = bone->Parent())
    bones.push_back(bone.Get());
  turns.resize(bones.size());
  for (size_t i = 0; i < bones.size(); ++i) turns[i].Restore(*bones[i]);
  return bones;
}

void Chain::Solve() {
  const std::vector<SceneObject*> bones = Restore();
  if (bones.empty()) return;
  if (target && weight > 0) {
    const Vec3 goal = Lerp(tip->Position(), target->Position(), weight);
    // Each bone in turn points the tip at the goal, for at most eight rounds.
    for (int round = 0; round < 8 && !Near(tip->Position(), goal, 1e-3f); ++round)
      for (SceneObject* bone : bones)
        TurnInWorld(*bone, FromTo(tip->Position() - bone->Position(), goal - bone->Position()));
  }
  for (size_t i = 0; i < bones.size(); ++i) turns[i].Keep(*bones[i]);
}

void HitReaction(Ref<SceneObject> bone, Vec3 direction, float strength, float seconds) {
  // Tips the bone from upright towards `direction`. A vertical direction gives no axis and no
  // swing.
  const Vec3 axis = Normalise(glm::cross(Up, direction));
  if (bone && axis != Vec3(0)) swings.push_back({bone, axis, 12 * strength, seconds, 0, {}});
}
