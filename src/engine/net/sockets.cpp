/*
 * Does the TCP and UDP work on one network thread and gives the main thread handles to it. A
 * handle posts what it wants to that thread and fetches state and received bytes from its
 * connection under a mutex. Pending callbacks hold the connection through shared_from_this, so it
 * outlives its handle until they have run. A TcpConnection goes from Connecting to Open to Closed,
 * or straight to Closed, and never back. Ping measures how long a TcpSocket takes to connect.
 */
#include "engine/net/sockets.h"

#define ASIO_STANDALONE
#define ASIO_NO_DEPRECATED
#include <asio.hpp>

#include <mutex>
#include <thread>

using namespace std::chrono;
using asio::ip::tcp;
using asio::ip::udp;

namespace {

// The one network thread. It ends with the process.
asio::io_context& Network() {
  // Never deleted: the detached thread may still use it while the process destroys its statics.
  static asio::io_context& context = *[] {
    auto* made = new asio::io_context;
    std::thread([made] {
      // Without this, run would return as soon as there is nothing to do.
      const auto work = asio::make_work_guard(*made);
      made->run();
    }).detach();
    return made;
  }();
  return context;
}

SocketEnd Reason(const asio::error_code& fault) {
  if (fault == asio::error::connection_refused) return SocketEnd::Refused;
  if (fault == asio::error::connection_reset || fault == asio::error::broken_pipe) return SocketEnd::ResetByPeer;
  if (fault == asio::error::timed_out) return SocketEnd::TimedOut;
  // The peer closed in good order. GameLink and Peers take this as a sign that the link had been
  // open.
  if (fault == asio::error::eof) return SocketEnd::ClosedByPeer;
  return SocketEnd::Error;
}

}  // namespace

// Lives on the network thread; what the main thread asks for is under the lock.
class TcpConnection : public std::enable_shared_from_this<TcpConnection> {
 public:
  explicit TcpConnection(float seconds)
      : limit(duration_cast<steady_clock::duration>(duration<float>(seconds))),
        socket(Network()),
        timer(Network()),
        resolver(Network()) {}

  // One watch covers both hosts: Try for the second doesn't start the time again.
  void Start(const std::string& host, int port, const std::string& otherwise) {
    Watch();
    Try(host, port, otherwise);
  }
  void Start(tcp::socket accepted) {
    socket = std::move(accepted);
    Connected({});
  }

  void Send(Bytes bytes) {
    // Only the network thread touches the queue, so it needs no lock.
    asio::post(Network(), [self = shared_from_this(), bytes = std::move(bytes)]() mutable {
      self->waiting.push_back(std::move(bytes));
      // More than one block means that a write is under way, and its callback takes the next.
      // Before the link is open the blocks wait for Connected.
      if (self->waiting.size() == 1 && self->Is(SocketState::Open)) self->Write();
    });
  }

  void Close() {
    {
      // At once for whoever asks; the thread follows.
      const std::lock_guard lock(mutex);
      // The first reason stays: closing after the peer did doesn't turn ClosedByPeer into
      // ClosedHere.
      if (state == SocketState::Closed) return;
      state = SocketState::Closed;
      end = SocketEnd::ClosedHere;
    }
    asio::post(Network(), [self = shared_from_this()] { self->Release(); });
  }

  bool Is(SocketState wanted) const {
    const std::lock_guard lock(mutex);
    return state == wanted;
  }

  // Guards the three fields below, which both threads use.
  mutable std::mutex mutex;
  SocketState state = SocketState::Connecting;
  SocketEnd end = SocketEnd::None;
  Bytes received;

