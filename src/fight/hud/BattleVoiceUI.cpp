/*
 * Voice messages by holding a button during a brawl. Press starts a recording, and Release stops
 * it and hands it on. When its address comes back, SendMessageOfVoice sends that over the fight
 * link, while Hear queues what others have said. `isCloudVoice` is the switch for speaking and
 * hearing alike.
 */
#include "fight/hud/BattleVoiceUI.h"

#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "social/VoiceChatBridge.h"
#include "social/voice/VoiceQueue.h"
#include "social/voice/YoumeUICtr.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<BattleVoiceUI> registered;

void BattleVoiceUI::OnStarted() {
  const bool silent = GameCache::playerVoiceOnBattle == PlayerVoiceOnBattle::全部不播;
  // Returns before Instance is set and the buttons are bound, so a hidden button takes no part in
  // speaking or hearing.
  if (silent || !GameCache::RoomInfo->Rules().brawl || !LiveVoice::service) return Object().SetActive(false);
  Instance = this;
  UIWrapper& buttons = *Object().GetOrAdd<UIWrapper>();
  buttons["VoiceOn"]->BindClick([this] { SetIsCloudVoice(!isCloudVoice); });
  buttons["Voice"]->Object().GetOrAdd<ButtonDownAndUp>()->AddEvent([this] { Press(); }, [this] { Release(); });
}

void BattleVoiceUI::SetIsCloudVoice(bool on) {
  constexpr Colour Grey(0.5f, 0.5f, 0.5f, 1);
  isCloudVoice = on;
  for (const char* const button : {"VoiceOn", "Voice"})
    (*Object().GetOrAdd<UIWrapper>())[button]->SetImageColor(on ? Colour(1, 1, 1, 1) : Grey);
  // Switching off also stops the queue, not just later messages.
  if (!on) VoiceQueue::Stop();
}

// The first press only asks for the microphone.
void BattleVoiceUI::Press() {
  if (!isCloudVoice) return;
  // The answer is not used here: once the permission is given, the button has to be pressed again
  // to record.
  if (!VoiceChatBridge::isHasAudioAuthorization) return VoiceChatBridge::TestAuthorization([](bool) {});
  Object().Find("Voice")->SetLocalScale(1.1f);
  VoiceChatBridge::BeginVoice();
}

void BattleVoiceUI::Release() {
  // Before the checks, so the button shrinks back even if the voice was switched off while it was
  // held.
  Object().Find("Voice")->SetLocalScale(1);
  if (!isCloudVoice || !VoiceChatBridge::isHasAudioAuthorization) return;
  // An empty recording is dropped and nothing is sent.
  if (VoiceChatBridge::Recording spoken = VoiceChatBridge::StopVoice(); !spoken.empty())
    VoiceChatBridge::RecordVoice(std::move(spoken),
                                 [self = Ref<BattleVoiceUI>(*this)](const std::string& url, int seconds) {
                                   // The address arrives later, when this component may be gone,
                                   // hence the Ref and its test.
                                   if (self) self->SendMessageOfVoice(url, seconds);
                                 });
}

void BattleVoiceUI::SendMessageOfVoice(const std::string& url, int seconds) {
  // Goes out as `rurl` and `rvil`, whereas Hear reads `url`, `vil` and the speaker's `id`. The
  // reply is ignored.
  FightLinkUtil::Send("FightChat", Json::Of({{"rurl", url}, {"rvil", seconds}}), {*this, [](const Reply&) {}});
}

void BattleVoiceUI::Hear(const Json& message) {
  const int speaker = message["id"].Int();
  // Drops the message if there is no active button, the voice is off, the speaker is the player
  // himself, or IsHeard turns him down.
  if (!Instance || !Instance->isCloudVoice || speaker == Role::OwnId() || !FightingUIVoiceChatOp::IsHeard(speaker))
    return;
  VoiceQueue::Play({.sendId = speaker,
                    .isVoiceType = true,
                    .voiceLength = message["vil"].Int(),
                    .voiceUrl = message["url"].String()});
}
