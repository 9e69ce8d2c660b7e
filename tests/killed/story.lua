-- A guest comes in and asks the server to remember one number after the other, until somebody ends his client.
local function shown(path)
  local node = find("Canvas/UIParent/" .. path)
  return node and node:shown() and node
end
local function inLobby() return shown("ZhuChengUI(Clone)/Role") end
local function guest()
  return shown("login(Clone)/Center/LoginBg/Login") or shown("login(Clone)/Center/SwitchNumBg/FastRegister")
end
waitfor(guest, 120)
wait(0.3)
guest():click()
waitfor(function() return inLobby() or shown("createcharacterui(Clone)/SureBtn") end, 120)
if not inLobby() then
  wait(0.3)
  shown("createcharacterui(Clone)/SureBtn"):click()
  waitfor(inLobby, 120)
end
local number = 1000
while call("PrefsService.GetGuiderFuncOpen", number + 1) do number = number + 1 end
log("has", number)
while true do
  number = number + 1
  local answered = false
  log("asks", number)
  call("ServerAPI.Ask", 13, {tp = 5, func = tostring(number)}, {call = function(reply)
    if get(reply, "outcome") == 0 then log("kept", number) end
    answered = true
  end})
  waitfor(function() return answered end, 60)
end
