-- It waits for her, and she goes on from there.
login()
press("TishiSelect(Clone)/Root/OK")
gather("back")
waitfor(function() return not find(windows .. "dtsmapui(Clone)") end)
there("fightpanel(Clone)/dtsfightpanel(Clone)/Bag")
wait(6)
shot("landed.png")
quit(0)
