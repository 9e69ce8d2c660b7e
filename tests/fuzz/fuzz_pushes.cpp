// What the logic server tells without being asked. The first byte says which push the text is.
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "net/SocketLogic.h"
#include "net/ZOBRSDKManager.h"
#include "tests/fuzz/Client.h"
#include "ui/AssetBundleLoaderMgr.h"

namespace {

// Reads the bytes after the first as JSON and hands them to ProcessResponse as one of the listed
// pushes, then runs one engine step. The link, its canvas and the loader are built on the first
// input that parses and are shared by the later ones, so they keep what earlier pushes did to
// them. The class exists to make ProcessResponse callable from here.
class DeafLink : public SocketLogic {
 public:
  using SocketLogic::ProcessResponse;
};
const RegisterComponent<DeafLink> registered;

DeafLink& Link() {
  static const Ref<DeafLink> link = [] {
    const Ref<SceneObject> canvas = Interface::MakeRoot();
    GameCache::Canvas = canvas->Get<Canvas>();
    GameCache::UIParent = canvas->Find("UIParent");
    SceneObject::Make("Root")->Add<AssetBundleLoaderMgr>();
    const Ref<DeafLink> made = SceneObject::Make("Link")->Add<DeafLink>();
    made->Object().Add<ZOBRSDKManager>();
    return made;
  }();
  return *link;
}

// The first byte picks one by remainder: with 19 entries, 20 gives index 1, which is push 5.
constexpr int Pushes[] = {3, 5, 6, 12, 18, 20, 21, 22, 24, 25, 28, 30, 33, 36, 54, 55, 63, 66, 800};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  StartClient();
  if (size < 1) return 0;
  const auto push = Json::Parse(TextOf(data + 1, size - 1));
  if (!push) return 0;
  // Made anew for each push, so that what one push did to the role doesn't reach the next.
  GameCache::GameUserInfo =
      Role::FromLogin(Json::Of({{"roleId", 12}, {"info", Json::Of({{"level", 3}})}, {"social", Json::Of({})}}));
  Link().ProcessResponse(Pushes[data[0] % std::size(Pushes)], *push);
  Engine::Step();
  return 0;
}
