// Tools for those who build scenes, to be put on an object of one.
#pragma once

#include "dev/DebugPanel.h"

class Camera;
class TestShowLabel;
class Texture;
struct Mesh;

// Shows the object's surfaces with and without their ink.
class TestShader : public DebugPanel {
 public:
  std::string newShader = "ink", diffuseShader = "lit";
  void OnStarted() override;
  FIELDS(newShader, diffuseShader)

 private:
  void Change(bool toNew);
  struct Pictures {
    std::shared_ptr<Texture> main, normal, cube;
  };
  std::vector<Pictures> kept;  // one per material
};

// Whether the map's picture outlives a pause.
class TestMinMap : public DebugPanel {
 public:
  Ref<SceneObject> perfabShowLabelObject;  // of a TestShowLabel
  void OnStarted() override;
  void OnPaused() override { Tell(true); }
  void OnResumed() override { Tell(false); }
  FIELDS(perfabShowLabelObject)

 private:
  void Keep(bool on);
  void Tell(bool away);
  Ref<Camera> camera;
  std::shared_ptr<Texture> picture, before;
  Ref<TestShowLabel> lines;
};

// A mesh to look at in a debugger.
class TestShowTris : public Component {
 public:
  std::shared_ptr<Mesh> mesh;
  std::vector<int> tris;
  std::vector<Vec3> verts;
  FIELDS(mesh, tris, verts)
};
