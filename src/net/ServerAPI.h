// What the client can ask the logic server for: one operation per request family. Callbacks run exactly once, with
// whether it worked and the reply.
#pragma once

#include <functional>
#include <string>

#include "engine/base/json.h"

class ServerAPI {
 public:
  using Callback = std::function<void(bool succeeded, const Json& reply)>;

  static void ItemOp(int tp, int itemId, int num, int index, Callback callback);
  static void ShopOp(int tp, Json request, Callback callback);
  static void RoomCmdOpr(int tp, Json request, Callback callback = {});
  static void UserOP(Json request, Callback callback);
  static void TeamOP(Json request, Callback callback);
  static void FriendOP(Json request, Callback callback);
  static void GuildOp(Json request, Callback callback);
  static void MailOp(Json request, Callback callback);
};
