-- Back in the lobby, and off again in the middle of a training.
hurry(4)
login()
there("ZhuChengUI(Clone)")
wait(0.6)
call("Screens.Open", "NewerTrainUI")
there("GuiderUI(Clone)")
wait(0.6)
quit(0)
