/*
 * Serves one player's connection to the fight server. Bytes that arrive are gathered in `held`,
 * cut into frames with a length in front, and passed on to the login, to the requests, or to the
 * others in the fight. Until a login succeeds `role` is 0, and no other kind of frame is accepted.
 * What goes out waits in a queue, with one write under way at a time. Pending reads and writes
 * hold the link alive, and closing the socket makes them end.
 */
#include "host/FightLink.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "fight/link/FightProtocol.h"
#include "host/FightServer.h"

namespace host {

// Requests come in the same envelope: "c" names the command and "p" holds its parameters.
GameObject FightLink::Message(const std::string& command, const GameObject::Ptr& parameters) {
  GameObject message;
  message.Put("c", command).Put("p", parameters);
  return message;
}

// Who doesn't log in keeps no place.
void FightLink::Start() {
  // The timer holds only a weak pointer, so it doesn't keep a link alive that has gone before.
  constexpr double ForLogin = 20;  // seconds
  Read();
  server.host.After(ForLogin, [known = weak_from_this()] {
    if (const auto link = known.lock(); link && link->role == 0) link->Close();
  });
}

// May be called again: closing makes pending reads and writes fail, their handlers come back here,
// and the first check stops them. Without `why` nothing is logged.
void FightLink::Close(const char* why) {
  if (!socket.is_open()) return;
  if (why) LogWarning("fight server: {} is out: {}", role, std::string_view(why));
  asio::error_code none;
  socket.close(none);
  server.Lose(*this);
}

// Sending

FightLink::Sent FightLink::Written(Frame kind, const GameObject& object) {
  // The length counts the kind byte and the object, but not itself: an object of 10 bytes gives
  // length 11 and 15 bytes in all.
  ByteWriter body;
  body.U8(static_cast<uint8_t>(kind));
  object.WriteTo(body.bytes);
  ByteWriter frame;
  frame.I32(static_cast<int32_t>(body.bytes.size()));
  frame.Raw(body.bytes);
  return std::make_shared<const Bytes>(std::move(frame.bytes));
}

void FightLink::Send(Sent frame) {
  constexpr size_t Most = 20000;
  // Frames that are being written count too, as they leave the queue only when their write is
  // done.
  if (waiting.size() >= Most) return Close("nothing, and reads nothing");
  waiting.push_back(std::move(frame));
  // Otherwise the frame waits for WriteGathered or for the end of the write under way, so that
  // several go out together.
  if (underWay == 0 && !gathers) Write();
}

void FightLink::WriteGathered() {
  // If a write is still under way, its handler sees that the gathering is over and sends the rest
  // itself.
  gathers = false;
  if (underWay == 0 && !waiting.empty()) Write();
}

void FightLink::Write() {
  gathers = true;
  server.WriteSoon(shared_from_this());
  std::vector<asio::const_buffer> gathered;
  for (const Sent& frame : waiting) gathered.push_back(asio::buffer(*frame));
  underWay = gathered.size();
  asio::async_write(socket, gathered, [this, self = shared_from_this()](const asio::error_code& fault, size_t) {
    if (fault) return Close();
    // The buffers point into the queued frames, so these stay until the write ends. With three
    // under way and two added meanwhile, the first three go and the two are written next.
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<ptrdiff_t>(std::exchange(underWay, 0)));
    if (!gathers && !waiting.empty()) Write();
  });
}

void FightLink::Respond(const std::string& command, const GameObject::Ptr& parameters) {
  Send(Frame::Response, Message(command, parameters));
}

// Reading

void FightLink::Complain(const char* sent) {
  // The exchange stores the current second and compares it with the last one, which leaves at most
  // one warning a second.
  if (const int64_t second = Now() / 1000; std::exchange(complained, second) != second)
    LogWarning("fight server: {} sent {}", role, std::string_view(sent));
}

