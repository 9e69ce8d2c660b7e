// Voice lines in a fight: a press shows up to three that the player has equipped, and the one on which he lets go is
// heard by everybody, from where his fighter stands.
#pragma once

#include <array>
#include <map>

#include "engine/audio/audio.h"
#include "engine/ui/widgets.h"

class Json;
struct Item;

class FightingUIVoiceChatOp : public PointerHandler {
 public:
  static inline Ref<FightingUIVoiceChatOp> Instance;
  static void PlayerVoive(const Json& line);  // "voice": its item, "id": who says it
  static bool IsHeard(int speaker);           // as the settings say
  void Choose(size_t index);                  // says that one, if it exists and may come already

  Ref<SceneObject> voice_1, voice_2, voice_3;
  Ref<Image> mask;  // over the button, while it waits
  Ref<Text> CDTime;
  FIELDS(voice_1, voice_2, voice_3, mask, CDTime)

  void OnStarted() override;
  void OnFrame() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent& event) override;

 private:
  std::array<Ref<SceneObject>, 3> Choices() const { return {voice_1, voice_2, voice_3}; }
  void ReadLines();
  void Hide();
  void Say(const Item& line);
  Ref<AudioSource> SourceOf(int speaker);
  void Quieten(float factor);  // everybody else
  float OfOthers() const;
  std::vector<const Item*> itemList;  // as equipped
  std::map<int, Ref<AudioSource>> playerAudioList;
  float others = 1;  // how loud they are
  float cdTime = 0;  // seconds until the next one
};
