-- The own fighter goes, looks and shoots as a player would.
function own() return call("FightCache.MainPlayer") end
local function turn_by(right, up) call("FightBaseUI.Turn", find(windows .. "fightpanel(Clone)"), {x = right, y = up}) end
local function angle(dx, dz, yaw) return (math.deg(math.atan(dx, dz)) - yaw + 540) % 360 - 180 end
-- Until the middle of the screen lies on a place.
function look(x, y, z)
  for _ = 1, 4 do
    if not find("MainCamera") then return wait(0.5) end  -- it flies with him
    local at, yaw, pitch = find("MainCamera"):place()
    local dx, dy, dz = x - at.x, y - at.y, z - at.z
    turn_by(angle(dx, dz, yaw), math.deg(math.atan(dy, math.sqrt(dx * dx + dz * dz))) - pitch)
    wait(0.15)
  end
end
function walk(x, _, z)
  local at, yaw = own():place()
  turn_by(angle(x - at.x, z - at.z, yaw), 0)
  call("PlayerControllerManager.On_JoystickLeftMove", own(), {x = 0, y = 1})
end
-- Ends a battle royale for the own team, on the client that decides; the others hear of it.
function win() call("DtsReferee.Escape", call("DtsReferee.Now"), 1) end
function stand() call("PlayerControllerManager.On_JoystickLeftMoveEnd", own()) end
function shoot(x, y, z)
  local at = own():place()
  if (at.x - x) ^ 2 + (at.z - z) ^ 2 > 36 then
    walk(x, y, z)
    return wait(0.2)
  end
  stand()
  look(x, y, z)
  local fire = shown("fightpanel(Clone)/FightButton")
  if fire then
    for _ = 1, 8 do
      call("LongPress.Press", fire)
      wait(0.1)
    end
  end
end
