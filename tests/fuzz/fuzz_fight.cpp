// What the clients of other players and the fight server tell during a fight. The first byte says what the others are:
// a picture of the server, a client's message, or the values of a deed that the game knows.
// STYLE is the kind of fight, as rooms number it; without one it is about ground.
#include <cstdlib>

#include "data/CombatRows.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/net/bytes.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/FightFrames.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/link/NetComponent.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

constexpr int Other = 8;

class Served : public FightTest {
 public:
  void TestBody() override {}
  void Start() {
    LeftJoyOperating::Clock = Time::Now;
    SetUp();
    SetLogListener([](LogLevel, std::string_view) {});
    Again();
  }
  void Again() {
    MakeRoom();
    RoomInfo& room = *GameCache::RoomInfo;
    if (const char* const style = std::getenv("STYLE")) room.SetMFightStyle(static_cast<FightStyle>(std::atoi(style)));
    for (const GameMap& row : GameCache::Map)
      if (row.Type == static_cast<int>(room.MFightStyle()) && row.MapSID == 1) room.mapId = map = row.ID;
    room.RoomUserList[2]->gid = Other;
    room.RoomUserList[2]->isRobot = false;
    Enter();
    StopRobots();
  }
};

Vec3 ReadPlace(ByteReader& from) {
  constexpr float Step = 0.4f;
  const float x = static_cast<float>(from.U8()) - 128, y = from.U8(), z = static_cast<float>(from.U8()) - 128;
  return Vec3(x, y / 8, z) * Step;
}

// How he stands; without it nothing that he does is shown.
void Stand(std::span<const uint8_t> bytes) {
  ByteReader from(bytes);
  UpProtocolItem state{.PState = from.U8(), .isNoInk = from.U8() % 3 == 0, .isFish = from.U8() % 2 == 0};
  state.SMsgIdx = from.U8() % 8;
  state.Pos = ReadPlace(from);
  state.FlyToPos = ReadPlace(from);
  const Ref<PlayerControllerManager> other = GameCache::GetPlayerPCM(Other);
  if (other && other->oLeftJoyOperating) other->oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), state);
}

// What somebody could do: steps of the skills that he has, and buffs. Now and then he takes another weapon.
Bytes Deed(std::span<const uint8_t> bytes) {
  ByteReader from(bytes);
  PlayerControllerManager& other = *GameCache::GetPlayerPCM(Other);
  const int what = from.U8();
  if (what % 16 == 0) {
    std::vector<const Item*> weapons;
    for (const Item& item : GameCache::Items)
      if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器) weapons.push_back(&item);
    const Item& weapon = *weapons[from.U8() % weapons.size()];
    other.TakeInHand(weapon);
    other.PlayerInfo->PWeapon = &weapon;
    other.SetSkill(weapon);
  }
  const std::shared_ptr<BaseSkill> skill = other.GetSkill(from.U8() % 3 + 1);
  if (what % 4 && skill) {
    SkillMessage step;
    step.SkillID = skill->Data.ID;
    step.StartPos = ReadPlace(from);
    step.EndPos = ReadPlace(from);
    step.PlayerDirction = Normalise(ReadPlace(from));
    step.CSkillState = static_cast<SkillState>(from.U8() % 11);
    step.SkillMsgIdx = from.U8() % 4;
    return InFightMessages::WriteCmd(step);
  }
  BuffMessage buff;
  buff.BuffID = std::next(GameCache::buffs.begin(), from.U8() % GameCache::buffs.size())->BuffID;
  buff.buffType = from.U8();
  buff.buffstatue = from.U8() % 2 ? BuffStatue::开始 : BuffStatue::结束;
  buff.buffIndexInList = from.U8() % 4;
  buff.loc = from.U8() % 9;
  return InFightMessages::WriteCmd(buff);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Served* const fight = [] {
    Files::SetShipped(SHIPPED_FOLDER);
    auto* const made = new Served;
    made->Start();
    return made;
  }();
  if (size < 2) return 0;
  if (!ScenesManager::IsGameRun()) fight->Again();
  Fight::Now()->SetLeft(100);
  const std::span bytes(data + 1, size - 1);
  if (data[0] % 4 == 0) {
    FightFrames frames;  // for which no picture is an old one
    if (const GameObject::Ptr picture = GameObject::ReadFrom(bytes)) frames.Take(*picture);
  } else {
    ByteWriter packet;
    const Bytes message = data[0] % 4 > 1 ? Deed(bytes) : Bytes(bytes.begin(), bytes.end());
    packet.I32(Other);
    packet.I16(1);
    packet.I16(static_cast<int16_t>(message.size()));
    packet.Raw(message);
    GameObject relayed;
    NetComponent::ReciveMessage(relayed.Put("m", packet.bytes).Put("t", static_cast<int32_t>(Time::Now() * 1000)));
  }
  Stand(bytes.last(bytes.size() / 2));
  constexpr int Frames = 3;
  for (int i = 0; i < Frames; ++i) Engine::Step();
  return 0;
}
