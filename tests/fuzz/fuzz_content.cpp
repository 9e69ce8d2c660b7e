// What lies in a downloaded bundle, the archive itself or one of its texts, and maps that players made. The first byte
// says as what it is read.
#include <cstdio>

#include "engine/anim/clip.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/templates.h"
#include "engine/behaviour/tasks.h"
#include "modes/usermaps/UGCData.h"
#include "tests/fuzz/Client.h"

// Everything that the archive claims to hold is read as what its ending says.
static void ReadArchive(const uint8_t* data, size_t size) {
  const std::string file = Files::Data() + "/fuzz.rs";
  Files::Write(file, std::string(TextOf(data, size)));
  const std::shared_ptr<Bundle> bundle = Bundle::Open(file);
  if (!bundle) return;
  for (const std::string& name : bundle->Names()) {
    bundle->Load<SceneObject>(name);
    bundle->Load<AnimController>(name);
  }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  StartClient();
  if (size < 1) return 0;
  const std::string_view text = TextOf(data + 1, size - 1);
  switch (data[0] % 6) {
    case 0:
      ReadArchive(data + 1, size - 1);
      break;
    case 1:
      // Copied where nothing runs: a window's code relies on its own template, and both are signed together.
      if (const auto made = Templates::Parse(text, "fuzz", nullptr)) {
        const auto nowhere = SceneObject::MakeTemplate("nowhere");
        SceneObject::Copy(*made, *nowhere);
      }
      break;
    case 2:
      AnimClip::Parse(text, "fuzz");
      break;
    case 3:
      AnimController::Parse(text, "fuzz", nullptr);
      break;
    case 4:
      TreeAsset::Parse(text, "fuzz");
      break;
    case 5:
      if (const auto map = UserMap::ParseUGCListFromString(text))
        UserMap::ParseUGCListFromString(map->UGCDataListToString()).value();
      break;
  }
  return 0;
}
