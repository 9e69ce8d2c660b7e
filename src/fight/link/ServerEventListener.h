// The way into a fight, through it and out of it.
#pragma once

#include <string>

class GameObject;
class Json;
class Routine;
struct ZhuchengUserInfo;

class ServerEventListener {
 public:
  static void EnterFight();                             // loads the map of the room's fight
  static void ConnectToFightServer(const Json& start);  // the message that starts it names a server, or none
  static void ShowFightResult(const Json& settlement);
  static Routine WaitFinishUI(Json settlement);               // the banner that ends the fight plays out first
  static void ProcessSendMessage(const GameObject& message);  // chat, announcements, voice lines
  // Somebody in the city, or what is new about him; null when it is about nobody known.
  static const ZhuchengUserInfo* ZhuchengUserInfoFmt(const GameObject& user);
};
