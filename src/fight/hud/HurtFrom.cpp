/*
 * Points out attackers: a hit stamps an arc with the attacker and the time, and each late frame
 * derives from these whether the arc shows, where it points and how far it has faded. The arcs are
 * the node's children, gathered once at creation.
 */
#include "fight/hud/HurtFrom.h"

#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/AudioManager.h"

static const RegisterComponent<HurtFrom> registered;

static constexpr float Life = 1.3f;  // seconds

void HurtFrom::OnCreated() {
  Instance = this;
  // Stamped one lifetime back, so that an unused arc already counts as expired at time 0.
  for (SceneObject* const node : Object().Children()) arcs.push_back({node, nullptr, -Life});
}

// Each attacker has one. Of more than there are, the oldest goes.
void HurtFrom::Show(PlayerControllerManager& attacker) {
  if (arcs.empty()) return;
  auto arc = std::ranges::find(arcs, &attacker, [](const Arc& known) { return known.attacker.Get(); });
  if (arc == arcs.end()) arc = std::ranges::min_element(arcs, {}, &Arc::hitAt);
  arc->attacker = attacker;
  arc->hitAt = Time::Now();
  arc->node->Find("Arc")->Get<Image>()->SetColour(attacker.PlayerInfo->SelfTrueColor());
  // One hears it from that side, too, however far away he is.
  constexpr int Hurt = 60124;
  constexpr float Beside = 3;
  const Vec3 own = GameCache::MainPlayer()->Position();
  // Only the direction is kept: an attacker 50 away still sounds from 3 away.
  AudioManager::PlayAt(Hurt, own + Normalise(attacker.Position() - own) * Beside);
}

void HurtFrom::OnLateFrame() {
  constexpr float Pops = 0.12f, Larger = 0.2f;  // seconds; share
  const Ref<Camera> eye = Camera::Main();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  for (const Arc& arc : arcs) {
    const float age = static_cast<float>(Time::Now() - arc.hitAt);
    const bool shown = age < Life && arc.attacker && eye && own && !own->PlayerInfo->Hp->IsDie();
    arc.node->SetActive(shown);
    if (!shown) continue;
    const Vec3 way = arc.attacker->Position() - own->Position(), ahead = eye->Object().ForwardAxis();
    // Measured on the ground plane against the camera's view. Looking along +z with the attacker 1
    // along +x gives right 1 and forward 0, hence 90 degrees and a turn of -90, clockwise to the
    // right.
    const float right = way.x * ahead.z - way.z * ahead.x, forward = way.x * ahead.x + way.z * ahead.z;
    arc.node->SetLocalEuler({0, 0, -glm::degrees(std::atan2(right, forward))});
    arc.node->SetLocalScale(1 + Larger * std::max(0.0f, 1 - age / Pops));
    // Opaque for the first half, then fading: at 0.975 of 1.3 seconds the alpha is 0.5.
    arc.node->GetOrAdd<Group>()->SetAlpha(std::min(1.0f, 2 * (1 - age / Life)));
  }
}
