/*
 * Takes voice messages both ways. BeginVoice and StopVoice record, and RecordVoice uploads the
 * result and hands back its address; LoadVoiceFromNet fetches such an address and PlayeVoice plays
 * it. There is one speaker and one timer, so a new voice or a recording ends the one being played.
 */
#include "social/VoiceChatBridge.h"

#include "core/LiveForEver.h"
#include "core/Settings.h"
#include "engine/audio/audio.h"
#include "engine/audio/recorder.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/net/web.h"
#include "ui/AudioManager.h"
#include "ui/TishiSelectUI.h"

std::string VoiceChatBridge::store(Settings::ObjectStore);

namespace {

constexpr int64_t LargestFile = 1 << 20;
// With at most 1 MiB each, eight files hold no more than 8 MiB.
constexpr size_t KeptFiles = 8, LongestAddress = 200;

// Holds the files as they came, so each playing decodes again.
std::deque<std::pair<std::string, Bytes>> fetched;  // the newest first
Ref<AudioSource> speaker;
Running playing;

AudioSource& Speaker() {
  if (!speaker) speaker = SceneObject::Make("Voice", LiveForEver::Root())->Add<AudioSource>();
  return *speaker;
}

}  // namespace

void VoiceChatBridge::LoadVoiceFromNet(const std::string& url, std::function<void(std::shared_ptr<Sound>)> callBack) {
  const auto known = std::ranges::find(fetched, url, &std::pair<std::string, Bytes>::first);
  // A known voice calls back before this method returns, a fetched one later; callers must be
  // ready for both.
  if (known != fetched.end()) return callBack(Sound::Decode(known->second));
  // Addresses arrive in other players' messages, so only those below the store are asked for.
  if (!url.starts_with(store) || url.size() > LongestAddress) return callBack(nullptr);
  WebRequest::Get(url, {.timeout = 20, .limit = LargestFile})
      .Then(*LiveForEver::Instance, [url, callBack = std::move(callBack)](const WebRequest& request) {
        const bool isVoice = request.Ok() && Recorder::IsRecording(request.Body());
        std::shared_ptr<Sound> sound = isVoice ? Sound::Decode(request.Body()) : nullptr;
        // Only what could be decoded is kept; a failed address is fetched again next time.
        if (sound) {
          fetched.emplace_front(url, request.Body());
          if (fetched.size() > KeptFiles) fetched.pop_back();
        }
        callBack(std::move(sound));
      });
}

// Without a sound, `over` is called at once. With audio switched off the voice runs at volume 0,
// so `over` still comes after its full length.
void VoiceChatBridge::PlayeVoice(const std::shared_ptr<Sound>& voice, std::function<void()> over) {
  StopPlayeVoice();
  if (!voice) return over();
  Speaker().PlayOnce(voice, AudioManager::Audio() ? AudioManager::AudioVolume() : 0);
  playing = After(Speaker(), voice->Seconds(), std::move(over));
}

void VoiceChatBridge::StopPlayeVoice() {
  playing.Stop();
  if (speaker) speaker->Stop();
}

bool VoiceChatBridge::BeginVoice() {
  StopPlayeVoice();  // or the microphone hears it
  return Recorder::Start();
}

VoiceChatBridge::Recording VoiceChatBridge::StopVoice() { return Recorder::Stop(); }

void VoiceChatBridge::RecordVoice(Recording recording, std::function<void(const std::string&, int)> callBack) {
  // Measured before the recording is moved into the upload; 3.2 seconds count as 4.
  const int seconds = static_cast<int>(std::ceil(Recorder::Seconds(recording)));
  // Two random numbers make it unlikely that two messages share a name.
  const std::string url =
      Format("{}roomdata/voice{}{}.wav", store, Random::Range(0, 1 << 30), Random::Range(0, 1 << 30));
  WebRequest::Put(url, std::move(recording))
      .Then(*LiveForEver::Instance, [url, seconds, callBack = std::move(callBack)](const WebRequest& request) {
        if (request.Ok()) return callBack(url, seconds);
        LogInfo("a voice message was not kept: {} {}", request.Status(), request.Error());
      });
}

// Records for 0.3 seconds and throws the result away; having got anything at all proves the
// microphone. Once true, the flag spares later trials.
void VoiceChatBridge::AutoStartTestOfAudioFile(std::function<void(bool)> callBack) {
  constexpr double Trial = 0.3;
  if (isHasAudioAuthorization) return callBack(true);
  BeginVoice();
  After(*LiveForEver::Instance, Trial, [callBack = std::move(callBack)] {
    isHasAudioAuthorization = !StopVoice().empty();
    callBack(isHasAudioAuthorization);
  });
}

// Agreeing runs the trial, and `callBack` follows when its result has been confirmed; declining
// reports false directly.
void VoiceChatBridge::TestAuthorization(std::function<void(bool)> callBack) {
  if (isHasAudioAuthorization) return callBack(true);
  const auto tell = [callBack](bool works) {
    TishiSelectUI::ShowOK(works ? "获取录音权限成功，您可以尽情的用语音来说话的哦" : "无法获取录音权限，请在系统中开启",
                          [=] { callBack(works); });
  };
  TishiSelectUI::Show(
      "检测到您当前没有开启录音权限，是否现在开启", [tell] { AutoStartTestOfAudioFile(tell); },
      [callBack] { callBack(false); });
}