 private:
  void Try(const std::string& host, int port, const std::string& otherwise) {
    const auto connected = [self = shared_from_this(), port, otherwise](const asio::error_code& fault) {
      // The second try gets no further host, so there are two at most. After a close or a timeout
      // the state isn't Connecting any more, and none follows.
      if (fault && !otherwise.empty() && self->Is(SocketState::Connecting)) return self->Try(otherwise, port, {});
      self->Connected(fault);
    };
    resolver.async_resolve(
        host, std::to_string(port),
        [self = shared_from_this(), connected](const asio::error_code& fault,
                                               const tcp::resolver::results_type& found) {
          if (fault) return connected(fault);
          asio::async_connect(self->socket, found,
                              [connected](const asio::error_code& fault, const tcp::endpoint&) { connected(fault); });
        });
  }

  void Connected(const asio::error_code& fault) {
    if (fault) return Finish(Reason(fault));
    {
      const std::lock_guard lock(mutex);
      // The main thread may have closed while the success was on its way; the link must not open
      // again then.
      if (state != SocketState::Connecting) return;
      state = SocketState::Open;
    }
    EndWatch();
    asio::error_code none;
    // Sends small messages at once and doesn't gather them into bigger packets.
    socket.set_option(tcp::no_delay(true), none);
    Read();
    if (!waiting.empty()) Write();
  }

  void Read() {
    // The next read starts after the bytes are copied out, so one buffer is enough.
    socket.async_read_some(asio::buffer(room), [self = shared_from_this()](const asio::error_code& fault, size_t size) {
      // A reset is told only once: to a write, if one was faster. Its word is waiting already, and counts first.
      if (fault) return asio::post(Network(), [self, fault] { self->Finish(Reason(fault)); });
      {
        const std::lock_guard lock(self->mutex);
        self->received.insert(self->received.end(), self->room.begin(),
                              self->room.begin() + static_cast<std::ptrdiff_t>(size));
      }
      self->Read();
    });
  }

  // A peer that takes nothing for the whole limit counts as gone.
  void Write() {
    // Starts anew for each part written, so a slow peer that keeps taking bytes isn't cut off.
    Watch();
    socket.async_write_some(asio::buffer(waiting.front()),
                            [self = shared_from_this()](const asio::error_code& fault, size_t size) {
                              self->EndWatch();
                              if (fault) return self->Finish(Reason(fault));
                              // A write may take a part only: of 1000 bytes with 600 taken, 400
                              // stay in front for the next one.
                              Bytes& first = self->waiting.front();
                              if (size < first.size())
                                first.erase(first.begin(), first.begin() + static_cast<std::ptrdiff_t>(size));
                              else
                                self->waiting.pop_front();
                              if (!self->waiting.empty()) self->Write();
                            });
  }

  void Watch() {
    timer.expires_after(limit);
    // The number tells a late call from a current one: Watch makes it 1, EndWatch 2, and a call
    // that still holds 1 does nothing.
    timer.async_wait([self = shared_from_this(), watch = ++watches](const asio::error_code& fault) {
      if (!fault && watch == self->watches) self->Finish(SocketEnd::TimedOut);
    });
  }
  // Where this process stood still, the limit may be over in the same moment, and nothing cancels that any more.
  void EndWatch() {
    ++watches;
    timer.cancel();
  }

  // Reached from reads, writes and the timer, often more than once for one link. Only the first
  // call that finds it not closed sets the reason.
  void Finish(SocketEnd reason) {
    {
      const std::lock_guard lock(mutex);
      if (state != SocketState::Closed) {
        state = SocketState::Closed;
        end = reason;
      }
    }
    Release();
  }

  // Can run again on a closed socket; the error codes take the faults that would be thrown
  // otherwise. Closing also makes pending reads and writes call back with an error, which lets go
  // of the connection.
  void Release() {
    asio::error_code none;
    timer.cancel();
    resolver.cancel();
    socket.shutdown(tcp::socket::shutdown_both, none);
    socket.close(none);
  }

  const steady_clock::duration limit;
  tcp::socket socket;
  asio::steady_timer timer;
  tcp::resolver resolver;
  // A deque, as push_back leaves its other elements in place: the write under way points into the
  // first.
  std::deque<Bytes> waiting;
  std::array<uint8_t, 16384> room;
  int watches = 0;
};

