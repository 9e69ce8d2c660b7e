// Scenes by their unique path "bundle.scene".
#pragma once

#include <memory>
#include <string>
#include <string_view>

class SceneObject;
template <class T>
class Ref;

// A change of scene under way.
class SceneLoad {
 public:
  bool Done() const;       // the new scene's OnCreated hooks have run
  bool Failed() const;     // the old scene stays
  float Progress() const;  // 0..1

 private:
  friend class Scenes;
  struct State;
  std::shared_ptr<State> state;
};

class Scenes {
 public:
  // Ends the old scene's objects except kept ones, makes all new ones, then runs their hooks. False when there is no
  // such scene: then nothing changed.
  static bool Load(std::string_view path);
  static SceneLoad LoadAsync(std::string_view path);
  static const std::string& Current();

  // Where scenes come from: given a path, a template whose children become the scene's objects, or null.
  using Source = std::shared_ptr<SceneObject> (*)(std::string_view path);
  static void SetSource(Source source);
};
