survive_with_berta()
