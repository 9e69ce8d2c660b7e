/*
 * Sets the sprite chosen by number on each image whose reference isn't empty.
 */
#include "ui/ChangeSprite.h"

static const RegisterComponent<ChangeSprite> registered;

void ChangeSprite::ChangeSprites(int index) {
  if (index < 0 || index >= static_cast<int>(Sprites.size())) return;
  for (const Ref<Image>& image : images)
    if (image) image->SetSprite(Sprites[static_cast<size_t>(index)]);
}
