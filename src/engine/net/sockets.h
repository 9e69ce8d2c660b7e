// TCP and UDP. One thread works for all of them; results are taken on the main thread.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

using Bytes = std::vector<uint8_t>;

enum class SocketState : uint8_t { Connecting, Open, Closed };
// Why a connection is no longer open.
enum class SocketEnd : uint8_t { None, Refused, TimedOut, ClosedByPeer, ResetByPeer, Error, ClosedHere };

class TcpSocket {
 public:
  // `seconds` bounds looking the name up and connecting, and each send that makes no progress. `otherwise` is tried
  // when the host can't be reached: networks that know only IPv6 have a way to a name, but none to an IPv4 address.
  static std::shared_ptr<TcpSocket> Connect(const std::string& host, int port, float seconds = 5,
                                            const std::string& otherwise = {});
  ~TcpSocket();

  SocketState State() const;
  SocketEnd End() const;
  void Send(Bytes bytes);  // queued, in order
  // What arrived since the last call; empty when nothing did. Also after the end, until all is taken.
  Bytes Receive();
  void Close();

 private:
  friend class TcpListener;
  TcpSocket() = default;
  std::shared_ptr<class TcpConnection> connection;
};

// Takes in who connects from other machines, or this one.
class TcpListener {
 public:
  static std::shared_ptr<TcpListener> Open(int port);  // 0: any free one; null when another program has it
  ~TcpListener();
  int Port() const;
  std::vector<std::shared_ptr<TcpSocket>> Accept();  // who came since the last call

 private:
  TcpListener() = default;
  std::shared_ptr<class TcpDoor> door;
};

class UdpSocket {
 public:
  static std::shared_ptr<UdpSocket> Open(const std::string& host, int port);
  ~UdpSocket();
  void Send(std::span<const uint8_t> packet);
  std::vector<Bytes> Receive();

 private:
  UdpSocket() = default;
  std::shared_ptr<class UdpConnection> connection;
};

// Time to a host and back, by the time that connecting takes: that needs no rights and is let through everywhere.
class Ping {
 public:
  static Ping Start(const std::string& host, int port, float seconds = 5);
  bool Done() const;
  int Milliseconds() const;  // -1 when there was no answer

 private:
  std::shared_ptr<TcpSocket> socket;
  std::shared_ptr<struct PingTimes> times;
};
