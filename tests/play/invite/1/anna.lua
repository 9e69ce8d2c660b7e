-- Anna asks Berta into her room, and then into her team.
enter()
local berta = call("Role.OwnId") == 1001 and 1002 or 1001
hotfix("CustomInviteFriendUI.Refusal", function() return "" end)  -- they aren't friends yet
local refused
hotfix("Msg.ShowMsgColor", function(text, ...)
  if text:find("拒绝") then refused = true end
  original(text, ...)
end)
local function invite(button)
  press(button)
  there("CustomInviteFriend(Clone)/Panel/Empty")  -- the servers know nobody
  call("CustomInviteFriendUI.SetFriendArray", find(windows .. "CustomInviteFriend(Clone)"),
    {list = {{id = berta, info = "一个名字特别长的贝塔;2;1;0;13;4", equip = "101,10001", fs = 0, camp = 0}}})
  wait(0.6)
  press("CustomInviteFriend(Clone)/Panel/List/Viewport/Content/00/Invite")
  press("CustomInviteFriend(Clone)/Panel/Close")
end
-- Robots have names of their own.
local function guests()
  local count = 0
  for seat = 1, 8 do
    local name = find(windows .. "RoomInfo(Clone)/NormalName/Plate" .. seat .. "/Name")
    if name and name:shown() and name:text():find("游客") then count = count + 1 end
  end
  return count
end
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
press("RoomList-new(Clone)/CreateBtn")
invite("RoomInfo(Clone)/Tools/InviteBtn")
waitfor(function() return guests() == 2 end)
waitfor(function() return guests() == 1 end)  -- she leaves
press("RoomInfo(Clone)/Back")
press("RoomList-new(Clone)/Back")
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
there("MatchRoom(Clone)/GameStartBtn")
call("UIWrapper.Show", find(windows .. "MatchRoom(Clone)/Tools/InviteBtn"))  -- beginners don't see it
invite("MatchRoom(Clone)/Tools/InviteBtn")
waitfor(function() return refused end)
invite("MatchRoom(Clone)/Tools/InviteBtn")
waitfor(function() return call("MatchRoomPlayer.Of", berta) end)
wait(3)
quit(0)
