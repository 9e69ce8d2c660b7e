-- One calls the other one onto the square. There a friend is seen where he walks, and greets back, and dances.
function meet(name, calls)
  local own, friend, from, greets, greeted, square, danced
  hotfix("ZhuchengPlayerManager.Move", function(self, ...)
    own = self
    original(self, ...)
  end)
  hotfix("OtherPlayerController.StepTo", function(self, place, ...)
    friend, from = self, from or place
    original(self, place, ...)
  end)
  hotfix("OtherPlayerController.Wave", function(self)
    greeted = true
    original(self)
  end)
  hotfix("SquareFriends.Greet", function(self, ...)
    greets, square = true, self
    original(self, ...)
  end)
  hotfix("OtherPlayerController.Show", function(self, gesture)
    danced = true
    original(self, gesture)
  end)
  if calls then
    press("ZhuChengUI(Clone)/Chat/City")
    press("Zhucheng(Clone)/Square/Side/Call")
    press("CustomInviteFriend(Clone)/Panel/List/Viewport/Content/00/Invite")
    press("CustomInviteFriend(Clone)/Panel/Close")
  else
    accept()
  end
  there("Zhucheng(Clone)/Back")
  waitfor(function() return friend end)
  wait(1)
  local stick = find(windows .. "Zhucheng(Clone)/LeftJoy1/LeftJoyImage")
  stick:press()
  stick:drag(0, 60)
  wait(0.7)
  stick:release()
  waitfor(function()
    local at = friend:place()
    return math.sqrt((at.x - from.x) ^ 2 + (at.z - from.z) ^ 2) > 2
  end)
  shot("friend.png")
  waitfor(function()  -- somebody may walk past, before his plate; he may be far away, or behind
    if greets then return true end
    local plate = call("MainScene.PlateOf", find(windows .. "Zhucheng(Clone)"), name)
    if not plate then
      call("ZhuchengPlayerManager.FindPathAndMove", own, (friend:place()))
    elseif plate:free() then
      plate:click()
    else
      call("ZhuchengPlayerManager.RotateCamera", own, {x = 30, y = 0})
    end
  end)
  waitfor(function() return greeted end)
  wait(0.3)
  shot("greeting.png")
  wait(1)
  call("SquareFriends.Dance", square, call("Item.GetItemByID", 90002))
  waitfor(function() return danced end)
  wait(0.6)
  shot("dance.png")
  return wait(1)
end
