// The safe island, where everybody gathers before a battle royale. It stands in that island's scene; the logic server
// leads all from there into the battle.
#pragma once

#include <memory>
#include <string>

#include "fight/flow/IMode.h"

class Referee;
class RoomUserInfo;

class AnQuanDaoModeManager : public IMode {
 public:
  void InitComplete() override;
  bool KeepsHealth() const override { return true; }
  static void Stand(const RoomUserInfo& seat);  // who is alone in the middle, all others around it
  FIELDS()

  // Who decides there: nobody is hurt, and the sea gives back whom it gets. Without a fight server, and with one.
  static std::unique_ptr<Referee> MakeReferee();
  static std::unique_ptr<Referee> MakeReferee(const std::string& server);

 private:
  static void GiveStartingWeapon();
};
