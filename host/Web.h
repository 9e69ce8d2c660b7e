// One web request: the passport, a resource file, the login server, or a new rule.
#pragma once

#include "host/Host.h"

namespace host {

class Web : public std::enable_shared_from_this<Web> {
 public:
  Web(Host& host, asio::ip::tcp::socket socket) : host(host), socket(std::move(socket)) {}
  void Start();

 private:
  void Read();
  void Handle(const std::string& method, const std::string& target, const std::string& body);
  void Passport();
  void Login(const std::string& body);
  Json Enter(bool registers, const Json& request);  // the reply to who wants in
  void File(const std::string& address);
  void Answer(int status, std::string body, const std::string& more = {});
  void AnswerForEver();
  void Close();

  Host& host;
  asio::ip::tcp::socket socket;
  std::string received, sent;
  std::array<char, 16384> buffer;
  bool isRead = false;
  int64_t from = 0;     // of a file
  std::string session;  // of who asks; empty: he doesn't say
};

}  // namespace host
