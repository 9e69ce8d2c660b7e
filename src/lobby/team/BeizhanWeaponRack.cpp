#include "lobby/team/BeizhanWeaponRack.h"

static const RegisterComponent<BeizhanWeaponRack> registered;

void BeizhanWeaponRack::Show(const std::vector<int>& seats) {
  for (size_t i = 0; i < WeaponRacks.size(); ++i)
    WeaponRacks[i]->SetActive(std::ranges::find(seats, static_cast<int>(i) + 1) != seats.end());
}
