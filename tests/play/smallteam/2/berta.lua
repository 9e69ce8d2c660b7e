-- Berta comes along, gets ready, and fights on Anna's side.
hotfix("ZhuchengController2D.ZhuchengOpenGuider", function() end)
hotfix("FunctionOpenData.Next", function() return 1000 end)  -- nothing calls back to the lobby
enter()
call("EverydayRModelUI.IsNews")
press("TishiSelect(Clone)/Root/OK")
there("FightTeam(Clone)/Start/Ready")
wait(2)
press("FightTeam(Clone)/Start")
there("FightTeam(Clone)/Start/Cancel")
fight()
after("MatchRoom(Clone)/GameStartBtn")
quit(0)
