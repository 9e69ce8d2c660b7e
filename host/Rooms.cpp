#include "host/Rooms.h"

#include "core/GameCache.h"
#include "data/CmdRoom.h"
#include "data/MapRows.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Maps.h"
#include "host/Modes.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Royale.h"
#include "host/ServedFight.h"
#include "host/Settlement.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int BrawlForTime = 3, BrawlForKills = 4, Levels = 1104, BuiltTurf = 1017, BuiltLevels = 1018;
constexpr int Custom = 1, Squads = 5;  // kinds of rooms that lists show
constexpr int RobotIds = -999999;      // and upwards

bool IsBrawl(int style) { return style == BrawlForTime || style == BrawlForKills; }
bool IsLevel(const Room& room) { return room.style == Levels || room.style == BuiltLevels; }

// Nobody stands on the other side: levels are passed together, and a squad's opponents come with its fight.
bool IsOneSide(const Room& room) { return IsLevel(room) || (room.kind == Squads && !room.fighting); }

// Who is alone with robots fights on his own device, and neighbours' fights are only told of.
bool CanBeWatched(const Room& room) { return room.fighting && room.served && room.password.empty(); }

auto People(const Room& room) {
  return std::ranges::count_if(room.seats, [](const Seat& seat) { return seat.gid > 0; });
}

bool IsFree(const Room& room, int loc) {
  return std::ranges::none_of(room.seats, [loc](const Seat& seat) { return seat.loc == loc; });
}

const Answer rooms(11, [](Game& game, Link& link, const Json& request) { game.rooms.Handle(link, request); }),
    results(14, [](Game& game, Link& link, const Json& request) { game.rooms.Result(link, request); }),
    watch("LookGameRoom",
          [](Game& game, Link& link, const Json& request) { game.rooms.Watch(link, request["grid"].Int()); });

FightReport ReportOf(const Player& player, const Begun& fight, bool won) {
  FightReport report{.style = fight.style, .map = fight.map, .won = won, .people = fight.people};
  for (const auto& [id, held] : player.items)
    if (held.wear && id / 10000 == 1) report.weapon = id;
  return report;
}

// 0: there is none, so that nobody can fight like that.
int FirstMap(int style) {
  const auto map = std::ranges::find_if(GameCache::Map,
                                        [style](const GameMap& row) { return row.Type == style && row.MapSID == 1; });
  return map == GameCache::Map.end() ? 0 : map->ID;
}

}  // namespace

Seat* Room::SeatOf(int gid) {
  const auto seat = std::ranges::find(seats, gid, &Seat::gid);
  return seat == seats.end() ? nullptr : &*seat;
}

int Rooms::Seats(const Room& room) { return IsBrawl(room.style) ? 6 : 8; }

int Rooms::Most(const Room& room) { return IsOneSide(room) ? Seats(room) / 2 : Seats(room); }

int Rooms::FreeSeat(const Room& room) {
  int left = 0;
  for (const Seat& seat : room.seats) left += seat.loc % 2;
  const int right = static_cast<int>(room.seats.size()) - left;
  const int first = left <= right || IsOneSide(room) ? 1 : 2;
  for (const int side : {first, IsOneSide(room) ? first : 3 - first})
    for (int loc = side; loc <= Seats(room); loc += 2)
      if (IsFree(room, loc)) return loc;
  return 0;
}

Room* Rooms::Of(int role) {
  for (auto& [number, room] : rooms)
    if (std::ranges::any_of(room.seats, [role](const Seat& seat) { return seat.gid == role; })) return &room;
  return nullptr;
}

Room& Rooms::Make(Room room) {
  room.number = next;
  return rooms[next++] = std::move(room);
}

Json Rooms::SeatText(const Seat& seat, int robotsLevel) const {
  Person person = PersonOf(game, seat.gid).value_or(Person());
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
  constexpr int Weapon = 101;
  std::string text = Format("{},{}", Weapon, weapon);
  for (const std::string_view worn : Split(equips, ";"))
    if (!worn.empty() && ToInt(Split(worn, ",")[0]) != Weapon) text += ";" + std::string(worn);
  return text;
}

