// Where a new player is led: first lessons, first fight, lobby. Who closes the window on the way goes on there when he
// is back; who leaves for the lobby is through.
#pragma once

#include "data/FunctionOpenData.h"
#include "engine/scene/routine.h"

class NewGuiderUI {
 public:
  static void EnterTraining();    // the first lessons
  static void FightFirst();       // the first fight: with robots, and opponents who do half as well
  static void Leave();            // from either of them to the lobby, which asks for a name
  static void Begin();            // wherever a player belongs who has just logged in
  static bool IsFirstVisit();     // of the square, by somebody who learns; true once
  static bool IsOpen();           // a lesson is shown in the lobby
  static std::string Bookmark();  // of this player, on this device: how far he is on that way. Empty: not on it
  static void SetBookmark(const std::string& place);

  // In the lobby, for those who began with lessons
  static void ShowFunction(FunctionType type);  // that has just opened
  static void ShowFirstRoom();                  // once each: the way into a match, then into a room of his own
  // A lesson that he closed instead of following it comes back once, when he is next in the lobby.
  static std::optional<FunctionType> Missed();
  static void ShowAgain(FunctionType type);
  static void Forget(FunctionType type);  // he found the way himself
  static Routine AskForName();            // of whoever has none, before anything else
};
