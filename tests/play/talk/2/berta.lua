follow()
talk()
quit(0)
