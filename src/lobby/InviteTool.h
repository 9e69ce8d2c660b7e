// Joins friends who asked the player along.
#pragma once

class Json;

class InviteTool {
 public:
  static void BeInvitedToCustomFight(const Json& invitation);
  static void BeInvitedToPiPeiSai(const Json& invitation);    // matched game
  static void BeInvitedToZhanjieSai(const Json& invitation);  // rank battle
  static void BeInvitedToDTS(const Json& invitation);         // battle royale
  static void BeInvitedToDaLuanDou(const Json& invitation);   // brawl
};