Json Rooms::Text(const Room& room, int tp) const {
  constexpr int OneWeaponForAll = 8;
  const std::optional<Person> owner = PersonOf(game, room.owner);
  Json users = Json::List({});
  for (const Seat& seat : room.seats) {
    Json user = SeatText(seat, owner ? owner->level : 1);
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
                        {"state", room.matching   ? 10
                                  : room.running  ? 2
                                  : room.fighting ? 1
                                                  : 0},
                        {"model", room.style},
                        {"map", room.map},
                        {"ugcMapName", room.built},
                        {"ownerId", room.owner},
                        {"colors", Format("0,1,{}", room.number % 10)},
                        {"users", users}});
  if (tp) text.Set("tp", tp);
  return text;
}

void Rooms::ToRoom(const Room& room, const Json& push) {
  for (const Seat& seat : room.seats)
    if (Link* const link = game.host.LinkOf(seat.gid)) link->Push(12, push);
}

void Rooms::Refresh(int role) {
  if (const Room* const room = Of(role)) ToRoom(*room, Text(*room, 0));
}

void Rooms::Leave(Room& room, int role) {
  game.host.fights->Leave(role);
  // Who gives a fight up isn't paid for it.
  if (Player* const player = room.fighting ? game.host.state.ById(role) : nullptr) Begun::Forget(*player);
  std::erase_if(room.seats, [role](const Seat& seat) { return seat.gid == role; });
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
  if (const int loc = FreeSeat(room)) room.seats.push_back({RobotIds + room.robots++, loc, false});
}

// To a free seat, or a robot's, which takes the old one.
void Rooms::ChangeSide(Room& room, Seat& seat) {
  const auto move = [&](Seat& who, int loc) {
    who.loc = loc;
    ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", who.gid}, {"loc", loc}}));
  };
  if (IsOneSide(room)) return;
  const int left = seat.loc;
  for (int loc = left % 2 + 1; loc <= Seats(room); loc += 2)
    if (IsFree(room, loc)) return move(seat, loc);
  const auto robot = std::ranges::find_if(
      room.seats, [left](const Seat& other) { return other.gid < 0 && other.loc % 2 != left % 2; });
  if (robot == room.seats.end()) return;
  const int right = robot->loc;
  move(*robot, left);
  move(seat, right);
}

