/*
 * Answers what clients ask about rooms and leads a room from its making to the fight. Handle first
 * serves requests that need no room of one's own, then finds the asker's room and goes by tp.
 * StartFight, called at once or through Match for a squad, sets fighting; HasLoaded collects
 * reports until RunFight sets running. These flags stay in the Room, together with matching and
 * gathers, and StateOf turns them into the state that clients see. Delayed calls keep a room's
 * number and look it up again, since Leave may have erased it meanwhile.
 */
#include "host/Rooms.h"

#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Maps.h"
#include "host/Modes.h"
#include "host/Neighbours.h"
#include "host/Royale.h"
#include "host/Settlement.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int RobotIds = -999999;  // and upwards

// Tests the two ends only, so it holds as long as the enum keeps the styles of players' own maps
// in one unbroken run.
bool IsBuilt(int style) {
  return style >= static_cast<int>(FightStyle::自制地图占地) && style <= static_cast<int>(FightStyle::自制地图单人关卡);
}

const Answer rooms(11, [](Game& game, Link& link, const Json& request) { game.rooms.Handle(link, request); });

}  // namespace

// Returns the first room with a seat for this role, so nobody may sit in two at once. Who merely
// looks on has no seat and gets null. The pointer is good until the room is erased, as a std::map
// doesn't move its entries.
Room* Rooms::Of(int role) {
  for (auto& [number, room] : rooms)
    if (std::ranges::any_of(room.seats, [role](const Seat& seat) { return seat.gid == role; })) return &room;
  return nullptr;
}

Room* Rooms::Find(int number) {
  const auto room = rooms.find(number);
  return room == rooms.end() ? nullptr : &room->second;
}

bool Rooms::Expects(int role) {
  const Room* const room = Of(role);
  return game.host.fights->Expects(role) || (room && room->gathers);
}

// The number is written before the move, so that the room and its key agree. Numbers aren't given
// twice, so a delayed call for an erased room finds nothing rather than another room.
Room& Rooms::Make(Room room) {
  room.number = next;
  return rooms[next++] = std::move(room);
}

Json Rooms::SeatText(const Seat& seat, int robotsLevel) const {
  Person person = PersonOf(game, seat.gid).value_or(Person());
  // Robots come out near the owner's level, which Text passes in: with 10, place 3 has 9, place 1
  // has 10 and place 2 has 11.
  if (seat.gid < 0 && !IsSeatOfNeighbour(seat.gid)) person.level = std::max(1, robotsLevel + seat.loc % 3 - 1);
  Json text = Json::Of({{"gid", seat.gid},
                        {"loc", seat.loc},
                        {"ready", seat.ready ? 1 : 0},
                        {"title", std::to_string(person.title)},
                        {"info", person.Info()},
                        {"equipIds", person.equips}});
  if (const Player* const player = game.host.state.ById(seat.gid)) SeatPart::Tell(*player, text);
  return text;
}

// "101,10001;102,20001": what he wears, with another weapon.
static std::string WithWeapon(std::string_view equips, int weapon) {
  // The given weapon goes first and the old entry 101 is left out: with 10050, the text above
  // becomes "101,10050;102,20001". Empty equips give the weapon alone.
  constexpr int Weapon = 101;
  std::string text = Format("{},{}", Weapon, weapon);
  for (const std::string_view worn : Split(equips, ";"))
    if (!worn.empty() && ToInt(Split(worn, ",")[0]) != Weapon) text += ";" + std::string(worn);
  return text;
}

// The first flag that holds wins, so the order counts. A royale room on its island has gathers and
// fighting at once and must tell 6, not 1; a fight that runs still has fighting set and must tell
// 2.
static int StateOf(const Room& room) {
  constexpr int Begins = 1, Runs = 2, Gathered = 6, Matching = 10;
  if (room.matching) return Matching;
  if (room.gathers) return Gathered;
  if (room.running) return Runs;
  if (room.fighting) return Begins;
  return room.match == Room::Match::Found ? Gathered : 0;
}

