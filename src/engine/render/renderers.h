// Components that draw something, and the cameras that see it.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

// Base of everything with materials.
class Visual : public Component {
 public:
  std::vector<std::shared_ptr<Material>> materials;
  bool visible = true;
  std::shared_ptr<Texture> lightmap;  // light that was baked for this visual, over its second texture coordinates
  Vec4 lightmapPlace{1, 1, 0, 0};     // scale and offset in it

  // The own copy, made on the first call; changes touch this visual alone.
  Material& OwnMaterial(size_t index = 0);
  // Shared with others; not for writing.
  std::shared_ptr<const Material> SharedMaterial(size_t index = 0) const;
  void SetMaterial(std::shared_ptr<Material> material, size_t index = 0);
  // Bakes the light of the sky for what stands still: corners and what lies below others come out darker.
  void BakeSkylight(int pixels);
  bool DrawnSinceLastFrame() const;  // or would have been, when nothing is drawn at all

  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS(materials, visible)

 protected:
  friend class Gpu;
  std::vector<bool> own;
  int lastDrawnFrame = -10;
};

class MeshVisual : public Visual {
 public:
  std::shared_ptr<Mesh> mesh;
  static constexpr float Off = 0.15f;  // metres
  std::shared_ptr<Mesh> afar;          // drawn instead where a pixel shows more than that; null: there is none
  FIELDS_AFTER(Visual, mesh)
};

// Follows bones: objects found by name below `rootBone`, or below its own parent.
class SkinnedVisual : public Visual {
 public:
  std::shared_ptr<Mesh> mesh;
  Ref<SceneObject> rootBone;
  std::vector<Ref<SceneObject>> bones;  // empty: found by the mesh's names
  bool updateOffScreen = false;
  // From the mesh's space to the world, one per bone.
  std::vector<Mat4> BonePlaces();
  FIELDS_AFTER(Visual, mesh, rootBone, bones, updateOffScreen)
};

// Draws all plain shapes below its object together, once and for all: for what never moves. Unlit ones shine.
class Merged : public Component {
 public:
  void OnCreated() override;
  FIELDS()
};

// What lies behind everything, for cameras that clear to a colour and look at the world in perspective. Its material's
// _Color is the colour above, _TintColor that of the horizon, and _Rotation turns the clouds, in degrees.
class Sky : public Visual {
 public:
  Colour above = Colour::Hex("#3f9ff0"), horizon = Colour::Hex("#c9ecff");  // at first
  void OnEnabled() override;
  void OnDisabled() override;
  static Colour Haze();  // what is far away fades into it
  FIELDS_AFTER(Visual, above, horizon)
};

// Shadows, and what surfaces are made of: dear where the processor draws.
class FineDrawing {
 public:
  static bool IsCheap();     // there is a graphics card
  static void Set(bool on);  // off at the start
  static void SoftenEdges(bool on);
};

class Light : public Component {
 public:
  Colour colour{1, 0.95f, 0.85f, 1};
  float strength = 0.95f;
  Colour ambient{0.55f, 0.56f, 0.63f, 1};
  float reach = 40;  // metres round what the main camera sees that have shadows; 0: none
  void OnEnabled() override;
  void OnDisabled() override;
  static const Light* Sun();  // the first enabled one, or null
  FIELDS(colour, strength, ambient, reach)
};

enum class CameraClear : uint8_t { Colour, Depth, Nothing };

class Camera : public Component {
 public:
  float fieldOfView = 60;  // vertical, degrees
  bool orthographic = false;
  float orthographicSize = 5;  // half the height
  float nearClip = 0.1f, farClip = 500;
  float depth = 0;           // lower draws first
  uint32_t mask = ~0u;       // layers it sees
  Ref<SceneObject> leftOut;  // it doesn't see this one, nor what is below
  CameraClear clear = CameraClear::Colour;
  Colour clearColour{0.55f, 0.8f, 0.95f, 1};
  Rectangle view{{0, 0}, {1, 1}};   // part of the screen or target
  std::shared_ptr<Texture> target;  // null: the screen

  static Ref<Camera> Main();                 // the first enabled one tagged "MainCamera"
  static const std::vector<Camera*>& All();  // enabled ones

  Vec3 WorldToScreen(Vec3 point) const;  // pixels, y up, and the distance along the view; negative behind
  Vec3 ScreenToWorld(Vec3 screenPoint) const;
  Vec3 WorldToViewport(Vec3 point) const;  // 0..1
  Vec3 ViewportToWorld(Vec3 viewportPoint) const;
  struct Line {
    Vec3 origin, direction;
  };
  Line RayThroughViewport(Vec2 viewportPoint) const;
  Line RayThroughScreen(Vec2 pixel) const;
  // Draws now, into its target, whether enabled or not.
  void Draw() const;
  Mat4 ViewMatrix() const;
  Mat4 ProjectionMatrix() const;
  Vec2 PixelSize() const;  // of its part of the screen or target
  float Aspect() const;

  void OnEnabled() override;
  void OnDisabled() override;

  FIELDS(fieldOfView, orthographic, orthographicSize, nearClip, farClip, depth, mask, clear, clearColour, view)
};

// Changes the whole picture of the camera on its object while it is switched on. The interface stays clear.
enum class FilterKind : uint8_t {
  FocusBlur,   // sharp in the middle only
  FlashWhite,  // a flash that leaves a bright rim
};
class CameraFilter : public Component {
 public:
  FilterKind kind = FilterKind::FocusBlur;
  float Seconds() const;  // since it was switched on
  void OnEnabled() override;
  FIELDS(kind)

 private:
  double begun = 0;
};

// Throws a picture ahead onto what it meets: the shadow below a figure, a mark on the ground.
class Projector : public Component {
 public:
  std::shared_ptr<Material> material;  // none: a soft dark spot
  float size = 0.5f;                   // half the picture's height
  float reach = 4;                     // from its object on; the picture fades towards the end
  uint32_t mask = ~0u;                 // layers that take it
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS(material, size, reach, mask)
};

class Screen {
 public:
  static int Width();  // pixels
  static int Height();
  // What was last drawn; `path` ends in .png.
  static bool Save(const std::string& path);
  static std::shared_ptr<Texture> Picture();
  // Whether the window lost what it showed since the last call.
  static bool TakeLost();
  // Leaves what it shows as it is, and draws nothing.
  static void Keep(bool on) { kept = on; }
  static bool Kept() { return kept; }

 private:
  static inline bool kept = false;
};
