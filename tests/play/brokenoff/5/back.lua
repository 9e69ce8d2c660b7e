-- Back in the lobby, and off again in the fight that ends a training.
hurry(4)
login()
there("ZhuChengUI(Clone)")
wait(0.6)
call("Courses.GoCombat")
there("GuiderUI(Clone)")
wait(0.6)
quit(0)
