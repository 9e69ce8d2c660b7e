// The detection bomb: hurts nobody, but whom it reaches can be seen from then on.
#include "fight/bombs/LiquidBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/model/AppendObjectController.h"

class DetectionBombController : public ThrowCollider {
 protected:
  void TriggleAfterAction() override { Blast(); }
  void Strike(Collider& touched) override;
};

static const RegisterComponent<DetectionBombController> registered;

void DetectionBombController::Strike(Collider& touched) {
  const Ref<PlayerControllerManager> seen = OwnVictim(touched);
  if (!seen) return;
  seen->SendCanBeSeeToOther();
  seen->appendObjectController->SetRimColor(true);
}
