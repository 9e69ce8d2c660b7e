-- Anna and Berta beat everybody, and then the monsters of a level.
local function pass()
  local level = "Programs/Monster01/Things/Level"
  waitfor(function() return find(level) and find(level):shown() end, 200)
  wait(2)
  call("LevelController.Pass", find(level))
end
lead_rounds({
  {style = 4, name = "目标击败", isBrawl = true},
  {style = 1104, name = "PVE副本", ready = 1, act = pass},
})
quit(0)
