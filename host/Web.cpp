/*
 * Answers one HTTP request on each connection. Start sets a time limit and begins Read, which
 * calls itself until head and body are complete, keeps what the headers say in `session` and
 * `from`, and then lets Handle choose by target. Answers go through `sent`, a member, because the
 * write goes on after the function that began it has returned. The callbacks of reads and writes
 * hold a shared pointer, which keeps the object alive between them. Rules taken from the host can
 * make Passport, File and Login answer wrongly, late or without end.
 */
#include "host/Web.h"

#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/Maps.h"
#include "host/Shops.h"
#include "host/Written.h"

namespace host {

namespace {
// Read compares this with what came before, so the last piece may go past it by up to one buffer.
constexpr size_t LongestRequest = 1 << 20;
// The number of Queue also stands written out in the rule "http:907" that Login adds; the two must
// change together.
constexpr int LoginAccount = 9, Register = 10, Purchase = 900, Queue = 907;

// A header's value, or nothing.
std::string Header(const std::string& head, const std::string& name) {
  // The search runs in lower case, so `name` must be given in lower case. The line break before it
  // ties the match to the beginning of a header line, and with the colon makes up the 3 that is
  // added below.
  const size_t found = Lower(head).find("\r\n" + name + ":");
  if (found == head.npos) return {};
  const size_t start = found + name.size() + 3;
  return std::string(Trim(std::string_view(head).substr(start, head.find("\r\n", start) - start)));
}

// Pages in a browser can send requests here, too. They tell where they come from, or ask for a host of another name.
bool IsFromPage(const std::string& head, const Host& here) {
  const std::string host = Header(head, "host");
  // Browsers leave out the origin in some requests, so the host is compared as well. A request
  // without a host header matches neither name and is refused, too.
  return !Header(head, "origin").empty() || (host != here.Address() && host != Format("localhost:{}", here.httpPort));
}

// `more` holds whole header lines, each with its own "\r\n", since the blank line that ends the
// head follows it directly.
std::string Head(int status, size_t size, const std::string& more) {
  return Format("HTTP/1.1 {} -\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n", status, size, more);
}
}  // namespace

void Web::Close() {
  // With an error code to fill, closing a socket that is closed already doesn't throw.
  asio::error_code none;
  socket.close(none);
}

void Web::Start() {
  constexpr double Patience = 30;  // seconds, for the whole request
  // The weak pointer lets a finished request go before the time is up. Once `isRead` is set the
  // timer does nothing, so a long answer isn't cut off.
  host.After(Patience, [self = weak_from_this()] {
    if (const auto web = self.lock(); web && !web->isRead) web->Close();
  });
  Read();
}

void Web::Read() {
  socket.async_read_some(
      asio::buffer(buffer), [this, self = shared_from_this()](const asio::error_code& fault, size_t size) {
        // A client that hangs up early ends here as well, as a fault.
        if (fault || received.size() > LongestRequest) return Close();
        received.append(buffer.data(), size);
        const size_t end = received.find("\r\n\r\n");
        if (end == received.npos) return Read();
        // The last header keeps its line end, which Header looks for. In "GET / HTTP/1.1\r\n\r\n"
        // `end` is 14, the head has 16 bytes, and a body would begin at 18.
        const std::string head = received.substr(0, end + 2);
        // Decided by the head alone, before any wait for the body.
        if (IsFromPage(head, host)) return Answer(403, "");
        const size_t length = static_cast<size_t>(ToLong(Header(head, "content-length")));
        if (received.size() < end + 4 + length) {
          // A client that sends "expect" may hold its body back until it is told to go on. This is
          // said only while nothing of the body has come.
          if (!Header(head, "expect").empty() && received.size() == end + 4) {
            asio::error_code none;
            asio::write(socket, asio::buffer(std::string_view("HTTP/1.1 100 Continue\r\n\r\n")), none);
          }
          return Read();
        }
        isRead = true;
        const std::string range = Header(head, "range");
        session = Header(head, "session");
        // Only the beginning of the range counts: "bytes=100-199" sets `from` to 100, and File
        // sends all from there to the end.
        if (range.starts_with("bytes=")) from = ToLong(Split(range.substr(6), "-")[0]);
        const std::string line = head.substr(0, head.find("\r\n"));
        const std::vector<std::string_view> words = Split(line, " ");
        if (words.size() < 2) return Close();
        // Bytes beyond the announced length are dropped; the connection serves no second request.
        Handle(std::string(words[0]), std::string(words[1]), received.substr(end + 4, length));
      });
}

// "a%20b" -> "a b"
static std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // When FromHex gives nothing, the '%' is copied as it stands. A '%' with fewer than two
    // characters after it is not even tried.
    const auto byte = text[i] == '%' && i + 2 < text.size() ? FromHex(text.substr(i + 1, 2)) : std::nullopt;
    plain += byte ? static_cast<char>((*byte)[0]) : text[i];
    if (byte) i += 2;
  }
  return plain;
}

