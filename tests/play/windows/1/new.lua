-- Each window as a new player sees it.
enter()
gallery()
places()
quit(0)
