// How loud sounds are: "sound_bench [NUMBER ...]", of all that the art table names, or of these rows.
//
// Each is played as an effect right beside the player, and mixed as it would be heard. Prints its loudest tenth of a
// second. In a fight own shots are at -24 to -16 dB; what has to be heard through them lies above, music and steps
// below.
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "data/ArtResource.h"
#include "engine/assets/files.h"
#include "engine/audio/audio.h"
#include "tests/fight/FightFixture.h"
#include "ui/AudioManager.h"

namespace {

class Sounds : public FightTest {
 public:
  explicit Sounds(std::vector<int> numbers) : numbers(std::move(numbers)) {}
  void TestBody() override {
    SetUp();
    if (numbers.empty())
      for (const ArtResource& row : GameCache::ArtResource)
        if (AudioName::Holds(row.ID)) numbers.push_back(row.ID);
    size_t read = 0;
    for (const int number : numbers) AudioManager::GetAudio(number, [&read](const auto&) { ++read; });
    RunUntil([&] { return read == numbers.size(); });  // in real time; a fight would be over
    Enter();
    StopRobots();
    RunSeconds(1);
    AudioManager::SetMusic(false);
    for (const int number : numbers) Tell(number);
    TakeLog();
    TearDown();
  }

 private:
  static void Tell(int number) {
    constexpr size_t Tenth = 2 * AudioSource::Rate / 10;
    std::vector<float> heard(10 * Tenth);
    AudioSource::Mix(heard);  // what came before fades out
    const Ref<AudioSource> source = AudioManager::PlayAudio(number);
    AudioSource::Mix(heard);
    source->Stop();
    double most = 0;
    for (size_t from = 0; from + Tenth <= heard.size(); from += Tenth / 10) {
      double sum = 0;
      for (size_t i = from; i < from + Tenth; ++i) sum += static_cast<double>(heard[i] * heard[i]);
      most = std::max(most, sum / static_cast<double>(Tenth));
    }
    std::printf("%d %-14s %5.1f dB\n", number, ArtUrl(number).c_str(), 10 * std::log10(most + 1e-12));
  }
  std::vector<int> numbers;
};

}  // namespace

int main(int argc, char** argv) {
  Files::SetShipped(SHIPPED_FOLDER);
  std::vector<int> numbers;
  for (int i = 1; i < argc; ++i) numbers.push_back(std::atoi(argv[i]));
  Sounds(numbers).TestBody();
}
