/*
 * Passes the game's wishes to the channel's SDK and acts on what the platform reports back.
 * Without a channel most calls do nothing, while logout and video adverts take a short way round.
 * A purchase goes from Recharge to the login server, comes back in Ordered, and is handed on by
 * Pay as text from GetPayInfo; its outcome arrives later in ReceiveNotifyFromSDK. That method also
 * turns a channel login into the LoggedIn event and a watched advert into a request for the
 * reward.
 */
#include "net/ZOBRSDKManager.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/Guild.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/device/device.h"
#include "engine/scene/engine.h"
#include "net/LoginServiceManager.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"

namespace {

const RegisterComponent<ZOBRSDKManager> registered;

constexpr int AdvertFailed = 0, AdvertSeen = 1;

// Channels take texts only.
void Put(Json& object, std::string_view key, const Json& value) { object.Set(key, value.String()); }

// The part that reports and payments share. The caller passes the name, because the two treat an
// empty one differently. An area that isn't in the table gives an empty server name.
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
void ZOBRSDKManager::Pay(const std::string& order) {
  if (GameCache::IsSDK()) sdk->SDKPay(order);
}

// Goes the whole way of Recharge for one fixed item, with a real order at the login server.
void ZOBRSDKManager::PayTest() { Recharge("kelo_gold_6"); }
void ZOBRSDKManager::ShowAD() {
  if (GameCache::IsSDK()) sdk->SDKShowAD();
}
void ZOBRSDKManager::GameCenter(const std::string& text) {
  if (GameCache::IsSDK()) sdk->SDKGameCenter(text);
}
// With a channel, the way back to the login screen waits for its "Logout" message; without one no
// message would come, so it is taken at once.
void ZOBRSDKManager::Logout() { GameCache::IsSDK() ? sdk->SDKLogout() : DoLogoutBackLogin(); }
// With a channel, the reward is asked for when "ShowAD" comes back with code 1; without one, right
// here.
void ZOBRSDKManager::ShowVideoAD() { GameCache::IsSDK() ? sdk->SDKShowVideoAD() : SendADOK(); }

void ZOBRSDKManager::DoLogoutBackLogin() { MapAction::BackLogin(); }

void ZOBRSDKManager::SendADOK() {
  constexpr int AdvertWatched = 6;
  ServerAPI::GiftOP(AdvertWatched, "", 0, [](const Reply& reply) {
    if (reply) Debuger::Log("发送广告成功");
  });
}

void ZOBRSDKManager::ReceiveNotifyFromSDK(const std::string& message) {
  // Text that can't be parsed becomes an empty object, which ends at the check for an empty type
  // below.
  const Json notice = Json::Parse(message).value_or(Json());
  const std::string type = notice["callbackType"].String(), data = notice["data"].String();
  // Stands for a missing code. Zero can't do that, as it is a real one: an advert that failed, or
  // a payment called off.
  constexpr int Unreadable = std::numeric_limits<int>::min();
  const int code = notice["code"].Int(Unreadable);
  if (type.empty() || code == Unreadable) return;
  Debuger::Log("收到SDK消息：{} {}", type, code);  // the rest may hold a session
  // "ShowAD" with a code other than 0 or 1 matches no branch and is ignored.
  if (type == CALLBACKTYPE_ShowAD && code == AdvertSeen) {
    Debuger::Log("查看广告：{}", data);
    SendADOK();
  } else if (type == CALLBACKTYPE_ShowAD && code == AdvertFailed) {
    Debuger::Log("获取广告失败：{}", data);
    Msg::Show(data);
  } else if (type == CALLBACKTYPE_Login) {
    ChannelLogin(data);
  } else if (type == CALLBACKTYPE_ChangeAccount) {
    LiveForEver::Instance->ChangeAccount(data);
    DoLogoutBackLogin();
  } else if (type == CALLBACKTYPE_Logout) {
    DoLogoutBackLogin();
  } else if (type == CALLBACKTYPE_Pay) {
    Paid(code, data);
  } else if (type == CALLBACKTYPE_ExitSDK) {
    Engine::Quit();
  }
}

// Only logs and tells the player; nothing is credited here. A code outside the table does neither.
void ZOBRSDKManager::Paid(int code, const std::string& data) {
  struct Result {
    int code;
    const char *log, *message;
  };
  constexpr Result Results[] = {
      {0, "回调取消支付：{}", "取消支付"}, {1, "回调支付成功：{}", ""}, {2, "回调支付失败：{}", "支付失败"}};
  for (const Result& result : Results) {
    if (result.code != code) continue;
    Debuger::Log(result.log, data);
    // Success has an empty message, so code 1 is logged but shows nothing.
    if (*result.message) Msg::Show(result.message);
  }
}

// The parts "t", "ab()" and "7" give the account "ab7". With fewer than three parts the device's
// id serves as the account.
std::string ZOBRSDKManager::UserOf(const std::string& message) {
  const std::vector<std::string_view> parts = Split(message, ",，");
  if (parts.size() < 3) return Device::UniqueId();
  return Replace(std::string(parts[1]), "()", parts[2]);
}

// ChannelType is set before the event goes out, so listeners already see the new one. A message
// with fewer than three parts leaves it as it was.
void ZOBRSDKManager::ChannelLogin(const std::string& message) {
  if (const std::vector<std::string_view> parts = Split(message, ",，"); parts.size() >= 3) ChannelType = parts[2];
  LoggedIn(UserOf(message), message);
}

// Checks what GetQuickUseInfo takes for granted, so call this one unless the role is known to be
// loaded. The empty text tells SubGameData to send nothing.
std::string ZOBRSDKManager::GetUseInfo(SDKSubType kind) {
  const bool hasRole = GameCache::GameUserInfo && GameCache::GameUserInfo->roleInfo;
  return GameCache::IsSDK() && hasRole ? GetQuickUseInfo(kind) : "";
}

std::string ZOBRSDKManager::GetQuickUseInfo(SDKSubType kind) {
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
  // A level-up goes out as "2"; a kind outside 0 to 3 goes out as "0", the same as a login.
  const bool known = kind >= SDKSubType::登录上报 && kind <= SDKSubType::退出上报;
  Put(report, "sceneValue", known ? static_cast<int>(kind) : 0);
  return report.Text();
}

void ZOBRSDKManager::SubGameData(SDKSubType kind) {
  Debuger::Log("SubGameData type:{}  cha:{}", kind, Role::OwnId());
  if (const std::string report = GetUseInfo(kind); !report.empty()) sdk->SDKSubGameData(report);
}

// An item that isn't in the table is dropped without a word. The order itself is made by the
// server, so payment starts only in Ordered.
void ZOBRSDKManager::Recharge(const std::string& itemId) {
  if (!GameCache::Recharge.Contains(itemId)) return;
  Json order = Json::Of({{"sid", GameCache::ServerID}, {"rid", Role::OwnId()}, {"pid", itemId}});
  // Only these three run models name themselves in the order.
  if (GameCache::runModel == RunModel::OPPO || GameCache::runModel == RunModel::VIVO ||
      GameCache::runModel == RunModel::X7SY)
    order.Set("platform", static_cast<int>(GameCache::runModel));
  // The item's id is captured by copy, since the caller's string may be gone when the answer
  // comes.
  LoginServiceManager::PostHttpRequest(LoginCommand::Purchase, order, *this,
                                       [this, itemId](const std::optional<Json>& reply) {
                                         if (reply) Ordered(itemId, *reply);
                                       });
}

// Looks the row up again, as the answer comes later. The server's "msg" is shown whatever the
// result; payment goes on only with "succ" 1, an order id and a loaded role.
void ZOBRSDKManager::Ordered(const std::string& itemId, const Json& reply) {
  if (reply.Has("msg")) Msg::ShowMsgErr(reply["msg"].String());
  ::Recharge* const row = GameCache::Recharge.Find(itemId);
  // Servers may also credit at once, and ask for no payment.
  if (!row || reply["succ"].Int() != 1 || !reply.Has("oid") || !GameCache::GameUserInfo) return;
  // The leading colons are needed: inside this class, Recharge alone names the method.
  const ::Recharge& order = GetRecharge(*row, reply);
  GameCache::IsSDK() ? Pay(GetPayInfo(order)) : Msg::ShowMsgErr("当前版本无法充值");
}

// Returns the table's own row, so use it before the next order for the same item overwrites it.
// Without a "price" in the reply the row keeps the one it has. Type 2 always counts one piece;
// other types take their num.
const Recharge& ZOBRSDKManager::GetRecharge(::Recharge& row, const Json& reply) {
  constexpr int ByThePiece = 2;
  row.OrderID = reply["oid"].String();
  row.accessKey = reply["accessKey"].String();
  row.signature = reply["signature"].String();
  row.subject = reply["subject"].String();
  row.url = reply["url"].String();
  row.Price = reply["price"].Int(row.Price);
  row.GoodsCount = row.type == ByThePiece ? 1 : row.num;
  return row;
}

// Reads GameUserInfo without a check; Ordered has made sure of it before.
std::string ZOBRSDKManager::GetPayInfo(const ::Recharge& order) {
  const Role& role = *GameCache::GameUserInfo;
  Json info = Json::Of({});
  Put(info, "ingot", role.roleSocial->diamond);
  Put(info, "playerId", role.roleId);
  Put(info, "gameguid", PrefsService::GetUser());
  PutRole(info, role, role.roleInfo->name);
  Put(info, "orderID", order.OrderID);
  Put(info, "goodsName", order.Name);
  Put(info, "goodsCount", order.GoodsCount);
  Put(info, "goodsAmount", order.Price);
  Put(info, "goodsID", order.ItemId);
  Put(info, "accessKey", order.accessKey);
  Put(info, "signature", order.signature);
  Put(info, "subject", order.subject);
  Put(info, "url", order.url);
  Put(info, "roleCTime", role.createtime);
  return info.Text();
}
