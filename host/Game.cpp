#include "host/Game.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/FightServer.h"

namespace {

constexpr int BrawlForTime = 3, BrawlForKills = 4;
constexpr int RobotIds = -999999;  // and upwards
constexpr const char* RobotNames[] = {"小章", "泡泡", "阿墨", "蓝鲸", "海星", "跳跳", "珊瑚", "小虾"};
// Hat, top and shoes: a boy's, a girl's ...
constexpr int RobotClothes[][3] = {{20002, 30008, 40003}, {20007, 30010, 40010}, {20011, 30009, 40005},
                                   {20008, 30006, 40004}, {20014, 30003, 40002}, {20009, 30011, 40006},
                                   {20006, 30002, 40008}, {20013, 30005, 40007}};
constexpr const char* RandomNames[] = {"小墨鱼", "彩虹鱼", "泡泡龙", "海风", "蓝莓", "浪花", "橙子", "柠檬"};

int Seats(const Room& room) { return room.style == BrawlForTime || room.style == BrawlForKills ? 6 : 8; }

auto People(const Room& room) {
  return std::ranges::count_if(room.seats, [](const Seat& seat) { return seat.gid > 0; });
}

std::string Profile(const Json& info) {
  return Format("{};{};{};{};{};{}", info["name"].String(), info["sex"].Int(), info["color"].Int(),
                info["eyeColor"].Int(), info["level"].Int(), info["step"].Int());
}

std::string ItemText(int id, const Holding& held) {
  return Format("{},{},{},{},{}", id, held.num, held.wear, held.since, held.expiry);
}

bool IsFree(const Room& room, int loc) {
  return std::ranges::none_of(room.seats, [loc](const Seat& seat) { return seat.loc == loc; });
}

// The first free seat of the smaller side; 0 when the room is full.
int FreeSeat(const Room& room) {
  int left = 0;
  for (const Seat& seat : room.seats) left += seat.loc % 2;
  const int right = static_cast<int>(room.seats.size()) - left;
  for (const int side : {left <= right ? 1 : 2, left <= right ? 2 : 1})
    for (int loc = side; loc <= Seats(room); loc += 2)
      if (IsFree(room, loc)) return loc;
  return 0;
}

}  // namespace

void Game::Handle(Link& link, int command, const Json& request) {
  constexpr int FirstLogin = 1, Relogin = 2, Clock = 800;
  if (command == Clock) return Ping(link);
  if (!link.player) return link.Refuse("请重新登录");
  switch (command) {
    case FirstLogin:
      return Login(link, request);
    case Relogin:
      return LoginAgain(link);
    case 4:
      return Items(link, request);
    case 11:
      return Rooms(link, request);
    case 13:
      return User(link, request);
    case 14:
      return Result(link, request);
    case 17:
      return Mail(link, request);
    case 29:
      return Teams(link, request);
    case 53:
      return Friends(link, request);
    case 8:
    case 65:
      return;  // nobody waits
    case 23:
      if (request["tp"].Int() == 11) return;
      return link.Done();
    default:
      link.Reply(Json::Of({{"succ", 0}}));
  }
}

void Game::Ping(Link& link) {
  if (link.player) link.Push(800, Json::Of({{"h", Now()}}));
}

void Game::KeepOnly(const Link& link) {
  for (const auto& other : std::set(host.links))
    if (other.get() != &link && other->player == link.player) other->Close();
}

void Game::Login(Link& link, const Json& request) {
  KeepOnly(link);
  Player& player = *link.player;
  if (request.Has("sex") || player.info["sex"].Int() == 0) {
    player.info.Set("sex", request["sex"].Int(1));
    player.info.Set("color", request["cc"].Int(1));
    player.info.Set("eyeColor", request["ec"].Int());
    host.state.Save(player);
  }
  link.Reply(Json::Of({{"succ", 1},
                       {"uid", player.id},
                       {"roleId", player.id},
                       {"createtime", 1700000000},
                       {"servertime", Now()},
                       {"info", player.info},
                       {"social", player.social},
                       {"config", player.config},
                       {"dayweapon", "10101"},
                       {"joinRoom", host.fights->Expects(player.id)}}));
  PushState(link);
}

