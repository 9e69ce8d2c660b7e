// Joins friends who asked the player along, and asks others.
#pragma once

#include <functional>

class Json;
struct ChatInfo;

class InviteTool {
 public:
  static void BeInvitedToCustomFight(const Json& invitation);
  static void BeInvitedToPiPeiSai(const Json& invitation);    // matched game
  static void BeInvitedToZhanjieSai(const Json& invitation);  // rank battle
  static void BeInvitedToDTS(const Json& invitation);         // battle royale
  static void BeInvitedToDaLuanDou(const Json& invitation);   // brawl
  static void GetRefuseInviteMsg(int inviter);                // he doesn't come
  static void BerefuseInvite(const Json& notice);             // a friend doesn't

  // Everybody reads in the world's channel that the player's room looks for people, and can join from that line.
  static void SendInviteToChat();
  static void JoinFromChat(const ChatInfo& line, const std::function<void()>& joined);
};
