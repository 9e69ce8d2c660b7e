// Music and effects: what is heard after which call, and how loud.
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "engine/audio/audio.h"
#include "tests/Fixture.h"
#include "ui/AudioManager.h"

namespace {

// Fills the art table with three sounds before each test. The last text of a row is the sound's
// own factor, which the volumes below are multiplied by.
class SoundTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    GameCache::ArtResource.Add({AudioName::点击, "click", "0.5"});
    GameCache::ArtResource.Add({AudioName::主界面, "lobby", "0.6"});
    // "loud" is no number, so this factor counts as 0 and the sound stays silent at any setting.
    GameCache::ArtResource.Add({AudioName::主题2, "fight", "loud"});
    music = LiveForEver::Instance->MusicSource;
    effects = LiveForEver::Instance->AudioSource;
  }
  Ref<AudioSource> music, effects;
};

TEST_F(SoundTest, ChannelsAndFactors) {
  struct Case {
    int id;
    bool music;
    float volume;
  };
  // The click is an effect and follows the audio volume: 0.5 * 0.5 = 0.25. The lobby's music
  // doesn't, and keeps its plain factor of 0.6.
  for (const auto& [id, isMusic, volume] :
       {Case{AudioName::点击, false, 0.25f}, {AudioName::主界面, true, 0.6f}, {AudioName::主题2, true, 0}}) {
    AudioManager::SetAudioVolume(0.5f);
    EXPECT_FLOAT_EQ(AudioManager::GetAudioVolume(id, isMusic ? music : effects), volume) << id;
  }
  AudioManager::SetAudio(false);
  EXPECT_EQ(AudioManager::GetAudioVolume(AudioName::点击, effects), 0);
  EXPECT_FLOAT_EQ(AudioManager::GetAudioVolume(AudioName::主界面, music), 0.6f) << "music goes on";
}

TEST_F(SoundTest, MusicFadesToWhatThePlayerWantsNow) {
  AudioManager::ChangeMusic(AudioName::主界面);
  // The clip isn't there at once after ChangeMusic, so frames must run until the source holds it.
  ASSERT_TRUE(RunUntil([&] { return music->sound && music->sound->name == "lobby"; }));
  EXPECT_LT(music->volume, 0.1f);
  // The wish changes while the fade is still rising, and the fade has to end at the new value: 0.5
  // * 0.6 = 0.3.
  AudioManager::SetMusicVolume(0.5f);
  RunSeconds(1);
  EXPECT_FLOAT_EQ(music->volume, 0.3f);

  // The fight's sounds are forgotten, but what plays keeps its own factor.
  AudioManager::ClearOtherSound();
  AudioManager::PreLoadAudioSource(AudioName::点击);
  ASSERT_TRUE(RunUntil([] { return AudioManager::GetClipWithName(AudioName::点击) != nullptr; }));
  AudioManager::ClearOtherSound();
  EXPECT_TRUE(AudioManager::GetClipWithName(AudioName::点击));
  // The factor is found by the name of the clip that plays. Renamed, the lobby's clip takes the 0
  // of "fight", and even full music volume gives silence.
  music->sound->name = "fight";
  AudioManager::SetMusicVolume(1);
  EXPECT_EQ(music->volume, 0);
}

}  // namespace
