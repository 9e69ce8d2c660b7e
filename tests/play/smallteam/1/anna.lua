-- Anna picks one of the day's modes, asks Berta along, waits until she is ready, and they fight side by side. Then
-- they are still together.
local team, matching = "FightTeam(Clone)/", "FightMarry(Clone)/Panel"
hotfix("ZhuchengController2D.ZhuchengOpenGuider", function() end)
hotfix("FunctionOpenData.Next", function() return 1000 end)  -- nothing calls back to the lobby
hotfix("CustomInviteFriendUI.Refusal", function() return "" end)  -- they aren't friends yet
enter()
call("EverydayRModelUI.IsNews")
local berta = call("Role.OwnId") == 1001 and 1002 or 1001
press("ZhuChengUI(Clone)/mJJCImg/mModeBtn")
press("FightModeSel(Clone)/Panel/RanDomBtn1")
press(team .. "InviteBtn")
there("CustomInviteFriend(Clone)/Panel")
wait(1)
call("CustomInviteFriendUI.SetFriendArray", find(windows .. "CustomInviteFriend(Clone)"),
  {list = {{id = berta, info = "贝塔;2;1;0;13;4", equip = "101,10001", fs = 0, camp = 0}}})
press("CustomInviteFriend(Clone)/Panel/List/Viewport/Content/00/Invite")
press("CustomInviteFriend(Clone)/Panel/Close")
there(team .. "Team/Content/Item3/Info/Wait")
press(team .. "Start")
wait(1)
assert(not shown(matching), "she isn't ready")
there(team .. "Team/Content/Item3/Info/Ready")
shot("team.png")
press(team .. "Start")
there("FightMarryRoom(Clone)")
fight()
after("MatchRoom(Clone)/GameStartBtn")
quit(0)
