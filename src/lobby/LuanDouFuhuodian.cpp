/*
 * Keeps a list of the enabled pads, from which a place to come back is found, and colours and
 * animates each pad. A robot's place is a random pad's number looked up again, or the origin when
 * no pad is enabled.
 */
#include "lobby/LuanDouFuhuodian.h"

#include "data/TeamColours.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"

static const RegisterComponent<LuanDouFuhuodian> registered;
static std::vector<LuanDouFuhuodian*> pads;

void LuanDouFuhuodian::OnEnabled() { pads.push_back(this); }
void LuanDouFuhuodian::OnDisabled() { std::erase(pads, this); }

Ref<LuanDouFuhuodian> LuanDouFuhuodian::GetFuhuodian(int loc) {
  if (pads.empty()) return nullptr;
  // Of pads with the same number, the one enabled first is found.
  const auto found = std::ranges::find(pads, loc, &LuanDouFuhuodian::Loc);
  return found == pads.end() ? pads[0] : *found;
}

int LuanDouFuhuodian::GetFuhuodianLoc() {
  return pads.empty() ? 1 : pads[static_cast<size_t>(Random::Range(0, static_cast<int>(pads.size())))]->Loc;
}

Vec3 LuanDouFuhuodian::GetRobotFuhuodian() {
  const Ref<LuanDouFuhuodian> pad = GetFuhuodian(GetFuhuodianLoc());
  return pad ? pad->Point->Position() : Vec3(0);
}

void LuanDouFuhuodian::ChangeTaiziColor(int seat) {
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>())
    part->OwnMaterial().Set("_Color", TeamColours::GetDLDQxColor(seat).ToColour());
}

// Counts overlapping revivals: with start, start, end, end the speed changes only at the first and
// the last call.
void LuanDouFuhuodian::TaiziFuhuoStart() {
  if (reliving++ == 0) SetSpeed(-20);
}
void LuanDouFuhuodian::TaiziFuhuoEnd() {
  // An end without a start is ignored, so the count never drops below zero.
  if (reliving > 0 && --reliving == 0) SetSpeed(-1.59f);
}
void LuanDouFuhuodian::SetSpeed(float speed) {
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>()) part->OwnMaterial().Set("_speed", speed);
}
