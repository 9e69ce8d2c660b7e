/*
 * Makes a picture of an item by building it far below the map, drawing it once with a temporary
 * camera and removing both again. The texture is kept by item, so later calls return it without
 * drawing.
 */
#include "modes/usermaps/editor/ItemPictures.h"

#include "engine/render/renderers.h"
#include "modes/usermaps/MapItems.h"
#include "modes/usermaps/UGCData.h"

std::shared_ptr<Texture> ItemPictures::Of(int item) {
  constexpr Vec3 Stage{0, -3000, 0};  // out of everybody's sight
  constexpr int Width = 192, Height = 112;
  constexpr float FieldOfView = 20, Margin = 1.1f;
  // This refers to the entry in the map, so assigning it below stores the picture. An item that
  // can't be built leaves it null and is tried again on the next call.
  std::shared_ptr<Texture>& picture = known[item];
  if (picture) return picture;
  const Ref<SceneObject> thing = MapItems::InstanceObject({.ugcItem = item, .ugcPosition = Stage}, nullptr);
  if (!thing) return nullptr;
  const MapItems::Space space = MapItems::SpaceOf(*thing);
  const Quat turn = Euler({28, 32, 0});
  const Vec3 size = space.max - space.min;
  // As high and as wide as the picture is.
  const float wide =
                  std::abs(size.x * std::cos(glm::radians(32.0f))) + std::abs(size.z * std::sin(glm::radians(32.0f))),
              high = size.y + wide * 0.35f, half = std::max(high, wide * Height / Width) / 2 * Margin;
  const Ref<Camera> eye = SceneObject::Make("Eye")->Add<Camera>();
  // The camera stays disabled and draws just once, when told to below.
  eye->SetEnabled(false);
  eye->clearColour = {0, 0, 0, 0};
  eye->fieldOfView = FieldOfView;
  // Half the diagonal is added so that the near side fits too. An item of size (2, 2, 2) has a
  // half of about 1.63, which gives 9.25 plus 1.73, about 11 away.
  const float away = half / std::tan(glm::radians(FieldOfView / 2)) + glm::length(size) / 2;
  eye->Object().Place((space.min + space.max) * 0.5f - turn * Forward * away, turn);
  eye->target = picture = Texture::MakeTarget(Width, Height);
  eye->Draw();
  eye->Object().DestroyNow();
  thing->DestroyNow();
  return picture;
}
