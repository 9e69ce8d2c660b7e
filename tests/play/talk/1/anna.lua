-- Anna takes Berta into a level, and they talk. What their microphones hear is noise.
lead(1104, "NormalName")
talk()
quit(0)
