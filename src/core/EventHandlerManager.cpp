/*
 * Each function passes its arguments unchanged to one event, so senders need not know who listens.
 */
#include "core/EventHandlerManager.h"

void EventHandlerManager::RaisePositionChange(int sender, const Vec3& pos) { OnPositionChange(sender, pos); }
void EventHandlerManager::RaiseOnInteraction(const Item& JHItem, const std::vector<int>& PlayerIDs) {
  OnInteraction(JHItem, PlayerIDs);
}
void EventHandlerManager::RaiseWeaponChange(int sender) { OnWeaponChange(sender); }
