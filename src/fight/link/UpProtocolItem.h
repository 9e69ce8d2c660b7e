// One fighter as the records of a fight tell him, in their own whole numbers. Who runs him writes it, his copies on
// other clients follow it.
#pragma once

#include "data/Skill.h"
#include "engine/base/maths.h"
#include "fight/fighter/FightEnums.h"

constexpr size_t MightMaxUser = 8, ChickMaxUser = 32;  // seats; the second in battle royales

// A place, cut towards zero.
struct Centimetres {
  int16_t PosX = 0, PosY = 0, PosZ = 0;
  Centimetres() = default;
  Centimetres(const Vec3& metres) : PosX(Of(metres.x)), PosY(Of(metres.y)), PosZ(Of(metres.z)) {}
  operator Vec3() const { return Vec3(PosX, PosY, PosZ) / 100.0f; }
  void Pass(auto& queue) { queue(PosX), queue(PosY), queue(PosZ); }

 private:
  static int16_t Of(float metres) { return static_cast<int16_t>(Truncate(metres * 100)); }
};

struct UpProtocolItem {
  static constexpr int16_t Stands = -90;
  static constexpr uint8_t FlatAim = 100;

  Centimetres Pos, FlyToPos;   // the second while he flies with a super jump
  int16_t ObjAngle = 0;        // heading in hundredths of one and a half degrees
  int16_t PersonAngle = 0;     // heading of his figure in degrees: a brush turns it alone
  int16_t MoveAngle = Stands;  // degrees clockwise from ahead
  uint8_t PState = 0;          // a SkillState and a SkyType, four bits each
  bool isNoInk = false, isEnemyInk = false, isFish = false;
  bool isDuQuan = false;   // in the poison of a battle royale
  int16_t AddMoScore = 0;  // points for ink since the last record
  // While he does something
  uint8_t MsgSEnum = 0;            // with what, a SkillEnums
  uint8_t SMsgIdx = 0;             // counts what he does, 0..254
  uint8_t AttackAngleY = FlatAim;  // degrees up, and 100
  uint8_t AttPre = 0;              // percent, of weapons that are charged
  int16_t Ink = 0;                 // of a brush on the floor

  int GetMsgState(MsgLocation field) const { return PState >> static_cast<int>(field) & 15; }
  static uint8_t StateOf(SkillState action, SkyType jump) {
    return static_cast<uint8_t>(static_cast<int>(action) | static_cast<int>(jump) << 4);
  }
  SkillState Action() const { return static_cast<SkillState>(GetMsgState(MsgLocation::攻击状态)); }
  SkyType JumpState() const { return static_cast<SkyType>(GetMsgState(MsgLocation::跳跃状态)); }
  bool IsAttack() const { return Action() != SkillState::None; }
  bool IsFlyInMiniMap() const { return Action() == SkillState::大跳跃; }

  static int16_t AngleOf(float heading);
  float Heading() const { return static_cast<float>(ObjAngle) / 100 * 1.5f; }

  // The parts of which records make him up. Angles are told roughly.
  void PassStand(auto& queue) {
    uint8_t move = MoveAngle == Stands ? 255 : static_cast<uint8_t>(MoveAngle / 2);
    queue(move);
    MoveAngle = move == 255 ? Stands : static_cast<int16_t>(move * 2);
    PassInSteps(queue, PersonAngle, 2);
    PassInSteps(queue, ObjAngle, 200);
    queue(PState);
  }
  void PassForm(auto& queue) { queue(isNoInk), queue(isEnemyInk), queue(isFish); }
  void PassAttack(auto& queue) {
    if (!IsAttack()) return;
    queue(MsgSEnum), queue(SMsgIdx), queue(AttackAngleY);
    const SkillState action = Action();
    const auto skill = static_cast<SkillEnums>(MsgSEnum);
    if (IsFlyInMiniMap()) FlyToPos.Pass(queue);
    if (skill == SkillEnums::ShakeInk && action == SkillState::持续) PassInSteps(queue, Ink, 1);
    if ((skill == SkillEnums::XunLi || skill == SkillEnums::Zliudanpao) &&
        (action == SkillState::开始 || action == SkillState::释放))
      queue(AttPre);
  }

 private:
  static void PassInSteps(auto& queue, int16_t& value, int step) {
    auto told = static_cast<uint8_t>(value / step);
    queue(told);
    value = static_cast<int16_t>(told * step);
  }
};
