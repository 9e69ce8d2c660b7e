#include "net/ZOBRSDKManager.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/PrefsService.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/device/device.h"
#include "engine/scene/engine.h"
#include "fight/MapAction.h"
#include "net/HttpServerUI.h"
#include "net/LoginServiceManager.h"
#include "net/ServerAPI.h"
#include "startup/GameData.h"
#include "startup/LiveForEver.h"
#include "startup/Settings.h"
#include "ui/Msg.h"

namespace {

const RegisterComponent<ZOBRSDKManager> registered;

enum PayResult { Cancelled = 0, Paid = 1, Failed = 2 };
constexpr int AdvertFailed = 0, AdvertSeen = 1;

// Channels take texts only.
void Put(Json& object, std::string_view key, const Json& value) { object.Set(key, value.String()); }

void PutRole(Json& object, const Role& role, const std::string& name) {
  const ServerData* const area = GameData::areaDict.Find(GameCache::areaId);
  Put(object, "factionName", GameCache::MyGuild->ID);
  Put(object, "vipLevel", role.roleSocial->vip);
  Put(object, "serverName", area ? area->Name : "");
  Put(object, "playerLevel", role.roleInfo->level);
  Put(object, "serverId", GameCache::areaId);
  Put(object, "playerName", name);
}

}  // namespace

void ZOBRSDKManager::Init() {
  if (GameCache::IsSDK()) sdk->SDKInit();
}
void ZOBRSDKManager::InitADSDK() {
  if (GameCache::IsSDK() && GameCache::IsShowAdvertisment) sdk->SDKADInit();
}
void ZOBRSDKManager::Login() {
  if (GameCache::IsSDK()) sdk->SDKLogin();
}
bool ZOBRSDKManager::LoginByType(const std::string& type) { return GameCache::IsSDK() && sdk->SDKLoginByType(type); }
void ZOBRSDKManager::ExitGame() {
  if (GameCache::IsSDK()) sdk->SDKExitGame();
}
void ZOBRSDKManager::ShowAD() {
  if (GameCache::IsSDK()) sdk->SDKShowAD();
}
void ZOBRSDKManager::GameCenter(const std::string& text) {
  if (GameCache::IsSDK()) sdk->SDKGameCenter(text);
}
void ZOBRSDKManager::Logout() { GameCache::IsSDK() ? sdk->SDKLogout() : DoLogoutBackLogin(); }
void ZOBRSDKManager::ShowVideoAD() { GameCache::IsSDK() ? sdk->SDKShowVideoAD() : SendADOK(); }

void ZOBRSDKManager::DoLogoutBackLogin() {
  if (SocketLogic::Instance) {
    SocketLogic::Instance->IsLogined = false;
    SocketLogic::Instance->CloseReceiveThread();
    SocketLogic::Instance->Object().Remove(*SocketLogic::Instance);
  }
  MapAction::BackLogin();
}

void ZOBRSDKManager::SendADOK() {
  constexpr int AdvertWatched = 6;
  ServerAPI::GiftOP(AdvertWatched, "", 0, [](const Reply& reply) {
    if (reply) Debuger::Log("发送广告成功");
  });
}

void ZOBRSDKManager::ReceiveNotifyFromSDK(const std::string& message) {
  const Json notice = Json::Parse(message).value_or(Json());
  const std::string type = notice["callbackType"].String(), data = notice["data"].String();
  constexpr int Unreadable = std::numeric_limits<int>::min();
  const int code = notice["code"].Int(Unreadable);
  if (type.empty() || code == Unreadable) return;
  Debuger::Log("收到SDK消息：{} {}", type, code);  // the rest may hold a session
  if (type == "ShowAD" && code == AdvertSeen) {
    SendADOK();
  } else if (type == "ShowAD" && code == AdvertFailed) {
    Msg::Show(data);
  } else if (type == "Login") {
    ChannelLogin(data);
  } else if (type == "ChangeAccount") {
    LiveForEver::Instance->ChangeAccount(data);
    DoLogoutBackLogin();
  } else if (type == "Logout") {
    DoLogoutBackLogin();
  } else if (type == "Pay" && code != Paid) {
    if (code == Failed) Msg::Show("支付失败");
    if (code == Cancelled) Msg::Show("取消支付");
  } else if (type == "ExitSDK") {
    Engine::Quit();
  }
}