// Another kind of fight may have fewer seats, and robots pass no levels.
void Rooms::SeatAnew(Room& room) {
  const auto isOut = [&room](const Seat& seat) {
    return seat.loc > Seats(room) || (IsOneSide(room) && seat.loc % 2 == 0);
  };
  const bool noRobots =
      IsOneSide(room) || std::ranges::any_of(room.seats, [&](const Seat& seat) { return seat.gid > 0 && isOut(seat); });
  std::vector<int> robots;
  for (const Seat& seat : room.seats)
    if (seat.gid < 0 && (noRobots || isOut(seat))) robots.push_back(seat.gid);
  for (const int robot : robots) Leave(room, robot);
  for (Seat& seat : room.seats)
    if (isOut(seat)) {
      seat.loc = FreeSeat(room);
      ToRoom(room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", seat.gid}, {"loc", seat.loc}}));
    }
}

void Rooms::StartFight(Room& room) {
  Begun::For(game, room);
  room.fighting = true;
  room.running = false;
  room.loaded.clear();
  room.served = People(room) > 1;  // who is alone with robots fights on his own device
  if (room.served) game.host.fights->Begin(room);
  ToRoom(room, StartText(room));
}

Json Rooms::StartText(const Room& room) const {
  constexpr int Runs = 2;
  Json text = room.start.IsNull() ? Text(room, CmdRoom::StartFight) : room.start;
  if (room.served) text.Set("serverIpPort", game.host.fights->Address());
  if (room.running) text.Set("state", Runs);
  return text;
}

void Rooms::Watch(Link& link, int number) {
  const int role = link.player->id;
  const auto room = rooms.find(number);
  if (room == rooms.end() || !CanBeWatched(room->second)) return link.Refuse("此房间不能观战");
  if (Room* const own = Of(role)) Leave(*own, role);
  if (!game.host.fights->Watch(role, number)) return link.Refuse("此房间不能观战");
  link.Done();
  link.player->lastResult = number;
  link.player->settlement = {};
  Json start = StartText(room->second);
  start.Set("watch", 1);
  link.Push(12, start);
}

// All begin together, half a minute after the first one at the latest.
void Rooms::HasLoaded(Room& room, int role) {
  constexpr double LongestWait = 30;
  if (!room.fighting || room.running) return;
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
  if (!room.fighting || std::exchange(room.running, true)) return;
  ToRoom(room, Json::Of({{"tp", Runs}, {"state", 2}}));
}

// Neighbours fight in rooms of their own: nobody can enter, but it is good to know that others play.
void Rooms::List(Link& link, const Json& request) const {
  constexpr int Fights = 2, FightSeconds = 180;
  const bool squads = request["rt"].Int() == Squads;
  const std::string search = request["sc"].String();
  Json list = Json::List({});
  const auto add = [&](int number, const std::string& name, int people, int most, const Room& room, int state,
                       int time) {
    if (!Contains(name + std::to_string(number), search)) return;
    list.Add(Json::Of({{"roomNum", number},
                       {"grid", number},
                       {"num", people},
                       {"maxnum", most},
                       {"map", room.map},
                       {"rnm", name},
                       {"lgm", name},
                       {"isPw", room.password.empty() ? "" : "1"},
                       {"rst", state},
                       {"rmd", room.style},
                       {"time", time},
                       {"watch", CanBeWatched(room) ? 1 : 0}}));
  };
  for (const auto& [number, open] : rooms)
    if (open.kind == (squads ? Squads : Custom))
      add(number, open.name, static_cast<int>(open.seats.size()), Seats(open), open, open.fighting ? Fights : 0, 0);
  const int64_t now = Now() / 1000;
  for (int i = 0; i < 3; ++i) {
    const int64_t since = now + 70 * i, fight = since / FightSeconds;
    const Person& person = Neighbours()[static_cast<size_t>((fight * 3 + i) % 24)];
    Room theirs;
    if (i == 2 && !squads) theirs.style = BrawlForTime, theirs.map = FirstMap(BrawlForTime);
    add(9000 + static_cast<int>((fight * 3 + i) % 900), person.name + (squads ? "的小队" : "的房间"), Seats(theirs),
        Seats(theirs), theirs, Fights, FightSeconds - static_cast<int>(since % FightSeconds));
  }
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
}

// Number 0 means any room: when there is none, he gets one of his own.
void Rooms::Enter(Link& link, const Json& request, bool any) {
  const int role = link.player->id, wanted = any ? 0 : request["grid"].Int();
  const int kind = request["rt"].Int() == Squads ? Squads : Custom;
  Room* const before = Of(role);
  const auto isOpen = [&](const Room& room) {
    return room.kind == kind && !room.fighting && room.password.empty() && &room != before &&
           (FreeSeat(room) || People(room) < static_cast<int>(room.seats.size()));
  };
  const auto found = std::ranges::find_if(rooms, [&](const auto& entry) {
    return wanted ? entry.first == wanted && entry.second.kind == kind : isOpen(entry.second);
  });
  if (found == rooms.end())
    return wanted ? link.Refuse("房间不存在") : Handle(link, Json::Of({{"tp", CmdRoom::CreateGameRoom}, {"rt", kind}}));
  Room& target = found->second;
  if (target.fighting) return link.Refuse("此房间已经开始战斗，请耐心等待！");
  if (!target.password.empty() && !target.called && target.password != request["pw"].String() &&
      !game.teams.IsInvited(role, target.number))
    return link.Refuse("密码错误");
  if (before == &target) {  // his client doesn't know
    link.Push(12, Text(target, CmdRoom::JoinGameRoom));
    return link.Done();
  }
  // Robots make room for people.
  const auto robot = std::ranges::find_if(target.seats, [](const Seat& seat) { return seat.gid < 0; });
  if (!FreeSeat(target) && robot != target.seats.end()) Leave(target, robot->gid);
  const int loc = FreeSeat(target);
  if (!loc) return link.Refuse("房间已满");
  if (before) Leave(*before, role);
  target.seats.push_back({role, loc, false});
  ToRoom(target, Text(target, CmdRoom::JoinGameRoom));
  link.Done();
}

void Rooms::TakeSeat(int number, int neighbour) {
  const auto found = rooms.find(number);
  if (found == rooms.end() || found->second.fighting || Of(neighbour)) return;
  Room& room = found->second;
  const auto robot =
      std::ranges::find_if(room.seats, [](const Seat& seat) { return seat.gid < 0 && !IsSeatOfNeighbour(seat.gid); });
  if (!FreeSeat(room) && robot != room.seats.end()) Leave(room, robot->gid);
  const int loc = FreeSeat(room);
  if (!loc) return;
  room.seats.push_back({neighbour, loc, true});
  ToRoom(room, Text(room, 0));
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
    room.matching = false;
    room.fighting = true;
    while (!IsLevel(room) && FreeSeat(room)) AddRobot(room);
    for (Seat& seat : room.seats) seat.ready = true;
    StartFight(room);
  });
}

