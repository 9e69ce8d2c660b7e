// Where scenes come from: "login" is built into the application, "bundle.scene" lies in a bundle of its own.
#pragma once

class SceneFiles {
 public:
  static void Use();
};
