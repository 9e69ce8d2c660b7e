-- Without its servers the client asks until the player's network is back. The question comes through a patch.
local asked = 0
hotfix("TishiSelectUI.RsShowOK", function(message, ...)
  asked = asked + 1
  original(asked .. "：" .. message, ...)
end)

-- Patches find what they name, in every room of the game.
for _, name in ipairs({
  "UtilTool.GetTimeLong", "AudioManager.ClearOtherSound", "HttpServerUI.Show", "ServerAPI.CheckCreatType",
  "RoleInfoChangeLogic.RoleInfoChange", "BagUI3.Show", "ItemPropertyUI.Show", "GuildInfoUI.GetJob",
  "ChatChangeLogic.ChatChange", "RoomInfoUI.ShowMask", "LuanDouFuhuodian.GetFuhuodianLoc", "LevelMapDataChange.DataChange",
  "MapAction.EnterMain", "ServerEventListener.EnterFight", "SkillServers.GetSkillPos",
  "PaintUtil.GetCreateSizeWithTotalArea", "UIToolForFightResult.GetFinalScore", "CenterTowerManager.Ask",
  "DeviceIO.MapDicPath", "Guider.DoGuiderScript",
}) do
  local calls = 0
  hotfix(name, function() calls = calls + 1 end)
  call(name)
  hotfix(name, nil)
  assert(calls == 1, name)
end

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