Json Rooms::Text(const Room& room, int tp) const {
  constexpr int OneWeaponForAll = 8;
  const std::optional<Person> owner = PersonOf(game, room.owner);
  Json users = Json::List({});
  for (const Seat& seat : room.seats) {
    Json user = SeatText(seat, owner ? owner->level : 1);
    // A seat below zero goes out with somebody's id as ctId: the one whom the fight server names,
    // or the room's owner when it gives 0.
    if (const int driver = game.host.fights->DriverOf(room.number, seat.gid); seat.gid < 0)
      user.Set("ctId", driver ? driver : room.owner);
    if (room.style == OneWeaponForAll) user.Set("equipIds", WithWeapon(user["equipIds"].String(), WeaponOfTheDay()));
    users.Add(user);
  }
  Json text = Json::Of({{"grid", room.number},
                        {"roomNum", room.number},
                        {"roomType", room.kind},
                        {"roomName", room.name},
                        {"isPw", room.password},
                        {"state", StateOf(room)},
                        {"model", room.style},
                        {"map", room.map},
                        {"ugcMapName", room.built},
                        {"ownerId", room.owner},
                        {"colors", Format("0,1,{}", room.number % 10)},
                        {"users", users}});
  if (tp) text.Set("tp", tp);
  if (room.otherMap)
    text.Set("maps", Format("{},{}", std::min(room.map, room.otherMap), std::max(room.map, room.otherMap)));
  return text;
}

void Rooms::ToRoom(const Room& room, const Json& push) {
  for (const Seat& seat : room.seats)
    if (Link* const link = game.host.LinkOf(seat.gid)) link->Push(12, push);
}

void Rooms::Refresh(int role) {
  if (const Room* const room = Of(role)) ToRoom(*room, Text(*room, 0));
}

