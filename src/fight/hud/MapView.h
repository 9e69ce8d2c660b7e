// The map of a fight in a window: what the camera above the ground sees, all of it or a part, with marks for what is
// there. It belongs on the node of a raw picture; marks are nodes below it, and follow by themselves. All maps of a
// fight share one picture, which is drawn anew once in a while.
#pragma once

#include "engine/physics/physics.h"
#include "engine/ui/widgets.h"

class Camera;
struct MapPicture;

class MapView : public DragHandler {
 public:
  bool pans = false;  // a finger moves it while it shows a part
  FIELDS(pans)

  // `reach`: metres from the middle up to the edge; 0 shows everything. It never shows what lies beyond the picture.
  void Look(Vec3 middle, float reach);
  Vec3 Middle() const;
  Vec2 PlaceOf(Vec3 point) const;          // in units from the node's middle
  Hit GroundAt(Vec2 place) const;          // no hit: nothing is there
  static bool MayLand(const Hit& ground);  // not in the water, nor on what keeps fighters in

  Event<Vec2> tapped;  // a place, as above

  // Somebody or something; empty while it is nowhere. What lies outside the map is shown at its edge if `atEdge`.
  using Where = std::function<std::optional<Vec3>()>;
  void Mark(Ref<SceneObject> node, Where where, bool atEdge = false);
  void MarkTurning(Ref<SceneObject> node, std::function<Ref<SceneObject>()> who);  // it points where he looks
  void Ring(Ref<SceneObject> node, Where middle, std::function<float()> radius);   // a MapRing
  void Line(Ref<SceneObject> node, Where from, Where to);

  void OnCreated() override;
  void OnFrame() override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent&) override { dragged = false; }
  void OnDrag(const PointerEvent& event) override;

 private:
  Vec2 Half() const;  // of the node, in units
  void Clamp();
  void Show();
  void Place(SceneObject& node, std::optional<Vec3> point, bool atEdge) const;

  std::shared_ptr<MapPicture> picture;
  Vec2 middle{0.5f}, part{0.5f};  // of the whole picture: what the node shows, and half of how much
  std::vector<std::function<void()>> marks;
  Ref<RawImage> image;
  bool dragged = false;
};

// A thin circle as large as its node.
class MapRing : public Graphic {
 public:
  float width = 2;  // units
  FIELDS_AFTER(Graphic, width)

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
};
