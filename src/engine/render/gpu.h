// The graphics card: window, shaders, and what the renderer keeps there. Without drawing nothing of it is touched.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/maths.h"
#include "engine/render/draw.h"
#include "engine/render/joined.h"

class Camera;
class CameraFilter;
class MeshVisual;
class Particles;
class Projector;
class Sky;
class Texture;
class Trail;
class Visual;
struct Mesh;

class Gpu {
 public:
  static bool Ready();
  static bool HasCard();            // else the processor draws
  static inline bool fine = false;  // as in FineDrawing
  static void SetSoftEdges(bool on);
  static void Start();  // opens the window and its context
  static void Stop();
  static void Present();

  static void Bind(Texture& texture, int unit);
  static void Free(Texture& texture);
  static void Free(Mesh& mesh);
  static void Free(Joined::Group& group);
  // Where the parts of all groups are that will be drawn from now on.
  static void PlaceParts(std::span<const Vec4> rows);
  static std::vector<uint8_t> ReadTarget(const Texture& texture);  // RGBA, top row first
  static std::vector<uint8_t> ReadScreen();
  static std::string Name();
  static int64_t ShaderMemory();  // bytes of all programs

  // Directs drawing to the camera's part of its target, and clears as it says.
  static void BeginCamera(const Camera& camera);
  // Finishes what the camera has drawn into its target so far.
  static void EndCamera(const Camera& camera);
  static void ClearScreen();
  // Between the two only what throws shadows is drawn, as the sun sees it. `box` turns the world into -1..1.
  static void BeginShadows(const Mat4& box);
  static void DrawShadow(Visual& visual);
  static void DrawShadow(Joined::Group& group);
  static void EndShadows();
  static void NoShadows();
  static void FreeShadows();
  // How much of the sky each place of a mesh sees, over its second texture coordinates. Corners come out dark.
  static std::shared_ptr<Texture> BakeSkylight(Mesh& mesh, const Mat4& place, int pixels);
  static void ClearDepth();

  // `bones` for skinned meshes, in the mesh's order.
  static void Draw(const Camera& camera, Visual& visual);
  static void Draw(const Camera& camera, Joined::Group& group);
  // Particles and trails wait until this is called or something else is drawn.
  static void DrawQuads(const Camera& camera);
  // While it is on, only what others hide of a figure is drawn, flat.
  static void ShowHidden(bool on);
  // Throws a projector's picture onto a visual that was drawn already. `box` turns the world into -1..1.
  static void Project(const Camera& camera, const Projector& projector, const Mat4& box, const MeshVisual& visual);
  // Over what the present camera has drawn so far.
  static void DrawFilter(const CameraFilter& filter);

 private:
  static void MakeFrames(Texture& target);
  static void DrawMesh(const Camera& camera, Visual& visual, Mesh& mesh, const Mat4& place,
                       std::span<const Mat4> bones);
  static void DrawParticles(const Camera& camera, Particles& particles);
  static void DrawSky(const Camera& camera, const Sky& sky);
  static void DrawTrail(const Camera& camera, Trail& trail);
  static void Upload(Mesh& mesh);
  static void Upload(Joined::Group& group, size_t shape);
  static void MarkDrawn(Visual& visual);
};
