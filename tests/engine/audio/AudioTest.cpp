/*
 * Plays sounds through an AudioSource and checks its state over simulated time as well as the
 * samples that the mixer writes. Most sounds are WAVs of one constant level made in memory, so
 * loudness, side and fading can be read from single samples; the others come from the shipped
 * bundles. Mix is static and takes no source, so what one step leaves playing can be heard in the
 * next.
 */
#include "engine/audio/audio.h"

#include <filesystem>

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/render/renderers.h"
#include "tests/Fixture.h"

namespace {

// A WAV that says one thing all the time: 8 bits, one channel, 8000 samples a second; 128 is silence.
std::shared_ptr<Sound> Even(float seconds, uint8_t level) {
  // One byte is one sample, so half a second is 4000 bytes.
  const auto size = static_cast<uint32_t>(seconds * 8000);
  std::vector<uint8_t> wav;
  // Appends a number as it lies in memory, which fits the little-endian WAV format on a
  // little-endian machine. The type of the argument sets the width: 16u gives four bytes, uint16_t
  // two.
  const auto add = [&](const auto& value) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    wav.insert(wav.end(), bytes, bytes + sizeof(value));
  };
  const auto text = [&](std::string_view mark) { wav.insert(wav.end(), mark.begin(), mark.end()); };
  // 36 is the header after its first eight bytes: 4 for WAVE, 24 for the fmt chunk, 8 for the head
  // of data. The comma operator keeps the parts in order.
  text("RIFF"), add(36 + size), text("WAVEfmt "), add(16u), add(uint16_t{1}), add(uint16_t{1}), add(8000u), add(8000u);
  add(uint16_t{1}), add(uint16_t{8}), text("data"), add(size);
  wav.resize(wav.size() + size, level);
  return Sound::Decode(wav);
}
std::shared_ptr<Sound> Silence(float seconds) { return Even(seconds, 128); }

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
  // 0.1 s of the sound is left here. The paused second must not use it up; the 0.2 s after the
  // pause then do.
  RunSeconds(1);
  EXPECT_TRUE(source->Playing());
  source->Pause(false);
  RunSeconds(0.2);
  EXPECT_FALSE(source->Playing());
  source->loops = true;
  source->Play();
  source->PlayOnce(sound, 0.5f);
  // Four times the length of the sound, so only looping can keep it playing.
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
  // Play does nothing on an inactive object. It is playsAtOnce that starts the sound when the
  // object comes back.
  source->Play();
  EXPECT_FALSE(source->Playing());
  EXPECT_TRUE(AudioSource::Active().empty());
  source->Object().SetActive(true);
  EXPECT_TRUE(source->Playing());
  EXPECT_EQ(Sound::Decode(std::vector<uint8_t>{1, 2, 3}), nullptr);
}

TEST_F(AudioTest, WhatIsFarIsQuietOnItsOwnSideAndNothingClicks) {
  SceneObject::Make("MainCamera")->Add<Camera>()->Object().SetTag("MainCamera");
  struct Heard {
    float left, right, step;  // in the end; the largest from one sample to the next
  };
  const auto hear = [] {
    // 2048 frames of left and right in turn, so neighbours within one channel lie two apart.
    std::vector<float> mix(2 * 2048);
    AudioSource::Mix(mix);
    Heard heard{mix[mix.size() - 2], mix.back(), 0};
    for (size_t i = 2; i < mix.size(); ++i) heard.step = std::max(heard.step, std::abs(mix[i] - mix[i - 2]));
    return heard;
  };
  // 192 is 64 above silence, half of full scale. As the level never changes, a step between
  // samples comes from the mixer and not from the sound.
  source->sound = Even(2, 192);
  source->loops = true;
  source->range = 20;
  const auto from = [&](Vec3 place) {
    source->Object().SetPosition(place);
    RunFrames(1);
    return hear();
  };
  source->Play();
  // Declarators are evaluated from left to right, so the source moves through the places in this
  // order. The last one is just beyond the range of 20.
  const Heard near = from({0, 0, 1}), left = from({-8, 0, 0}), right = from({8, 0, 0}), far = from({0, 0, 21});
  EXPECT_NEAR(near.left, near.right, 0.01f);
  EXPECT_GT(near.left, 0.2f);
  EXPECT_GT(left.left, 2 * left.right);
  EXPECT_GT(right.right, 2 * right.left);
  EXPECT_LT(left.left, near.left);
  EXPECT_NEAR(far.left + far.right, 0, 0.001f);
  // Goes back to where it is audible; a source that is silent already would pass the fading test
  // without fading.
  from({0, 0, 1});
  source->Stop();
  const Heard end = hear();
  EXPECT_NEAR(end.left, 0, 0.001f);
  EXPECT_LT(end.step, 0.01f) << "it fades out";

  // Ten fighters shoot beside him.
  for (int i = 0; i < 10; ++i) SceneObject::Make("fighter")->Add<AudioSource>()->PlayOnce(source->sound);
  // One source nearby gave more than 0.2, so ten add up to far more than 1. The mix has to hold
  // them below full scale and still be loud.
  const Heard loud = hear();
  EXPECT_LT(loud.left, 0.91f);
  EXPECT_GT(loud.left, 0.8f);
}

TEST_F(AudioTest, EachSoundOfTheGameIsHeardAndNoneIsCutOff) {
  for (const auto& file : std::filesystem::directory_iterator(Files::Shipped() + "/Audio")) {
    const std::shared_ptr<Bundle> bundle = Bundle::Open(file.path());
    const std::shared_ptr<Sound> sound = bundle ? bundle->Load<Sound>() : nullptr;
    ASSERT_TRUE(sound) << file;
    source->PlayOnce(sound);
    // At most four seconds of 44100 frames with two channels, so long music is not mixed to its
    // end.
    std::vector<float> mix(static_cast<size_t>(std::min(sound->Seconds(), 4.0f) * 44100) * 2);
    AudioSource::Mix(mix);
    const auto loudest = [&](size_t from) {
      float most = 0;
      for (size_t i = from; i < mix.size(); ++i) most = std::max(most, std::abs(mix[i]));
      return most;
    };
    EXPECT_GT(loudest(0), 0.05f) << sound->name;
    // The last ten frames, looked at only if the whole sound fits into the buffer.
    if (sound->Seconds() < 4) EXPECT_LT(loudest(mix.size() - 20), 0.01f) << sound->name;
    source->Stop();
    // Uses up the fade after Stop, which would otherwise run into the measurement of the next
    // file.
    AudioSource::Mix(mix);
  }
}

TEST_F(AudioTest, SoundsThatAreWrittenAsTextArrivePacked) {
  const std::shared_ptr<Bundle> bundle = Bundle::Open(Files::Shipped() + "/Audio/lobby.rs");
  ASSERT_TRUE(bundle);
  const std::shared_ptr<Sound> sound = bundle->Load<Sound>();
  ASSERT_TRUE(sound);
  EXPECT_EQ(sound->name, "lobby");
  // 16 bars of 4 beats at 104 beats a minute are about 36.9 s.
  EXPECT_NEAR(sound->Seconds(), 16 * 4 * 60 / 104.0, 0.01) << "a tune is as long as its bars";
}

}  // namespace
