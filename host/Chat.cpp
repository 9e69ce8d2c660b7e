// What players and neighbours say, and to whom.
#include "engine/base/text.h"
#include "host/Friends.h"
#include "host/Game.h"
#include "host/Guilds.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

// Carries what is said to those who may hear it. A message is checked for its content, its hearers
// and, if private, its partner, before it is counted, confirmed and sent by TellAll. Room
// invitations and recordings in a fight use the same way with fewer checks. Neighbours answer
// private messages after a pause, and a timer that the first login starts lets one of them speak
// now and then.
constexpr int Chat = 23, Line = 24;
enum Channel { World = 4, Room = 5, Private = 7, Voice = 8, Team = 9, Guild = 10 };
constexpr size_t LongestLine = 80, LongestAddress = 200;

// What neighbours say to everybody, and to who writes to them.
constexpr const char* Talk[] = {
    "有人一起来占地吗#1",     "刚刚那局差一点点就赢了",     "新来的朋友记得先涂满自己的地盘",
    "求带，我是新手#7",       "今天的任务你们做完了吗",     "变成墨鱼躲在墨水里真好玩",
    "谁的滚筒涂得最快#22",    "我们战队还有位置，欢迎加入", "海边的风景真好看",
    "被人从背后偷袭了三次#8", "墨水用完的时候千万别乱跑",   "大招攒满就去中间",
    "这件新衣服好看吗#2",     "再来一局就去睡觉",           "排行榜上的人都好厉害",
    "马里塔那张图怎么走",
};
constexpr const char* Greetings[] = {"在吗#14", "一起打一局吗", "刚才那局你看到了吗#4", "我换了新衣服#5",
                                     "晚上一起上线吧"};
constexpr const char* Answers[] = {"你好呀#14", "等我打完这局就来", "好的好的", "哈哈#5", "下次一起玩", "我刚上线"};

// The fields that all lines share; callers add the partner's name, the recording or the room.
Json Said(const Person& who, int channel, const std::string& text) {
  return Json::Of({{"tp", channel}, {"id", who.id}, {"nm", who.name}, {"mg", text}});
}

// Everybody who hears a channel that somebody speaks in; the speaker, too.
std::vector<int> Hearers(Game& game, const Player& player, int channel, int partner) {
  std::vector<int> hearers;
  switch (channel) {
    case World:
      for (const auto& link : game.host.links)
        if (link->player) hearers.push_back(link->player->id);
      return hearers;
    case Room:
    case Voice:
      // The full name is needed because the channel Room hides the type here; it is the same with
      // Team.
      if (const host::Room* const room = game.rooms.Of(player.id))
        for (const Seat& seat : room->seats) hearers.push_back(seat.gid);
      return hearers;
    case Private:
      // The speaker is in it too, so that he gets his own line. Whether the partner can be spoken
      // to is checked by the caller.
      return {player.id, partner};
    case Team:
      if (const host::Team* const team = game.teams.Of(player.id)) return team->members;
      return hearers;
    case Guild:
      return MembersOf(game, player.id);
    // An unknown channel has no hearers, and chat refuses it for that.
    default:
      return hearers;
  }
}

// But those who have blocked him.
void TellAll(Game& game, const Player& speaker, const std::vector<int>& hearers, const Json& line) {
  for (const int hearer : hearers) {
    const Player* const player = game.host.state.ById(hearer);
    // Neighbours in a room or a guild have no Player and are passed over. The hearer's relation to
    // the speaker decides, not the other way round.
    if (player && RelationOf(*player, speaker.id) != Relation::Blocked) game.Push(hearer, Line, line);
  }
}

bool IsAddress(const std::string& url) {
  return (url.starts_with("http://") || url.starts_with("https://")) && url.size() <= LongestAddress;
}

