// The voice lines on a player's wheel.
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Items = 4, PutOn = 3, TakeOff = 4;
constexpr size_t Slots = 3;

// Both lines go into items as well as into "voices", because Change lets a player put on only what
// the purse has.
const NewRole first([](Player& player) {
  for (const int line : {72001, 72022}) player.items[line] = {1, 0, player.since, 0};
  player.info.Set("voices", "72001;72022");
});

// In their order, without gaps.
void Change(Game& game, Link& link, const Json& request, bool on) {
  // The worn lines are rebuilt without the requested one, then saved. Putting on a line already
  // worn therefore moves it to the end and takes no second slot: 72001 turns "72001;72022" into
  // "72022;72001".
  Purse purse(game, *link.player);
  const std::string line = request["itemId"].String(), voices = link.player->info["voices"].String();
  std::vector<std::string> lines;
  for (const std::string_view one : Split(voices, ";"))
    if (!one.empty() && one != line) lines.emplace_back(one);
  if (on) {
    // Both refusals return before the purse is touched, so the old list stays.
    if (purse.Has(ToInt(line)) < 1) return link.Refuse("您未购买这个语音!");
    if (lines.size() >= Slots) return link.Refuse("您的语音装备已满");
    lines.push_back(line);
  }
  purse.Info("voices", Join(lines, ";"));
  purse.Keep();
  link.Done();
}
const Answer putOn(Items, PutOn,
                   [](Game& game, Link& link, const Json& request) { Change(game, link, request, true); }),
    takeOff(Items, TakeOff, [](Game& game, Link& link, const Json& request) { Change(game, link, request, false); });

}  // namespace

}  // namespace host
