-- A new player closes the game in the middle of his first lessons.
hurry(4)
register()
local function says() return find(windows .. "GuiderUI(Clone)/Choose/Next") end
waitfor(says)
wait(3)  -- the mask of the way in has gone
press("GuiderUI(Clone)/Choose/Next")
local balloons = {{-17.78, -48.99}, {-17.51, -54.9}, {-17.38, -51.59}}
waitfor(function()
  for i, at in ipairs(balloons) do
    local balloon = find("Map/Lesson/Balloon" .. i .. "/Figure")
    if balloon and balloon:shown() then look(at[1], -9.2, at[2]) end
  end
  wait(0.2)
  return shown("GuiderUI(Clone)/Choose")
end)
press("GuiderUI(Clone)/Choose/Next")
wait(1)
quit(0)