std::string ZOBRSDKManager::UserOf(const std::string& message) {
  const std::vector<std::string_view> parts = Split(message, ",，");
  if (parts.size() < 3) return Device::UniqueId();
  return Replace(std::string(parts[1]), "()", parts[2]);
}

void ZOBRSDKManager::ChannelLogin(const std::string& message) {
  if (const std::vector<std::string_view> parts = Split(message, ",，"); parts.size() >= 3) ChannelType = parts[2];
  HttpServerUI::Show(UserOf(message), std::string(Settings::ChannelPassword), message);
}

std::string ZOBRSDKManager::GetUseInfo(SDKSubType kind) {
  if (!GameCache::IsSDK() || !GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return {};
  const Role& role = *GameCache::GameUserInfo;
  Json report = Json::Of({});
  Put(report, "ingot", role.roleSocial->diamond);
  Put(report, "playerId", role.roleId);
  PutRole(report, role, role.roleInfo->name.empty() ? "123name" : role.roleInfo->name);
  Put(report, "campId", 0);
  Put(report, "roleSex", role.roleInfo->sex);
  Put(report, "careerId", role.roleInfo->sex);
  Put(report, "experience", role.roleInfo->exp);
  Put(report, "coin", role.roleSocial->copper);
  Put(report, "payment", role.roleSocial->buy);
  Put(report, "roleCTime", role.createtime);
  Put(report, "sceneValue", static_cast<int>(kind));
  return report.Text();
}

void ZOBRSDKManager::SubGameData(SDKSubType kind) {
  Debuger::Log("SubGameData type:{}", kind);
  if (const std::string report = GetUseInfo(kind); !report.empty()) sdk->SDKSubGameData(report);
}

void ZOBRSDKManager::Recharge(const std::string& itemId) {
  if (!GameCache::Recharge.Contains(itemId)) return;
  if (!GameCache::IsSDK()) return Msg::ShowMsgErr("当前版本无法充值");
  Json order = Json::Of({{"sid", GameCache::ServerID}, {"rid", Role::OwnId()}, {"pid", itemId}});
  if (GameCache::runModel == RunModel::OPPO || GameCache::runModel == RunModel::VIVO ||
      GameCache::runModel == RunModel::X7SY)
    order.Set("platform", static_cast<int>(GameCache::runModel));
  LoginServiceManager::PostHttpRequest(LoginCommand::Purchase, order, *this,
                                       [this, itemId](const std::optional<Json>& reply) {
                                         if (reply) Ordered(itemId, *reply);
                                       });
}

void ZOBRSDKManager::Ordered(const std::string& itemId, const Json& reply) {
  if (reply.Has("msg")) Msg::ShowMsgErr(reply["msg"].String());
  const ::Recharge* const row = GameCache::Recharge.Find(itemId);
  if (!row || reply["succ"].Int() != 1 || !reply.Has("oid") || !GameCache::GameUserInfo) return;
  const Role& role = *GameCache::GameUserInfo;
  Json order = Json::Of({});
  Put(order, "ingot", role.roleSocial->diamond);
  Put(order, "playerId", role.roleId);
  Put(order, "gameguid", PrefsService::GetUser());
  PutRole(order, role, role.roleInfo->name);
  Put(order, "orderID", reply["oid"]);
  Put(order, "goodsName", row->Name);
  Put(order, "goodsCount", row->type == 2 ? 1 : row->num);
  Put(order, "goodsAmount", reply["price"].Int(row->Price));
  Put(order, "goodsID", row->ItemId);
  for (const char* const key : {"accessKey", "signature", "subject", "url"}) Put(order, key, reply[key]);
  Put(order, "roleCTime", role.createtime);
  sdk->SDKPay(order.Text());
}