void Game::LoginAgain(Link& link) {
  KeepOnly(link);
  if (link.rule && link.rule->Is("rid")) Kick(link.player->id);
  const Room* const room = RoomOf(link.player->id);
  link.Done();
  link.Push(3, link.player->info);
  link.Push(5, link.player->social);
  PushState(link);
  if (room) link.Push(12, RoomText(*room, 0));
}

// All belongings at once.
void Game::PushState(Link& link) {
  std::string items;
  for (const auto& [id, held] : link.player->items) items += (items.empty() ? "" : "#") + ItemText(id, held);
  link.Push(6, Json::Of({{"items", items}}));
}

void Game::Friends(Link& link, const Json& request) {
  constexpr int List = 4;
  if (request["tp"].Int() != List) return link.Reply(Json::Of({{"succ", 0}}));
  link.Reply(Json::Of({{"succ", 1}, {"list", Json::List({})}}));
}

void Game::Mail(Link& link, const Json&) {
  link.Done();
  link.Push(18, Json::Of({{"mail", Json::List({})}}));
}

void Game::User(Link& link, const Json& request) {
  enum { Rename = 1, RandomName = 2, Guide = 3, Profile4 = 4, Function = 5, TipUsed = 6 };
  Player& player = *link.player;
  const auto addTo = [&](const char* list, const std::string& id) {
    const std::string old = player.info[list].String();
    if (!Contains("," + old + ",", "," + id + ",")) player.info.Set(list, old.empty() ? id : old + "," + id);
    host.state.Save(player);
  };
  switch (request["tp"].Int()) {
    case Rename: {
      const std::string name(Trim(request["nm"].String()));
      if (name.empty() || CharacterCount(name) > 12) return link.Refuse("名字长度不合适");
      if (host.state.NameTaken(name)) return link.Refuse("名字已被使用");
      player.info.Set("name", name);
      host.state.Save(player);
      link.Done();
      return link.Push(3, Json::Of({{"name", name}}));
    }
    case RandomName: {
      const size_t pick = static_cast<size_t>(Now()) % std::size(RandomNames);
      return link.Reply(Json::Of({{"succ", 1}, {"nm", Format("{}{}", RandomNames[pick], Now() % 1000)}}));
    }
    case Guide:
      addTo("guide", request["guide"].String());
      return link.Done();
    case Function:
      addTo("func", request["func"].String());
      return link.Done();
    case Profile4: {
      const Player* const other = host.state.ById(request["id"].Int());
      if (!other) return link.Refuse("查无此人");
      return link.Reply(Json::Of({{"succ", 1}, {"info", Profile(other->info)}, {"equip", other->info["Equipids"]}}));
    }
    default:
      link.Done();
  }
}

// Wears an item in place of the one of its kind. Kinds follow from the ids: 1xxxx weapons, 2xxxx hats ...
void Game::Items(Link& link, const Json& request) {
  constexpr int Wear = 2, FirstKind = 100;
  Player& player = *link.player;
  const int id = request["itemId"].Int();
  if (request["tp"].Int() != Wear || !player.items.contains(id)) return link.Refuse("没有这个物品");
  const int kind = id / 10000;
  std::string changed, equips;
  for (auto& [other, held] : player.items)
    if (other / 10000 == kind && held.wear != (other == id)) {
      held.wear = other == id;
      changed += (changed.empty() ? "" : "#") + ItemText(other, held);
    }
  for (const auto& [other, held] : player.items)
    if (held.wear) equips += Format("{}{},{}", equips.empty() ? "" : ";", FirstKind + other / 10000, other);
  player.info.Set("Equipids", equips);
  host.state.Save(player);
  link.Done();
  link.Push(6, Json::Of({{"items", changed}}));
  link.Push(3, Json::Of({{"equipids", equips}}));
  if (const Room* const room = RoomOf(player.id)) ToRoom(*room, RoomText(*room, 0));
}

// Rooms

Room* Game::RoomOf(int role) {
  for (auto& [number, room] : rooms)
    if (std::ranges::any_of(room.seats, [role](const Seat& seat) { return seat.gid == role; })) return &room;
  return nullptr;
}

