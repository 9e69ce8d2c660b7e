-- A walk over the square: past the cat, a rest on a bench, and home again.
local function plate(name)
  return call("MainScene.PlateOf", find(windows .. "MainScene(Clone)"), name)
end
hotfix("ZhuchengController.AddOtherPlayers", function() end)  -- they might take the bench, or stand before the cat
enter()
wait(1)
press("ZhuChengUI(Clone)/Chat/City")
there("MainScene(Clone)/Back")
wait(2)
-- Until he stands near it.
local function walk(dx, dy, name)
  local stick = find(windows .. "MainScene(Clone)/UILeftJoy1/LeftJoyImage")
  stick:press()
  stick:drag(dx, dy)
  waitfor(function() return plate(name) end, 120)
  stick:release()
  wait(0.6)
  plate(name):click()
end
walk(0, 80, "泡泡猫")
press("MainScene(Clone)/Talk/TalkBG/Close")
wait(1)
walk(60, 60, "坐下")
press("MainScene(Clone)/Stand")
press("MainScene(Clone)/Back")
there("ZhuChengUI(Clone)/Role")
quit(0)
