// What a battle royale adds to a fight. It stands in the scene of its islands: the safe zone, what lies about, and the
// way from the last hit to the settlement.
#pragma once

#include <functional>

#include "fight/flow/DoPathManager.h"
#include "fight/flow/IMode.h"

enum class JiJiaType : int32_t;

class DaTaoShaModeManager : public IMode {
 public:
  static inline Ref<DaTaoShaModeManager> Instance;
  static void Board(PlayerInfo& driver, JiJiaType mech);  // None: he leaves the one that he has
  // The own part is over. The server answers with the settlement; `failed` when it doesn't.
  static void Settle(bool isWatch, std::function<void()> failed);
  void TakeNear(const PlayerControllerManager& fighter) override;
  bool PreyFightsBack() const override { return true; }
  FIELDS()

  std::optional<Vec3> Goal(const PlayerControllerManager& fighter) const override;
  void ReceiveMseeageByChick(const ChickDownProtocol& down) override;
  bool KeepsHealth() const override { return true; }
  void OnCreated() override;
  void OnStarted() override;

 protected:
  void Happen(PlayerInfo& by, const Deed& deed) override;

 private:
  Routine Celebrate(int team);
};

// The start of such a fight: everybody chooses a place on the map, and jumps there.
class LandingDirector : public DoPathManager {
 public:
  Routine Play() override;
  FIELDS_AFTER(DoPathManager)
};
