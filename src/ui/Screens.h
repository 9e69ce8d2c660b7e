// Screens that other code opens without knowing their classes. Each registers itself in its own .cpp:
//
//   const Screens::Is shop("ShopUI2", [](int kind) { ShopUI2::Show(0, static_cast<Shop_Tpye>(kind)); });
#pragma once

#include <cstdint>

enum class ChatType : int32_t;

class Screens {
 public:
  using Opener = void (*)(int argument);
  // `name` is a literal, `argument` what the screen's Show takes: a tab, an item's id ...
  static void Open(const char* name, int argument = 0);
  static void OpenChat(ChatType channel);
  static inline const char* back = nullptr;  // the one that he left for a fight or an editor; the lobby opens it again

  struct Is {
    Is(const char* name, Opener open);
  };
};
