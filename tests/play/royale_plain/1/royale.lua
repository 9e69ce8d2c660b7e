survive_alone()
