// TCP and UDP. Work is done on threads of their own; results are taken on the main thread.
#pragma once

#include <cstdint>
#include <functional>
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
  // `seconds` bounds connecting and each send that makes no progress.
  static std::shared_ptr<TcpSocket> Connect(const std::string& host, int port, float seconds = 5);
  ~TcpSocket();

  SocketState State() const;
  SocketEnd End() const;
  void Send(Bytes bytes);  // queued, in order
  // What arrived since the last call; empty when nothing did.
  Bytes Receive();
  void Close();  // sends what is queued first
  bool Reset();  // at once

 private:
  TcpSocket() = default;
  struct Data;
  std::shared_ptr<Data> data;
};

class UdpSocket {
 public:
  static std::shared_ptr<UdpSocket> Open(const std::string& host, int port);
  ~UdpSocket();
  void Send(std::span<const uint8_t> packet);
  std::vector<Bytes> Receive();

 private:
  UdpSocket() = default;
  struct Data;
  std::shared_ptr<Data> data;
};

// Time to a host and back.
class Ping {
 public:
  static Ping Start(const std::string& host, int port = 0, float seconds = 5);
  bool Done() const;
  int Milliseconds() const;  // -1 when there was no answer

 private:
  struct State;
  std::shared_ptr<State> state;
};
