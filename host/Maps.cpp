/*
 * Keeps the maps that players build in the shared state: the list under "maps", each text under
 * "map:" and its name, pictures in hex under "picture:". SharedMaps answers GET and PUT for texts
 * and pictures, search lists the maps for a kind of fight, and SharedMap turns an id from that
 * list back into a name. Ids aren't stored but counted anew by MapsFor on each call. When there is
 * no list yet, these ways in call Begin first, which puts five maps there.
 */
#include "host/Maps.h"

#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/State.h"
#include "host/Subject.h"
#include "modes/usermaps/UGCData.h"

namespace host {

namespace {

constexpr const char* ListName = "maps";

// A neighbour's map: one half of it, which stands on the other side as well.
struct Thing {
  int item;
  // y stands last, not between x and z: {27, -8, 0, 90} is item 27 at x -8, z 0, turned by 90, on
  // the ground.
  float x, z, turn = 0, y = 0;
};
UserMap Mirrored(const char* name, std::initializer_list<Thing> half, int type = 17) {
  UserMap map;
  map.type = type;
  map.name = name;
  const auto add = [&map](int item, Vec3 place, float turn) {
    map.things.push_back({.dataID = map.NextId(), .ugcItem = item, .ugcPosition = place, .ugcEuler = {0, turn, 0}});
    map.things.back().ChooseFirst();
  };
  add(UGCData::Relive1, {-40, 0, 0}, 90);
  add(UGCData::Relive2, {40, 0, 0}, 270);
  for (const Thing& thing : half) {
    add(thing.item, {thing.x, thing.y, thing.z}, thing.turn);
    // The other side is half a turn around the middle: item 27 at (-8, 0) turned by 90 comes again
    // at (8, 0) turned by 270. A thing in the middle would land on itself and is added once.
    if (thing.x != 0 || thing.z != 0) add(thing.item, {-thing.x, thing.y, -thing.z}, thing.turn + 180);
  }
  return map;
}

void Keep(State& state, const UserMap& map, int role) {
  Json list = state.Shared(ListName);
  state.Share("map:" + map.name, map.UGCDataListToString());
  state.Share(
      ListName,
      list.Set(map.name,
               Json::Of({{"name", map.name}, {"type", map.type}, {"num", map.num}, {"star", 0}, {"role", role}})));
}

// So that nobody's list is empty.
void Begin(State& state) {
  // The five belong to roles 501 to 505, and SharedMaps takes changes to each from nobody but its
  // own role.
  constexpr int First = 501;
  // Round a stone stage with ramps, between two decks.
  Keep(state, Mirrored("方块广场", {{75, 0, 0},        {27, 0, -8},       {27, -8, 0, 90},     {18, -20, 15},
                                    {33, -20, 10},     {14, -20, -16},    {33, -20, -10, 180}, {15, -13, 7, 90},
                                    {15, -13, -7, 90}, {76, -31, 10, 90}, {76, -31, -10, 90},  {3, -27, 3},
                                    {3, -27, -3, 45},  {81, -6, 19},      {56, -6, -20},       {3, -3, 24},
                                    {104, -16, 0},     {104, -17, 1},     {99, -26, 21},       {99, -26, -21},
                                    {124, -37, 23},    {124, -36, -22},   {98, -9, 25},        {108, -34, 19}}),
       First);
  // Walls that one can't see over, and a block in the middle from where one can.
  Keep(state, Mirrored("高台迷宫", {{22, 0, 0},         {38, 0, -6},       {85, -13, 12},  {84, -14, -8, 90},
                                    {84, -20, 3, 90},   {83, -8, 19, 90},  {85, -24, -14}, {84, -29, 13, 90},
                                    {82, -6, -19},      {14, -23, 22},     {33, -23, 16},  {3, -17, 8},
                                    {3, -27, -6},       {81, -32, -3, 90}, {79, -9, 6},    {17, -12, -22},
                                    {27, -18, -22, 90}, {100, -16, -4},    {99, -31, 22},  {98, -36, -20},
                                    {106, -35, 14, 90}, {124, -37, 25}}),
       First + 1);
  // Rocks, and a path that winds between them.
  Keep(state, Mirrored("石林小路", {{146, 0, 0},      {145, -11, 8},   {77, -8, -12},  {145, -21, -16}, {77, -24, 4},
                                    {74, -15, 19},    {27, -15, 13},   {77, -4, 14},   {145, -4, -22},  {77, -17, -5},
                                    {145, -29, 14},   {77, -30, -7},   {77, -13, -20}, {77, -25, 23},   {73, -28, -20},
                                    {80, -33, 4, 90}, {124, -30, 20},  {124, -9, 23},  {124, -36, -14}, {98, -12, 2},
                                    {98, -19, 10},    {108, -28, -11}, {110, -7, 17},  {112, -22, -3}}),
       First + 2);
  // A level: what stands there shoots.
  constexpr int Level = 18, Pig = 1000, Chariot = 1001, Sniper = 1003;
  Keep(state,
       Mirrored("飞猪牧场",
                {{Chariot, 0, 0},
                 {15, -22, 8},
                 {18, -12, -8, 90},
                 {124, -28, -16},
                 {108, -6, 14},
                 {Pig, -16, 4},
                 {Sniper, -4, -20, 90}},
                Level),
       First + 3);
  constexpr int Alone = 19;
  Keep(state,
       Mirrored("单人热身", {{Pig, -8, 6}, {Pig, -16, -10}, {15, -20, 4}, {77, -12, 0}, {98, -26, -8}, {124, -30, 14}},
                Alone),
       First + 4);
}

// Those for a kind of fight. None ever goes, so that their ids count them.
Json MapsFor(State& state, int style) {
  // Type 17 answers style 1017, and 18 answers 1018.
  constexpr int FirstStyle = 1000;  // maps count them without it
  if (state.Shared(ListName).IsNull()) Begin(state);
  Json maps = Json::List({});
  int id = 0;
  // id counts maps of other types as well: with types 17, 18, 17 the ids for 1017 are 1 and 3.
  // They stay with their maps only if Members lists new names last.
  for (const auto& [name, entry] : state.Shared(ListName).Members())
    if (++id; entry["type"].Int() + FirstStyle == style)
      maps.Add(Json::Of({{"id", id}, {"name", name}, {"star", entry["star"]}}));
  return maps;
}

const Answer search("SearchUgcMap", [](Game& game, Link& link, const Json& request) {
  link.Reply(Json::Of({{"succ", 1}, {"mArr", MapsFor(game.host.state, request["type"].Int())}}));
});

}  // namespace

// An id of 0 takes the first map of the style; the result is empty when nothing fits.
std::string SharedMap(State& state, int style, int id) {
  for (const Json& map : MapsFor(state, style))
    if (id == 0 || map["id"].Int() == id) return map["name"].String();
  return {};
}

MapAnswer SharedMaps(State& state, const Player* player, const std::string& method, const std::string& address,
                     const std::string& body) {
  constexpr size_t LargestPicture = 1 << 20;
  if (state.Shared(ListName).IsNull()) Begin(state);
  // Without a dot, rfind gives npos and min makes it the size: ending is then empty, and the
  // address is turned down below.
  const size_t dot = std::min(address.rfind('.'), address.size());
  const std::string name = address.substr(0, dot), ending = address.substr(dot);
  const bool isPicture = ending == ".jpg";
  if (!UserMap::IsName(name) || (!isPicture && ending != ".txt")) return {};
  const std::string key = (isPicture ? "picture:" : "map:") + name;
  if (method == "GET") {
    const std::string kept = state.Shared(key).String();
    if (kept.empty()) return {};
    if (!isPicture) return {200, kept};
    const auto bytes = FromHex(kept);
    return bytes ? MapAnswer{200, std::string(bytes->begin(), bytes->end())} : MapAnswer{};
  }
  const Json& owner = state.Shared(ListName)[name]["role"];
  // A name without an entry is free, and the first map put under it makes the player its owner; a
  // picture alone doesn't, as it adds nothing to the list.
  if (method != "PUT" || !player || (!owner.IsNull() && owner.Int() != player->id)) return {403, ""};
  if (isPicture) {
    if (body.size() > LargestPicture) return {413, ""};
    std::string hex;
    // Through uint8_t, since a negative char would be widened to a negative int: 0xFF would arrive
    // as -1 and not give FF.
    for (const char byte : body) hex += Format("{:X2}", static_cast<int>(static_cast<uint8_t>(byte)));
    state.Share(key, hex);
    return {200, "ok"};
  }
  const auto map = UserMap::ParseUGCListFromString(body);
  // Keep files the map under the name in its text, while the owner was looked up by the one in the
  // address, so both must agree.
  if (!map || map->name != name) return {400, ""};
  Keep(state, *map, player->id);
  return {200, "ok"};
}

}  // namespace host
