// What contributions to the own team buy.
#pragma once

#include "economy/CampShopUI.h"

class GuildShopUI : public UISingletonMono<GuildShopUI, CampShopUIMono> {
 public:
  static void Show() { Open("guildshop", {}, {.once = true}); }
  void OnStarted() override;
};
