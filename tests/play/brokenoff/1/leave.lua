-- A new player closes the game in the middle of his first lesson.
hurry(4)
register()
waitfor(function() return find(windows .. "GuiderUI(Clone)/Choose/Next") end, 120)
wait(3)  -- the mask of the way in has gone
press("GuiderUI(Clone)/Choose/Next")
wait(1)
quit(0)
