-- The trainings, each to its end: the instructor's, and the run over the walls.
local windows = "Canvas/UIParent/"
local function shown(path) return find(windows .. path) and find(windows .. path):shown() end
local function press(path, limit) tap(windows .. path, limit) end
local function own() return call("FightCache.MainPlayer") end
local panel = windows .. "fightpanel(Clone)/"
local function turn_by(right, up) call("FightBaseUI.Turn", find(windows .. "fightpanel(Clone)"), {x = right, y = up}) end
local function angle(dx, dz, yaw) return (math.deg(math.atan(dx, dz)) - yaw + 540) % 360 - 180 end
-- Until the middle of the screen lies on a place.
local function look(x, y, z)
  for _ = 1, 4 do
    if not find("MainCamera") then return wait(0.5) end  -- it flies with him
    local at, yaw, pitch = find("MainCamera"):place()
    local dx, dy, dz = x - at.x, y - at.y, z - at.z
    turn_by(angle(dx, dz, yaw), math.deg(math.atan(dy, math.sqrt(dx * dx + dz * dz))) - pitch)
    wait(0.15)
  end
end
local function walk(x, _, z)
  local at, yaw = own():place()
  turn_by(angle(x - at.x, z - at.z, yaw), 0)
  call("PlayerControllerManager.On_JoystickLeftMove", own(), {x = 0, y = 1})
end
local function stand() call("PlayerControllerManager.On_JoystickLeftMoveEnd", own()) end
local function shoot(x, y, z)
  local at = own():place()
  if (at.x - x) ^ 2 + (at.z - z) ^ 2 > 36 then
    walk(x, y, z)
    return wait(0.2)
  end
  stand()
  look(x, y, z)
  local fire = find(panel .. "FightButton")
  if fire and fire:shown() then
    for _ = 1, 8 do
      call("LongPress.Press", fire)
      wait(0.1)
    end
  end
end

press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)/Role") end, 90)
wait(0.5)
call("Screens.Open", "NewerTrainUI")

-- Where he goes and what he shoots at, by what the instructor asks for
local tasks = {
  ["任务：跟随教官"] = function() 
    local penny = find("教官.潘妮"):place()
    walk(penny.x, 0, penny.z)
    wait(0.2)
  end,
  ["翻越障碍"] = function()
    if find(panel .. "ChangeEmpty/ChangeButton") and not swims then swims = true press("fightpanel(Clone)/ChangeEmpty/ChangeButton") end
    walk(-3.5, 0, -20)
    wait(0.2)
  end,
  ["消灭靶位怪"] = function()
    local man = find("Map/Lesson/Enemies/Man")
    if not man then return wait(0.2) end
    local at = man:place()
    shoot(at.x, at.y + 0.9, at.z)
  end,
}
local last
waitfor(function()
  if not shown("GuiderUI(Clone)") then wait(0.2) return end
  if shown("GuiderUI(Clone)/Choose") then press("GuiderUI(Clone)/Choose/Next") return end
  local task = find(windows .. "GuiderUI(Clone)/Task/Name"):text()
  if task ~= last then
    last = task
    log("task " .. task)
    wait(1)
    shot("task" .. #task .. ".png")
  end
  for name, act in pairs(tasks) do
    if task:find(name, 1, true) then act() return end
  end
  if task:find("杀敌", 1, true) then return true end
  wait(0.2)
end, 400)
wait(2)
shot("combat.png")
log("combat")
quit(0)
