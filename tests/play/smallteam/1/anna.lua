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
repeat  -- she may still be on her way into the lobby
  press(team .. "InviteBtn")
  there("CustomInviteFriend(Clone)/Panel/Empty")  -- the servers know nobody
  call("CustomInviteFriendUI.SetFriendArray", find(windows .. "CustomInviteFriend(Clone)"),
    {list = {{id = berta, info = "贝塔;2;1;0;13;4", equip = "101,10001", fs = 0, camp = 0}}})
  press("CustomInviteFriend(Clone)/Panel/List/Viewport/Content/00/Invite")
  press("CustomInviteFriend(Clone)/Panel/Close")
  local patience = 20
  while patience > 0 and not shown(team .. "Team/Content/Item3/Info") do
    wait(0.5)
    patience = patience - 1
  end
until patience > 0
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
