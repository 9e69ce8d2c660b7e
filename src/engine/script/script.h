// Patch scripts, and the hooks through which they replace methods of the game.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

class Scripts {
 public:
  static void Start();
  static void Stop();  // withdraws every patch
  // Runs a text as a routine; it may wait. False when it doesn't compile or fails before its first wait.
  static bool Run(std::string_view text, const std::string& name);
  // Gives scripts the word `require`: a module runs at its first use, and later ones get what it returned. `text` finds
  // it by its name. Each call begins with no module loaded; with nothing the word is gone.
  using ModuleText = std::function<std::optional<std::string>(const std::string& name)>;
  static void SetModules(ModuleText text);
  static bool Require(const std::string& name);
  // Every .lua file of a folder, one after the other in the order of their names. One that fails ends the client with
  // code 1. False, with none run, when there is none or one doesn't compile.
  static bool RunFolder(const std::string& folder);
};
