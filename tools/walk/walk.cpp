// walk SHIPPED: bakes the walking meshes of the packed scenes into their bundles, as "scene.nav" beside "scene.xml".
// Scenes whose mesh is there already are left alone: packing them again takes it away.
#include <zip.h>

#include <cstdio>
#include <filesystem>

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/nav/nav.h"

namespace fs = std::filesystem;

namespace {

bool Add(const std::string& file, const std::string& name, const std::vector<uint8_t>& bytes) {
  zip_t* zip = zip_open(file.c_str(), 0, nullptr);
  if (!zip) return false;
  // The last argument leaves the bytes with the caller. libzip reads them only in zip_close, so
  // `bytes` must live until then.
  const zip_int64_t entry = zip_file_add(zip, name.c_str(), zip_source_buffer(zip, bytes.data(), bytes.size(), 0),
                                         ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE);
  if (entry >= 0) zip_file_set_dostime(zip, static_cast<zip_uint64_t>(entry), 0, 0x2821, 0);  // as all others have
  // Nothing reaches the file before zip_close. If that fails, the archive is still open, and
  // zip_discard frees it without a change to the file.
  if (entry >= 0 && zip_close(zip) == 0) return true;
  zip_discard(zip);
  return false;
}

bool Bake(const std::string& file) {
  const std::shared_ptr<Bundle> bundle = Bundle::Open(file);
  if (!bundle) return false;
  for (const std::string& asset : bundle->Names()) {
    const fs::path floor = fs::path(asset).replace_extension(".nav");
    if (fs::path(asset).extension() != ".xml" || fs::path(asset).stem() == "parts") continue;
    // A mesh that NavMesh can't load counts as missing and is baked again; Add then overwrites it.
    if (const auto known = bundle->Raw(floor.string()); known && NavMesh::Load(*known)) continue;
    const auto scene = bundle->Load<SceneObject>(asset);
    if (!scene) return false;
    // A scene without NavGround is no failure, but one with ground that gives an empty mesh is.
    if (scene->AllBelow<NavGround>(true).empty()) continue;
    const std::vector<uint8_t> mesh = NavMesh::Bake(*scene);
    if (mesh.empty()) return std::fprintf(stderr, "walk: %s: there is no floor to walk on\n", asset.c_str()), false;
    if (!Add(file, floor.string(), mesh)) return std::fprintf(stderr, "walk: can't write %s\n", file.c_str()), false;
  }
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) return std::fprintf(stderr, "usage: walk SHIPPED\n"), 2;
  Files::SetShipped(argv[1]);
  // `&=` still calls Bake for each bundle after a failure, so one bad bundle doesn't hold up the
  // others, but the exit code becomes 1.
  bool good = true;
  const fs::path scenes = fs::path(argv[1]) / "Scenes";
  if (fs::exists(scenes))
    for (const auto& entry : fs::directory_iterator(scenes))
      if (entry.path().extension() == ".rs") good &= Bake(entry.path().string());
  return good ? 0 : 1;
}
