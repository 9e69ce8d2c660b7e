-- In a story that is played in a window (its folder has a file "window"), a hand on a real mouse and real keys: it does
-- what xdotool can.
function hand(...) log("hand: " .. table.concat({...}, " ")) end
-- Nobody manages windows there. Away is another one.
function focus(away)
  hand(away and "search --maxdepth 0 .* windowfocus" or "search --sync --onlyvisible --class client windowfocus")
  wait(0.5)
end
function free(path)
  waitfor(function() return shown(path) and shown(path):free() end)
  return wait(0.6)  -- it fades in
end
local width, height = 1280, 720  -- of the window
function resize(x, y)
  width, height = x, y
  hand("search --onlyvisible --class client windowsize", x, y)
  wait(0.7)
end
-- The interface has 960 x 540 units or more, and 0 is in its middle.
function hit(path)
  free(path)
  local at, unit = find(windows .. path):place(), math.min(width / 960, height / 540)
  local x, y = math.floor(width / 2 + at.x * unit), math.floor(height / 2 - at.y * unit)
  hand("mousemove", x, y, "sleep 0.1 mousedown 1 sleep 0.1 mouseup 1")
end
