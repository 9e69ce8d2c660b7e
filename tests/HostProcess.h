// The stand-in servers in a process of their own, on free ports.
#pragma once

#include <sys/types.h>

#include <string>

class HostProcess {
 public:
  // `more`: further arguments.
  explicit HostProcess(const std::vector<std::string>& more = {}) { Start(more); }
  ~HostProcess() { Stop(); }
  void Start(const std::vector<std::string>& more);
  void Stop();

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(http); }
  // An error on demand, as the host's rules know them.
  void Rule(const std::string& on, const std::string& what, int times = 1, const std::string& msg = {});
  void ClearRules();

  // A new account makes its character before it plays.
  static constexpr const char* CharacterIsMade = "Canvas/UIParent/createcharacterui(Clone)/SureBtn";

  int http = 0, logic = 0;

 private:
  void Post(const std::string& body);
  pid_t process = 0;
  int input = -1;
};
