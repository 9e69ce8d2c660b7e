-- Each window as a new player sees it.
gallery()
quit(0)
