-- Anna opens a room, and fights with Berta and the robots in ways that she chooses in its menu.
lead_rounds({
  {style = 1107, name = "运输大战"}, {style = 1102, name = "推塔"}, {style = 1108, name = "抢地盘"},
  {style = 1101, name = "抢气球"},
})
quit(0)
