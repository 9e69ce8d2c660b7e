/*
 * Finds the trigger that belongs to ModelName in a fixed table. The name has to match exactly; for
 * one that isn't there the caller gets null, and the fitting figure then falls back on the gesture
 * for the item's kind.
 */
#include "figures/SpecialAnimatorController.h"

static const RegisterComponent<SpecialAnimatorController> registered;

const char* SpecialAnimatorController::Emote() const {
  constexpr std::pair<std::string_view, const char*> emotes[] = {{"Pendant_Book", "Book_s"},
                                                                 {"Pendant_CutClassBea", "CutClassBea_s"},
                                                                 {"Pendant_Loudspeaker", "Loidspeaker_s"},
                                                                 {"Pendant_Gameboy", "Gameboy_s"},
                                                                 {"Pendant_Egg", "Egg_s"},
                                                                 {"Pendant_Fish", "Fish_s"},
                                                                 {"Pendant_Electricguitar", "Electricguitar_s"}};
  // Only the first half of each pair is compared: "Pendant_Egg" gives "Egg_s".
  const auto* const found = std::ranges::find(emotes, ModelName, &std::pair<std::string_view, const char*>::first);
  return found == std::end(emotes) ? nullptr : found->second;
}
