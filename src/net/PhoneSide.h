// The phone's own side of the application, where the libraries of channels live. There is none here: a call stands in
// the log, and whoever develops says what comes of it, a test by `answer`, a patch in place of `Call`:
//
//   hotfix("PhoneSide.Call", function(type, method)
//     if method == "login" then
//       call("ZOBRSDKManager.ReceiveNotifyFromSDK", find("LiveForEver"),
//         '{"callbackType": "Login", "code": 0, "data": "token,anna,quick"}')
//     end
//     return ""
//   end)
#pragma once

#include <functional>
#include <string>
#include <vector>

class PhoneSide {
 public:
  // The result as text; empty when there is none.
  static std::string Call(const std::string& type, const std::string& method,
                          const std::vector<std::string>& arguments = {});
  static inline std::function<std::string(const std::string& type, const std::string& method,
                                          const std::vector<std::string>& arguments)>
      answer;
};