// What its owner chooses: all of it, or nothing when something can't be.
void Rooms::Set(Link& link, Room& room, const Json& request) {
  constexpr size_t LongestName = 20;
  if (room.owner != link.player->id) return link.Refuse("您不是房主");
  const auto name = Written(request["roomName"], LongestName), password = Written(request["pw"], LongestName);
  if (!name || !password) return link.Refuse("名字长度不合适");
  const int style = request["model"].Int(room.style);
  const bool anew = style != room.style, isBuilt = style == BuiltTurf || style == BuiltLevels;
  int map = anew ? FirstMap(style) : room.map;
  std::string built = !anew ? room.built : isBuilt ? SharedMap(game.host.state, style) : "";
  if (anew && !map && built.empty()) return link.Refuse("该模式暂未开放");
  if (People(room) > Most({.style = style, .kind = room.kind})) return link.Refuse("房间人数过多");
  if (const std::string wanted = request["ugcMapName"].String(); !wanted.empty()) {
    built = SharedMap(game.host.state, style, wanted);
    if (built.empty()) return link.Refuse("地图不存在");
  }
  if (const int wanted = request["map"].Int(map); wanted != map) {
    const GameMap* const row = GameCache::Map.Find(wanted);
    if (!row || row->Type != style || row->Level > link.player->info["level"].Int()) return link.Refuse("地图不存在");
    map = wanted;
  }
  room.style = style, room.map = map, room.built = built;
  if (anew) SeatAnew(room);
  if (request.Has("roomName")) room.name = *name;
  if (request.Has("pw")) room.password = *password, room.called = false;
  link.Done();
  ToRoom(room, Text(room, CmdRoom::ChangeRoomInfo));
}

