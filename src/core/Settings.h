// What an operator sets for a build. These are the values of development.
#pragma once

#include <string_view>

namespace Settings {

// Where a start begins: by address, and by name for networks that know only the new kind of address.
constexpr std::string_view PassportAddress = "http://127.0.0.1:8100", PassportName = "http://localhost:8100";
// Where texts about rooms are kept.
constexpr std::string_view ObjectStore = "http://127.0.0.1:8100/";
// Opens every message to the login server.
constexpr std::string_view ServiceMarker = "@2046";
// Accounts of a channel have no password of their own.
constexpr std::string_view ChannelPassword = "1";
// By these the second app store knows the application.
constexpr std::string_view MiAppId = "0000000000000000000", MiAppKey = "0000000000000";

// Patch scripts are enciphered under this key.
constexpr std::string_view ScriptKey = "moyu2046", ScriptVector = "6402uyom";

// Patch scripts, and updates for players, count only when the makers signed them: their public key. CMakeLists.txt
// takes both.
extern const std::string_view MakersKey;
extern const bool ForPlayers;

}  // namespace Settings
