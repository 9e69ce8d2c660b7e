#include "ui/ItemFacts.h"

#include "engine/base/log.h"

bool ItemFacts::Exists(int) {
  Pending("ItemFacts::Exists");
  return false;
}

bool ItemFacts::IsEquipment(int) {
  Pending("ItemFacts::IsEquipment");
  return false;
}

void ItemFacts::ShowDetails(int) { Pending("ItemFacts::ShowDetails"); }

int ItemFacts::Owned(int) {
  Pending("ItemFacts::Owned");
  return 0;
}

std::string ItemFacts::Name(int) {
  Pending("ItemFacts::Name");
  return {};
}

std::shared_ptr<Sprite> ItemFacts::Icon(int) {
  Pending("ItemFacts::Icon");
  return nullptr;
}
