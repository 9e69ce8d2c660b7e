// A node's table of pictures, to choose from by number.
#pragma once

#include "engine/ui/widgets.h"

class ChangeSprite : public Component {
 public:
  std::vector<std::shared_ptr<Sprite>> Sprites;
  std::vector<Ref<Image>> images;
  void ChangeSprites(int index);  // out of range: no change
  FIELDS(Sprites, images)
};
