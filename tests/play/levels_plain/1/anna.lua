-- Anna and Berta beat everybody, and then the monsters of a level.
local function pass()
  fight()
  call("LevelController.Pass", find("Programs/Monster01/Things/Level"))
end
lead_rounds({
  {style = 4, name = "目标击败", isBrawl = true},
  {style = 1104, name = "PVE副本", ready = 1, act = pass},
})
quit(0)
