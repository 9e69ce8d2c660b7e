// Red packets: diamonds in a few shares, for whoever grabs one first. Players send them, and so does the event.
#pragma once

#include <string>
#include <vector>

#include "core/TimeAction.h"
#include "engine/base/json.h"
#include "net/SocketLogic.h"

struct RedPacket {
  enum Request { List = 8, Send, Grab, Details };
  static void Ask(Request tp, const Json& request, OnReply then);

  int id = 0, sender = 0;     // a role; below 0: the event
  int copies = 0, taken = 0;  // shares
  int value = 0, got = 0;     // diamonds: of all, and of the player's share
  DateTime opens;
  bool received = false;  // by the player, perhaps too late to get anything
  std::string from, wish, luckiest;

  static RedPacket FromJson(const Json& entry);
  enum class State { Closed, Open, Got, Gone };
  State Is() const;
};

// What the event allows: "62,item,diamonds for each,most items,?,fewest shares,packets a day,shares a day".
struct RedPacketRules {
  int condition = 0, item = 0, worth = 10, most = 1, fewest = 1, perDay = 1, grabsPerDay = 1;
  std::string text;
  static RedPacketRules Now();
};
