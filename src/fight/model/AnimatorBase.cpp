#include "fight/model/AnimatorBase.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

void AnimatorBase::SetTrigger(AnimName name) {
  static const AnimName landing = "JumpDown";
  const bool fish = pcm && pcm->PlayerInfo && pcm->PlayerInfo->PlayerMode && pcm->PlayerInfo->Form() == SelfMode::墨鱼;
  if (animator && !(fish && name == landing)) animator->Trigger(name);
}

void AnimatorBase::SetPendantEmote(std::string_view modelName) {
  constexpr std::pair<std::string_view, const char*> emotes[] = {{"Pendant_Book", "Book_s"},
                                                                 {"Pendant_CutClassBea", "CutClassBea_s"},
                                                                 {"Pendant_Loudspeaker", "Loidspeaker_s"},
                                                                 {"Pendant_Gameboy", "Gameboy_s"},
                                                                 {"Pendant_Egg", "Egg_s"},
                                                                 {"Pendant_Fish", "Fish_s"},
                                                                 {"Pendant_Electricguitar", "Electricguitar_s"}};
  for (const auto& [model, trigger] : emotes)
    if (model == modelName) SetTrigger(trigger);
}