// The seat goes before the others are told, so the push doesn't reach the one who leaves; SendAway
// tells him itself. Without a human left the room is erased and the caller's reference is dead, so
// use neither the room nor its seats afterwards unless a human surely remains.
void Rooms::Leave(Room& room, int role) {
  game.host.fights->Leave(role);
  // Who gives a fight up isn't paid for it.
  if (Player* const player = room.fighting ? game.host.state.ById(role) : nullptr) Begun::Forget(*player);
  std::erase_if(room.seats, [role](const Seat& seat) { return seat.gid == role; });
  if (room.gathers)
    LeaveIsland(game, room, role);
  else
    ToRoom(room, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", role}}));
  const auto human = std::ranges::find_if(room.seats, [](const Seat& seat) { return seat.gid > 0; });
  if (human == room.seats.end()) {
    rooms.erase(room.number);
  } else if (room.owner == role) {
    room.owner = human->gid;
    human->ready = true;
    ToRoom(room, Text(room, 0));
  }
}

void Rooms::Kick(int role) {
  if (Room* const room = Of(role)) Leave(*room, role);
}

void Rooms::AddRobot(Room& room) {
  if (const int loc = room.FreeSeat()) AddRobot(room, loc);
}
// The count isn't lowered when a robot leaves, so its id doesn't come back in this room. The
// push_back may move the seats: hold no Seat& over this call.
void Rooms::AddRobot(Room& room, int loc) { room.seats.push_back({RobotIds + room.robots++, loc, false}); }

// To a free seat, or a robot's, which takes the old one.
void Rooms::ChangeSide(Room& room, Seat& seat) {
  const auto move = [&](Seat& who, int loc) {
    who.loc = loc;
    ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", who.gid}, {"loc", loc}}));
  };
  if (room.IsOneSide()) return;
  // Here left and right are places, his old one and the robot's, not sides. The sides are the odd
  // and the even places: from place 3 the loop tries 2, 4, 6, and from place 4 it tries 1, 3, 5.
  const int left = seat.loc;
  for (int loc = left % 2 + 1; loc <= room.Places(); loc += 2)
    if (room.IsFree(loc)) return move(seat, loc);
  const auto robot = std::ranges::find_if(
      room.seats, [left](const Seat& other) { return other.gid < 0 && other.loc % 2 != left % 2; });
  if (robot == room.seats.end()) return;
  const int right = robot->loc;
  move(*robot, left);
  move(seat, right);
}

// Another kind of fight may have fewer seats, and robots pass no levels and know no players' maps.
void Rooms::SeatAnew(Room& room) {
  const auto isOut = [&room](const Seat& seat) {
    return seat.loc > room.Places() || (room.IsOneSide() && seat.loc % 2 == 0);
  };
  // One human without a place is enough to send all robots away, which makes room for him. So
  // whenever the last loop moves somebody, no robot is left in the seats.
  const bool noRobots = room.IsOneSide() || IsBuilt(room.style) ||
                        std::ranges::any_of(room.seats, [&](const Seat& seat) { return seat.gid > 0 && isOut(seat); });
  // The ids are collected first, since Leave erases from the seats that this loop walks through.
  std::vector<int> robots;
  for (const Seat& seat : room.seats)
    if (seat.gid < 0 && (noRobots || isOut(seat))) robots.push_back(seat.gid);
  for (const int robot : robots) Leave(room, robot);
  for (Seat& seat : room.seats)
    if (isOut(seat)) {
      seat.loc = room.FreeSeat();
      ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", seat.gid}, {"loc", seat.loc}}));
    }
}

// loaded has to be empty before the first report: HasLoaded starts its clock on an empty set, and
// ids from the last fight would count for this one. served is settled before StartText, which adds
// the server's address for a served fight only.
void Rooms::StartFight(Room& room) {
  Begun::For(game, room);
  room.fighting = true;
  room.running = false;
  room.loaded.clear();
  room.served = room.People() > 1;  // who is alone with robots fights on his own device
  if (room.served) game.host.fights->Begin(room);
  ToRoom(room, StartText(room));
}

// A royale room keeps its own text in start; without one, the text is made on the spot. It serves
// those who return, too, and then running turns the state to 2.
Json Rooms::StartText(const Room& room) const {
  constexpr int Runs = 2;
  Json text = room.start.IsNull() ? Text(room, CmdRoom::StartFight) : room.start;
  if (room.served) text.Set("serverIpPort", game.host.fights->Address());
  if (room.running) text.Set("state", Runs);
  return text;
}

// All begin together, half a minute after the first one at the latest.
void Rooms::HasLoaded(Room& room, int role) {
  constexpr double LongestWait = 30;
  if (!room.fighting || room.running) return;
  // Only the first report starts the clock, which keeps the number because the room may be gone by
  // then.
  if (room.loaded.empty())
    game.host.After(LongestWait, [this, number = room.number] {
      if (const auto late = rooms.find(number); late != rooms.end()) RunFight(late->second);
    });
  room.loaded.insert(role);
  if (std::ranges::all_of(room.seats, [&](const Seat& seat) { return seat.gid < 0 || room.loaded.contains(seat.gid); }))
    RunFight(room);
}

void Rooms::RunFight(Room& room) {
  constexpr int Runs = 18;
  // The last report and the clock both lead here. The exchange sets running and tells what it was,
  // so a second call stops and the push isn't repeated.
  if (!room.fighting || std::exchange(room.running, true)) return;
  ToRoom(room, Json::Of({{"tp", Runs}, {"state", 2}}));
}

// A squad finds another one after a while, unless its owner stops looking. Its members are the left side.
void Rooms::Match(Room& squad) {
  constexpr double ToFind = 3;
  squad.matching = !squad.matching;
  ToRoom(squad, Text(squad, 0));
  if (!squad.matching) return;
  game.host.After(ToFind, [this, number = squad.number] {
    const auto found = rooms.find(number);
    if (found == rooms.end() || !found->second.matching || found->second.fighting) return;
    Room& room = found->second;
    // Cleared before StartFight, as StateOf looks at matching first and would put 10 into the
    // start text.
    room.matching = false;
    room.fighting = true;
    while (!room.IsLevel() && room.FreeSeat()) AddRobot(room);
    for (Seat& seat : room.seats) seat.ready = true;
    StartFight(room);
  });
}

// What its owner chooses: all of it, or nothing when something can't be.
void Rooms::Set(Link& link, Room& room, const Json& request) {
  // Works on local variables until nothing can be refused any more, so a refusal leaves the room
  // as it was. What the request lacks stays, except that a new style brings its own map.
  constexpr size_t LongestName = 20;
  if (room.owner != link.player->id) return link.Refuse("您不是房主");
  const auto name = Written(request["roomName"], LongestName), password = Written(request["pw"], LongestName);
  if (!name || !password) return link.Refuse("名字长度不合适");
  const int style = request["model"].Int(room.style);
  const bool anew = style != room.style, isBuilt = IsBuilt(style);
  int map = anew ? FirstMap(style) : room.map;
  std::string built = !anew ? room.built : isBuilt ? SharedMap(game.host.state, style) : "";
  if (anew && !map && built.empty()) return link.Refuse("该模式暂未开放");
  if (room.People() > Room{.style = style, .kind = room.kind}.Most()) return link.Refuse("房间人数过多");
  // For players' maps the wanted number picks a text for built, and map stays. For other styles
  // the number itself goes into the room, once the row exists, belongs to the style and isn't
  // above the owner's level.
  if (const int wanted = request["map"].Int(map); isBuilt && wanted != map) {
    built = SharedMap(game.host.state, style, wanted);
    if (built.empty()) return link.Refuse("地图不存在");
  } else if (wanted != map) {
    const GameMap* const row = GameCache::Map.Find(wanted);
    if (!row || row->Type != style || row->Level > link.player->info["level"].Int()) return link.Refuse("地图不存在");
    map = wanted;
  }
  const std::string before = Text(room, CmdRoom::ChangeRoomInfo).Text();
  room.style = style, room.map = map, room.built = built;
  // Comes after room.style is set, which SeatAnew reads.
  if (anew) SeatAnew(room);
  if (request.Has("roomName")) room.name = *name;
  if (request.Has("pw")) room.password = *password, room.called = false;
  link.Done();
  // Clients send their choice for each new room, even when they have none.
  if (const Json now = Text(room, CmdRoom::ChangeRoomInfo); now.Text() != before) ToRoom(room, now);
}

void Rooms::Create(Link& link, const Json& request) {
  const int role = link.player->id;
  if (Room* const before = Of(role)) Leave(*before, role);
  const bool squad = request["rt"].Int() == Squads;
  const std::string name = link.player->info["name"].String();
  const Room& made = Make({.owner = role,
                           .kind = squad ? Squads : Custom,
                           .name = name + (squad ? "的小队" : "的房间"),
                           .seats = {{role, 1, true}}});
  link.Push(12, Text(made, CmdRoom::CreateGameRoom));
  link.Done();
}

// Clients ask for whoever keeps a full room waiting. Robots are patient.
void Rooms::SendAway(Link& link, Room& room, int target) {
  const auto late = std::ranges::find(room.seats, target, &Seat::gid);
  if (late == room.seats.end() || room.People() == 1) return link.Done();
  // Free sets this time for people who come out of a fight: until then they keep their seat in a
  // full room, unless they are ready again.
  const bool reads = !late->ready && late->reads > std::chrono::steady_clock::now();
  if (reads && !room.FreeSeat()) return link.Done();  // nobody asks by himself while there is room
  if (room.match == Room::Match::Found) return link.Refuse("比赛即将开始");  // strangers have come to fight
  // Others than the owner need a full room, and may then send away somebody who isn't ready, or
  // the owner himself, ready or not.
  if (room.owner != link.player->id && (room.FreeSeat() || (late->ready && target != room.owner)))
    return link.Refuse("您不是房主");
  // Leave tells only those who stay, so the one who goes hears it here.
  if (Link* const other = game.host.LinkOf(target))
    other->Push(12, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", target}}));
  link.Done();
  // Comes last, since it may erase the room and invalidates late.
  Leave(room, target);
}

// In a brawl he says where he wants to stand.
void Rooms::ChangePlace(Room& room, Seat& seat, int loc) {
  if (loc <= 0) return ChangeSide(room, seat);
  if (loc > room.Places() || !room.IsFree(loc)) return;
  seat.loc = loc;
  ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", seat.gid}, {"loc", loc}}));
}

// Three against three, then four against four: the owner can start whenever he likes.
void Rooms::AddRobots(Link& link, Room& room) {
  if (room.IsLevel() || IsBuilt(room.style)) return link.Refuse("该模式不能添加机器人");
  // The goal is set once, before the loop: with 4 seated it fills up to 6, and only another
  // request goes on to 8. Computed anew each round, it would run to 8 at once.
  for (const size_t most = room.seats.size() < 6 ? 6 : 8; room.FreeSeat() && room.seats.size() < most;) AddRobot(room);
  link.Done();
  ToRoom(room, Text(room, 0));
}

void Rooms::ReadyRobots(Room& room) {
  for (Seat& seat : room.seats)
    if (seat.gid < 0 && !seat.ready) {
      seat.ready = true;
      ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeRobotState}, {"gid", seat.gid}, {"ready", 1}}));
    }
}

