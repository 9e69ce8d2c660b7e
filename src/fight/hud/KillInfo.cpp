#include "fight/hud/KillInfo.h"

#include "engine/base/log.h"
#include "fight/hud/BeKilledInfor.h"

void KillInfo::Show(const std::string&, SceneObject&) { Pending("KillInfo::Show"); }
void ContinuityKillInfoUI::Show(const RoomUserInfo&, const RoomUserInfo&) { Pending("ContinuityKillInfoUI::Show"); }
void BeKilledInfor::Show(int, int) { Pending("BeKilledInfor::Show"); }
void BeKilledInfor::Hide() {}
