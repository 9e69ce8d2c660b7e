// A client without drawing: it runs frames as fast as it can, opens windows, presses nodes.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/scene/component.h"
#include "engine/scene/engine.h"

// A picture of the screen into the tests' temporary folder.
void KeepPicture(const std::string& file);

class ClientTest : public testing::Test {
 protected:
  void SetUp() override;
  void TearDown() override;
  Scope scope;           // owns what a test subscribes to
  bool drawing = false;  // set in the constructor of tests that take pictures; nothing else is drawn

  // At 30 a second.
  void RunFrames(int count = 1);
  void RunSeconds(double seconds);  // of game time
  // Until the condition is met; false when that takes more than `limit` seconds of the wall clock. On a busy machine
  // each of them is longer.
  bool RunUntil(const std::function<bool()>& condition, double limit = 60);

  // What the first scene has for windows: canvas, their root, the camera, the bundle loader.
  void MakeInterface();
  void LoadTables();                                                   // the game's own
  void Shoot(const std::string& name) { KeepPicture(name + ".png"); }  // only in tests that draw

  // A finger on the middle of a node, down and up again. The path starts at the root: "Canvas/UIParent/...".
  bool Press(std::string_view path);
  bool Press(Ref<SceneObject> node);
  std::string TextOf(std::string_view path);

  // Errors and warnings logged so far; the test fails at its end when some are left, and here when one tells of a
  // binding that leads nowhere.
  std::vector<std::string> TakeLog();

 private:
  std::vector<std::string> logged;
};
