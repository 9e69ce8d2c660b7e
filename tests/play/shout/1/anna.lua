-- Anna and Berta shout at each other in a brawl.
lead(4, "LuanDouName")
shout()
quit(0)
