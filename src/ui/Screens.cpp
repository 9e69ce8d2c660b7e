/*
 * Keeps a table from names to functions that open screens; an unknown name gives the player a
 * message instead.
 */
#include "ui/Screens.h"

#include <map>

#include "engine/base/log.h"
#include "ui/Msg.h"

// Screens register during static initialisation, in no fixed order between files, so the map is
// made on first use.
static std::map<std::string_view, Screens::Opener>& Openers() {
  static std::map<std::string_view, Screens::Opener> openers;
  return openers;
}

Screens::Is::Is(const char* name, Opener open) { Openers()[name] = open; }

void Screens::Open(const char* name, int argument) {
  const auto found = Openers().find(name);
  if (found != Openers().end()) return found->second(argument);
  Pending(name);
  Msg::ShowMsgErr("该功能暂未开放");
}

void Screens::OpenChat(ChatType channel) { Open("ChatUI2", static_cast<int>(channel)); }
