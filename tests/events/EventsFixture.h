// A player with some progress, among the events that the servers hold.
#pragma once

#include "data/GameCache.h"
#include "data/Role.h"
#include "tests/Fixture.h"

class EventsTest : public ClientTest {
 protected:
  void SetUp() override;
  static Role& Me() { return *GameCache::GameUserInfo; }
  static void Own(int item, int count);
  static void Record(int event, const char* canDraw, const char* hasDraw, const char* other = "");
};

// Draws, too.
class EventWindows : public EventsTest {
 protected:
  EventWindows() { drawing = true; }
  void SetUp() override;
  void Finish(const std::string& picture);      // once everything is loaded
  void ShowPanels(const std::string& picture);  // of all events, kind by kind
  void ShowNewYear(const std::string& picture);
};
