-- Each window full, and with the longest names.
enter()
settle()
gallery()
places()
quit(0)
