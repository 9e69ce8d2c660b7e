follow()
shout()
quit(0)
