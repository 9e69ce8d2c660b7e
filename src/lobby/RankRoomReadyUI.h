// The room in which a team gets ready for rank battles.
#pragma once

class RankRoomReadyUI {
 public:
  static void PreLoad();  // reads its bundle ahead
};