std::shared_ptr<TcpSocket> TcpSocket::Connect(const std::string& host, int port, float seconds,
                                              const std::string& otherwise) {
  std::shared_ptr<TcpSocket> socket(new TcpSocket);
  socket->connection = std::make_shared<TcpConnection>(seconds);
  asio::post(Network(),
             [connection = socket->connection, host, port, otherwise] { connection->Start(host, port, otherwise); });
  return socket;
}

// The posted release holds the connection, so it is still closed in order after the handle is
// gone.
TcpSocket::~TcpSocket() { Close(); }

SocketState TcpSocket::State() const {
  const std::lock_guard lock(connection->mutex);
  return connection->state;
}

SocketEnd TcpSocket::End() const {
  const std::lock_guard lock(connection->mutex);
  return connection->end;
}

void TcpSocket::Send(Bytes bytes) {
  if (!bytes.empty()) connection->Send(std::move(bytes));
}

// Takes all that has come, also after the link closed. TCP keeps no borders, so this may be half a
// message or several.
Bytes TcpSocket::Receive() {
  const std::lock_guard lock(connection->mutex);
  return std::exchange(connection->received, {});
}

void TcpSocket::Close() { connection->Close(); }

// Lives on the network thread, too.
class TcpDoor : public std::enable_shared_from_this<TcpDoor> {
 public:
  // With port 0 the system picks one, and the acceptor is asked which. This relies on acceptor
  // being declared before port, as members are initialized in that order.
  explicit TcpDoor(int wanted)
      : acceptor(Network(), tcp::endpoint(tcp::v4(), static_cast<uint16_t>(wanted))),
        port(acceptor.local_endpoint().port()) {}

  // Each accept starts the next. Closing the acceptor gives a fault, which ends the chain.
  void Accept() {
    acceptor.async_accept([self = shared_from_this()](const asio::error_code& fault, tcp::socket socket) {
      if (fault) return;
      // The time limits only writes here, as an accepted socket is connected already.
      const auto connection = std::make_shared<TcpConnection>(SendTime);
      connection->Start(std::move(socket));
      {
        const std::lock_guard lock(self->mutex);
        self->came.push_back(connection);
      }
      self->Accept();
    });
  }

  std::mutex mutex;
  std::vector<std::shared_ptr<TcpConnection>> came;
  tcp::acceptor acceptor;
  const int port;

 private:
  static constexpr float SendTime = 5;  // seconds
};

std::shared_ptr<TcpListener> TcpListener::Open(int port) {
  std::shared_ptr<TcpListener> listener(new TcpListener);
  try {
    // Binds at once on the calling thread, so a port that is taken shows here as an exception.
    listener->door = std::make_shared<TcpDoor>(port);
  } catch (const asio::system_error&) {
    return nullptr;
  }
  // Not done in the constructor, since shared_from_this works only once a shared_ptr owns the
  // door.
  listener->door->Accept();
  return listener;
}

TcpListener::~TcpListener() {
  // There is no door when Open failed. Otherwise the acceptor is closed on the thread that uses
  // it.
  if (door) asio::post(Network(), [door = door] { door->acceptor.close(); });
}

int TcpListener::Port() const { return door->port; }

std::vector<std::shared_ptr<TcpSocket>> TcpListener::Accept() {
  std::vector<std::shared_ptr<TcpSocket>> sockets;
  const std::lock_guard lock(door->mutex);
  for (auto& connection : std::exchange(door->came, {})) {
    sockets.emplace_back(new TcpSocket);
    sockets.back()->connection = std::move(connection);
  }
  return sockets;
}

// UDP

class UdpConnection : public std::enable_shared_from_this<UdpConnection> {
 public:
  UdpConnection() : socket(Network()), resolver(Network()) {}

