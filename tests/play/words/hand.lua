-- In a story that is played in a window (its folder has a file "window"), a hand on a real mouse and real keys: it does
-- what xdotool can.
function hand(...) log("hand: " .. table.concat({...}, " ")) end
-- Nobody manages windows there. Away is another one.
function focus(away)
  hand(away and "search --maxdepth 0 .* windowfocus" or "search --sync --onlyvisible --class client windowfocus")
  wait(0.5)
end
function free(path)
  waitfor(function() return shown(path) and shown(path):free() end, 120)
  return wait(0.6)  -- it fades in
end
-- The window is 1280 pixels wide, the interface 960 units, and 0 is in its middle.
function hit(path)
  free(path)
  local at = find(windows .. path):place()
  hand("mousemove", 640 + at.x * 4 // 3, 360 - at.y * 4 // 3, "sleep 0.1 mousedown 1 sleep 0.1 mouseup 1")
end
