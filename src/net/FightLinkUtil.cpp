/*
 * Sends requests by two ways: Send goes through SocketLogic with the command inside the body,
 * while Send2 and SendFightMessage2 use the newest FightLinkClient2.
 */
#include "net/FightLinkUtil.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "net/FightLinkClient2.h"
#include "net/SocketLogic.h"

void FightLinkUtil::Send(std::string_view cmd, const Json& params, OnReply callBack) {
  constexpr int ByName = 70;
  if (!SocketLogic::Instance || !GameCache::GameUserInfo || !GameCache::GameUserInfo->answersByName)
    return callBack({Outcome::NotSent, {}});
  const Json body = Json::Of({{"tp", cmd}, {"param", params}});
  // Without a callback there is no handling of the reply, so items in it aren't passed to
  // Received.
  if (!callBack) return SocketLogic::Send(ByName, body);
  // What the player got is shown, whether the window that asked is still there or not.
  const auto answered = [callBack = std::move(callBack)](const Reply& reply) {
    callBack(reply);
    const Json& items = reply["itrt"];
    // Runs after the callback, and only for a successful reply whose "itrt" is an array and which
    // has no "isdzp".
    if (reply && items.IsArray() && !reply.json.Has("isdzp")) Received(items.Items());
  };
  SocketLogic::Send(ByName, body, {*SocketLogic::Instance, answered});
}

void FightLinkUtil::SendFightMessage(std::string_view cmd, const Json& params) { Send(cmd, params, {}); }

// With no client the callback gets nothing at once, just as when a question fails.
void FightLinkUtil::Send2(const std::string& cmd, const std::string& source, GameObject::Ptr param, Answer callBack) {
  if (const Ref<FightLinkClient2> link = FightLinkClient2::Instance)
    link->Ask(cmd, source, std::move(param), std::move(callBack));
  else if (callBack)
    callBack(nullptr);
}

void FightLinkUtil::SendFightMessage2(const std::string& cmd, GameObject::Ptr param, bool isUdp) {
  // Without a client the message is dropped silently.
  if (const Ref<FightLinkClient2> link = FightLinkClient2::Instance) link->Send(cmd, std::move(param), isUdp);
}
