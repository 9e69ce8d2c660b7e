-- Anna takes Berta along to the island. They land side by side, and win together.
enter()
hear()
local berta = call("Role.OwnId") == 1001 and 1002 or 1001
hotfix("CustomInviteFriendUI.Refusal", function() return "" end)  -- they aren't friends yet
press("ZhuChengUI(Clone)/RightButtom/mDaTaoShaBtn")
press("dtsmodelselectui(Clone)/More")
press("dtsroomreadyui(Clone)/Invite")
there("CustomInviteFriend(Clone)/Panel")
wait(1)
call("CustomInviteFriendUI.SetFriendArray", find(windows .. "CustomInviteFriend(Clone)"),
  {list = {{id = berta, info = "贝塔;2;1;0;13;4", equip = "101,10001", fs = 0, camp = 0}}})
press("CustomInviteFriend(Clone)/Panel/List/Viewport/Content/00/Invite")
press("CustomInviteFriend(Clone)/Panel/Close")
there("dtsroomreadyui(Clone)/Seats/Seat1/Info/Ready", 240)
shot("ready.png")
while not find(windows .. "dtsmapui(Clone)") do
  click("dtsroomreadyui(Clone)/Start")
  wait(3)
end
fight()
wait(8)
shot("landed.png")
win()
there("dtsfightresult2(Clone)", 60)
wait(2)
shot("result.png")
quit(0)
