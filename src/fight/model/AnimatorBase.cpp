#include "fight/model/AnimatorBase.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

void AnimatorBase::SetTrigger(AnimName name) {
  static const AnimName landing = "JumpDown";
  const bool fish = pcm && pcm->PlayerInfo && pcm->PlayerInfo->PlayerMode && pcm->PlayerInfo->Form() == SelfMode::墨鱼;
  if (animator && !(fish && name == landing)) animator->Trigger(name);
}

const char* AnimatorBase::PendantEmote(std::string_view modelName) {
  constexpr std::pair<std::string_view, const char*> emotes[] = {{"Pendant_Book", "Book_s"},
                                                                 {"Pendant_CutClassBea", "CutClassBea_s"},
                                                                 {"Pendant_Loudspeaker", "Loidspeaker_s"},
                                                                 {"Pendant_Gameboy", "Gameboy_s"},
                                                                 {"Pendant_Egg", "Egg_s"},
                                                                 {"Pendant_Fish", "Fish_s"},
                                                                 {"Pendant_Electricguitar", "Electricguitar_s"}};
  const auto* const found = std::ranges::find(emotes, modelName, &std::pair<std::string_view, const char*>::first);
  return found == std::end(emotes) ? nullptr : found->second;
}

void AnimatorBase::SetPendantEmote(std::string_view modelName) {
  if (const char* const emote = PendantEmote(modelName)) SetTrigger(emote);
}