bool FightLink::MaySend() {
  constexpr int MostPackets = 60;
  // The count starts anew with each clock second: the 60th packet in it may go, the 61st may not.
  if (const int64_t second = Now() / 1000; std::exchange(secondOfPackets, second) != second) packets = 0;
  return ++packets <= MostPackets;
}

void FightLink::Read() {
  socket.async_read_some(asio::buffer(buffer),
                         [this, self = shared_from_this()](const asio::error_code& fault, size_t size) {
                           if (fault) return Close();
                           held.insert(held.end(), buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(size));
                           // One read can bring several frames or a part of one. Whole ones are
                           // taken in turn and the rest stays in `held`; the socket is checked
                           // each time because a frame can close the link.
                           while (socket.is_open() && TakeFrame()) {
                           }
                           if (socket.is_open()) Read();
                         });
}

bool FightLink::TakeFrame() {
  constexpr size_t LongestFrame = 1 << 16;
  constexpr int MostFrames = 1000, MostAtOnce = 6000;  // a second; and after a while without a network
  ByteReader reader(held);
  const uint32_t length = reader.U32();
  if (reader.Failed()) return false;
  if (length == 0 || length > LongestFrame) return Close("a frame that can't be"), false;
  // Nothing has been erased yet, so the next read starts again at the same length.
  if (reader.Left() < length) return false;
  const auto kind = static_cast<Frame>(reader.U8());
  const GameObject::Ptr object = GameObject::ReadFrom(reader.Raw(length - 1));
  held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(length + sizeof(length)));
  if (!object) return Close("what is no object"), false;
  if (server.host.rules.Take("fight:link")) return Close("a rule"), false;
  const int64_t now = Now(), passed = std::max<int64_t>(0, now - std::exchange(lastFrame, now));
  // Drains by 1000 for each second passed, then adds this frame: 5000 after two seconds becomes
  // 3001. A clock set back counts as no time passed.
  frames = std::max(0.0, frames - static_cast<double>(passed) / 1000 * MostFrames) + 1;
  if (frames > MostAtOnce) return Close("a flood"), false;
  if (kind == Frame::Login)
    Login(*object);
  else if (role == 0)
    return Close("not logged in"), false;
  else if (kind == Frame::JoinRoom)
    Send(Frame::RoomJoined, *object);
  else if (kind == Frame::Request)
    Handle(object->GetText("c"), *object->GetObject("p"));
  return true;
}

void FightLink::Login(const GameObject& login) {
  // Needs a known session, the id that belongs to it, and a fight to join. A refusal leaves the
  // link open for another try.
  const Player* const player = server.host.state.BySession(login.GetText("password"));
  GameObject answer;
  if (!player || std::to_string(player->id) != login.GetText("user") || !server.FightOf(player->id))
    return Send(Frame::LoginRefused, answer.Put("errorMessage", std::string("请重新登录")));
  // The newer one stays.
  if (const std::shared_ptr<FightLink> before = server.LinkOf(player->id); before && before.get() != this)
    before->Close();
  // The older link is closed before the maps are set, so losing it can't take away the new
  // entries.
  role = player->id;
  do session = static_cast<int>(server.random() >> 1);
  while (session == 0 || server.links.contains(session));
  server.links[session] = server.byRole[role] = shared_from_this();
  Send(Frame::LoggedIn, answer.Put("session", session));
}

// Requests

void FightLink::Handle(const std::string& command, const GameObject& request) {
  if (command == "d") return TakeMessage(request);
  ServedFight* const fight = server.FightOf(role);
  if (command == "TowerCannonData") {
    // No answer goes back to the sender for this command; when UseCannon returns nothing, nobody
    // is told.
    if (const GameObject::Ptr heard = fight ? fight->UseCannon(role, request) : nullptr)
      server.Tell(fight->Audience(), command, heard);
    return;
  }
  const auto answer = std::make_shared<GameObject>();
  if (request.Has("sc")) answer->Put("sc", request.GetText("sc"));
  if (command == "JoinServer") return Join(fight, request.As<JoinServer>(), answer);
  if (command == "SetFightRoomInfo" && fight) fight->SetRoomInfo(role, request);
  if (command == "LeaveServer") server.Leave(role);
  answer->Put("dt", GameObject::Of(FightNews()));
  Respond(command, answer);
}

