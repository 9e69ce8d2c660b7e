-- Berta agrees to be Anna's friend, answers her, and founds a guild.
local function says(path, text)
  return shown(path) and string.find(find(windows .. path):text(), text, 1, true)
end
enter()
hear()

local friends = "FriendInfo(Clone)/"
local first = friends .. "Panel/Messages/Viewport/Content/00/"
local Friends, Guild, Mail, Chat = 6, 12, 1, 25
call("UITool.GetGotoByFunctionType", Friends, "")
repeat
  press(friends .. "Root/BlackBtn")
  press(friends .. "Root/InfoBtn")
  wait(2)
until says(first .. "Event", "想加你为好友")
shot("messages.png")
press(first .. "Agree")

-- In private
local chat = "Chat(Clone)/Root/"
local line = chat .. "Chat/Viewport/Content/"
press(friends .. "Root/FriendBtn")
press(friends .. "Panel/Players/Viewport/Content/00/OprIm1")
waitfor(function() return says(line .. "Line1/Text", "你好我是安娜") end)
find(windows .. chat .. "Bar/Field"):type("你好呀！一起来吗？")
press(chat .. "Bar/Send")
wait(1)
press(chat .. "Close")
press(friends .. "Back")

-- A letter has a gift for everybody, and one comes from Anna.
call("UITool.GetGotoByFunctionType", Mail, "")
local letters = "MailList(Clone)/Root/Left/Mails/Viewport/Content/"
for _, letter in ipairs({"00", "02"}) do
  press(letters .. letter)
  press("MailList(Clone)/Root/Right/Receive")
  press("GetItem(Clone)/Sure")
  waitfor(function() return not find(windows .. "GetItem(Clone)") end)
end
wait(1)
shot("mails.png")
press("MailList(Clone)/Root/Close")

call("UITool.GetGotoByFunctionType", Guild, "")
press("GuildList(Clone)/Creat")
local creation = "CreatGuild(Clone)/Panel/"
there(creation .. "Name")
wait(1)
find(windows .. creation .. "Name"):type("柏塔的船")
find(windows .. creation .. "Motto"):type("一起去海边")
press(creation .. "OK")
press("TishiSelect(Clone)/Root/OK")
waitfor(function() return says("GuildInfo(Clone)/Menu/Info/Left/Name", "柏塔的船") end)
call("UITool.GetGotoByFunctionType", Chat, "")
press(chat .. "Tabs/Tab2")
waitfor(function() return says(line .. "Line1/Text", "我来了") end)
find(windows .. chat .. "Bar/Field"):type("欢迎")
press(chat .. "Bar/Send")
waitfor(function() return says(line .. "Line2/Text", "欢迎") end)
wait(1)
quit(0)
