// Patch scripts, and the hooks through which they replace methods of the game.
#pragma once

#include <string>
#include <string_view>

class Scripts {
 public:
  static void Start();
  static void Stop();  // withdraws every patch
  // Runs a text as a routine; it may wait. False when it doesn't compile or fails before its first wait.
  static bool Run(std::string_view text, const std::string& name);
  // Every .lua file of a folder, one after the other in the order of their names. One that fails ends the client with
  // code 1. False, with none run, when there is none or one doesn't compile.
  static bool RunFolder(const std::string& folder);
};
