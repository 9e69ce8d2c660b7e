// Templates, scenes and models written as XML; docs/templates.md tells how.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Bundle;
class SceneObject;

struct TemplateFault {
  std::string file;
  int line;
  std::string text;
};

class Templates {
 public:
  // Null when the text is no XML. Anything else that is wrong is left out and told in `faults`, or in the log when that
  // is null. Sprites, meshes and parts come from `bundle` and from what it depends on; null: from what is built in.
  static std::shared_ptr<SceneObject> Parse(std::string_view xml, const std::string& file, Bundle* bundle,
                                            std::vector<TemplateFault>* faults = nullptr);
};

// Names for the numbers of an enumeration, in their order from 0; templates write the names.
void AddEnumNames(std::string_view type, std::vector<std::string> names);
