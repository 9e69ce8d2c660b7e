-- Whatever he broke off: he is in the lobby, and has his name.
hurry(4)
login()
there("ZhuChengUI(Clone)/Role/Name")
wait(1)
assert(shown("ZhuChengUI(Clone)/Role/Name"):text() ~= "", "no name")
quit(0)
