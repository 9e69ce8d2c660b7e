#include "net/LoginServiceManager.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/PrefsService.h"
#include "engine/base/json.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "net/Frames.h"
#include "net/LoginData.h"
#include "net/ZOBRSDKManager.h"
#include "startup/LiveForEver.h"
#include "startup/Settings.h"
#include "ui/Msg.h"

namespace {

constexpr size_t ReplyHead = 9;
constexpr float PatienceSeconds = 20;
constexpr int64_t LongestReply = 1 << 20;

std::optional<Json> ReadReply(const WebRequest& request) {
  const Bytes& body = request.Body();
  if (!request.Answered() || body.size() < ReplyHead) return {};
  const std::string_view text(reinterpret_cast<const char*>(body.data()) + ReplyHead, body.size() - ReplyHead);
  std::optional<Json> reply = text.empty() ? Json::Of({}) : Json::Parse(text);
  if (reply && !reply->IsObject()) reply.reset();
  return reply;
}

}  // namespace

void LoginServiceManager::PostHttpRequest(LoginCommand command, const Json& request, const Tracked& owner,
                                          std::function<void(const std::optional<Json>&)> callBack) {
  const std::string address = LiveForEver::GLoginData ? LiveForEver::GLoginData->LoginURL : "";
  Debuger::Log("{} {}", address, command);
  const std::string route =
      Format("{}#{}#{}", GameCache::ServerKey, GameCache::intVersion, PrefsService::GetServerId());
  const auto frame = Frames::Login(Settings::ServiceMarker, route, static_cast<int>(command), request.Text());
  const bool report = command == LoginCommand::Report;  // nobody waits for it
  const auto answer = [callBack = std::move(callBack), report](const std::optional<Json>& reply) {
    if (!reply && !report) Msg::ShowMsgErr("连接服务器失败");
    if (callBack) callBack(reply);
  };
  if (address.empty() || !frame) return answer({});
  WebRequest::Post(
      address, *frame,
      {.headers = {{"Content-Type", "application/octet-stream"}}, .timeout = PatienceSeconds, .limit = LongestReply})
      .Then(owner, [answer](const WebRequest& done) { answer(ReadReply(done)); });
}

void LoginServiceManager::SubmitStatusToServer(SubmitStatus status) {
  const int number = static_cast<int>(status);
  Debuger::Log("SubmitStatusToServer:{}", number);
  if (!LiveForEver::Instance || PrefsService::SetUploadStatus(number)) return;
  const Json report = Json::Of({{"status", number},
                                {"id", Device::UniqueId()},
                                {"ver", GameCache::intVersion},
                                {"ch", GameCache::ServerKey + "_" + ZOBRSDKManager::ChannelType}});
  PostHttpRequest(LoginCommand::Report, report, *LiveForEver::Instance, [number](const std::optional<Json>& reply) {
    if (reply && (*reply)["succ"].Int() == 1) Debuger::Log("上传status成功：{}", number);
  });
}
