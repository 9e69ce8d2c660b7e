// What clients and a server at a known port tell each other, so that two clients find each other and are linked
// directly. Each message goes as one packet.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/fields.h"

struct P2PConsts {
  static constexpr int SRV_PORT = 2280;  // of that server
};

// Where packets for somebody go.
struct NetPoint {
  std::string address;
  int port = 0;
  bool operator==(const NetPoint&) const = default;
  FIELDS(address, port)
};

struct User {
  std::string userName;
  NetPoint netPoint;
  FIELDS(userName, netPoint)
};

struct UserCollection {
  std::vector<User> users;
  void Add(User user);
  void Remove(std::string_view userName);
  const User& operator[](size_t index) const { return users.at(index); }
  const User* Find(std::string_view userName) const;  // the case of letters doesn't matter; null when he isn't there
  FIELDS(users)
};

struct MessageBase {
  FIELDS()
};

// Of a client to the server
struct CSMessage : MessageBase {
  std::string userName;
  CSMessage() = default;
  explicit CSMessage(std::string userName) : userName(std::move(userName)) {}
  FIELDS(userName)
};
struct LoginMessage : CSMessage {
  std::string password;
  LoginMessage() = default;
  LoginMessage(std::string userName, std::string password)
      : CSMessage(std::move(userName)), password(std::move(password)) {}
  FIELDS_AFTER(CSMessage, password)
};
struct LogoutMessage : CSMessage {
  using CSMessage::CSMessage;
};
struct GetUsersMessage : CSMessage {
  using CSMessage::CSMessage;
};
struct TranslateMessage : CSMessage {
  std::string toUserName;  // to whom the server introduces him
  TranslateMessage() = default;
  TranslateMessage(std::string userName, std::string toUserName)
      : CSMessage(std::move(userName)), toUserName(std::move(toUserName)) {}
  FIELDS_AFTER(CSMessage, toUserName)
};

// Of the server
struct SCMessage : MessageBase {};
struct GetUsersResponseMessage : SCMessage {
  UserCollection userList;
  GetUsersResponseMessage() = default;
  explicit GetUsersResponseMessage(UserCollection userList) : userList(std::move(userList)) {}
  FIELDS(userList)
};
struct SomeOneCallYouMessage : SCMessage {
  NetPoint remotePoint;  // of who wants a link
  SomeOneCallYouMessage() = default;
  explicit SomeOneCallYouMessage(NetPoint remotePoint) : remotePoint(std::move(remotePoint)) {}
  FIELDS(remotePoint)
};

// Between clients
struct PPMessage : MessageBase {};
struct WorkMessage : PPMessage {
  std::string message;
  WorkMessage() = default;
  explicit WorkMessage(std::string message) : message(std::move(message)) {}
  FIELDS(message)
};
struct ACKMessage : PPMessage {};    // that was heard
struct TrashMessage : PPMessage {};  // lets the other one's packets through the own router

class FormatterHelper {
 public:
  using Object = std::variant<LoginMessage, LogoutMessage, GetUsersMessage, TranslateMessage, GetUsersResponseMessage,
                              SomeOneCallYouMessage, WorkMessage, ACKMessage, TrashMessage>;
  static std::vector<uint8_t> Serialize(const Object& object);
  static std::optional<Object> Deserialize(std::span<const uint8_t> bytes);  // nothing when they are malformed
};
