survive_with_anna()