  void Start(const std::string& host, int port) {
    resolver.async_resolve(
        host, std::to_string(port),
        [self = shared_from_this()](const asio::error_code& fault, const udp::resolver::results_type& found) {
          asio::error_code failed = fault;
          // Sends nothing: it sets the address for later packets and lets in only what comes from
          // there.
          if (!failed) self->socket.connect(*found.begin(), failed);
          if (failed) return;
          // Set before the loop, or Send would put each packet back into early while the loop goes
          // over it.
          self->open = true;
          for (const Bytes& packet : self->early) self->Send(packet);
          self->Read();
        });
  }

  void Send(const Bytes& packet) {
    asio::error_code lost;  // as packets are
    if (open)
      socket.send(asio::buffer(packet), 0, lost);
    else
      early.push_back(packet);
  }

  void Close() {
    asio::error_code none;
    socket.close(none);
  }

  std::mutex mutex;
  std::vector<Bytes> received;

 private:
  void Read() {
    socket.async_receive(asio::buffer(room), [self = shared_from_this()](const asio::error_code& fault, size_t size) {
      // These two mean that the socket was closed. Other faults, such as a refusal of an earlier
      // packet, don't end UDP, so reading goes on.
      if (fault == asio::error::operation_aborted || fault == asio::error::bad_descriptor) return;
      if (!fault) {
        const std::lock_guard lock(self->mutex);
        // Each packet stays an item of its own, because its borders matter to the receiver.
        self->received.emplace_back(self->room.begin(), self->room.begin() + static_cast<std::ptrdiff_t>(size));
      }
      self->Read();
    });
  }

  udp::socket socket;
  udp::resolver resolver;
  std::vector<Bytes> early;
  // Larger than any UDP packet, so none is cut off.
  std::array<uint8_t, 65536> room;
  bool open = false;
};

std::shared_ptr<UdpSocket> UdpSocket::Open(const std::string& host, int port) {
  std::shared_ptr<UdpSocket> socket(new UdpSocket);
  socket->connection = std::make_shared<UdpConnection>();
  asio::post(Network(), [connection = socket->connection, host, port] { connection->Start(host, port); });
  return socket;
}

UdpSocket::~UdpSocket() {
  asio::post(Network(), [connection = connection] { connection->Close(); });
}

void UdpSocket::Send(std::span<const uint8_t> packet) {
  // Copied, as the caller's bytes may be gone when the thread gets to them.
  asio::post(Network(),
             [connection = connection, copy = Bytes(packet.begin(), packet.end())] { connection->Send(copy); });
}

std::vector<Bytes> UdpSocket::Receive() {
  const std::lock_guard lock(connection->mutex);
  return std::exchange(connection->received, {});
}

// Ping

struct PingTimes {
  // Runs from before the connection starts, so looking up the name counts too.
  steady_clock::time_point start = steady_clock::now();
  int milliseconds = -1;
  bool done = false;
};

Ping Ping::Start(const std::string& host, int port, float seconds) {
  Ping ping;
  // Shared and behind a pointer: copies of a ping see one result, and Done can store it though it
  // is const.
  ping.times = std::make_shared<PingTimes>();
  ping.socket = TcpSocket::Connect(host, port, seconds);
  return ping;
}

bool Ping::Done() const {
  // A ping that was never started counts as done, with -1 as its time.
  if (!times || times->done) return true;
  const SocketState state = socket->State();
  if (state == SocketState::Connecting) return false;
  // The clock stops at the first call that sees an outcome, not at the outcome itself, so rare
  // calls make the time longer. A timeout leaves -1.
  times->done = true;
  // A refusal is an answer too.
  if (state == SocketState::Open || socket->End() == SocketEnd::Refused)
    times->milliseconds = static_cast<int>(duration_cast<milliseconds>(steady_clock::now() - times->start).count());
  socket->Close();
  return true;
}

// Asks Done first, so calling this alone is enough to move the ping on.
int Ping::Milliseconds() const { return Done() && times ? times->milliseconds : -1; }