void Web::Handle(const std::string& method, const std::string& target, const std::string& body) {
  if (target.starts_with("/passport.jsp")) return Passport();
  if (target == "/login" && method == "POST") return Login(body);
  if (target.starts_with("/res/")) return File(target.substr(5));
  if (target.starts_with("/roomdata/")) {
    constexpr size_t Most = 100;
    // Any method but PUT reads. A PUT removes the old text of the same target and adds the new one
    // at the back, so beyond `Most` the one written longest ago goes first. Reading doesn't renew
    // a text.
    const auto kept = std::ranges::find(host.texts, target, [](const auto& text) { return text.first; });
    if (method != "PUT") return kept == host.texts.end() ? Answer(404, "") : Answer(200, kept->second);
    if (kept != host.texts.end()) host.texts.erase(kept);
    host.texts.emplace_back(target, body);
    if (host.texts.size() > Most) host.texts.pop_front();
    return Answer(200, body);
  }
  if (target.starts_with("/ugc/")) {
    // Without a session header SharedMaps gets a null player.
    const Player* const player = session.empty() ? nullptr : host.state.BySession(session);
    MapAnswer answer = SharedMaps(host.state, player, method, Unescape(target.substr(5)), body);
    return Answer(answer.status, std::move(answer.body));
  }
  // Unless the host takes rules, this target falls through to the 404 like an unknown one.
  if (target == "/rules" && method == "POST" && host.takesRules) {
    const auto rules = Json::Parse(body);
    if (!rules) return Answer(400, "no JSON");
    host.SetRules(*rules);
    return Answer(200, "ok");
  }
  Answer(404, "");
}

void Web::Passport() {
  const std::string here = host.Address();
  Json reply =
      Json::Of({{"passport", here + "/login"}, {"URL_RES", here + "/res/"}, {"ip", host.machine}, {"code", ""}});
  // "without" drops one field and still answers; a rule of another kind changes nothing.
  if (const auto rule = host.rules.Take("passport")) {
    if (rule->Is("down")) return Close();
    if (rule->Is("endless")) return AnswerForEver();
    if (rule->Is("text")) return Answer(200, rule->argument);
    if (rule->Is("without")) reply.Remove(rule->argument);
  }
  Answer(200, reply.Text());
}

void Web::File(const std::string& address) {
  const std::string path = Unescape(address);
  const auto rule = host.rules.Take("file:" + path);
  // "Version26/UI/Icons/a.rs": the version has no folder of its own here.
  const size_t slash = path.find('/');
  // A path without a slash leaves the bare folder, which is no regular file and gives 404.
  const std::string name = host.files + path.substr(slash == path.npos ? path.size() : slash);
  std::error_code none;
  // The added slash lets a path that ends in "/.." match, too.
  if (host.files.empty() || Contains(path + "/", "/../") || !std::filesystem::is_regular_file(name, none) ||
      (rule && rule->Is("404")))
    return Answer(404, "");
  if (rule && rule->Is("endless")) return AnswerForEver();
  std::ifstream file(name, std::ios::binary);
  std::string bytes((std::istreambuf_iterator<char>(file)), {});
  // Beginning at 0 is allowed even for an empty file; any later beginning must lie inside the
  // file.
  if (from > 0 && from >= static_cast<int64_t>(bytes.size())) return Answer(416, "");
  const std::string more =
      from > 0 ? Format("Content-Range: bytes {}-{}/{}\r\n", from, bytes.size() - 1, bytes.size()) : "";
  // With 1000 bytes and `from` 400 the answer is a 206 with "bytes 400-999/1000" and the last 600
  // bytes.
  bytes.erase(0, static_cast<size_t>(from));
  const int status = from > 0 ? 206 : 200;
  if (rule && rule->Is("cut")) {
    // The head promises the full size but half of it follows, so the client sees its download
    // break off.
    sent = Head(status, bytes.size(), more) + bytes.substr(0, bytes.size() / 2);
    return asio::async_write(socket, asio::buffer(sent),
                             [self = shared_from_this()](const asio::error_code&, size_t) { self->Close(); });
  }
  if (rule && rule->Is("late"))
    return host.After(rule->Number(),
                      [self = shared_from_this(), status, bytes, more] { self->Answer(status, bytes, more); });
  Answer(status, std::move(bytes), more);
}

static Json No(const char* why) { return Json::Of({{"succ", -1}, {"msg", why}}); }

