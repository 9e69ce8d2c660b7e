/*
 * Keeps a list of the enabled pads of a brawl, which they join and leave by themselves, and picks
 * one by number, in turn or at random. The list's order is the order of turns, so GetFuhuodianLoc
 * changes it with each call. The other methods set a pad's colour and the speed of its parts.
 */
#include "fight/flow/LuanDouFuhuodian.h"

#include "core/Debuger.h"
#include "core/TeamColours.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"

static const RegisterComponent<LuanDouFuhuodian> registered;
static std::vector<LuanDouFuhuodian*> pads;

void LuanDouFuhuodian::OnEnabled() { pads.push_back(this); }
void LuanDouFuhuodian::OnDisabled() { std::erase(pads, this); }

Ref<LuanDouFuhuodian> LuanDouFuhuodian::GetFuhuodian(int loc) {
  const auto found = std::ranges::find(pads, loc, &LuanDouFuhuodian::Loc);
  if (found != pads.end()) return *found;
  Debuger::LogError("GetFuhuodian 不存在 {}", loc);
  // Pad 1 stands in for a missing number; when it is missing itself, this test ends the recursion.
  return loc == 1 ? Ref<LuanDouFuhuodian>() : GetFuhuodian(1);
}

int LuanDouFuhuodian::GetFuhuodianLoc() {
  if (pads.empty()) return 1;
  // With pads 1, 2, 3 the calls give 1, 2, 3, then 1 again.
  std::ranges::rotate(pads, pads.begin() + 1);
  return pads.back()->Loc;
}

int LuanDouFuhuodian::Count() { return static_cast<int>(pads.size()); }

Ref<LuanDouFuhuodian> LuanDouFuhuodian::GetRobotFuhuodian() {
  return pads.empty() ? nullptr : pads[static_cast<size_t>(Random::Range(0, Count()))];
}

void LuanDouFuhuodian::ChangeTaiziColor(int seat) {
  Disc->OwnMaterial().Set("_Color", TeamColours::GetDLDQxColor(seat).ToColor());
}

void LuanDouFuhuodian::TaiziFuhuoStart() {
  // Only the first to come speeds it up, and only the last to finish slows it down, so overlapping
  // returns don't cut each other short.
  if (reliveCount++ == 0) SetTaiziSpeed(-20);
}
void LuanDouFuhuodian::TaiziFuhuoEnd() {
  if (reliveCount > 0 && --reliveCount == 0) SetTaiziSpeed(-1.59f);
}
void LuanDouFuhuodian::SetTaiziSpeed(float speed) {
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>()) part->OwnMaterial().Set("_speed", speed);
}
