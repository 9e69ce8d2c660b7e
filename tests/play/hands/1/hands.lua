-- A new player in a real window, who has only a mouse and a keyboard, takes his first steps.
focus()
-- Of quick keys, each one counts.
local account = "login(Clone)/Center/SwitchNumBg/User"
hit(account)
there(account .. "/Label/Marks")  -- the caret
hand("type --delay 4 penny12345")
hand("key --delay 4" .. (" BackSpace"):rep(5))
waitfor(function() return find(windows .. account):text() == "penny" end)
hit("login(Clone)/Center/SwitchNumBg/FastRegister")
hit("createcharacterui(Clone)/SureBtn")
local function says() return shown("GuiderUI(Clone)/Choose") end
local function answer()
  free("GuiderUI(Clone)/Choose/Next")
  return waitfor(function()
    hand("key Return")
    wait(1)
    return not says()
  end)
end
hand("mousemove_relative 5 5")  -- a mouse: no thumbs
answer()
wait(1)

local function turned()
  local function stands() return shown("fightpanel(Clone)/RightJoyImage") end
  waitfor(stands)
  local _, before = own():place()
  hand("mousemove_relative 100 0")
  wait(0.7)
  if not stands() then return turned() end
  local _, after = own():place()
  return math.abs(after - before)
end
-- Alt gives him the mouse, so he may skip the lesson; he stays.
assert(turned() > 1, "the mouse does not turn him")
hand("key Alt_L")
wait(0.3)
assert(turned() < 1, "Alt does not free the mouse")
hit("GuiderUI(Clone)/Exit")
there("TishiSelect(Clone)")
hand("key Escape")
waitfor(function() return not shown("TishiSelect(Clone)") end)
wait(0.5)
assert(turned() > 1, "the lesson does not get the mouse back")

-- Straight into his first fight.
call("NewGuiderUI.FightFirst")
waitfor(says)
answer()
wait(1)

-- Every key walks, also two at once.
local function moved(keys)
  local from = own():place()
  hand("keydown " .. keys:gsub(" ", " keydown "))
  wait(1)
  hand("keyup " .. keys:gsub(" ", " keyup "))
  wait(0.5)  -- until he stands
  local to = own():place()
  local metres = math.sqrt((to.x - from.x) ^ 2 + (to.z - from.z) ^ 2)
  log(("%s: %.1f m"):format(keys, metres))
  return metres
end
for _, keys in ipairs({"w", "s", "a", "d", "w d"}) do assert(moved(keys) > 1, keys .. " does not walk") end

-- The key on a button does what the button does.
local did = {}
for key, act in pairs({space = "Jump", q = "ThrowButtonClick", Shift_L = "ChangeMode"}) do
  hotfix("FightBaseUI." .. act, function(self) did[key] = true original(self) end)
  waitfor(function()  -- an opponent may have been quicker
    hand("key " .. key)
    wait(1)
    return did[key]
  end)
end
for _, map in ipairs({true, false}) do
  hand("key m")
  waitfor(function() return not shown("fightpanel(Clone)/MiniMap/Close") ~= map end)
  wait(0.7)
end

-- Esc opens the menu and closes it; in a small window, too, each button is where one sees it.
hand("key Escape")
there("FightMenu(Clone)")
hand("key Escape")
waitfor(function() return not shown("FightMenu(Clone)") end)
resize(500, 400)
hand("key Escape")
hit("FightMenu(Clone)/Panel/GoOn")
waitfor(function() return not shown("FightMenu(Clone)") end)
resize(1280, 720)

-- While he is in another window, the mouse is that one's.
assert(turned() > 1, "the mouse does not turn him")
focus("away")
assert(turned() < 1, "the mouse turns him from another window")
focus()
assert(turned() > 1, "the mouse does not turn him any more")

-- He keeps the left button down, falls, and paints on when he stands again.
local function points() return tonumber(find(windows .. "fightpanel(Clone)/RightTop/Score/Value"):text()) or 0 end
hand("mousedown 1 keydown w")
waitfor(function() return points() > 0 end)
call("PlayerControllerManager.DoNormalDie", own(), -4, 1001)
wait(9)
local before = points()
shot("again.png")
waitfor(function() return points() > before end)
hand("mouseup 1 keyup w")

-- While he is down he clicks into another window. He comes back, and all is as before.
resize(900, 600)
call("PlayerControllerManager.DoNormalDie", own(), -4, 1001)
wait(1)
focus("away")
hand("mousemove 1200 660 sleep 0.1 click 1")
wait(9)
focus()
hand("mousemove 450 300 sleep 0.1 click 1")
wait(0.5)
assert(moved("w") > 1, "w does not walk after he was in another window")
assert(turned() > 1, "the mouse does not turn him after he was in another window")
quit(0)
