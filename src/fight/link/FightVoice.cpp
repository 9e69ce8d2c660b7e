/*
 * Carries live talk between this player and his side, and shows who is speaking. EachFrame sends
 * what the microphone gives and updates the mates' volume and speaking marks; Hear feeds arriving
 * packets to the mate's own stream, which MateOf creates at his first voice. Before Join, incoming
 * talk leads at most to a notice; Leave closes the microphone and drops the streams.
 */
#include "fight/link/FightVoice.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/audio/talk.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUIVoiceChatOp.h"
#include "fight/link/FightProtocol.h"
#include "net/FightLinkUtil.h"
#include "ui/AudioManager.h"
#include "ui/GameKeys.h"
#include "ui/Msg.h"
#include "ui/UIWrapper.h"

FightVoice::~FightVoice() {
  Leave();
  // By now service may point to another instance, which must stay.
  if (service == this) service = nullptr;
}

// Without a microphone he hears the others all the same.
bool FightVoice::Join(const std::string&, const std::string&) {
  if (!Microphone::Open()) Msg::ShowMsgErr("没有可用的麦克风，只能听队友说话");
  // Zero makes the last message look long past, so EachFrame soon sends one even if he is silent.
  toldAt = 0;
  return joined = true;
}

void FightVoice::Leave() {
  joined = false;
  Microphone::Close();
  for (const auto& [role, mate] : mates) {
    if (mate.source) mate.source->Object().Destroy();
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(role)) fighter->head->ShowSpeaking(false);
  }
  mates.clear();
}

bool FightVoice::CanBeHeard() const { return Microphone::IsOpen(); }

void FightVoice::EachFrame() {
  constexpr double Pause = 1;  // who only listens says so that often
  if (!joined) return;
  bool othersSpeak = false;
  for (const auto& [role, mate] : mates) {
    const bool speaks = mate.voice->Speaks();
    othersSpeak |= speaks;
    if (mate.source) mate.source->SetVolume(AudioManager::Audio() ? AudioManager::AudioVolume() : 0);
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(role)) fighter->head->ShowSpeaking(speaks);
  }
  for (Bytes& packet : Microphone::Take(othersSpeak)) Say(std::move(packet));
  // Say moves toldAt, so while voice flows no empty packet is added.
  if (Time::Real() > toldAt + Pause) Say({});
}

void FightVoice::Say(Bytes packet) {
  toldAt = Time::Real();
  // Only voice counts: after voice packet 7 an empty one goes out as 7 too, and the next voice as
  // 8, so silence leaves no gap in the numbers.
  said += !packet.empty();
  FightLinkUtil::SendFightMessage2(
      "v", GameObject::Of(VoiceNews{.u = Role::OwnId(), .n = said, .v = std::move(packet)}), true);
}

void FightVoice::Hear(VoiceNews news) {
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(news.u);
  if (!fighter || !fighter->PlayerInfo->IsMainPlayerFriendly || news.v.size() > Talk::LongestPacket) return;
  if (silenced.contains(news.u) || !FightingUIVoiceChatOp::IsHeard(news.u)) return;
  // This stands before the test for empty packets, so a mate who only listens is announced as
  // well.
  if (!joined) return Announce(news.u);
  if (news.v.empty()) return;
  MateOf(news.u).voice->Add(news.n, std::move(news.v));
}

// Once for each mate.
void FightVoice::Announce(int role) {
  if (!announced.insert(role).second) return;
  const std::string name = Plain(GameCache::GetPlayerPCM(role)->PlayerInfo->ORoomUserInfo->name);
  const std::string way = Mouse::Exists() ? GameKey::Tell("按 {Voice} 键加入") : "点麦克风加入";
  Msg::ShowMsgSucc(name + "正在和队友语音，" + way);
}

FightVoice::Mate& FightVoice::MateOf(int role) {
  const auto [found, isNew] = mates.try_emplace(role);
  Mate& mate = found->second;
  if (!isNew) return mate;
  mate.voice = std::make_shared<TalkVoice>();
  mate.source = SceneObject::Make("talk", LiveForEver::Instance->Object())->Add<AudioSource>();
  mate.source->PlayStream(mate.voice);
  if (const Ref<UIWrapper> picture = GameCache::GetPlayerPCM(role)->head->UIHead)
    picture->BindClick([this, role] {
      // A click toggles: insert succeeds only for a role that wasn't silenced yet, otherwise the
      // role is taken out again. The stream stays either way; Hear drops the packets.
      const bool silent = silenced.insert(role).second;
      if (!silent) silenced.erase(role);
      Msg::ShowMsgSucc(silent ? "已屏蔽该队友的语音，再点一下恢复" : "已恢复该队友的语音");
    });
  return mate;
}
