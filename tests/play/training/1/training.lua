-- The trainings, each to its end: the instructor's with its fight, and the run over the walls.
hurry(4)
local panel = windows .. "fightpanel(Clone)/"

enter()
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
    if not swims then swims = true press("fightpanel(Clone)/ChangeEmpty/ChangeButton") end
    walk(-3.5, 0, -20)
    wait(0.2)
  end,
  ["消灭靶位怪"] = function()
    for _, monster in ipairs(call("MonstersManager.Targets")) do call("MonsterCtrl.SetHurt", monster, -500, true) end
    wait(0.5)
  end,
}
-- What he is asked for now; nothing while he has to wait or to choose.
local last
local function asked()
  if not shown("GuiderUI(Clone)") then wait(0.2) return end
  if shown("GuiderUI(Clone)/Choose") then press("GuiderUI(Clone)/Choose/Next") return end
  local task = find(windows .. "GuiderUI(Clone)/Task/Name"):text()
  if task ~= last then
    last = task
    log("task " .. task)
  end
  return task
end
waitfor(function()
  local task = asked()
  if not task then return end
  for name, act in pairs(tasks) do
    if task:find(name, 1, true) then act() return end
  end
  if task:find("杀敌", 1, true) then return true end
  wait(0.2)
end, 400)

-- Against robots: only what he beats counts.
local opponent = 2
waitfor(function()
  if not shown("GuiderUI(Clone)/Task") then return true end
  opponent = opponent % 8 + 2
  call("PlayerControllerManager.SendDieToSelf", call("FightCache.GetPlayerPCM", opponent - 999999), call("Role.OwnId"), 0)
  wait(0.5)
end)
press("GetItem(Clone)/Sure")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)/Role") end)
log("home")

-- The run. Where the way is only long, he jumps.
call("Screens.Open", "FightTrainUI")
press("FightTrain(Clone)/StrengthenTrain")
local function screen() return find(windows .. "fightpanel(Clone)") end
local function jump(mark)
  return function()
    local at = find("Map/Lesson/" .. mark):place()
    call("FlyUIController.Jump", screen(), {x = at.x, y = at.y, z = at.z})
    wait(4)
  end
end
local function beat(group, kind, height)
  return function()
    local target = find("Map/Lesson/" .. group .. "/" .. kind)
    if not target then return wait(0.2) end
    local at = target:place()
    shoot(at.x, at.y + height, at.z)
  end
end
local run = {
  ["练习射击"] = function()
    local target = find("Map/Lesson/GuiderShoot/Balloon")
    if not target then return wait(0.2) end
    local at = target:place()
    look(at.x, at.y + 1.8, at.z)
    for _ = 1, 4 do
      call("LongPress.Press", find(panel .. "FightButton"))
      wait(0.1)
    end
  end,
  ["移动"] = jump("GuiderMove"), ["转动视角"] = jump("GuiderRotate"), ["再转一次"] = jump("GuiderRotate1"), ["变成墨鱼"] = jump("GuiderMoyu"),
  ["游上墙壁"] = jump("GuiderMoyuWall"), ["跳跃"] = jump("GuiderJump"), ["墨鱼跳跃"] = jump("GuiderMoyuJump"), ["潜行穿越"] = jump("GuiderAcross"),
  ["击败木偶"] = beat("GuiderCover", "Puppet", 1.2),
  ["扔手雷"] = function()
    local at = own():place()
    if at.z > -29 then
      walk(-101.5, 0, -31)
      return wait(0.2)
    end
    stand()
    look(-101.6, 10.5, -36)
    call("FightBaseUI.ThrowButtonClick", screen())
    wait(1)
  end,
  ["使用大招"] = function() press("fightpanel(Clone)/EngSkill/EngSkillBtn") wait(1) end,
  ["飞向终点"] = jump("GuiderUp"),
}
waitfor(function()
  if shown("GuiderResult(Clone)") then return true end
  if shown("Guider(Clone)") then  -- he touches what it points at
    call("Guider.Finish", find(windows .. "Guider(Clone)"), 0)
    return wait(0.2)
  end
  local task = asked()
  if not task then return end
  if run[task] then run[task]() else wait(0.2) end
end)
press("GuiderResult(Clone)/Panel/Button")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)/Role") end)
quit(0)
