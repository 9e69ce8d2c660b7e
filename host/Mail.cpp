/*
 * Keeps a player's letters as a JSON array in his more, and answers requests to list them, take
 * their gifts or remove them. A handler copies the array, changes the copy, puts it back, and then
 * tells the client of the letters by a push that carries their flags. Put adds a letter and
 * neither saves nor tells; Send does both after it. Numbers come from a counter that only grows,
 * so that none is used twice.
 */
#include "host/Mail.h"

#include "data/Rewards.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Mail = 17, Changed = 18;
// Taken also stands for a plain letter that was read. Gone is for the client alone: such letters
// leave the array before it is put back.
enum Flag { New = 0, Taken = 1, Gone = 2 };
constexpr int64_t Kept = 30 * 86400;  // seconds
constexpr size_t Most = 50;
constexpr int PlainIcon = 78001, GiftIcon = 78002;

// In Player::more: {"mails":[...],"mail":NEXT}
void Put(Player& player, const Letter& letter) {
  Json::Array mails = player.more["mails"].Items();
  // With 50 letters, of which the first holds a gift not yet taken and the second is plain, the
  // second goes and the new one makes 50 again.
  if (mails.size() >= Most) {
    // The oldest goes, and a gift that waits only when all do.
    const auto goes = std::ranges::find_if(
        mails, [](const Json& mail) { return mail["flag"].Int() != New || mail["items"].String().empty(); });
    mails.erase(goes == mails.end() ? mails.begin() : goes);
  }
  const int number = player.more["mail"].Int() + 1;
  const int64_t now = Now() / 1000;
  mails.push_back(Json::Of({{"id", number},
                            {"send", letter.sender},
                            {"title", letter.title},
                            {"icon", letter.gifts.empty() ? PlainIcon : GiftIcon},
                            {"addtime", TimeText(now)},
                            {"deletetime", TimeText(now + Kept)},
                            {"con", letter.text},
                            {"flag", static_cast<int>(New)},
                            {"items", letter.gifts},
                            {"type", 1}}));
  player.more.Set("mail", number);
  player.more.Set("mails", std::move(mails));
}

const NewRole welcome([](Player& player) {
  Put(player,
      {"欢迎来到墨海", "很高兴见到你！这是一份见面礼，祝你玩得开心。记得常来看看有没有新的信。", "1,500,0;70002,2,0"});
  Put(player, {"小提示", "变成墨鱼潜进自己颜色的墨水里，可以游得更快，还能补满墨水。\n和好友一起战斗会更有意思！"});
});

Json* Find(Json::Array& mails, int number) {
  const auto found = std::ranges::find(mails, number, [](const Json& mail) { return mail["id"].Int(); });
  return found == mails.end() ? nullptr : &*found;
}

int Unread(const Player& player) {
  return static_cast<int>(std::ranges::count(player.more["mails"].Items(), static_cast<int>(New),
                                             [](const Json& mail) { return mail["flag"].Int(); }));
}

// The letters travel as JSON text within a string. unread is counted from the player, so his
// letters must be put back before this.
void Tell(Link& link, Json::Array mails) {
  link.Push(Changed, Json::Of({{"mail", Json(std::move(mails)).Text()}, {"unread", Unread(*link.player)}}));
}

// Who asks reads the plain letters, too; nothing else would put out their dot.
const Answer list(Mail, 1, [](Game& game, Link& link, const Json&) {
  Player& player = *link.player;
  Json::Array mails = player.more["mails"].Items(), told, read;
  const std::string now = TimeText(Now() / 1000);
  for (Json& mail : mails) {
    // Compared as text, which is right as long as TimeText writes fixed widths, the largest unit
    // first.
    if (mail["deletetime"].String() < now) mail.Set("flag", static_cast<int>(Gone));
    // Told before it is marked as read: with one letter expired, one plain and new, and one with a
    // gift still waiting, the first push tells flags 2, 0, 0, and the second the plain one with 1.
    told.push_back(mail);
    if (!mail["items"].String().empty() || mail["flag"].Int() != New) continue;
    mail.Set("flag", static_cast<int>(Taken));
    read.push_back(mail);
  }
  std::erase_if(mails, [](const Json& mail) { return mail["flag"].Int() == Gone; });
  player.more.Set("mails", std::move(mails));
  game.host.state.Save(player);
  link.Done();
  Tell(link, std::move(told));
  if (!read.empty()) Tell(link, std::move(read));
});

void Take(Game& game, Link& link, int number) {
  Purse purse(game, *link.player);
  Json::Array mails = link.player->more["mails"].Items();
  Json* const mail = Find(mails, number);
  if (!mail || (*mail)["flag"].Int() != New || (*mail)["items"].String().empty())
    return link.Refuse("没有可以领取的附件");
  const SexRewards gifts = ReadRewards({"items", (*mail)["items"].String()}, {.lenient = true});
  purse.Give(link.player->info["sex"].Int() == 1 ? gifts.man : gifts.woman);
  mail->Set("flag", static_cast<int>(Taken));
  // Copied first, since mail points into the array that is moved next.
  const Json told = *mail;
  link.player->more.Set("mails", std::move(mails));
  purse.Keep(Purse::Shown);
  link.Done();
  Tell(link, {told});
}

void Remove(Game& game, Link& link, int number) {
  Json::Array mails = link.player->more["mails"].Items();
  const Json* const mail = Find(mails, number);
  if (!mail) return link.Refuse("邮件已经不在了");
  // A copy, since erasing shifts what mail points at, while its id is still compared.
  Json told = *mail;
  told.Set("flag", static_cast<int>(Gone));
  std::erase_if(mails, [&](const Json& one) { return one["id"] == told["id"]; });
  link.player->more.Set("mails", std::move(mails));
  game.host.state.Save(*link.player);
  link.Done();
  Tell(link, {told});
}

// From the mailbox, and from a letter in a window of its own.
const Answer take(Mail, 2, [](Game& game, Link& link, const Json& request) { Take(game, link, request["id"].Int()); }),
    takeAlone("ExtractAttachment",
              [](Game& game, Link& link, const Json& request) { Take(game, link, request["cmid"].Int()); }),
    remove(Mail, 4, [](Game& game, Link& link, const Json& request) { Remove(game, link, request["id"].Int()); }),
    removeAlone("DelMail",
                [](Game& game, Link& link, const Json& request) { Remove(game, link, request["cmid"].Int()); });

const LoginPart unread([](Game&, const Player& player, Json& reply) { reply.Set("newMail", Unread(player)); });

}  // namespace

void Send(Game& game, Player& player, const Letter& letter) {
  Put(player, letter);
  game.host.state.Save(player);
  // Put appends, so the last one is the new one. Who is away finds it counted in newMail when he
  // logs in.
  if (Link* const link = game.host.LinkOf(player.id)) Tell(*link, {player.more["mails"].Items().back()});
}

}  // namespace host