const Answer chat(Chat, [](Game& game, Link& link, const Json& request) {
  const int channel = request["tp"].Int(), partner = request["id"].Int();
  const std::string url = request["url"].String();
  // With a recording the text may be as long as an address, otherwise as a line.
  const auto written = Written(request["msg"], url.empty() ? LongestLine : LongestAddress);
  const std::string text = written.value_or("");
  // The voice channel needs its number and no text; all others need a text.
  const bool isLine = channel == Voice ? request.Has("voice") : !text.empty();
  if (!isLine || !written) return link.Refuse("消息太长或为空");
  if (!url.empty() && !IsAddress(url)) return link.Refuse("语音无法发送");
  const std::vector<int> hearers = Hearers(game, *link.player, channel, partner);
  if (hearers.empty()) return link.Refuse("现在没有人能听到");
  const auto other = channel == Private ? PersonOf(game, partner) : std::nullopt;
  // Nobody can write to himself or to somebody unknown.
  if (channel == Private && (!other || partner == link.player->id)) return link.Refuse("请选择聊天对象!");
  if (other && !other->online) return link.Refuse("对方不在线");  // nobody keeps it for him

  Json line = Said(PersonOf(*link.player), channel, text);
  if (other) line.Set("tnm", other->name);
  // The length that the client tells is kept between 1 and 30, whatever it sends.
  if (!url.empty()) line.Set("url", url), line.Set("vi", 1), line.Set("vil", std::clamp(request["vil"].Int(), 1, 30));
  Purse purse(game, *link.player);
  // Voice lines are counted apart; the others are counted by the number of their channel.
  if (channel == Voice) {
    line.Set("voice", request["voice"].Int());
    purse.Count("voice", "#1");
  } else {
    purse.Count("chat", std::to_string(channel));
  }
  purse.Keep();
  link.Done();
  TellAll(game, *link.player, hearers, line);
  if (other && other->IsNeighbour())
    game.host.After(3, [&game, who = *other, own = link.player->id] {
      // The time chooses one of the six answers; the neighbour doesn't react to what was written.
      Json answer = Said(who, Private, Answers[static_cast<size_t>(Now()) % std::size(Answers)]);
      if (const Player* const player = game.host.state.ById(own)) answer.Set("tnm", player->info["name"]);
      game.Push(own, Line, answer);
    });
});

// A room looks for people.
const Answer invitation("SendMessage", [](Game& game, Link& link, const Json& request) {
  constexpr int Custom = 1;
  host::Room* const room = game.rooms.Of(link.player->id);
  const std::string text = Written(request["msg"], LongestLine).value_or("");
  // Just rooms of this kind that haven't begun to fight can look for people.
  if (!room || room->kind != Custom || room->fighting) return link.Refuse("您不在房间中");
  if (room->People() >= room->Most()) return link.Refuse("房间人数已满！");
  if (text.empty()) return link.Refuse("消息太长或为空");
  // Set after all refusals, so that it marks rooms whose invitation really went out.
  room->called = true;
  Json line = Said(PersonOf(*link.player), World, text);
  // The room's number goes along with the line that everybody hears.
  line.Set("grid", room->number), line.Set("rtp", request["rtp"].Int());
  link.Done();
  TellAll(game, *link.player, Hearers(game, *link.player, World, 0), line);
});

// A short recording in a fight.
const Answer fightChat("FightChat", [](Game& game, Link& link, const Json& request) {
  const std::string url = request["rurl"].String();
  if (!IsAddress(url)) return link.Refuse("语音无法发送");
  // Without text, since the recording is all there is. It goes to the seats of his room.
  Json line = Said(PersonOf(*link.player), Voice, "");
  line.Set("url", url), line.Set("vi", 1), line.Set("vil", std::clamp(request["rvil"].Int(), 1, 30));
  link.Done();
  TellAll(game, *link.player, Hearers(game, *link.player, Voice, 0), line);
});

// About once a minute a neighbour says something to those who are there; friends sometimes hear it alone.
void TalkOn(Game& game) {
  static size_t next = static_cast<size_t>(Now());
  // Waits 40 to 79 seconds, depending on the last number.
  game.host.After(40 + static_cast<double>(next % 40), [&game] {
    // One number decides the speaker, the text and the next pause; it may overflow, as it is
    // unsigned and simply wraps.
    next = next * 31 + 7;
    const Person& who = Neighbours()[next % Neighbours().size()];
    // A copy again, so that the links may change during the loop.
    for (const auto& link : std::set(game.host.links)) {
      // A link without a player is treated as if it had blocked the speaker, and so is skipped
      // before its player is used.
      const Relation relation = link->player ? RelationOf(*link->player, who.id) : Relation::Blocked;
      if (relation == Relation::Blocked) continue;
      // Friends hear him alone when next / 24 is even, and with the others when it is odd.
      const bool alone = relation == Relation::Friend && next / 24 % 2 == 0;
      Json line = Said(who, alone ? Private : World,
                       alone ? Greetings[(next / 24) % std::size(Greetings)] : Talk[(next / 24) % std::size(Talk)]);
      // The line is made anew for each link, because it carries the hearer's name.
      link->Push(Line, line.Set("tnm", link->player->info["name"]));
    }
    // Plans the next round from within the timer; the call returns at once, so nothing piles up.
    TalkOn(game);
  });
}
const AtLogin talks([](Game& game, Link&) {
  static bool begun = false;
  // One chain serves all players. Without the mark, each login would start another and the
  // neighbours would talk ever more often.
  if (!std::exchange(begun, true)) TalkOn(game);
});

const Answer guideSteps(8, [](Game&, Link&, const Json&) {});  // nobody waits

}  // namespace

}  // namespace host