void Rooms::Handle(Link& link, const Json& request) {
  const int role = link.player->id, tp = request["tp"].Int();
  Room* room = Of(role);
  if (tp == CmdRoom::SearchGameRoom) return List(link, request);
  if (tp == CmdRoom::CreateGameRoom) {
    if (room) Leave(*room, role);
    const bool squad = request["rt"].Int() == Squads;
    const std::string name = link.player->info["name"].String();
    const Room& made = Make({.owner = role,
                             .kind = squad ? Squads : Custom,
                             .name = name + (squad ? "的小队" : "的房间"),
                             .seats = {{role, 1, true}}});
    link.Push(12, Text(made, CmdRoom::CreateGameRoom));
    return link.Done();
  }
  if (tp == CmdRoom::JoinGameRoom || tp == CmdRoom::FastjoinGameRoom)
    return Enter(link, request, tp == CmdRoom::FastjoinGameRoom);
  if (!room) {
    if (tp == CmdRoom::LeaveGameRoom) {  // he only looked on
      link.Done();
      return game.host.fights->Leave(role);
    }
    // His client may still show a room of an earlier run.
    if (tp == CmdRoom::AddRobot || tp == CmdRoom::StartFight)
      link.Push(12, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", role}}));
    return tp == CmdRoom::ReadyBeginGame || tp == CmdRoom::StartFight || tp == CmdRoom::ChangeCamp
               ? void()
               : link.Refuse("您不在房间中");
  }
  constexpr int NotNow[] = {CmdRoom::KickGameRoom,    CmdRoom::ReadyBeginGame, CmdRoom::StartFight,
                            CmdRoom::ChangeRoomInfo,  CmdRoom::ChangeCamp,     CmdRoom::AddRobot,
                            CmdRoom::ChangeRobotState};  // nobody changes a running fight
  if (room->fighting && std::ranges::count(NotNow, tp)) return link.Done();
  const auto self = std::ranges::find(room->seats, role, &Seat::gid);
  switch (tp) {
    case CmdRoom::LeaveGameRoom:
      link.Done();
      return Leave(*room, role);
    case CmdRoom::KickGameRoom: {
      const int target = request["koid"].Int();
      const auto late = std::ranges::find(room->seats, target, &Seat::gid);
      // Clients ask for whoever keeps a full room waiting. Robots are patient.
      if (late == room->seats.end() || People(*room) == 1) return link.Done();
      if (room->owner != role && (FreeSeat(*room) || (late->ready && target != room->owner)))
        return link.Refuse("您不是房主");
      if (Link* const other = game.host.LinkOf(target))
        other->Push(12, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", target}}));
      link.Done();
      return Leave(*room, target);
    }
    case CmdRoom::ReadyBeginGame:
      self->ready = request["ready"].Int() == 1;
      return ToRoom(*room,
                    Json::Of({{"tp", CmdRoom::ReadyBeginGame}, {"gid", role}, {"ready", request["ready"].Int()}}));
    case CmdRoom::StartFight:
      if (room->owner != role) return;
      return room->kind == Squads ? Match(*room) : StartFight(*room);
    case CmdRoom::ChangeRoomInfo:
      return Set(link, *room, request);
    case CmdRoom::ChangeCamp:
      // In a brawl he says where he wants to stand.
      if (const int loc = request["loc"].Int(); loc > 0) {
        if (loc > Seats(*room) || !IsFree(*room, loc)) return;
        self->loc = loc;
        return ToRoom(*room, Json::Of({{"tp", CmdRoom::ChangeCamp}, {"gid", role}, {"loc", loc}}));
      }
      return ChangeSide(*room, *self);
    case CmdRoom::LoadCompleted:
      if (!room->fighting) return link.Refuse("战斗已经结束");
      link.Done();
      return HasLoaded(*room, role);
    case CmdRoom::ChangeRobotController:
      link.Done();
      return game.host.fights->SetAway(role, request["ps"].Bool());
    case CmdRoom::RejoinFight:
      if (!game.host.fights->Expects(role)) return link.Refuse("战斗已经结束");
      link.Done();
      return link.Push(12, StartText(*room));
    case CmdRoom::AddRobot:
      if (room->style == Levels || room->style == BuiltLevels) return link.Refuse("该模式不能添加机器人");
      // Three against three, then four against four: the owner can start whenever he likes.
      for (const size_t most = room->seats.size() < 6 ? 6 : 8; FreeSeat(*room) && room->seats.size() < most;)
        AddRobot(*room);
      link.Done();
      return ToRoom(*room, Text(*room, 0));
    case CmdRoom::ChangeRobotState:
      link.Done();
      for (Seat& seat : room->seats)
        if (seat.gid < 0 && !seat.ready) {
          seat.ready = true;
          ToRoom(*room, Json::Of({{"tp", CmdRoom::ChangeRobotState}, {"gid", seat.gid}, {"ready", 1}}));
        }
      return;
    default:
      link.Done();
  }
}

// What somebody's own client tells during a fight, for his achievements.
static void CountOnTheWay(Game& game, Player& player, const Json& request) {
  constexpr int Drowned = 2, Slid = 3, RunOver = 4, BroughtCoins = 5;
  Purse purse(game, player);
  switch (request["tp"].Int()) {
    case Drowned:
      purse.Count("dieWater");
      break;
    case Slid:
      purse.Count("slide");
      break;
    case RunOver:
      purse.Count("modelCarDie", std::to_string(request["model"].Int()));
      break;
    case BroughtCoins: {
      constexpr int MostCoins = 100, ShortestLevel = 10;  // seconds
      const int64_t now = Now() / 1000;
      if (now - player.more["coinsAt"].Long() < ShortestLevel) return;
      player.more.Set("coinsAt", now);
      purse.Give(1, std::clamp(ToInt(request["cnt1"].String()), 0, MostCoins));
      break;
    }
    default:
      return;
  }
  purse.Keep();
}

// Whether somebody is paid for the fight that his client tells of: the one that he began. Those that the fight server
// runs end by themselves, unless these servers started anew meanwhile.
bool Rooms::Pays(const Player& player, const Begun& begun, int fight) {
  if (begun.IsFirst() && fight < 0) return begun.HasLasted(game);
  if (begun.room == 0 || begun.room != fight || !begun.HasLasted(game)) return false;
  const Room* const room = Of(player.id);
  return player.hasBegun ? room && room->number == fight && room->fighting && !room->served : true;
}

void Rooms::Result(Link& link, const Json& request) {
  static constexpr int Fight = 1;
  Player& player = *link.player;
  const int fight = request["grid"].Int();
  if (request["tp"].Int() != Fight) {
    CountOnTheWay(game, player, request);
    return link.Done();
  }
  const std::optional<Rule>& rule = link.rule;
  const int left = ToInt(request["cnt1"].String()), right = ToInt(request["cnt2"].String());
  // The report is id, kills, score, deaths, won, 1, rank, rank on the own side and nine streaks; the settlement tells
  // id, kills, deaths, score.
  const std::string info = request["info"].String();
  const std::vector<std::string_view> told = Split(info, ",");
  const std::string figures = told.size() < 4 ? "" : Format("{},{},{},{}", told[0], told[1], told[3], told[2]);
  const Begun begun = Begun::Of(player);
  if (!Pays(player, begun, fight)) {
    link.Done();
    if (rule && rule->Is("no-push")) return;
    // He still waits: his link was lost when he was told.
    if (player.lastResult == fight && !player.settlement.IsNull()) return link.Push(12, player.settlement);
    // What a client plays alone, such as an own map, has a result and brings nothing.
    if (fight < 0) link.Push(12, ResultText(left > right, left, right, figures));
    return;
  }
  constexpr int Most = 200;  // in one fight, of anything
  const auto number = [&](size_t at) { return at < told.size() ? std::clamp(ToInt(told[at]), 0, Most) : 0; };
  // In a brawl, only its clients know who has won.
  const bool won = IsBrawl(begun.style) ? number(4) : begun.onTheLeft ? left > right : right > left;
  FightReport report = ReportOf(player, begun, won);
  report.kills = number(1), report.deaths = number(3);
  report.rank = number(6), report.sideRank = number(7);
  report.best = request["mvpid"].Int() == player.id;
  for (size_t i = 8; i < told.size(); ++i)
    report.streaks += Format("{}{}", std::string_view(i > 8 ? "_" : ""), number(i));
  std::vector<double> when{rule && rule->Is("push-late") ? rule->Number() : 0.2};
  if (rule && rule->Is("no-push")) when.clear();
  if (rule && rule->Is("push-twice")) when.push_back(0.4);
  const Purse::Pushes pushes = Settle(game, player, report, left, right, figures);
  for (const double seconds : when)
    game.host.After(seconds, [this, id = player.id, pushes] {
      for (const auto& [command, push] : pushes) game.Push(id, command, push);
    });
  player.lastResult = fight;
  link.Done();
  if (const Room* const room = Of(player.id); room && room->number == fight) Free(fight);
}

void Rooms::FightIsOver(const ServedFight& fight) {
  // Nobody came; or each gets his own settlement when he is out.
  if (!fight.HasBegun() || fight.style == RoyaleStyle) return Free(fight.number);
  const int left = fight.Score(1), right = fight.Score(0);
  // Who looks on sees it from the owner's side.
  if (const auto room = rooms.find(fight.number); room != rooms.end()) {
    const Json result = ResultText(fight.HasWon(room->second.owner), left, right, fight.Results());
    for (const int role : fight.Spectators()) {
      if (Player* const player = game.host.state.ById(role)) player->settlement = result;
      game.Push(role, 12, result);
    }
  }
  for (const int role : fight.People()) {
    Player* const player = game.host.state.ById(role);
    const Room* const room = Of(role);
    if (!player || !room || room->number != fight.number) continue;  // left before
    try {
      const std::string figures = fight.Results();
      FightReport report = ReportOf(*player, Begun::Of(*player), fight.HasWon(role));
      for (const std::string_view entry : Split(figures, ";"))
        if (const auto told = Split(entry, ","); told.size() == 4 && ToInt(told[0]) == role)
          report.kills = ToInt(told[1]), report.deaths = ToInt(told[2]);
      const Purse::Pushes pushes = Settle(game, *player, report, left, right, figures);
      player->lastResult = fight.number;
      for (const auto& [command, push] : pushes) game.Push(role, command, push);
    } catch (const std::exception& fault) {
      LogError("the fight {} isn't paid to {}: {}", fight.number, role, std::string_view(fault.what()));
    }
  }
  Free(fight.number);
}

void Rooms::Free(int number) {
  const auto room = rooms.find(number);
  if (room == rooms.end()) return;
  if (room->second.kind != Custom && room->second.kind != Squads) return void(rooms.erase(room));
  room->second.fighting = room->second.running = false;
  if (room->second.kind == Squads) SeatAnew(room->second);  // its opponents go home
}

}  // namespace host
