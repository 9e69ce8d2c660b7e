#include "fight/skills/HuoJianPaoSkill.h"

#include "engine/base/log.h"

void HuoJianPaoSkill::HuoJiangPaorRandom(const Skill&, const Vec3&) { Pending("HuoJianPaoSkill::HuoJiangPaorRandom"); }
