#include "engine/audio/audio.h"

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "tests/Fixture.h"

namespace {

// A WAV of silence: 8 bits, one channel, 8000 samples a second.
std::shared_ptr<Sound> Silence(float seconds) {
  const auto size = static_cast<uint32_t>(seconds * 8000);
  std::vector<uint8_t> wav;
  const auto add = [&](const auto& value) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    wav.insert(wav.end(), bytes, bytes + sizeof(value));
  };
  const auto text = [&](std::string_view mark) { wav.insert(wav.end(), mark.begin(), mark.end()); };
  text("RIFF"), add(36 + size), text("WAVEfmt "), add(16u), add(uint16_t{1}), add(uint16_t{1}), add(8000u), add(8000u);
  add(uint16_t{1}), add(uint16_t{8}), text("data"), add(size);
  wav.resize(wav.size() + size, 128);
  return Sound::Decode(wav);
}

class AudioTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    source = SceneObject::Make("source")->Add<AudioSource>();
  }
  Ref<AudioSource> source;
};

TEST_F(AudioTest, ASourcePlaysItsSoundToTheEndUnlessItLoopsOrPauses) {
  const std::shared_ptr<Sound> sound = Silence(0.5f);
  ASSERT_TRUE(sound);
  EXPECT_NEAR(sound->Seconds(), 0.5f, 0.01f);
  source->sound = sound;
  source->Play();
  RunSeconds(0.4);
  EXPECT_TRUE(source->Playing());
  source->Pause(true);
  RunSeconds(1);
  EXPECT_TRUE(source->Playing());
  source->Pause(false);
  RunSeconds(0.2);
  EXPECT_FALSE(source->Playing());
  source->loops = true;
  source->Play();
  source->PlayOnce(sound, 0.5f);
  RunSeconds(2);
  EXPECT_TRUE(source->Playing());
  source->Stop();
  EXPECT_FALSE(source->Playing());
}

TEST_F(AudioTest, SwitchingTheSourceOffAndOnStartsAnew) {
  source->Play();
  source->PlayOnce(nullptr);
  EXPECT_FALSE(source->Playing()) << "nothing to play is silence";
  source->sound = Silence(0.5f);
  source->playsAtOnce = true;
  source->Object().SetActive(false);
  source->Play();
  EXPECT_FALSE(source->Playing());
  EXPECT_TRUE(AudioSource::Active().empty());
  source->Object().SetActive(true);
  EXPECT_TRUE(source->Playing());
  EXPECT_EQ(Sound::Decode(std::vector<uint8_t>{1, 2, 3}), nullptr);
}

TEST_F(AudioTest, SoundsThatAreWrittenAsTextArrivePacked) {
  const std::shared_ptr<Bundle> bundle = Bundle::Open(Files::Shipped() + "/Audio/lobby.rs");
  ASSERT_TRUE(bundle);
  const std::shared_ptr<Sound> sound = bundle->Load<Sound>();
  ASSERT_TRUE(sound);
  EXPECT_EQ(sound->name, "lobby");
  EXPECT_NEAR(sound->Seconds(), 16 * 4 * 60 / 104.0, 0.01) << "a tune is as long as its bars";
}

}  // namespace
