-- He is in the lobby, which asks for his name. Then he closes the game in his first fight.
login()
press("ChangeName(Clone)/Root/OK")
there("Guider(Clone)")
shot("rooms.png")
press("Guider(Clone)/Skip")
call("NewGuiderUI.FightFirst")
fight()
quit(0)
