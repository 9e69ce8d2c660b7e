// Web requests: http, https and file addresses.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ref.h"

using Bytes = std::vector<uint8_t>;

// Works on a thread of its own; copies are the same request.
class WebRequest {
 public:
  struct Options {
    std::vector<std::pair<std::string, std::string>> headers;
    float timeout = 0;          // seconds for the whole request, 0: none
    float stallTimeout = 20;    // seconds with next to nothing
    int64_t resumeFrom = 0;     // asks for the rest of a file
    std::string toFile;         // in the player's folder: writes there, appends when resuming, and keeps no bytes
    int64_t limit = 256 << 20;  // bytes: refuses longer answers
  };
  static WebRequest Get(const std::string& address, Options options);
  static WebRequest Get(const std::string& address) { return Get(address, Options()); }
  static WebRequest Post(const std::string& address, Bytes body, Options options);
  static WebRequest Put(const std::string& address, Bytes body, Options options);
  static WebRequest Put(const std::string& address, Bytes body) { return Put(address, std::move(body), Options()); }

  bool Done() const;
  float Progress() const;     // 0..1
  bool Answered() const;      // there was an answer, whatever its status
  int Status() const;         // 200 for files
  bool Ok() const;            // done, answered, status 200..299, whole
  std::string Error() const;  // empty when there is none
  bool IsTooLong() const;     // it went beyond its limit
  const Bytes& Body() const;
  std::string Text() const;
  void Cancel();

  // From now on plain http reaches this machine only.
  static void RequireHttps();

  // Calls on the main thread when done, unless `owner` is gone.
  void Then(const Tracked& owner, std::function<void(WebRequest)> call);

  struct State;

 private:
  std::shared_ptr<State> state;
};

std::string EscapeQuery(std::string_view text);
std::string EscapePath(std::string_view path);  // the same between its "/"
