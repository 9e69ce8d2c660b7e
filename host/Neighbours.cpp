/*
 * Turns a number into what others see of a person, be it a player, a made-up neighbour or a robot.
 * PersonOf asks the players' records first, then the table of neighbours, which also answers for
 * their seats, and last works out a robot from the number alone. A number that fits none of these
 * gives nothing. The table can be renamed while the program runs, and as Neighbours hands out a
 * view of it, lists made afterwards show the new names.
 */
#include "host/Neighbours.h"

#include <algorithm>
#include <array>

#include "engine/base/text.h"
#include "host/Game.h"

namespace host {

namespace {

// Name, sex, colours, level, step, outfit, title, guild, whether he is often there.
std::array<Person, 24> People{{
    {501, "阿明", 1, 1, 0, 14, 3, "101,10002;102,20002;103,30008;104,40003", 0, 1, true},
    {502, "小墨", 2, 2, 1, 22, 5, "101,10001;102,20007;103,30010;104,40010", 0, 1, true},
    {503, "泡泡糖", 2, 0, 2, 9, 1, "101,10004;102,20009;103,30011;104,40006", 0, 2, true},
    {504, "蓝色海湾", 1, 3, 1, 31, 8, "101,10003;102,20011;103,30009;104,40005", 0, 1, true},
    {505, "章鱼丸子", 2, 1, 0, 17, 4, "101,10008;102,20013;103,30005;104,40007", 0, 3, true},
    {506, "风速狗腿", 1, 2, 2, 12, 2, "101,10001;102,20006;103,30002;104,40008", 0, 2, false},
    {507, "柠檬不酸", 2, 3, 0, 26, 6, "101,12003;102,20008;103,30006;104,40004", 0, 4, true},
    {508, "老船长", 1, 0, 1, 38, 9, "101,10002;102,20014;103,30003;104,40002", 0, 4, true},
    {509, "彩虹桥", 2, 2, 2, 6, 0, "101,10001;102,20007;103,30010;104,40010", 0, 0, true},
    {510, "一桶颜料", 1, 1, 1, 19, 4, "101,10003;102,20002;103,30008;104,40003", 0, 3, true},
    {511, "深海电台", 1, 3, 0, 24, 5, "101,10007;102,20011;103,30009;104,40005", 0, 5, false},
    {512, "小虾米", 2, 0, 1, 4, 0, "101,10001;102,20009;103,30011;104,40006", 0, 0, true},
    {513, "珊瑚礁", 2, 1, 2, 15, 3, "101,10004;102,20013;103,30005;104,40007", 0, 5, true},
    {514, "刷墙高手", 1, 2, 0, 28, 7, "101,10003;102,20006;103,30002;104,40008", 0, 6, true},
    {515, "夜航灯塔", 1, 0, 2, 21, 5, "101,10002;102,20014;103,30003;104,40002", 0, 6, true},
    {516, "海盐汽水", 2, 3, 1, 11, 2, "101,12003;102,20008;103,30006;104,40004", 0, 2, true},
    {517, "贝壳收藏家", 2, 2, 0, 33, 8, "101,10005;102,20007;103,30010;104,40010", 0, 4, false},
    {518, "跳跳鱼", 1, 1, 1, 7, 1, "101,10001;102,20002;103,30008;104,40003", 0, 0, true},
    {519, "满格墨水", 1, 3, 2, 25, 6, "101,10007;102,20011;103,30009;104,40005", 0, 5, true},
    {520, "月光码头", 2, 0, 0, 18, 4, "101,10002;102,20009;103,30011;104,40006", 0, 3, true},
    {521, "海星派大", 1, 2, 1, 13, 2, "101,10004;102,20006;103,30002;104,40008", 0, 1, true},
    {522, "不会游泳的鱼", 2, 1, 2, 10, 2, "101,10003;102,20013;103,30005;104,40007", 0, 6, true},
    {523, "雨后水洼", 2, 3, 0, 16, 3, "101,10001;102,20008;103,30006;104,40004", 0, 2, false},
    {524, "港口九号", 1, 0, 1, 40, 9, "101,10005;102,20014;103,30003;104,40002", 0, 4, true},
}};

constexpr int RobotIds = -999999;  // and upwards
constexpr const char* RobotNames[] = {"小章", "泡泡", "阿墨", "蓝鲸", "海星", "跳跳", "珊瑚", "小虾"};
// Hat, top and shoes: a boy's, a girl's ...
constexpr int RobotClothes[][3] = {{20002, 30008, 40003}, {20007, 30010, 40010}, {20011, 30009, 40005},
                                   {20008, 30006, 40004}, {20014, 30003, 40002}, {20009, 30011, 40006},
                                   {20006, 30002, 40008}, {20013, 30005, 40007}};

// The same number gives the same robot, so none has to be stored. Clothes alternate between boys
// and girls as sex does, so their rows must stay even in number. For -999996, n is 3: sex 2,
// colour 3, weapon 10004, and the fourth name and clothes.
Person Robot(int id) {
  // A number below RobotIds would turn into a huge one here; PersonOf lets none through.
  const auto number = static_cast<size_t>(id - RobotIds);
  const int n = static_cast<int>(number);
  const auto& [hat, top, shoes] = RobotClothes[number % std::size(RobotClothes)];
  return {id,        RobotNames[number % std::size(RobotNames)],
          1 + n % 2, n % 4,
          n % 3,     1,
          0,         Format("101,{};102,{};103,{};104,{}", 10001 + n % 4, hat, top, shoes)};
}

}  // namespace

std::span<const Person> Neighbours() { return People; }

void CallEverybodyLong() {
  for (Person& person : People) person.name = person.id % 2 ? LongName : "海边的章鱼丸子";
}

// The first neighbour serves as the flag. His id, 501, is odd, so he is among those who get
// LongName.
bool IsEverybodyLong() { return People[0].name == LongName; }

std::string Person::Info() const { return Format("{};{};{};{};{};{}", name, sex, color, eyeColor, level, step); }

// The values have to follow the order of the members of Person. Guild and online keep their
// defaults; the other PersonOf sets online afterwards.
Person PersonOf(const Player& player) {
  const Json& info = player.info;
  return {player.id,           info["name"].String(),     info["sex"].Int(),
          info["color"].Int(), info["eyeColor"].Int(),    info["level"].Int(),
          info["step"].Int(),  info["Equipids"].String(), info["title"].Int()};
}

std::optional<Person> PersonOf(Game& game, int id) {
  if (const Player* const player = game.host.state.ById(id)) {
    Person person = PersonOf(*player);
    person.online = game.host.LinkOf(id) != nullptr;
    return person;
  }
  if (const auto found = std::ranges::find(People, RoleInSeat(id), &Person::id); found != People.end()) {
    Person person = *found;
    // The search turned a seat such as -900504 into 504, but the answer bears the number that was
    // asked for.
    person.id = id;
    return person;
  }
  // Reaches from -999999 to -910000, clear of the neighbours' seats, which lie between -900999 and
  // -900501.
  if (id < 0 && id >= RobotIds && id < RobotIds + 90000) return Robot(id);
  return {};
}

}  // namespace host
