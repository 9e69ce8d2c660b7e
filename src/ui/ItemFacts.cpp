#include "ui/ItemFacts.h"

#include "engine/base/log.h"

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