Json Web::Enter(bool registers, const Json& request) {
  constexpr std::string_view GuestName = "游客";
  constexpr size_t LongestPassword = 15;  // that the client lets a player type
  constexpr size_t LongestName = 30;
  // Only registering makes a guest; later he registers again and gets the same account with a new
  // password.
  const bool guest = registers && request["type"].Int() == 1;
  // A guest comes back by his device, and gets a password that his client keeps.
  const std::string name =
      guest ? std::string(GuestName) + request["udid"].String().substr(0, 6) : request["username"].String();
  const std::string password = guest ? RandomText().substr(0, LongestPassword) : request["passwd"].String();
  // WrittenName gives the name trimmed, or nothing. Comparing refuses a name with blanks around it
  // instead of changing it silently.
  if (registers && WrittenName(name, LongestName) != name) return No("帐号不能使用这个名字");
  Player* player = host.state.Account(name);
  // Names that begin like a guest's are kept for guests, even when nobody has them yet.
  if (registers && !guest && (player || name.starts_with(GuestName))) return No("帐号已被注册");
  if (!registers && !player) return No("帐号不存在，请先注册");
  // Only someone who registers gets here without a player, as the line before has sent the others
  // away.
  if (!player) player = &host.state.Register(name);
  // His name is no secret, and tells how the number begins.
  if (guest && !host.state.IsDevice(*player, request["udid"].String())) return No("该游客帐号属于另一台设备");
  // Accounts of earlier versions have no password: the first one counts.
  if (guest || player->password.empty())
    host.state.SetPassword(*player, password);
  else if (!host.state.IsPassword(*player, password))
    return No("密码错误");
  return Json::Of({{"succ", 1},
                   {"url", Format("{}:{}", host.machine, host.logicPort)},
                   {"ip", host.machine},
                   {"username", name},
                   {"passwd", password},
                   {"sessionid", host.state.NewSession(*player)},
                   {"serverId", 1},
                   {"newuser", int{player->info["sex"].Int() == 0}}});
}

// The answers carry a head of 9 bytes that says nothing.
void Web::Login(const std::string& body) {
  RequestStream stream;
  stream.Add(Bytes(body.begin(), body.end()));
  const auto message = stream.Next();
  if (!message) return Answer(400, "");
  // A body that is no JSON counts as an empty request.
  const Json request = Json::Parse(message->json).value_or(Json());
  const std::string head(9, '\0');
  const auto rule = host.rules.Take("http:" + std::to_string(message->command));
  if (rule && rule->Is("down")) return Close();
  if (rule && rule->Is("endless")) return AnswerForEver();
  if (rule && rule->Is("short")) return Answer(200, "abc");
  if (rule && rule->Is("text")) return Answer(200, head + rule->argument);
  if (rule && rule->Is("refuse")) return Answer(200, head + Json::Of({{"succ", -1}, {"msg", rule->msg}}).Text());
  Json reply = Json::Of({{"succ", 1}});
  if (message->command == Queue) {
    int place = 0;
    if (rule && rule->Is("queue")) {
      place = ToInt(rule->argument);
      // With "queue:3" the answer says 3 and "queue:2" is added for the next request; at 1 nothing
      // more is added.
      if (place > 1) host.rules.Add(Json::Of({{"on", "http:907"}, {"do", Format("queue:{}", place - 1)}}));
    }
    reply.Set("total", place);
    reply.Set("idx", place);
  } else if (message->command == Purchase) {
    reply = Order(*host.game, request);
  } else if (message->command == LoginAccount || message->command == Register) {
    // Caught here, a failure still gets a reply with `succ` -1, which it wouldn't if it left the
    // handler.
    try {
      reply = Enter(message->command == Register, request);
    } catch (const std::exception& fault) {
      LogError("{}: {}", message->command, std::string_view(fault.what()));
      reply =
          No(Contains(fault.what(), "disk is full") ? "服务器的磁盘已满，腾出空间后再试" : "服务器繁忙，请稍后再试");
    }
  }
  Answer(200, head + reply.Text());
}

void Web::Answer(int status, std::string body, const std::string& more) {
  sent = Head(status, body.size(), more) + body;
  asio::async_write(socket, asio::buffer(sent), [self = shared_from_this()](const asio::error_code&, size_t) {
    asio::error_code none;
    // Only sending ends here. The socket itself closes when the last shared pointer to this object
    // goes.
    self->socket.shutdown(asio::ip::tcp::socket::shutdown_send, none);
  });
}

void Web::AnswerForEver() {
  // `sent` must be empty at the first call, so that the head goes out first. It names no length,
  // so the client reads on until the connection ends. Each later round sends a buffer full of '1',
  // until a write fails.
  if (sent.empty()) sent = "HTTP/1.1 200 -\r\nConnection: close\r\n\r\n";
  asio::async_write(socket, asio::buffer(sent), [self = shared_from_this()](const asio::error_code& fault, size_t) {
    if (fault) return self->Close();
    self->sent.assign(self->buffer.size(), '1');
    self->AnswerForEver();
  });
}

}  // namespace host
