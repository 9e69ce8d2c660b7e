-- Berta sees what Anna wears: in the room, and in the fight. No robot has these headphones.
hurry(4)
local Headphones, seen = 20010, 0
hotfix("ClothesController.Put", function(self, place, item)
  if item == Headphones then seen = seen + 1 end
  return original(self, place, item)
end)

enter()
hear()
hurry(1)  -- in a full room everybody has twenty seconds
call("FightGameList.Show", false)
press("RoomList-new(Clone)/CreateBtn")
waitfor(function() return seen > 0 end)
wait(1)
shot("room.png")
-- Anna may take her time to get ready.
waitfor(function()
  for seat = 2, 8 do
    local plate = windows .. "RoomInfo(Clone)/NormalName/Plate" .. seat
    if shown("RoomInfo(Clone)/NormalName/Plate" .. seat .. "/Ready") and find(plate .. "/Name"):text():find("游客") then
      return true
    end
  end
end)
start("RoomInfo(Clone)/", "GameStartBtn")
waitfor(function() return not find(windows .. "RoomInfo(Clone)") end)
seen = 0
fight()
waitfor(function() return seen > 0 end)
wait(3)
shot("fight.png")
quit(0)
