#include "fight/link/NetComponent.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/ByteArrayExpand.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/link/ModeMessages.h"
#include "fight/link/MonsterMessageManager.h"
#include "fight/link/SharedInk.h"
#include "fight/skills/SkillServers.h"
#include "net/FightLinkUtil.h"

namespace {

// Messages of one fighter that travel together. Each packet carries its moment, so that a grenade leaves the hand of a
// copy where it left the fighter's.
class Packet {
 public:
  explicit Packet(int sender) : sender(sender) {}
  bool Empty() const { return count == 0; }
  bool HasRoomFor(const Bytes& message) const { return Empty() || written.bytes.size() + message.size() < Most; }
  void Add(const Bytes& bytes) {
    ByteArrayExpand::WriteBytes_UShort(written, bytes);
    ++count;
  }
  bool dazhao = false;  // an ultimate of a player begins
  GameObject::Ptr Close(double since, bool stays) const {
    ByteWriter packet;
    packet.I32(sender);
    packet.I16(count);
    packet.Raw(written.bytes);
    const auto object = std::make_shared<GameObject>();
    object->Put("m", packet.bytes).Put("t", static_cast<int32_t>(std::lround(since * 1000)));
    if (stays) object->Put("stays", true);  // for those who come later
    if (dazhao) object->Put("dazhao", true);
    return object;
  }

 private:
  static constexpr size_t Most = 8000;  // bytes; a server takes twice that, and after a loss much has gathered
  int sender;
  int16_t count = 0;
  ByteWriter written;
};

bool IsDazhao(const BaseMessage& message) {
  const auto* const step = dynamic_cast<const SkillMessage*>(&message);
  const Skill* const row =
      step && step->CSkillState == SkillState::开始 ? SkillServers::GetSkillByID(step->SkillID) : nullptr;
  return row && static_cast<SkillTypes>(row->SkillType) == SkillTypes::大招;
}

// One line a second, however much is wrong.
void Complain(std::string_view line, int sender) {
  static double last = -1;
  if (Time::Real() - last < 1) return;
  last = Time::Real();
  LogWarning(line, sender);
}

}  // namespace

void NetComponent::AddMessageInCacheList(int sender, std::shared_ptr<BaseMessage> message) {
  Waiting& own = waiting[sender];
  if (own.messages.empty()) own.since = Time::Real();
  own.messages.push_back(std::move(message));
}

// What is a list of numbers has a message of its own.
static bool TellNumbers(int sender, double since, const BaseMessage& message) {
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(sender);
  const Ref<RoomUserInfo> seat = fighter ? fighter->PlayerInfo->ORoomUserInfo : nullptr;
  const GameObject::Ptr numbers = MonsterMessageManager::Write(seat ? seat->Loc() : 0, message);
  if (!numbers) return false;
  numbers->Put("u", sender).Put("t", static_cast<int32_t>(std::lround(since * 1000)));
  FightLinkUtil::SendFightMessage2("d", numbers);
  return true;
}

// Over TCP: a lost grenade is worse than a late one. Ink travels apart, as it is told again to those who come later:
// nobody shall throw his grenade once more for them.
void NetComponent::Send() {
  const auto isInk = [](const std::shared_ptr<BaseMessage>& message) {
    return std::dynamic_pointer_cast<InkMessage>(message) != nullptr;
  };
  for (auto& [sender, held] : std::exchange(waiting, {})) {
    std::erase_if(held.messages, [&, who = sender, since = held.since](const std::shared_ptr<BaseMessage>& message) {
      return TellNumbers(who, since, *message);
    });
    const auto ink = std::ranges::stable_partition(held.messages, std::not_fn(isInk));
    const auto send = [&, since = held.since](auto messages, bool stays) {
      Packet packet(sender);
      const auto close = [&] {
        if (packet.Empty()) return;
        const GameObject::Ptr object = packet.Close(since, stays);
        FightLinkUtil::SendFightMessage2("d", object);
        if (stays) sent.emplace_back(Time::Real(), object);
        packet = Packet(sender);
      };
      for (const auto& message : messages) {
        const Bytes bytes = InFightMessages::WriteCmd(*message);
        if (!packet.HasRoomFor(bytes)) close();
        packet.Add(bytes);
        packet.dazhao |= sender > 0 && IsDazhao(*message);
      }
      close();
    };
    send(std::ranges::subrange(held.messages.begin(), ink.begin()), false);
    send(ink, true);
  }
  constexpr double Remembered = 15;  // seconds: until a loss is noticed
  while (!sent.empty() && Time::Real() - sent.front().first > Remembered) sent.pop_front();
}

// Nobody knows what still arrived before a loss. Who has got a stamp already sees no difference.
void NetComponent::Repeat(double until) const {
  for (const auto& [time, ink] : sent)
    if (time < until) FightLinkUtil::SendFightMessage2("d", ink);
}

// One by one: what can't be read spoils no other.
void NetComponent::ReciveMessage(const GameObject& relayed) {
  const std::optional<double> time = relayed.Has("t") ? std::optional(relayed.GetInt("t") * 1e-3) : std::nullopt;
  if (relayed.Has("i")) Take(relayed.GetInt("u"), time, MonsterMessageManager::Read(relayed));
  const InFightMessages::Packet packet = InFightMessages::ReadAll(relayed.GetBytes("m"));
  for (const std::shared_ptr<BaseMessage>& message : packet.messages) Take(packet.sender, time, message);
}

void NetComponent::Take(int sender, std::optional<double> time, const std::shared_ptr<BaseMessage>& message) {
  if (sender == Role::OwnId()) return;  // some servers tell it to everybody
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(sender);
  if (!fighter) return Complain("a fight message of {}, who isn't here", sender);
  if (!message) return Complain("{} sent a fight message that can't be read", sender);
  const Ref<IMode> mode = IMode::Instance;
  const bool isOfMode = dynamic_cast<const ModeMessage*>(message.get());
  const auto deed = std::dynamic_pointer_cast<DeedMessage>(message);
  if (isOfMode) {
    const bool mayTell = dynamic_cast<const ItemDieMessage*>(message.get()) || Fight::Now()->referee->Decides(sender);
    if (mode && mode->hasBegun && mayTell) mode->Hear(*fighter->PlayerInfo, *message);
  } else if (deed && mode && mode->KeepsHealth()) {
    IMode::HearOf(*fighter->PlayerInfo, deed->numbers);
  } else if (fighter->oLeftJoyOperating && ScenesManager::SGameStaue() != GameStaue::结束) {
    fighter->oLeftJoyOperating->ISFMessageOne(time.value_or(fighter->oLeftJoyOperating->Play().Newest()), message);
  } else if (const auto ink = std::dynamic_pointer_cast<InkMessage>(message)) {
    SharedInk::Take(*ink, *fighter->PlayerInfo);  // the last of all, or of somebody who runs here by now
  }
}
