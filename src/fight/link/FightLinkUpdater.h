// Structs out of what a game server tells, by the names of their fields. Unlike GameObject::As it also reads lists,
// structs within structs and enumerations, and says what is missing.
#pragma once

#include "engine/base/fields.h"
#include "engine/net/game_object.h"

class FightLinkUpdater {
 public:
  template <class T>
  static T Convert(const GameObject& obj) {
    return std::move(*std::static_pointer_cast<T>(ConvertObject(TypeOf<T>(), obj)));
  }
  template <class T>
  static std::vector<T> Convert(const std::vector<GameObject::Ptr>& arr) {
    std::vector<T> list;
    UpdateArray(&list, TypeOf<std::vector<T>>(), arr);
    return list;
  }

  static std::shared_ptr<void> ConvertObject(const Type& type, const GameObject& obj);
  static void UpdateValue(void* instance, const Type& type, const GameObject& obj, std::string_view name);
  static void UpdateArray(void* list, const Type& listType, const std::vector<GameObject::Ptr>& arr);
};
