// Where the servers are: what the passport server tells at the start.
#pragma once

#include <string>
#include <string_view>

class LoginData {
 public:
  // The passport server: by address, and by name.
  static std::string KeloNetWorkIP, KeloNetWork;

  std::string LoginURL;    // login server
  std::string LoginURL1;   // another one, as the passport server names it
  std::string ResURL;      // resources, with "/" at its end
  std::string DomainName;  // measured by the ping display
  std::string Platform, AnnFlag;
  std::string code;  // the account with this name gets logs

  // False when the text is no JSON object. Addresses in it that name no scheme get the one of the server that answered.
  bool SetLoginData(std::string_view text, std::string_view server);
};
