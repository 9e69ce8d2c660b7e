-- Without its servers the client asks until the player's network is back. The question comes through a patch.
local asked = 0
hotfix("TishiSelectUI.RsShowOK", function(message, ...)
  asked = asked + 1
  original(asked .. "：" .. message, ...)
end)

local box = "Canvas/UIParent/TishiSelect(Clone)/Root/"
for time = 1, 2 do
  waitfor(function()
    local message = find(box .. "Msg")
    return message and message:text():find(time .. "：无法连接服务器", 1, true)
  end)
  wait(0.5) -- it opens with a move
  shot("asked" .. time .. ".png")
  tap(box .. "Cancel")
end
quit(0)