// For all others in the fight, or in the one that has just ended.
void FightLink::TakeMessage(const GameObject& request) {
  constexpr size_t Longest = 16384;
  ServedFight* const fight = server.FightOf(role);
  // After the end messages still reach those of the last fight, but only a running fight hears and
  // keeps them.
  const ServedFight* const hears = fight ? fight : server.LastFightOf(role);
  if (!hears) return;
  const auto relayed = std::make_shared<GameObject>();
  const Bytes& message = request.GetBytes("m");
  const auto* const numbers = request.Get<std::vector<int16_t>>("i");
  // With "i" he must be allowed to speak for "u". With "m", or without "i", he must be allowed to
  // speak for the number in the first four bytes of "m". If both are there, both must hold.
  const bool isHis = (!numbers || hears->MaySpeakFor(role, request.GetInt("u"))) &&
                     ((numbers && !request.Has("m")) || hears->MaySpeakFor(role, ByteReader(message).I32()));
  if (message.size() > Longest || !isHis) return Complain("a message that isn't his");
  if (request.Has("m")) relayed->Put("m", message);
  if (numbers) relayed->Put("i", *numbers).Put("u", request.GetInt("u"));
  if (request.Has("mz")) relayed->Put("mz", request.GetInt("mz"));
  if (!server.host.plain) relayed->Put("t", request.GetInt("t"));
  if (fight) fight->Hear(role, *relayed);
  if (fight && request.GetBool("stays")) fight->Keep(*relayed);
  server.Relay(*hears, relayed, role);
}

void FightLink::Join(ServedFight* fight, const JoinServer& join, const GameObject::Ptr& answer) {
  constexpr const char* Command = "JoinServer";
  // The number must match as well, so a late join for an earlier fight isn't let into a newer one.
  if (!fight || fight->number != join.grid) {
    answer->Put("ds", std::string("战斗已经结束"));
    return Respond(Command, answer);
  }
  FightNews news;
  if (join.reconnect) {
    const ServedFight::Memory memory = fight->Remember(role);
    news.xyz = memory.place, news.die = memory.deaths, news.kill = memory.kills;
    // Weapons and pad replace the defaults of the news only if some are remembered.
    if (!memory.weapons.empty()) news.weaponId = memory.weapons;
    if (memory.pad) news.relivePoint = memory.pad;
    news.clock = memory.clock;
  }
  // He counts as online before the robots are shared out, and the news takes their drivers only
  // after that.
  fight->SetOnline(role, true);
  server.ShareRobots(*fight);
  news.robot = fight->Drivers();
  if (!server.host.plain) news.ow = fight->Decider();
  if (fight->HasBegun()) news.crt = static_cast<float>(fight->SecondsLeft());
  answer->Put("dt", GameObject::Of(news));
  Respond(Command, answer);
  if (!join.reconnect || server.host.plain) return;
  // No picture shows who looks on. When he sees the map, the one who decides tells everybody how it stands.
  constexpr double SeesTheMap = 2;  // seconds
  if (fight->IsWatchedBy(role))
    server.host.After(SeesTheMap, [&server = server, role = role] {
      // The fight is looked up again, as it may have ended in the meantime.
      if (ServedFight* const watched = server.FightOf(role)) server.TellNews(*watched, {.ow = watched->Decider()});
    });
  // Sent after the answer to the join: what TakeMessage kept because it "stays", from `since` on,
  // or from 0 if the client names none.
  for (const GameObject::Ptr& missed : fight->KeptSince(join.since.value_or(0)))
    Respond(Command::DataForwardCMD, missed);
}

}  // namespace host
