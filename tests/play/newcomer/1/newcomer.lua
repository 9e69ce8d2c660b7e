-- A new player makes a character, does what the instructor asks, gives himself a name, and wins his first fight.
register()
there("GuiderUI(Clone)")

local panel = windows .. "fightpanel(Clone)/"
-- What he does about each task, over and over until the next one comes.
local turn = 0
local tasks = {
  ["瞄准气球"] = function()
    for i, at in ipairs({{-17.78, -48.99}, {-17.51, -54.9}, {-17.38, -51.59}}) do
      local balloon = find("Map/Lesson/Balloon" .. i .. "/Figure")
      if balloon and balloon:shown() then look(at[1], -9.2, at[2]) end
    end
    wait(0.2)
  end,
  ["迈出第一步"] = function() walk(-4.27, -11.9, -51.8) wait(0.3) end,
  ["跳一跳"] = function() press("fightpanel(Clone)/JumpButton") wait(1) end,
  ["继续前进"] = function() walk(2.4, -8.3, -9) wait(0.3) end,
  ["涂满地面"] = function()
    turn = turn + 1
    local z = own():place().z
    if z > -9.5 and z < -3.5 then  -- he ran into the frame, and doesn't hit what is below him
      walk(2.4, -8.3, 2)
      return wait(0.3)
    end
    shoot(1 + turn % 4, -8.3, -8 + turn % 3)
  end,
  ["击败目标"] = function() shoot(0, -7.2, 4) end,
  ["扔手雷"] = function()
    look(4, -7.2, 8)
    press("fightpanel(Clone)/BombEmpty/BombButton")
    wait(1)
  end,
  ["清空场地"] = function()
    turn = turn + 1
    shoot(({0, 4, 8})[turn // 3 % 3 + 1], -7.2, ({4, 8, 5})[turn // 3 % 3 + 1])
  end,
  ["变成墨鱼"] = function() press("fightpanel(Clone)/ChangeEmpty/ChangeButton") wait(1) end,
  ["放出大招"] = function() press("fightpanel(Clone)/EngSkill/EngSkillBtn") wait(1) end,
  ["抬头看"] = function() turn = turn + 1 look(-3.4, -1.8, 29.9) end,
}
local last
waitfor(function()
  if shown("ChangeName(Clone)") then return true end
  if not shown("GuiderUI(Clone)") then wait(0.2) return end
  if shown("GuiderUI(Clone)/Choose") then
    last = "says"
    press("GuiderUI(Clone)/Choose/Next")
    return
  end
  if shown("GuiderUI(Clone)/GuiderPic") then press("GuiderUI(Clone)/GuiderPic/NextBtn") return end
  local task = find(windows .. "GuiderUI(Clone)/Task/Name"):text()
  if task ~= last then
    last = task
    log("task " .. task)
    stand()
    wait(0.5)
  end
  if tasks[task] then tasks[task]() else wait(0.3) end
end, 400)
wait(1)
press("ChangeName(Clone)/Root/OK")

-- The first fight
press("GuiderUI(Clone)/Choose/Next")  -- she says what counts, and it begins
local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement
  original(settlement)
end)
local hint, hints = nil, {}
waitfor(function()
  local told = shown("GuiderUI(Clone)/Finger") and find(windows .. "GuiderUI(Clone)/Finger/FingerInfo"):text()
  if told and told ~= hint then
    hint = told
    hints[#hints + 1] = hint
    log("told " .. hint)
    if hint:find("大招") then call("Fight.EndIn", 14) end  -- what is told last comes ten seconds before the end
  end
  if call("ScenesManager.SGameStaue") == 1 then
    walk(-20 + turn % 40, 0, turn * 7 % 40 - 20)
    turn = turn + 1
    call("LongPress.Press", find(panel .. "FightButton"))
  end
  wait(0.6)
  return result
end)
log("result " .. result.cnt1 .. ":" .. result.cnt2)
assert(result.cnt1 > result.cnt2, "lost")
assert(#hints > 2 and hint:find("最后十秒"), "nobody helped him")
after("ZhuChengUI(Clone)")
quit(0)
