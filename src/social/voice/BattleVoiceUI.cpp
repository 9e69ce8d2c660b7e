/*
 * Records short messages during a brawl, sends them and passes those of others on to VoiceQueue.
 * Press opens the microphone, Release closes it and uploads the recording, and the address that
 * comes back goes to the fight's server. Incoming messages enter through the static Hear, which
 * needs Instance. OnFrame watches whose message is playing and moves the speaking sign between the
 * fighters' heads.
 */
#include "social/voice/BattleVoiceUI.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/audio/recorder.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "fight/hud/YoumeUICtr.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "social/VoiceChatBridge.h"
#include "social/voice/VoiceQueue.h"
#include "ui/Msg.h"
#include "ui/TipUI.h"
#include "ui/TouchWidgets.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<BattleVoiceUI> registered;

void BattleVoiceUI::OnStarted() { GameCache::RoomInfo->Rules().brawl ? InitVoiceUI() : HideVoiceUI(); }

void BattleVoiceUI::HideVoiceUI() { Object().SetActive(false); }

void BattleVoiceUI::InitVoiceUI() {
  isCloudVoice = GameCache::playerVoiceOnBattle != PlayerVoiceOnBattle::全部不播;
  if (!isCloudVoice || !LiveVoice::service) return HideVoiceUI();
  Object().SetActive(true);
  // Set only once the buttons are shown, so in a fight without them Hear has no window to go by
  // and drops messages.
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
  // Drops the waiting messages too, not just the one that plays.
  if (!on) VoiceQueue::Stop();
}

void BattleVoiceUI::OnFrame() {
  const int now = VoiceQueue::Speaker();
  if (now == speaker) return;
  // The exchange hands out the old speaker while storing the new one. From 12 to 15, fighter 12
  // loses the sign and then 15 gets it; a number without a fighter, such as 0 for nobody, is
  // passed over.
  for (const int changed : {std::exchange(speaker, now), now})
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(changed))
      fighter->head->ShowSpeaking(changed == now);
}

void BattleVoiceUI::Press() {
  if (!isCloudVoice) return;
  // This press only asks for permission; recording takes another press once it is granted.
  if (!VoiceChatBridge::isHasAudioAuthorization) return VoiceChatBridge::TestAuthorization([](bool) {});
  if (!VoiceChatBridge::BeginVoice()) return Msg::ShowMsgErr("没有可用的麦克风");
  ShowOpen(true);
}

void BattleVoiceUI::ShowOpen(bool open) {
  constexpr Colour Open(1, 0.25f, 0.25f, 1);
  UIWrapper& button = *(*Object().GetOrAdd<UIWrapper>())["Voice"];
  button.Object().SetLocalScale(open ? 1.1f : 1.0f);
  button["Icon"]->SetImageColor(open ? Open : Colour(1, 1, 1, 1));
}

void BattleVoiceUI::Release() {
  constexpr float Shortest = 0.5f;  // seconds
  // Comes before the early returns, so the button goes back to normal however the recording ends.
  ShowOpen(false);
  VoiceChatBridge::Recording spoken = VoiceChatBridge::StopVoice();
  // Release also follows a press that was refused; with nothing recorded it ends without a
  // message.
  if (spoken.empty()) return;
  // 0.4 seconds bring up the hint to hold the button, 0.5 are sent.
  if (Recorder::Seconds(spoken) < Shortest) return Msg::ShowMsgErr("按住说话，松开发送");
  // The upload may finish after this component is gone, so the callback checks its reference
  // before sending.
  VoiceChatBridge::RecordVoice(std::move(spoken),
                               [self = Ref<BattleVoiceUI>(*this)](const std::string& url, int seconds) {
                                 if (self) self->SendMessageOfVoice(url, seconds);
                               });
}

void BattleVoiceUI::SendMessageOfVoice(const std::string& url, int seconds) {
  const OnReply told{*this, [](const Reply& reply) {
                       if (reply) TipUI::Show("语音已发送");
                     }};
  FightLinkUtil::Send("FightChat", Json::Of({{"rurl", url}, {"rvil", seconds}}), told);
}

void BattleVoiceUI::Hear(const Json& message) {
  const int speaker = message["id"].Int();
  // One's own message is left out, as are those from speakers the player does not want to hear.
  if (!Instance || !Instance->isCloudVoice || speaker == Role::OwnId() || !FightingUIVoiceChatOp::IsHeard(speaker))
    return;
  VoiceQueue::Play({.sendId = speaker,
                    .isVoiceType = true,
                    .voiceLength = message["vil"].Int(),
                    .voiceUrl = message["url"].String()});
}
