// What one frame tells of a fighter. Who runs him writes it, his copies on other clients follow it.
#pragma once

#include "engine/base/maths.h"
#include "fight/fighter/FightEnums.h"

struct FighterState {
  Vec3 place{0};
  float heading = 0, figureHeading = 0;  // degrees; a brush turns the figure alone
  int moveAngle = -90;                   // degrees clockwise from ahead; -90: stands
  SelfMode form = SelfMode::人形;
  MsgInkLocation ink = MsgInkLocation::空地;
  SkyType jump = SkyType::地面;

  SkillState action = SkillState::None;
  int step = 0;      // counts his actions, 0..254
  int skill = 0;     // its kind, a SkillEnums
  float pitch = 0;   // degrees, up
  float charge = 0;  // 0..1, of weapons that are charged
  int stroke = 0;    // of a brush on the floor
  Vec3 flyTo{0};     // of a super jump
};
