// The words by which scripts see and touch the interface as a player does.
#include <lua.hpp>

#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/script/machine.h"
#include "engine/script/values.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"

namespace {

// Methods on handles come here with the handle as argument 1. A component stands for the object it
// sits on, so scripts can use either kind. Anything else ends the call with an error, and
// luaL_error does not return.
SceneObject& TakeNode(lua_State* L) {
  Tracked* object = TakeTracked(L, 1);
  if (auto* component = dynamic_cast<Component*>(object)) return component->Object();
  if (auto* node = dynamic_cast<SceneObject*>(object)) return *node;
  luaL_error(L, "node expected");
  __builtin_unreachable();
}

// The script below tests the result before it uses it, since a path may lead to nothing yet.
int Find(lua_State* L) {
  PushObject(L, SceneObject::FindPath(luaL_checkstring(L, 1)).Get());
  return 1;
}

int GetText(lua_State* L) {
  const SceneObject& node = TakeNode(L);
  // An input field goes before a plain text, so a node that has both gives what was typed. With
  // neither the script gets nil.
  if (const Ref<InputField> field = node.GetBelow<InputField>())
    lua_pushstring(L, field->text.c_str());
  else if (const Ref<Text> text = node.GetBelow<Text>())
    lua_pushstring(L, text->text.c_str());
  else
    lua_pushnil(L);
  return 1;
}

int TypeText(lua_State* L) {
  const SceneObject& node = TakeNode(L);
  const Ref<InputField> field = node.GetBelow<InputField>();
  // A missing or locked field is an error, so a script can't believe that it typed something.
  if (!field || !field->editable) luaL_error(L, "\"%s\" takes no text", node.Name().c_str());
  field->Focus();
  field->Set(luaL_checkstring(L, 2));
  field->EndEdit();
  return 0;
}

int IsShown(lua_State* L) {
  lua_pushboolean(L, TakeNode(L).Active());
  return 1;
}

// Where it is in the world, and where it looks: to the right of ahead, and up.
int GetPlace(lua_State* L) {
  const SceneObject& node = TakeNode(L);
  const Vec3 place = node.Position(), ahead = node.ForwardAxis();
  Push(L, TypeOf<Vec3>(), &place);
  // Zero when it looks along z, 90 when along x: atan2(1, 0) is a quarter turn.
  lua_pushnumber(L, glm::degrees(std::atan2(ahead.x, ahead.z)));
  // Rounding can leave a unit vector's y just beyond 1, where asin would give no number.
  lua_pushnumber(L, glm::degrees(std::asin(std::clamp(ahead.y, -1.0f, 1.0f))));
  return 3;
}

// What lies on top at the node's middle may be a part of it, such as the label of a button, or
// something that contains it. Only an unrelated node is in the way.
bool IsReachable(const SceneObject& node) {
  const Ref<SceneObject> top = Pointers::NodeAt(Pointers::PixelOf(node));
  return top && (top->IsBelow(node) || node.IsBelow(*top));
}

// Pushes why a finger can't reach the middle of a node, if it can't.
bool PushObstacle(lua_State* L, const SceneObject& node) {
  const char* name = node.Name().c_str();
  // lua_pushfstring returns the text's address, which counts as true. So true means that one
  // message is on the stack, and false that nothing was pushed.
  if (!node.Active()) return lua_pushfstring(L, "\"%s\" is not shown", name);
  if (const Ref<Button> button = node.Get<Button>(); button && !button->interactable)
    return lua_pushfstring(L, "\"%s\" is switched off", name);
  if (IsReachable(node)) return false;
  const Ref<SceneObject> top = Pointers::NodeAt(Pointers::PixelOf(node));
  if (!top) return lua_pushfstring(L, "\"%s\" takes no touches", name);
  return lua_pushfstring(L, "\"%s\" is covered by \"%s\"", name, top->Name().c_str());
}

// What the finger is meant for. As it goes down and up, another window may just have come up there.
struct Aim {
  Ref<SceneObject> node;
  bool reached = false;
} aim;
// Looks again in each input phase. Because of the &= a single miss lasts until the next press, and
// a node that is gone counts as a miss.
const InPhase beforeTheFinger(Phase::Input, [] { aim.reached &= aim.node && IsReachable(*aim.node); }, -1);

int IsFree(lua_State* L) {
  // A message may lie below the boolean by then, but only the topmost value is returned.
  lua_pushboolean(L, !PushObstacle(L, TakeNode(L)));
  return 1;
}

int Press(lua_State* L) {
  SceneObject& node = TakeNode(L);
  // Raises the message that PushObstacle has just left on top.
  if (PushObstacle(L, node)) lua_error(L);
  Pointers::Down(0, Pointers::PixelOf(node));
  // True to begin with, as the check above has passed; the input phases that follow can only take
  // it back.
  aim = {node, true};
  return 0;
}

int Drag(lua_State* L) {
  // Called as a plain function, not on a node, so the numbers start at 1. They are interface units
  // and count from where the finger is now.
  const Vec2 units(luaL_checknumber(L, 1), luaL_checknumber(L, 2));
  Pointers::Move(0, Pointers::Position() + units * Interface::PixelsPerUnit());
  return 0;
}

int Release(lua_State*) {
  Pointers::Up(0);
  return 0;
}

int IsReached(lua_State* L) {
  // Reading it also clears it, so a second call gives false. A click asks after the finger is up,
  // and tap tries again on false.
  lua_pushboolean(L, std::exchange(aim, {}).reached);
  return 1;
}

int IsHeld(lua_State* L) {
  lua_pushboolean(L, Pointers::Held());
  return 1;
}

int KeyDown(lua_State* L) {
  Keys::Press(static_cast<int>(luaL_checkinteger(L, 1)));
  return 0;
}

int KeyUp(lua_State* L) {
  Keys::Release(static_cast<int>(luaL_checkinteger(L, 1)));
  return 0;
}

int Clock(lua_State* L) {
  lua_pushnumber(L, Time::Real());
  return 1;
}

int Shot(lua_State* L) {
  const char* name = luaL_checkstring(L, 1);
  if (!Files::IsSafeRelative(name)) luaL_error(L, "\"%s\" is no plain file name", name);
  const std::string path = Files::Data() + "/shots/" + name;
  // Raised as an error too; await calls this through pcall, so a failed picture doesn't hide that
  // the wait was in vain.
  if (!Screen::Save(path)) luaL_error(L, "can't save %s", path.c_str());
  LogInfo("{}", path);
  return 0;
}

// What takes several frames. A finger acts in the frame after the one in which it was told to.
constexpr const char* Sequences = R"lua(
local node, down, move, up, held, reached, clock, keydown, keyup = ...

local function await(ready, limit, level)
  local last = clock() + limit
  while true do
    local result = ready()
    if result then return result end
    if clock() > last then
      pcall(shot, "in vain.png")
      error("waited " .. limit .. " s in vain", level)
    end
    wait(0)
  end
end
function waitfor(ready, limit) return (await(ready, limit or 600, 3)) end  -- in brackets it stays the caller

function key(code) keydown(code) wait(0) keyup(code) wait(0) end
function node:press() down(self) wait(0) end
function node:release() up() wait(0) end
function node:click()
  self:press()
  self:release()
  return reached()
end

-- Windows fade in, and may be covered for a while.
function tap(path, limit)
  local function free() return find(path) and find(path):free() end
  repeat
    await(free, limit or 600, 3)
    wait(0.6)
  until free() and find(path):click()
end
function node:drag(dx, dy)
  local alone = not held()
  if alone then self:press() end
  for _ = 1, 5 do move(dx / 5, dy / 5) wait(0) end
  if alone then self:release() end
end
)lua";

}  // namespace

void AddNodeWords(lua_State* L) {
  PushWord(L, Find);
  lua_setglobal(L, "find");
  PushWord(L, Shot);
  lua_setglobal(L, "shot");

  luaL_loadbufferx(L, Sequences, std::strlen(Sequences), "=words", "t");
  // Becomes `node` in the text, which adds press, release, click and drag to the methods set here.
  lua_newtable(L);
  const luaL_Reg methods[] = {
      {"text", GetText}, {"type", TypeText}, {"shown", IsShown}, {"free", IsFree}, {"place", GetPlace}};
  for (const luaL_Reg& method : methods) {
    PushWord(L, method.func);
    lua_setfield(L, -2, method.name);
  }
  SetHandleMethods(L);
  // The order must match the names in the text's first line, from `down` to `keyup`. They get no
  // global names: only the text's functions hold them.
  for (const auto word : {Press, Drag, Release, IsHeld, IsReached, Clock, KeyDown, KeyUp}) PushWord(L, word);
  // Nine arguments: the table, which has to be still on the stack, and the eight words above it.
  lua_call(L, 9, 0);
}
