#include "data/GameDelegateMgr.h"

#include "data/CharacterRecords.h"

void GameDelegateMgr::CallDTSFightItemUDPChange(const std::vector<DTSItem>& items) {
  if (!items.empty()) DTSFightItemUDPChange(items);
}
