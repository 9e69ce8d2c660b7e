// Letters from the game, with or without gifts.
#pragma once

#include <string>

#include "host/State.h"

namespace host {

class Game;

struct Letter {
  std::string title, text;
  std::string gifts = {};  // "1,500,0;70002,1,0", a man's and a woman's on both sides of "#"
  std::string sender = "系统";
};
// He hears of it at once when he is there.
void Send(Game& game, Player& player, const Letter& letter);

}  // namespace host
