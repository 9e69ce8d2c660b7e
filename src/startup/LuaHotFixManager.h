// Runs patch scripts before the login: from the bundle that the update brings, or from a developer's folder.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "startup/MD5Tools.h"

// What both have in common: one script withdraws what the others did. It runs when the runner is switched off.
class PatchRunner : public Component {
 public:
  void OnStarted() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void LuaDispose();

 protected:
  virtual void Load() = 0;
  // False when it fails: those after it may count on it, and don't run.
  bool Take(const std::string& name, const std::string& text, bool withdraws);
  std::string luaDisposeText;
};

class LuaHotFixManager : public PatchRunner {
 public:
  // Only scripts that the makers signed, exactly as they are run. Nothing otherwise.
  static std::vector<MD5Tools::Script> ReadSigned(class Bundle& bundle);
  static bool IsSigned(const std::vector<MD5Tools::Script>& scripts, std::string_view signature);
  void DoStringAll(const std::vector<MD5Tools::Script>& scripts);

 protected:
  void Load() override;
};

// For developers, placed on an object of a scene: modules that `require` each other, "name.lua.txt" each.
class LuaLocalHotFixManager : public Component {
 public:
  static std::string localPath();
  void LuaEnvDoString(const std::string& module);
  void OnStarted() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  std::string luaDispose;  // the module that withdraws what the others did
};

// For developers: plain files. F6 withdraws them, F7 loads them anew.
class LocalHotFixManagerByLuaAtPath : public PatchRunner {
 public:
  static std::string Folder();
  void LoadAssetAtPath();
  void OnFrame() override;

 protected:
  void Load() override { LoadAssetAtPath(); }
};
