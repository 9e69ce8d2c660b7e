/*
 * Switches the outline of an object as the player comes within Reach or leaves, and drops it while
 * he sits on that object.
 */
#include "lobby/city/NearOutline.h"

#include "engine/base/clock.h"
#include "engine/render/renderers.h"
#include "lobby/city/ZhuchengPlayerManager.h"

static const RegisterComponent<NearOutline> registered;

void NearOutline::OnFrame() {
  constexpr int Seldom = 10;  // frames
  const Ref<ZhuchengPlayerManager> self = ZhuchengPlayerManager::Instance;
  if (Time::Frame() % Seldom || !self) return;
  const bool near = glm::distance(self->Position(), Position()) < Reach && !self->SitsOn(Object());
  // Materials are touched only when the answer changes.
  if (std::exchange(isShown, near) == near) return;
  for (const Ref<Visual>& part : Object().AllBelow<Visual>()) part->OwnMaterial().Set("_Outline", near ? width : 0.0f);
}