// His client may still show a room of an earlier run.
void Rooms::HandleOutside(Link& link, int tp) {
  const int role = link.player->id;
  if (tp == CmdRoom::LeaveGameRoom) {  // he only looked on
    link.Done();
    return game.host.fights->Leave(role);
  }
  if (tp == CmdRoom::AddRobot || tp == CmdRoom::StartFight)
    link.Push(12, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", role}}));
  if (tp == CmdRoom::RejoinFight) return link.Refuse("战斗已经结束");
  constexpr int Unanswered[] = {CmdRoom::ReadyBeginGame, CmdRoom::StartFight, CmdRoom::ChangeCamp};
  if (std::ranges::count(Unanswered, tp) == 0) link.Refuse("您不在房间中");
}

void Rooms::Handle(Link& link, const Json& request) {
  const int role = link.player->id, tp = request["tp"].Int();
  if (tp == CmdRoom::SearchGameRoom) return List(link, request);
  if (tp == CmdRoom::CreateGameRoom) return Create(link, request);
  if (tp == CmdRoom::JoinGameRoom || tp == CmdRoom::FastjoinGameRoom)
    return Enter(link, request, tp == CmdRoom::FastjoinGameRoom);
  Room* const room = Of(role);
  if (!room) return HandleOutside(link, tp);
  constexpr int NotNow[] = {CmdRoom::KickGameRoom,    CmdRoom::ReadyBeginGame, CmdRoom::StartFight,
                            CmdRoom::ChangeRoomInfo,  CmdRoom::ChangeCamp,     CmdRoom::AddRobot,
                            CmdRoom::ChangeRobotState};  // nobody changes a running fight
  // NotNow has StartFight as well, so this test comes first, or the asker would get a plain Done
  // without the reason.
  if (room->fighting && tp == CmdRoom::StartFight) return link.Refuse("此房间已经开始战斗，请耐心等待！");
  if (room->fighting && std::ranges::count(NotNow, tp)) return link.Done();
  // Of has found the room by this very seat, so the search can't fail. The reference is good only
  // until seats are added or erased.
  Seat& self = *std::ranges::find(room->seats, role, &Seat::gid);
  switch (tp) {
    case CmdRoom::LeaveGameRoom:
      link.Done();
      return Leave(*room, role);
    case CmdRoom::KickGameRoom:
      return SendAway(link, *room, request["koid"].Int());
    case CmdRoom::ReadyBeginGame:
      self.ready = request["ready"].Int() == 1;
      return ToRoom(*room,
                    Json::Of({{"tp", CmdRoom::ReadyBeginGame}, {"gid", role}, {"ready", request["ready"].Int()}}));
    case CmdRoom::StartFight:
      // Anybody but the owner gets no answer. For a squad the same request starts the search and
      // calls it off; other rooms begin at once.
      if (room->owner != role) return;
      return room->kind == Squads ? Match(*room) : StartFight(*room);
    case CmdRoom::ChangeRoomInfo:
      return Set(link, *room, request);
    case CmdRoom::ChangeCamp:
      return ChangePlace(*room, self, request["loc"].Int());
    case CmdRoom::LoadCompleted:
      if (!room->fighting) return link.Refuse("战斗已经结束");
      link.Done();
      return HasLoaded(*room, role);
    case CmdRoom::ChangeRobotController:
      link.Done();
      return game.host.fights->SetAway(role, request["ps"].Bool());
    case CmdRoom::RejoinFight:
      // Who was on the island when a fight on his own device began may not have heard of it.
      if (!Expects(role) && room->style != RoyaleStyle) return link.Refuse("战斗已经结束");
      link.Done();
      return room->gathers ? ShowIsland(game, *room, role, true) : link.Push(12, StartText(*room));
    case CmdRoom::AddRobot:
      return AddRobots(link, *room);
    case CmdRoom::ChangeRobotState:
      link.Done();
      return ReadyRobots(*room);
    default:
      link.Done();
  }
}

}  // namespace host
