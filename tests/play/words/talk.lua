-- Two in a room: one chooses what they fight about, the other one follows.
local room = "RoomInfo(Clone)/"
local function rooms()
  enter()
  wait(0.5)
  return press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
end
function lead(style, plates)
  rooms()
  press("RoomList-new(Clone)/CreateBtn")
  there(room .. "ModeBtn")
  call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), style)
  waitfor(function()
    for seat = 2, 8 do
      local plate = room .. plates .. "/Plate" .. seat
      if shown(plate .. "/Ready") and find(windows .. plate .. "/Name"):text():find("游客") then return true end
    end
  end)
  wait(1)
  start(room, "GameStartBtn")
  return fight()
end
function follow()
  rooms()
  local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
  waitfor(function() return find(first) and find(first .. "/GameState/state"):text() == "等待开始" end)
  wait(2)
  tap(first)
  there(room .. "GameStartBtn/ReadyBtn")
  wait(1)
  if shown(room .. "GameStartBtn/ReadyBtn") then press(room .. "GameStartBtn") end
  return fight()
end

-- With a mate, both press the button for talk, and each hears the other.
function talk()
  local heard
  hotfix("FighterHead.ShowSpeaking", function(self, speaks)
    heard = heard or speaks
    original(self, speaks)
  end)
  local button = "fightpanel(Clone)/YoumeTalk"
  press(button)
  waitfor(function() return find(windows .. button .. "/Text"):text() == "在线" end)
  waitfor(function() return heard end)
  shot("talk.png")
  wait(5)  -- the other one may be a little behind
  press("fightpanel(Clone)/Set")  -- nobody listens to who looks at the menu
  return waitfor(function() return find(windows .. button .. "/Text"):text() == "离线" end)
end
-- Among opponents, each holds the button, speaks, and hears what the other one has said.
function shout()
  local heard
  hotfix("VoiceChatBridge.PlayeVoice", function(voice, over)
    heard = heard or voice ~= nil
    original(voice, over)
  end)
  local button = windows .. "fightpanel(Clone)/BattleVoiceUI/Voice"
  local function hold(seconds)
    waitfor(function() return find(button):free() end)
    find(button):press()
    wait(seconds)
    return find(button):release()
  end
  there("fightpanel(Clone)/BattleVoiceUI/Voice")
  hold(0.1)  -- whether he wants the microphone is asked once, and then he hears that it works
  press("TishiSelect(Clone)/Root/OK")
  expect("TishiSelect(Clone)/Root/Msg", "获取录音权限成功，您可以尽情的用语音来说话的哦")
  press("TishiSelect(Clone)/Root/Cancel")
  local function speak()
    hold(1.5)
    wait(2)
  end
  waitfor(function()  -- the other may not be there yet
    speak()
    return heard
  end)
  local sent
  hotfix("TipUI.Show", function(text)
    sent = sent or text == "语音已发送"
    original(text)
  end)
  waitfor(function()  -- whoever was heard is there and hears this, unless it is still on its way when the speaker leaves
    speak()
    return sent
  end)
  shot("shout.png")
end
