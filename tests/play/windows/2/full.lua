-- Each window full, and with the longest names.
gallery(true)
places()
quit(0)
