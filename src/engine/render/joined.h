// Draws the shapes below its object together: those that differ in nothing but place and colour take one call. Each
// stays a visual of its own that may come and go, move, hide and change at any time.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/render/renderers.h"

class Joined : public Component {
 public:
  static constexpr size_t Most = 100;  // parts in one call
  struct Group {                       // parts that look alike
    std::vector<MeshVisual*> parts;
    std::vector<std::pair<std::shared_ptr<Mesh>, uint32_t>> meshes;  // with the versions that the card has
    std::vector<const Material*> materials;
    const Joined* figure = nullptr;
    size_t firstRow = 0;  // of those that place the parts
    Vec3 min{0}, max{0};  // round all that are shown, in the world
    // What the card has: all triangles, and fewer for whoever sees it from afar, which lie up to so many metres beside
    // them. Smaller parts are left out.
    static constexpr std::array<float, 6> Off{0, 0.006f, 0.012f, 0.024f, 0.06f, 0.2f};
    struct Shape {
      uint32_t handles[3]{};  // 0: not there yet
      int indices = 0;
    };
    std::array<Shape, Off.size()> shapes;

    Group() = default;
    Group(const Group&) = delete;
    ~Group();
  };

  // The groups that show anything, as their parts are now.
  static const std::vector<Group*>& Follow();
  static bool Draws(const Visual& visual);  // in one of those groups, or hidden in it
  static bool Shows(const MeshVisual& part) { return part.visible && part.ActiveAndEnabled(); }
  static void LooksChanged() { looksStale = true; }  // some material got another value

  // A line round the whole figure, as `_Outline` of a material, which it gives way to. 0: none
  float outline = 0;
  Colour rim;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Part {
    Ref<MeshVisual> visual;
    int group = -1;
  };
  bool Collect();
  bool Sort();
  bool AsBefore() const;
  void MakeGroups();
  // Four rows for each part: three of its place, one of its colour; zeros while it is hidden.
  static bool Place(Group& group, std::vector<Vec4>& rows);

  std::vector<Part> parts;
  std::vector<std::unique_ptr<Group>> groups;  // those of a single part aren't drawn
  std::optional<uint32_t> tree;                // the version of what is below when it was looked through
  static inline bool looksStale = true;
};
