// Live talk with the own side of a fight, by way of its server. Who can't be heard elsewhere isn't heard here: the
// settings for voices in fights count, blocked players, and whom a press on his picture has silenced.
#pragma once

#include <map>
#include <memory>
#include <set>

#include "engine/audio/audio.h"
#include "fight/hud/YoumeUICtr.h"

class TalkVoice;
struct VoiceNews;

class FightVoice : public LiveVoice {
 public:
  FightVoice() { service = this; }
  ~FightVoice() override;
  bool Join(const std::string& user, const std::string& channel) override;
  void Leave() override;
  bool CanBeHeard() const override;

  void EachFrame();
  void Hear(VoiceNews news);

 private:
  struct Mate {
    std::shared_ptr<TalkVoice> voice;
    Ref<AudioSource> source;
  };
  Mate& MateOf(int role);
  void Announce(int role);
  void Say(std::vector<uint8_t> packet);

  std::map<int, Mate> mates;  // who has spoken, by role
  std::set<int> silenced;
  std::set<int> announced;  // who talks while he doesn't take part
  int said = 0;             // packets
  double toldAt = 0;        // that he takes part, in real seconds
  bool joined = false;
};
