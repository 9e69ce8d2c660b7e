// For requests whose success the player is told of: shows the text, then goes on with `then`.
//
//   ServerAPI::GuildOpGetJoinGuild(id, Says("申请成功！", {*this, [this](const Reply&) { Refresh(); }}));
#pragma once

#include <string>

#include "core/Reply.h"

OnReply Says(std::string text, OnReply then = {});
