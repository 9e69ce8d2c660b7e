-- Somebody who knows his way goes into battle with his team: a match, a fight, its settlement, and the team looks for the next match.
enter()
hear()
press("ZhuChengUI(Clone)/mJJCImg/mModeBtn")
there("FightModeSel(Clone)/Panel/Close")
wait(0.8)
press("FightModeSel(Clone)/Panel/Close")
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
local team = "MatchRoom(Clone)/"
there(team .. "GameStartBtn")
-- Somebody joins him before long.
wait(5)
wait(4)
press(team .. "mEditeBtn")
wait(0.5)
press(team .. "Edit/Panel/Close")
press(team .. "mModeBtn")
there("ModeMenu(Clone)/Bg/Close")
wait(0.6)
press("ModeMenu(Clone)/Bg/Close")
start(team, "GameStartBtn")
fight(3)
after(team .. "MarryTime")  -- 再来一局
quit(0)