Json Game::SeatText(const Seat& seat) const {
  const Player* const player = host.state.ById(seat.gid);
  const int number = seat.gid - RobotIds;
  const std::string robot = Format("{};{};{};{};1;0", RobotNames[static_cast<size_t>(number) % std::size(RobotNames)],
                                   1 + number % 2, number % 4, number % 3);
  const auto& [hat, top, shoes] = RobotClothes[static_cast<size_t>(number) % std::size(RobotClothes)];
  return Json::Of({{"gid", seat.gid},
                   {"loc", seat.loc},
                   {"ready", seat.ready ? 1 : 0},
                   {"title", "0"},
                   {"info", player ? Profile(player->info) : robot},
                   {"equipIds", player ? player->info["Equipids"].String()
                                       : Format("101,{};102,{};103,{};104,{}", 10001 + number % 4, hat, top, shoes)}});
}

Json Game::RoomText(const Room& room, int tp) const {
  Json users = Json::List({});
  for (const Seat& seat : room.seats) {
    Json user = SeatText(seat);
    if (const int driver = host.fights->DriverOf(room.number, seat.gid); seat.gid < 0)
      user.Set("ctId", driver ? driver : room.owner);
    users.Add(user);
  }
  Json text = Json::Of({{"grid", room.number},
                        {"roomNum", room.number},
                        {"roomType", room.kind},
                        {"roomName", room.name},
                        {"isPw", room.password},
                        {"state", room.running    ? 2
                                  : room.fighting ? 1
                                                  : 0},
                        {"model", room.style},
                        {"map", room.map},
                        {"ownerId", room.owner},
                        {"colors", Format("0,1,{}", room.number % 10)},
                        {"users", users}});
  if (tp) text.Set("tp", tp);
  return text;
}

void Game::ToRoom(const Room& room, const Json& push) {
  for (const Seat& seat : room.seats)
    if (Link* const link = host.LinkOf(seat.gid)) link->Push(12, push);
}

void Game::Leave(Room& room, int role) {
  host.fights->Leave(role);
  std::erase_if(room.seats, [role](const Seat& seat) { return seat.gid == role; });
  ToRoom(room, Json::Of({{"tp", 5}, {"gid", role}}));
  const auto human = std::ranges::find_if(room.seats, [](const Seat& seat) { return seat.gid > 0; });
  if (human == room.seats.end()) {
    rooms.erase(room.number);
  } else if (room.owner == role) {
    room.owner = human->gid;
    human->ready = true;
    ToRoom(room, RoomText(room, 0));
  }
}

void Game::Kick(int role) {
  if (Room* const room = RoomOf(role)) Leave(*room, role);
}

void Game::AddRobot(Room& room) {
  if (const int loc = FreeSeat(room)) room.seats.push_back({RobotIds + room.robots++, loc, false});
}

