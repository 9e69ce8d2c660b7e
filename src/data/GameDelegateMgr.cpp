/*
 * Instantiates the topics' operations in one place, registers three record types for scripts, and
 * keeps empty item lists from reaching subscribers.
 */
#include "data/GameDelegateMgr.h"

#include "data/CharacterRecords.h"
#include "data/Role.h"

template class Topics<void>;

// Patch scripts read and make what topics tell.
static const RegisterStruct<DTSItem> things;
static const RegisterStruct<RoleFriend> friends;
static const RegisterStruct<RoleItem> belongings;

void GameDelegateMgr::CallDTSFightItemUDPChange(const std::vector<DTSItem>& items) {
  if (!items.empty()) DTSFightItemUDPChange(items);
}
