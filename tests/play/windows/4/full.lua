-- Each window full, and with the longest names.
gallery(true)
quit(0)
