#include "net/LoginServiceManager.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "engine/base/json.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "net/Frames.h"
#include "net/LoginData.h"
#include "net/ZOBRSDKManager.h"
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

// And remembers it.
bool IsNew(SubmitStatus status) {
  return LiveForEver::Instance && !PrefsService::SetUploadStatus(static_cast<int>(status));
}

}  // namespace

void LoginServiceManager::PostHttpRequest(LoginCommand command, const Json& request, const Tracked& owner,
                                          std::function<void(const std::optional<Json>&)> callBack) {
  const std::string address = LiveForEver::GLoginData ? LiveForEver::GLoginData->LoginURL : "";
  Debuger::Log("{} {}", address, command);
  const std::string route =
      Format("{}#{}#{}", GameCache::ServerKey, GameCache::intVersion, PrefsService::GetServerId());
  const auto frame = Frames::Login(Settings::ServiceMarker, route, static_cast<int>(command), request.Text());
  const auto answer = [callBack = std::move(callBack)](const std::optional<Json>& reply) {
    if (!reply) Msg::ShowMsgErr("连接服务器失败");
    if (callBack) callBack(reply);
  };
  if (address.empty() || !frame) return answer({});
  WebRequest::Post(
      address, *frame,
      {.headers = {{"Content-Type", "application/octet-stream"}}, .timeout = PatienceSeconds, .limit = LongestReply})
      .Then(owner, [answer](const WebRequest& done) { answer(ReadReply(done)); });
}

Json LoginServiceManager::SetSubmitJobject(SubmitStatus status) {
  return Json::Of({{"status", static_cast<int>(status)},
                   {"id", Device::UniqueId()},
                   {"ver", GameCache::intVersion},
                   {"ch", GameCache::ServerKey + "_" + ZOBRSDKManager::ChannelType}});
}

void LoginServiceManager::PostHttpSubmitStatus(SubmitStatus status) {
  PostHttpRequest(LoginCommand::Report, SetSubmitJobject(status), *LiveForEver::Instance,
                  [status](const std::optional<Json>& reply) {
                    if (!reply) return;
                    Debuger::Log("{}", reply->Text());
                    if ((*reply)["succ"].Int() != 1) return;
                    // Guests come in by their device's number alone: it stays out of the log.
                    Debuger::Log(status == SubmitStatus::激活设备号 ? "上传设备号成功" : "上传status成功：{}", status);
                  });
}

void LoginServiceManager::SubmitStatusToServer(SubmitStatus status) {
  Debuger::Log("SubmitStatusToServer:{}", EnumName(status));
  if (IsNew(status)) PostHttpSubmitStatus(status);
}

void LoginServiceManager::SubmitGuid() {
  if (IsNew(SubmitStatus::激活设备号)) PostHttpSubmitStatus(SubmitStatus::激活设备号);
}
