// The link to the logic server: requests with exactly one answer each, and pushes.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/Reply.h"
#include "engine/base/json.h"
#include "engine/net/sockets.h"
#include "engine/scene/component.h"
#include "net/Frames.h"

// The link by itself: it knows no window.
class SocketBase : public Component {
 public:
  static inline float ConnectTime = 5;     // seconds, also for a send that makes no progress
  static inline double AnswerTime = 15;    // seconds; then nobody waits any longer
  static inline double ReconnectTime = 5;  // between two tries
  static inline double PingTime = 3;
  // After a ping that nothing follows, the link is dead. Servers that are busy stand still for longer than networks.
  static inline double SilenceTime = 30;
  bool IsLogined = false;  // logged in on the logic server: the link is kept alive, and its loss is noticed

  void ConnectSocket(const std::string& domain, const std::string& ip, int port);
  void ReConnect();
  void CloseReceiveThread();  // ends the connection; who still waits for an answer is told
  bool Connected() const { return socket && socket->State() == SocketState::Open; }

  // Waits for the reply under `key`. False when such a request still waits for its own.
  bool AddEventListener(const std::string& key, const Bytes& frame, OnReply callBack);
  // Somebody else who asks exactly what is already asked gets the same reply: a window that opens while one closes.
  bool ListenAlong(const std::string& key, const Bytes& frame, const OnReply& callBack);
  void BeginSendMessage(Bytes frame);

  void OnFrame() override;
  void OnDestroyed() override { CloseReceiveThread(); }

 protected:
  virtual void ProcessResponse(int command, const Json& push) = 0;
  virtual void StartWaitingEvent() = 0;                  // somebody waits for an answer
  virtual void EndWaitingEvent() = 0;                    // an answer came, or none will
  virtual void NoAnswer() = 0;                           // the server has left a request unanswered
  virtual void Refusal(const std::string& message) = 0;  // what a reply says
  virtual void ConnectFailed() = 0;                      // before the login
  // After it, every 5 seconds. `reset`: the other side broke the link off, or isn't there.
  virtual void LostReConnect(bool reset) = 0;

 private:
  struct Waiting {
    Bytes frame;
    std::vector<OnReply> callBacks;  // of different owners
    double since;                    // real seconds
    void Tell(const Reply& reply) const;
  };
  using Answers = std::vector<AnswerStream::Message>;

  void ProcessMsg();
  void EndSilence();
  void Deliver(const std::string& key, const Json& json);
  void EndOverdue();
  void TellLost();
  void ProcessReConnect();
  void StartSendPing();

  std::shared_ptr<TcpSocket> socket;
  AnswerStream stream;
  std::map<std::string, Waiting> waiting;
  std::string domain, ip;
  int port = 80;
  bool wasReset = false;  // how the last connection ended
  double lastSendPingTime = 0, lastConnectTime = -100;
  std::optional<double> silentSince;  // the first ping after which nothing came
};

class SocketLogic : public SocketBase {
 public:
  static inline Ref<SocketLogic> Instance;

  // The link, made on the root object when there is none.
  static SocketLogic& Make();
  // A request of this command; `body` holds "tp" where the command has sub-operations. Without a callback no answer is
  // expected and the player need not wait.
  static void Send(int command, const Json& body, OnReply callBack = {});
  // A login: its frame finds the server by session and route.
  static void SendLogin(int command, const std::string& route, const Json& body, OnReply callBack);

  // Pushes go to the handlers of their command, in the order of registration. A static object in the handler's .cpp.
  // `title` stands before the push in the developer log.
  using Handler = void (*)(const Json& push);
  struct OnPush {
    OnPush(int command, Handler handler, const char* title = nullptr);
  };

  static void StartFight(const Json& returnData);  // these two where rooms are heard of, see RoomPushes.cpp
  static Routine WaitChangeType();

  std::vector<Json> toldEarly;  // belongings, before the login's answer

  // Also for what other servers send in its place.
  void ProcessResponse(int command, const Json& push) override;

  void OnCreated() override { Instance = this; }

 protected:
  void StartWaitingEvent() override;
  void EndWaitingEvent() override;
  // Where one logs in again, see ReConnectUI.cpp
  void NoAnswer() override;
  void Refusal(const std::string& message) override;
  void ConnectFailed() override;
  void LostReConnect(bool reset) override;

 private:
  static void SendCallBack(const std::string& key, std::optional<Bytes> frame, OnReply callBack);
  void Disconnect();
};
