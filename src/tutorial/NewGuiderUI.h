// Where a new player is led: first lessons, first fight, lobby. Each is remembered as it begins, so that whoever breaks
// one off, or loses his link in it, isn't led there again.
#pragma once

#include "data/FunctionOpenData.h"
#include "engine/scene/routine.h"

class NewGuiderUI {
 public:
  static void EnterTraining();  // the first lessons
  static void FightFirst();     // the first fight: with robots, and opponents who do half as well
  static void Leave();          // from either of them to the lobby, which asks for a name
  static void Begin();          // wherever a player belongs who has just logged in
  static bool IsFirstVisit();   // of the square, by somebody who learns; true once
  static bool IsOpen();         // a lesson is shown in the lobby

  // In the lobby, for those who began with lessons
  static void ShowFunction(FunctionType type);  // that has just opened
  static void ShowFirstRoom();                  // once each: the way into a match, then into a room of his own
  // A lesson that he closed instead of following it comes back once, when he is next in the lobby.
  static std::optional<FunctionType> Missed();
  static void ShowAgain(FunctionType type);
  static void Forget(FunctionType type);  // he found the way himself
  static Routine AskForName();            // of whoever has none, before anything else
};
