-- Anna finds Berta among the players, talks to her, and joins the guild that Berta founds.
local function says(path, text)  -- a node's text holds it
  return shown(path) and string.find(find(windows .. path):text(), text, 1, true)
end
enter()
hear()
shot("lobby.png")

-- Whoever is in the game comes first.
local friends = "FriendInfo(Clone)/"
local first = friends .. "Panel/Players/Viewport/Content/00/"
local Friends, Guild, Chat = 6, 12, 25
call("UITool.GetGotoByFunctionType", Friends, "")
repeat
  press(friends .. "Root/BlackBtn")
  press(friends .. "Root/AddBtn")
  wait(2)
until says(first .. "Name", "游客")
shot("players.png")
press(first .. "OprIm")
press(friends .. "Root/FriendBtn")
waitfor(function() return says(first .. "Name", "游客") end)
shot("friends.png")

-- In private
press(first .. "OprIm1")
local chat = "Chat(Clone)/Root/"
local line = chat .. "Chat/Viewport/Content/"
there(chat .. "Bar/Field")
wait(1)
find(windows .. chat .. "Bar/Field"):type("你好我是安娜#7")
press(chat .. "Bar/Send")
waitfor(function() return says(line .. "Line2/Text", "对你说") end)
shot("private.png")
press(chat .. "Close")
press(friends .. "Back")

-- A hat for Berta comes by mail.
local Recharge, Hat = 24, 107
call("UITool.GetGotoByFunctionType", Recharge, "")
press("RechargeUI(Clone)/Packs/Viewport/Content/03/Pack")
press("GetItem(Clone)/Sure")
wait(1)
press("RechargeUI(Clone)/Back")
call("Screens.Open", "TishiGiveUI", Hat)
press("GiveInfo(Clone)/Root/Friends/List/Viewport/Content/00")
press("GiveInfo(Clone)/Root/Give")
press("TishiSelect(Clone)/Root/OK")
waitfor(function() return not find(windows .. "GiveInfo(Clone)") end)

-- Berta's guild is there soon.
call("UITool.GetGotoByFunctionType", Guild, "")
local guilds = "GuildList(Clone)/Panel/"
repeat
  there(guilds .. "Search")
  wait(1)
  find(windows .. guilds .. "Search"):type("柏塔的船")
  press(guilds .. "SearchBtn")
  wait(2)
until says(guilds .. "List/Viewport/Content/00/Name", "柏塔的船")
press(guilds .. "List/Viewport/Content/00/Join")
waitfor(function() return says("GuildInfo(Clone)/Menu/Info/Left/Name", "柏塔的船") end)
wait(1)
shot("guild.png")
call("UITool.GetGotoByFunctionType", Chat, "")
press(chat .. "Tabs/Tab2")
there(chat .. "Bar/Field")
wait(1)
find(windows .. chat .. "Bar/Field"):type("我来了")
press(chat .. "Bar/Send")
waitfor(function() return says(line .. "Line2/Text", "欢迎") end)
shot("guild_chat.png")
quit(0)
