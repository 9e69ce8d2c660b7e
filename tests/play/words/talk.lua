-- In a fight with a mate, both press the button for talk, and each hears the other.
function talk()
  local heard
  hotfix("FighterHead.ShowSpeaking", function(self, speaks)
    heard = heard or speaks
    original(self, speaks)
  end)
  fight()
  local button = "fightpanel(Clone)/YoumeTalk"
  press(button)
  waitfor(function() return find(windows .. button .. "/Text"):text() == "在线" end, 10)
  waitfor(function() return heard end, 60)
  shot("talk.png")
  wait(5)  -- the other one may be a little behind
  press("fightpanel(Clone)/Set")  -- nobody listens to who looks at the menu
  return waitfor(function() return find(windows .. button .. "/Text"):text() == "离线" end, 10)
end
