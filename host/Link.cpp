/*
 * Reads the requests of one client, has the game handle them one at a time, and writes the answers
 * in order. Handle notes command, tp and rule in members, so that Reply, called from within the
 * game, knows what it answers and how a rule spoils it. Output of all kinds ends in Write, which
 * queues it and keeps one asynchronous write going. Pending reads, writes and timers hold a
 * shared_ptr to the link, which can thus outlive its place in host.links.
 */
#include "host/Link.h"

#include "engine/base/log.h"
#include "host/Game.h"

namespace host {

void Link::Start() {
  Read();
  WatchSilence();
}

// Clients ask for the time every few seconds. Who doesn't log in, or whose machine is gone, keeps no place.
void Link::WatchSilence() {
  constexpr double Longest = 30, ForLogin = 20, Pause = 10;  // seconds
  host.After(player ? Pause : ForLogin, [this, self = shared_from_this()] {
    if (closed) return;
    // Checks come 10 seconds apart, so without a rule "later" a player who falls silent goes after
    // 30 to 40.
    if (!player || SilentFor() > Longest) return Close();
    WatchSilence();
  });
}

double Link::SilentFor() const {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - heardAt).count();
}

// What the client still sends is read until it has closed its side, too: left unread, it would look like a broken link.
void Link::Close(bool reset) {
  constexpr double Patience = 2;  // seconds
  // Failed reads and writes can lead here again after a first Close; only the first does anything.
  if (std::exchange(closed, true)) return;
  asio::error_code none;
  if (reset) socket.set_option(asio::socket_base::linger(true, 0), none);
  if (reset || !socket.is_open()) {
    socket.close(none);
  } else {
    socket.shutdown(asio::socket_base::shutdown_send, none);
    // One read at a time, as they share buffer; a read that is under way goes on by itself while
    // closed is set.
    if (!reads) Read();
    host.After(Patience, [self = shared_from_this()] {
      asio::error_code none;
      self->socket.close(none);
    });
  }
  if (host.links.erase(shared_from_this()) && player) host.game->places.Lose(player->id, SilentFor());
}

void Link::Read() {
  reads = true;
  socket.async_read_some(asio::buffer(buffer), [this, self = shared_from_this()](asio::error_code fault, size_t size) {
    reads = false;
    if (fault) {
      socket.close(fault);
      return Close();
    }
    if (closed) return Read();
    heardAt = std::chrono::steady_clock::now();
    stream.Add(Bytes(buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(size)));
    // One read may bring several messages or a part of one. After a stall or a Close the return
    // skips the Read below: the first wants none, and the second sees to its own.
    while (const auto message = stream.Next())
      if (!Handle(*message) || closed) return;
    if (stream.Broken()) return Close();
    Read();
  });
}

bool Link::Handle(const RequestStream::Message& message) {
  const Json request = Json::Parse(message.json).value_or(Json());
  command = message.command;
  tp = request["tp"];
  const std::string key = Frames::Key(command, tp.IsNull() ? "0" : tp.String());
  rule = host.rules.Take(key);
  if (!rule) rule = host.rules.Take("any");
  if (rule && (rule->Is("close") || rule->Is("reset"))) return Close(rule->Is("reset")), false;
  if (rule && rule->Is("stall")) return false;
  if (!message.session.empty()) player = host.state.BySession(message.session);
  if (rule && rule->Is("refuse")) return Refuse(rule->msg), true;
  if (rule && rule->Is("echo")) return Reply(request), true;
  // Set after refuse and echo, so that their replies go out whole; reset below, so that a rule
  // which no reply used up doesn't spoil a later one.
  spoil = rule;
  try {
    host.Together([&] { host.game->Handle(*this, command, request); });
  } catch (const std::exception& fault) {
    LogError("{}:{}: {}", command, tp.Text(), std::string_view(fault.what()));
    // Together has dropped what was held, an earlier reply among it, so this is the one answer.
    Refuse("服务器繁忙，请稍后再试");
  }
  spoil.reset();
  return true;
}

