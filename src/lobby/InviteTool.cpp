#include "lobby/InviteTool.h"

#include "engine/base/log.h"

void InviteTool::BeInvitedToCustomFight(const Json&) { Pending("InviteTool::BeInvitedToCustomFight"); }
void InviteTool::BeInvitedToPiPeiSai(const Json&) { Pending("InviteTool::BeInvitedToPiPeiSai"); }
void InviteTool::BeInvitedToZhanjieSai(const Json&) { Pending("InviteTool::BeInvitedToZhanjieSai"); }
void InviteTool::BeInvitedToDTS(const Json&) { Pending("InviteTool::BeInvitedToDTS"); }
void InviteTool::BeInvitedToDaLuanDou(const Json&) { Pending("InviteTool::BeInvitedToDaLuanDou"); }
