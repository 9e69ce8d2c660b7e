#include "net/LoginData.h"
#include "engine/base/text.h"

#include "core/Settings.h"
#include "data/GameCache.h"
#include "engine/base/json.h"

std::string LoginData::KeloNetWorkIP(Settings::PassportAddress);
std::string LoginData::KeloNetWork(Settings::PassportName);

static std::string WithScheme(const std::string& address, std::string_view server) {
  if (address.empty() || Contains(address, "://")) return address;
  return (server.starts_with("https://") ? "https://" : "http://") + address;
}

bool LoginData::SetLoginData(std::string_view text, std::string_view server) {
  const auto reply = text.empty() ? Json::Of({}) : Json::Parse(text);
  if (!reply || !reply->IsObject()) return false;
  LoginURL = WithScheme((*reply)["passport"].String(), server);
  if (const std::string resources = (*reply)["URL_RES"].String(); !resources.empty())
    ResURL = Format("{}Version{}/", WithScheme(resources, server), GameCache::intVersion);
  LoginURL1 = (*reply)["passport1"].String();
  DomainName = (*reply)["ip"].String();
  Platform = (*reply)["platform"].String();
  AnnFlag = (*reply)["annflag"].String();
  code = (*reply)["code"].String();
  return true;
}
