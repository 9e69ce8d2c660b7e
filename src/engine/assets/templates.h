// Templates and scenes written as XML; docs/templates.md tells how.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;

struct TemplateFault {
  std::string file;
  int line;
  std::string text;
};

class Templates {
 public:
  // How a template finds what it names: sprites, textures, meshes, other templates' parts.
  using Finder = std::function<std::shared_ptr<void>(std::string_view type, std::string_view name)>;

  // Null when the text is no XML. Anything else that is wrong is left out and told in `faults`.
  static std::shared_ptr<SceneObject> Parse(std::string_view xml, const std::string& file, const Finder& find,
                                            std::vector<TemplateFault>* faults = nullptr);
};
