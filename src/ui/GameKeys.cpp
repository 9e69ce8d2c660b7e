/*
 * Keeps one table that ties each act to its keys and its wording, and answers from it both what to
 * display and what is pressed. The state of the keys comes from Keys; the queries here add the
 * choice between two keys and, for presses and holds, silence during text input.
 */
#include "ui/GameKeys.h"

#include "engine/base/text.h"
#include "engine/device/device.h"

namespace {

// Rows may stand in any order, as they are found by act. Letters are given in lower case. Empty
// braces leave both keys 0, so WentDown, Held and WentUp are always false for such an act.
constexpr GameKey Table[] = {
    {KeyAct::Walk, {}, "W A S D", "W A S D", "移动"},
    {KeyAct::Fire, {Mouse::Left, 'f'}, "左键", "左键 / F", "射击"},
    {KeyAct::Throw, {Mouse::Right, 'q'}, "Q", "右键 / Q", "扔炸弹"},
    {KeyAct::Jump, {Keys::Space}, "空格", "空格", "跳跃"},
    {KeyAct::Form, {Keys::Shift}, "Shift", "Shift", "变成墨鱼"},
    {KeyAct::Ultimate, {'e'}, "E", "E", "大招"},
    {KeyAct::Map, {'m'}, "M", "M", "地图"},
    {KeyAct::List, {Keys::Tab}, "Tab", "Tab", "战况"},
    {KeyAct::Talk, {}, "1 2 3", "1 2 3", "战斗语音"},
    {KeyAct::Voice, {'v'}, "V", "V", "实时语音"},
    {KeyAct::Ride, {'c'}, "C", "C", "大炮、机甲"},
    {KeyAct::Take, {'r'}, "R", "R", "打开、拾取"},
    {KeyAct::Bag, {'b'}, "B", "B", "背包"},
    {KeyAct::Grenade, {'g'}, "G", "G", "带着的手雷"},
    {KeyAct::Heal, {'z'}, "Z", "Z", "用药包"},
    {KeyAct::Rescue, {'h'}, "H", "H", "救回队友"},
    {KeyAct::Clear, {'x'}, "X", "X", "清除标记"},
    {KeyAct::Back, {Keys::Backspace}, "退格", "退格", "离开靶场"},
    {KeyAct::Pointer, {Keys::Alt}, "Alt", "Alt", "显示鼠标"},
    {KeyAct::Menu, {}, "Esc", "Esc", "菜单"},
    {KeyAct::FullScreen, {}, "F11", "F11", "全屏"},
};

bool Any(KeyAct act, bool (*is)(int)) {
  // The test for 0 skips the unused second key.
  return std::ranges::any_of(GameKey::Of(act).keys, [is](int key) { return key && is(key); });
}

}  // namespace

std::span<const GameKey> GameKey::All() { return Table; }

// The result of the search is used unchecked: each KeyAct must have a row, so a new act needs one
// here too.
const GameKey& GameKey::Of(KeyAct act) { return *std::ranges::find(Table, act, &GameKey::act); }

std::string GameKey::Tell(std::string words) {
  // For Form the pattern becomes "{Form}", which is replaced by "Shift". Braces around anything
  // that is no act stay as they are.
  for (const GameKey& key : Table) words = Replace(words, Format("{{{}}}", EnumName(key.act)), key.name);
  return words;
}

bool GameKey::WentDown(KeyAct act) { return !Keys::Writing() && Any(act, Keys::WentDown); }
bool GameKey::Held(KeyAct act) { return !Keys::Writing() && Any(act, Keys::Held); }
// Reported even during writing, so that what began with a press before it can still end.
bool GameKey::WentUp(KeyAct act) { return Any(act, Keys::WentUp); }
