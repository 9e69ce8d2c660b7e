#include "fight/FightMessages.h"

#include "core/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RemoteFollower.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/SharedInk.h"
#include "modes/ModeObject.h"
#include "net/FightLinkClient2.h"
#include "net/messages/InFightMessages.h"

void FightMessages::Add(int sender, std::shared_ptr<InFightMessage> message) {
  Waiting& own = waiting[sender];
  if (own.messages.empty()) own.since = Time::Real();
  own.messages.push_back(std::move(message));
}

// Over TCP: a lost grenade is worse than a late one. Each carries its moment, so that it leaves the hand of a copy
// where it left the fighter's.
void FightMessages::Send(FightLinkClient2& link) {
  for (const auto& [sender, held] : std::exchange(waiting, {})) {
    int16_t count = 0;
    bool stays = false, mode = false;  // stays: for those who come later
    ByteWriter written;
    for (const auto& message : held.messages) {
      const Bytes bytes = InFightMessages::Write(*message);
      if (bytes.empty()) continue;
      written.I16(static_cast<int16_t>(bytes.size()));
      written.Raw(bytes);
      stays |= dynamic_cast<const InkMessage*>(message.get()) != nullptr;
      mode |= dynamic_cast<const ModeMessage*>(message.get()) != nullptr;
      ++count;
    }
    if (count == 0) continue;
    ByteWriter packet;
    packet.I32(sender);
    packet.I16(count);
    packet.Raw(written.bytes);
    const auto object = std::make_shared<GameObject>();
    object->Put("m", packet.bytes).Put("t", static_cast<int32_t>(std::lround(held.since * 1000)));
    if (stays) object->Put("stays", true);
    if (mode) object->Put("mode", true);
    link.Tell("d", object);
    if (stays) sent.emplace_back(Time::Real(), object);
  }
  constexpr double Remembered = 15;  // seconds: until a loss is noticed
  while (!sent.empty() && Time::Real() - sent.front().first > Remembered) sent.pop_front();
}

// Nobody knows what still arrived before a loss. Who has got a stamp already sees no difference.
void FightMessages::Repeat(FightLinkClient2& link, double until) const {
  for (const auto& [time, ink] : sent)
    if (time < until) link.Tell("d", ink);
}

void FightMessages::Receive(const GameObject& relayed) {
  ByteReader packet(relayed.GetBytes("m"));
  const int sender = packet.I32();
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(sender);
  if (!fighter) return LogWarning("a fight message of {}, who isn't here", sender);
  for (int left = packet.U16(); left > 0 && !packet.Failed(); --left) {
    const std::shared_ptr<InFightMessage> message = InFightMessages::Read(packet.Raw(packet.U16()));
    if (!message) return LogWarning("{} sent a fight message that can't be read", sender);
    if (const auto mode = std::dynamic_pointer_cast<ModeMessage>(message)) {
      ByteReader state(mode->state);
      if (ModeObject::Instance && relayed.GetBool("mode") && ModeObject::Instance->MessageNumber() == mode->number)
        ModeObject::Instance->Hear(state);
      continue;
    }
    const auto deed = std::dynamic_pointer_cast<DeedMessage>(message);
    if (deed && ModeObject::Instance && ModeObject::Instance->KeepsHealth())
      ModeObject::HearOf(*fighter->PlayerInfo, deed->numbers);
    else if (fighter->follower && ScenesManager::SGameStaue() != GameStatue::结束)
      fighter->follower->Take(relayed.GetInt("t") * 1e-3, message);
    // The last of all, or of somebody who runs here by now.
    else if (const auto ink = std::dynamic_pointer_cast<InkMessage>(message))
      SharedInk::Take(*ink, *fighter->PlayerInfo);
  }
}
