// Small pictures of what maps are built of. Each is drawn when somebody first looks at it.
#pragma once

#include <map>
#include <memory>

class Texture;

class ItemPictures {
 public:
  std::shared_ptr<Texture> Of(int item);  // null when there is no such thing

 private:
  std::map<int, std::shared_ptr<Texture>> known;
};