// To a free seat, or a robot's, which takes the old one.
void Game::ChangeSide(Room& room, Seat& seat) {
  const auto move = [&](Seat& who, int loc) {
    who.loc = loc;
    ToRoom(room, Json::Of({{"tp", 13}, {"gid", who.gid}, {"loc", loc}}));
  };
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

void Game::StartFight(Room& room) {
  room.fighting = true;
  room.running = false;
  room.loaded.clear();
  room.served = People(room) > 1;  // who is alone with robots fights on his own device
  if (room.served) host.fights->Begin(room);
  ToRoom(room, StartText(room));
}

Json Game::StartText(const Room& room) const {
  Json text = RoomText(room, 9);
  if (room.served) text.Set("serverIpPort", Format("127.0.0.1:{}:fight:1", host.fights->port));
  return text;
}

// All begin together, half a minute after the first one at the latest.
void Game::HasLoaded(Room& room, int role) {
  constexpr double LongestWait = 30;
  if (!room.fighting || room.running) return;
  if (room.loaded.empty())
    host.After(LongestWait, [this, number = room.number] {
      if (const auto late = rooms.find(number); late != rooms.end()) RunFight(late->second);
    });
  room.loaded.insert(role);
  if (std::ranges::all_of(room.seats, [&](const Seat& seat) { return seat.gid < 0 || room.loaded.contains(seat.gid); }))
    RunFight(room);
}

void Game::RunFight(Room& room) {
  constexpr int Runs = 18;
  if (!room.fighting || std::exchange(room.running, true)) return;
  ToRoom(room, Json::Of({{"tp", Runs}, {"state", 2}}));
}

void Game::Rooms(Link& link, const Json& request) {
  enum {
    List = 1,
    Create,
    Join,
    FastJoin,
    LeaveRoom,
    Kick,
    Ready = 8,
    Start,
    Settings = 12,
    Side,
    Robot = 15,
    RobotsReady,
    Pause,
    Loaded,
    Force,
    Rejoin = 21
  };
  const int role = link.player->id, tp = request["tp"].Int();
  Room* room = RoomOf(role);
  const auto enter = [&](Room& target) {
    // Robots make room for people.
    const auto robot = std::ranges::find_if(target.seats, [](const Seat& seat) { return seat.gid < 0; });
    if (!FreeSeat(target) && robot != target.seats.end()) Leave(target, robot->gid);
    const int loc = FreeSeat(target);
    if (!loc) return link.Refuse("房间已满");
    target.seats.push_back({role, loc, false});
    ToRoom(target, RoomText(target, Join));
    link.Done();
  };
  if (tp == List) {
    Json list = Json::List({});
    for (const auto& [number, open] : rooms)
      if (open.kind == 1 && Contains(open.name + std::to_string(number), request["sc"].String()))
        list.Add(Json::Of({{"roomNum", number},
                           {"num", static_cast<int>(open.seats.size())},
                           {"maxnum", Seats(open)},
                           {"map", open.map},
                           {"rnm", open.name},
                           {"isPw", open.password.empty() ? "" : "1"},
                           {"rst", open.fighting ? 2 : 0},
                           {"rmd", open.style},
                           {"time", 0}}));
    return link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
  }
  if (tp == Create) {
    if (room) Leave(*room, role);
    Room& made = rooms[nextRoom];
    made = {.number = nextRoom++,
            .owner = role,
            .name = link.player->info["name"].String() + "的房间",
            .seats = {{role, 1, true}}};
    link.Push(12, RoomText(made, Create));
    return link.Done();
  }
  if (tp == Join || tp == FastJoin) {
    const auto open = std::ranges::find_if(rooms, [&](const auto& entry) {
      const int wanted = request["grid"].Int();
      return entry.second.kind == 1 && !entry.second.fighting && (wanted == 0 || entry.first == wanted);
    });
    if (open == rooms.end()) return link.Refuse("房间不存在");
    if (!open->second.password.empty() && open->second.password != request["pw"].String())
      return link.Refuse("密码错误");
    if (room && room != &open->second) Leave(*room, role);
    return enter(open->second);
  }
  if (!room) {
    // His client may still show a room of an earlier run.
    if (tp == Robot || tp == Start) link.Push(12, Json::Of({{"tp", 5}, {"gid", role}}));
    return tp == Ready || tp == Start || tp == Side ? void() : link.Refuse("您不在房间中");
  }
  const auto self = std::ranges::find(room->seats, role, &Seat::gid);
  switch (tp) {
    case LeaveRoom:
      link.Done();
      return Leave(*room, role);
    case Kick: {
      const int target = request["koid"].Int();
      const auto late = std::ranges::find(room->seats, target, &Seat::gid);
      // Clients ask for whoever keeps a full room waiting. Robots are patient.
      if (late == room->seats.end() || People(*room) == 1) return link.Done();
      if (room->owner != role && (FreeSeat(*room) || (late->ready && target != room->owner)))
        return link.Refuse("您不是房主");
      if (Link* const other = host.LinkOf(target)) other->Push(12, Json::Of({{"tp", 5}, {"gid", target}}));
      link.Done();
      return Leave(*room, target);
    }
    case Ready:
      self->ready = request["ready"].Int() == 1;
      return ToRoom(*room, Json::Of({{"tp", Ready}, {"gid", role}, {"ready", request["ready"].Int()}}));
    case Start:
      if (room->owner == role) StartFight(*room);
      return;
    case Settings:
      if (room->owner != role) return link.Refuse("您不是房主");
      if (const int style = request["model"].Int(room->style); style != room->style) {
        constexpr int RandomWeapons = 2, Harbour = 201, HarbourOfRandomWeapons = 212;
        // Brawls need a fight server.
        if (style == BrawlForTime || style == BrawlForKills) return link.Refuse("该模式暂未开放");
        room->style = style;
        room->map = style == RandomWeapons ? HarbourOfRandomWeapons : Harbour;
      }
      room->map = request["map"].Int(room->map);
      if (request.Has("roomName")) room->name = Trim(request["roomName"].String());
      if (request.Has("pw")) room->password = Trim(request["pw"].String());
      link.Done();
      return ToRoom(*room, RoomText(*room, Settings));
    case Side:
      return ChangeSide(*room, *self);
    case Loaded:
      link.Done();
      return HasLoaded(*room, role);
    case Pause:
      link.Done();
      return host.fights->SetAway(role, request["ps"].Bool());
    case Rejoin:
      if (!host.fights->Expects(role)) return link.Refuse("战斗已经结束");
      link.Done();
      return link.Push(12, StartText(*room));
    case Robot:
      // Three against three, then four against four: the owner can start whenever he likes.
      for (const size_t most = room->seats.size() < 6 ? 6 : 8; FreeSeat(*room) && room->seats.size() < most;)
        AddRobot(*room);
      link.Done();
      return ToRoom(*room, RoomText(*room, 0));
    case RobotsReady:
      link.Done();
      for (Seat& seat : room->seats)
        if (seat.gid < 0 && !seat.ready) {
          seat.ready = true;
          ToRoom(*room, Json::Of({{"tp", RobotsReady}, {"gid", seat.gid}, {"ready", 1}}));
        }
      return;
    default:
      link.Done();
  }
}

// The settlement pays once for each fight. Of those that the fight server runs it knows the end by itself.
void Game::Result(Link& link, const Json& request) {
  static constexpr int Fight = 1;
  Player& player = *link.player;
  const Room* const room = RoomOf(player.id);
  const int number = request["grid"].Int();
  const bool first = room ? room->fighting && !room->served : player.lastResult != number;
  if (request["tp"].Int() != Fight || !first) return link.Done();
  const std::optional<Rule>& rule = link.rule;
  const int left = ToInt(request["cnt1"].String()), right = ToInt(request["cnt2"].String());
  const bool onTheLeft = !room || std::ranges::find(room->seats, player.id, &Seat::gid)->loc % 2;
  const bool won = onTheLeft ? left > right : right > left;
  // The report is id, kills, score, deaths ...; the settlement tells id, kills, deaths, score.
  const std::string info = request["info"].String();
  const auto report = Split(info, ",");
  const std::string figures =
      report.size() < 4 ? "" : Format("{},{},{},{}", report[0], report[1], report[3], report[2]);
  std::vector<double> when{rule && rule->Is("push-late") ? rule->Number() : 0.2};
  if (rule && rule->Is("no-push")) when.clear();
  if (rule && rule->Is("push-twice")) when.push_back(0.4);
  Pay(player, left, right, won, figures, when);
  player.lastResult = number;
  link.Done();
  if (room) Free(room->number);
}

void Game::FightIsOver(const ServedFight& fight) {
  if (!fight.HasBegun()) return Free(fight.number);  // nobody came
  const int left = fight.Score(1), right = fight.Score(0);
  for (const int role : fight.People()) {
    Player* const player = host.state.ById(role);
    const Room* const room = RoomOf(role);
    if (!player || !room || room->number != fight.number) continue;  // left before
    const bool onTheLeft = std::ranges::find(room->seats, role, &Seat::gid)->loc % 2;
    try {
      Pay(*player, left, right, onTheLeft ? left > right : right > left, fight.Results(), {0});
    } catch (const std::exception& fault) {
      LogError("the fight {} isn't paid to {}: {}", fight.number, role, std::string_view(fault.what()));
    }
  }
  Free(fight.number);
}

void Game::Free(int number) {
  const auto room = rooms.find(number);
  if (room == rooms.end()) return;
  if (room->second.kind == 1)
    room->second.fighting = room->second.running = false;
  else
    rooms.erase(room);
}

// `when`: seconds until he hears of it, once or more often.
void Game::Pay(Player& player, int left, int right, bool won, const std::string& figures,
               const std::vector<double>& when) {
  static constexpr int Gold = 120, Experience = 40;
  int exp = player.info["exp"].Int() + Experience, level = player.info["level"].Int(),
      need = player.info["upExp"].Int(100);
  if (exp >= need) exp -= need, ++level, need += 50;
  player.info.Set("exp", exp), player.info.Set("level", level), player.info.Set("upExp", need);
  player.social.Set("copper", player.social["copper"].Int() + Gold);
  host.state.Save(player);
  for (const double seconds : when)
    host.After(seconds, [this, id = player.id, exp, level, need, copper = player.social["copper"].Int(), left, right,
                         won, figures] {
      Link* const back = host.LinkOf(id);
      if (!back) return;
      back->Push(3, Json::Of({{"level", level}, {"exp", exp}, {"upExp", need}}));
      back->Push(5, Json::Of({{"copper", copper}}));
      back->Push(12, Json::Of({{"tp", 11},
                               {"iswin", won ? 1 : 0},
                               {"cnt1", left},
                               {"cnt2", right},
                               {"results", figures},
                               {"rewards", Format("1,{}", Gold)}}));
    });
}

// Teams

Team* Game::TeamOf(int role) {
  for (auto& [id, team] : teams)
    if (std::ranges::count(team.members, role)) return &team;
  return nullptr;
}

void Game::Teams(Link& link, const Json& request) {
  enum { Create = 1, Join, LeaveTeam, Start, Stop, Ready, Dissolved = 15 };
  constexpr int Matching = 5;
  const int role = link.player->id, tp = request["tp"].Int();
  Team* team = TeamOf(role);
  const auto tell = [&](const Team& of, const Json& push) {
    for (const int member : of.members)
      if (Link* const other = host.LinkOf(member)) other->Push(30, push);
  };
  if (tp == Create) {
    if (team) teams.erase(team->id);
    Team& made = teams[nextTeam];
    made = {nextTeam++, role, request["model"].Int(11), request["ttp"].Int(2), 0, {role}};
    link.Done();
    Json user = SeatText({role, 1, true});
    return link.Push(30, Json::Of({{"tp", Create},
                                   {"ttp", made.kind},
                                   {"tid", made.id},
                                   {"state", 0},
                                   {"tm", made.mode},
                                   {"toid", role},
                                   {"roomName", link.player->info["name"]},
                                   {"isPw", ""},
                                   {"mstate", 0},
                                   {"users", Json::List({user})}}));
  }
  if (!team) return link.Refuse("您不在队伍中");
  if (tp == Start) {
    team->state = Matching;
    link.Done();
    tell(*team, Json::Of({{"tp", Start}, {"state", Matching}}));
    return host.After(1.5, [this, id = team->id] { MatchFound(id); });
  }
  link.Done();
  if (tp == Stop) {
    team->state = 0;
    tell(*team, Json::Of({{"state", 0}}));
  } else if (tp == LeaveTeam) {
    link.Push(30, Json::Of({{"tp", Dissolved}}));
    std::erase(team->members, role);
    if (team->members.empty()) teams.erase(team->id);
  }
}

// Robots take the seats that players leave free.
void Game::MatchFound(int teamId) {
  constexpr int Matched = 2;
  const auto found = teams.find(teamId);
  if (found == teams.end() || found->second.state == 0) return;
  Room& room = rooms[nextRoom];
  room = {.number = nextRoom++, .owner = found->second.owner, .kind = Matched, .name = "匹配赛"};
  for (const int member : found->second.members) room.seats.push_back({member, FreeSeat(room), true});
  while (FreeSeat(room)) AddRobot(room);
  for (Seat& seat : room.seats) seat.ready = true;
  found->second.state = 0;
  StartFight(room);
}
