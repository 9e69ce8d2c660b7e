-- Each window full, and with the longest names.
hurry(4)
gallery(true)
places()
quit(0)