void Link::Reply(Json reply) {
  if (!tp.IsNull()) reply.Set("tp", tp);
  if (!spoil) return Send(command, reply.Text());
  // Taken out at once: the first reply to a request is spoilt, further ones are not.
  const Rule rule = *std::exchange(spoil, std::nullopt);
  if (rule.Is("silent")) return;
  if (rule.Is("tp")) reply.Set("tp", ToInt(rule.argument));
  if (rule.Is("without")) reply.Remove(rule.argument);
  if (rule.Is("rid")) reply.Set("rid", 12);
  std::string text = rule.Is("body") ? rule.argument : reply.Text();
  if (rule.Is("late"))
    return host.After(rule.Number(),
                      [self = shared_from_this(), command = command, text] { self->Send(command, text); });
  if (rule.Is("twice")) Send(command, text);
  if (rule.Is("length")) {
    Bytes frame = Frames::Answer(command, text);
    ByteWriter length;
    length.I32(ToInt(rule.argument));
    std::ranges::copy(length.bytes, frame.begin() + 1);
    return Write(std::move(frame));
  }
  if (rule.Is("bytes")) {
    for (const uint8_t byte : Frames::Answer(command, text)) Write({byte});
    return;
  }
  if (rule.Is("glue")) {
    const Bytes frame = Frames::Answer(command, text);
    glued.insert(glued.end(), frame.begin(), frame.end());
    // The next Write puts glued in front of its own bytes; if none comes in 0.05 seconds, this
    // empty one sends it alone.
    return host.After(0.05, [self = shared_from_this()] { self->Write({}); });
  }
  Send(command, std::move(text));
}

void Link::Push(int pushed, const Json& push) {
  auto rule = host.rules.Take(Format("push:{}", pushed));
  if (!rule) rule = host.rules.Take(Format("push:{}:{}", pushed, push["tp"].Int()));
  if (!rule) return Send(pushed, push.Text());
  if (rule->Is("silent")) return;
  if (rule->Is("kick")) {
    host.After(0, [&game = *host.game, id = player->id] { game.rooms.Kick(id); });
    return Send(pushed, Json::Of({{"tp", 5}, {"gid", player->id}}).Text());
  }
  Json spoilt = push;
  if (rule->Is("h")) spoilt.Set("h", rule->argument);
  if (rule->Is("skew")) spoilt.Set("h", Now() + static_cast<int64_t>(rule->Number() * 1000));
  Send(pushed, spoilt.Text());
}

void Link::Send(int command, std::string json) {
  Bytes frame = Frames::Answer(command, json);
  if (frame.size() > Frames::MaxAnswer)
    LogError("{}: {} bytes for {}: no client takes that", command, frame.size(), player ? player->id : 0);
  Write(std::move(frame));
}

void Link::Write(Bytes bytes) {
  constexpr size_t Most = 16 << 20;
  if (closed || host.HoldsBack(*this, bytes)) return;
  if (!glued.empty()) bytes.insert(bytes.begin(), glued.begin(), glued.end());
  glued.clear();
  if (bytes.empty()) return;
  waits += bytes.size();
  if (waits > Most) {
    LogWarning("{} reads nothing of what it asks for", player ? player->id : 0);
    return Close();
  }
  // The front stays in the queue until it is written, for async_write reads from it; a size of 1
  // therefore means that no write was under way.
  waiting.push_back(std::move(bytes));
  if (waiting.size() == 1) WriteNext();
}

void Link::WriteNext() {
  asio::async_write(socket, asio::buffer(waiting.front()),
                    [this, self = shared_from_this()](const asio::error_code& fault, size_t) {
                      if (fault) return Close();
                      waits -= waiting.front().size();
                      waiting.pop_front();
                      if (!waiting.empty()) WriteNext();
                    });
}

}  // namespace host
