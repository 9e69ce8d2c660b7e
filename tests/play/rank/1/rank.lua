-- A rank battle alone: the stage, the ready room, the fight, and the search for the next one.
hurry(4)
enter()
hear()
call("MapAction.EnterZhanJieScene")
there("StepModelSelect(Clone)/MoreBtn")
wait(1.5)
press("StepModelSelect(Clone)/MoreBtn")
local room = "RankRoomReady(Clone)/"
there(room .. "Cards/Card2/Info")
wait(4)
press(room .. "Back")
press("StepModelSelect(Clone)/MoreBtn")
start(room, "StateBtn")
fight(3)
after(room .. "MarryTime")  -- 再来一局
quit(0)
