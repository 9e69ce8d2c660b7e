// The link to the logic server: requests with exactly one answer each, and pushes.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/net/sockets.h"
#include "engine/scene/component.h"
#include "net/Frames.h"

enum class Outcome : uint8_t {
  Done,     // the server did it
  Refused,  // the server said no
  NotSent,  // no link, a wrong request, or such a one still waits for its answer
  Lost,     // the link ended first, or there was no answer in time
};

struct Reply {
  Outcome outcome = Outcome::NotSent;
  Json json;  // empty unless the server answered
  explicit operator bool() const { return outcome == Outcome::Done; }
  const Json& operator[](std::string_view key) const { return json[key]; }
  FIELDS(outcome, json)
};

// What is called with the reply, exactly once, unless its owner is gone by then. A lambda that captures nothing needs
// no owner.
class OnReply {
 public:
  using OnFinishedDelegate = std::function<void(const Reply&)>;
  OnReply() = default;
  OnReply(std::nullptr_t) {}
  OnReply(const Tracked& owner, OnFinishedDelegate call) : owner(owner), call(std::move(call)) {}
  template <class F>
    requires(std::is_empty_v<F> && std::is_invocable_v<F, const Reply&>)
  OnReply(F call) : call(call) {}

  explicit operator bool() const { return call != nullptr; }
  void operator()(const Reply& reply) const;
  bool IsOfOwner(const OnReply& other) const { return owner == other.owner; }
  FIELDS(call)

 private:
  LifeMark owner;
  OnFinishedDelegate call;
};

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

  // Also for what other servers send in its place.
  void ProcessResponse(int command, const Json& push) override;

  void OnCreated() override { Instance = this; }

 protected:
  void StartWaitingEvent() override;
  void EndWaitingEvent() override;
  void NoAnswer() override;
  void Refusal(const std::string& message) override;
  void ConnectFailed() override;
  void LostReConnect(bool reset) override;

 private:
  static void SendCallBack(const std::string& key, std::optional<Bytes> frame, OnReply callBack);
  void Disconnect();
};
