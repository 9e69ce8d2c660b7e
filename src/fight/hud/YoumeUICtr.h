// Live talk with the own side of a fight: a button that joins the side's channel and leaves it. The microphone opens on
// that press and never by itself; it closes with the fight, in its menu, and when the player looks elsewhere. Whoever
// has a service for that sets it; without one the button hides.
#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"

class LiveVoice {
 public:
  static inline LiveVoice* service = nullptr;

  virtual ~LiveVoice() = default;
  virtual bool Join(const std::string& user, const std::string& channel) = 0;  // with microphone and speaker on
  virtual void Leave() = 0;
  virtual bool CanBeHeard() const = 0;  // the microphone is open
};

class YoumeUICtr : public Component {
 public:
  Event<bool> MacState;  // whether the player can be heard, as it changes

  void YoumeTalkInit();  // in or out
  void OnClickButtonJoin();
  void OnClickButtonLeave();
  void OnClickButtonReturn();    // a battle royale is over
  static std::string Channel();  // one for each side of each room

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;
  FIELDS()

 private:
  void Set(bool connected);
  bool joined = false;
};
