-- Each window as a new player sees it.
hurry(4)
gallery()
quit(0)
