/*
 * Tests how Lua scripts replace C++ methods while the game runs, and how that is undone. A script
 * passes a method's name and a function to hotfix; inside the function, original leads to what was
 * there before, and nil in its place takes the patch away. Some tests run script text directly and
 * then call the C++ method to see the effect. Others go the whole way through a packed, signed
 * bundle or a developer's folder, where a manager component loads the scripts and withdraws them
 * when its object is destroyed.
 */
#include "core/LiveForEver.h"
#include "core/TeamColours.h"
#include "core/UtilTool.h"
#include "data/CharacterRecords.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/script/machine.h"
#include "engine/script/script.h"
#include "fight/link/ArrayAction.h"
#include "net/ServerAPI.h"
#include "places.h"
#include "startup/LuaHotFixManager.h"
#include "tests/Fixture.h"
#include "ui/AssetBundleLoaderMgr.h"

namespace {

class PatchesTest : public ClientTest {
 protected:
  // Packs the scripts as their makers do.
  static std::string Pack(const std::string& name, const std::map<std::string, std::string>& scripts) {
    // The name goes into the path, so bundles with different names don't mix their scripts.
    const std::string folder = Files::Data() + "/patches_" + name;
    for (const auto& [file, text] : scripts) Files::Write(folder + "/" + file, text);
    const std::string bundle = folder + ".rs";
    // A failed run is reported but doesn't stop the test; the path is returned either way.
    EXPECT_EQ(std::system(Format("{} {} {} {}", PATCHES_PROGRAM, folder, DEVELOPMENT_KEY, bundle).c_str()), 0);
    return bundle;
  }
  // The probe for patches: 3601 seconds give "1小时" as long as nobody has replaced the method.
  static std::string Hour() { return UtilTool::GetTimeLong(3601); }
};

TEST_F(PatchesTest, ReplaceAMethodUntilTheyAreWithdrawn) {
  // hours.lua wraps the method and LuaDispose.lua takes the wrapping off again. The mark must
  // therefore be seen while the manager lives and be gone after its object is destroyed.
  const std::string bundle =
      Pack("good", {{"LuaDispose.lua", "hotfix('UtilTool.GetTimeLong', nil)"},
                    {"hours.lua", "hotfix('UtilTool.GetTimeLong', function(s) return original(s) .. '！' end)"}});
  GameCache::LuaScriptsAssetBundle = Bundle::Open(bundle);
  const Ref<SceneObject> root = SceneObject::Make("root");
  root->Add<LuaHotFixManager>();
  // Adding the component changes nothing at once; the patch arrives with the next frames.
  EXPECT_EQ(Hour(), "1小时");
  RunFrames(2);
  EXPECT_EQ(Hour(), "1小时！");
  root->Destroy();
  RunFrames(2);
  EXPECT_EQ(Hour(), "1小时");
}

TEST_F(PatchesTest, HearAndRaiseEveryTopic) {
  // Takes the topics from the names of the hooks. "GameDelegateMgr.Call" has 20 characters, so
  // "GameDelegateMgr.CallItemChange" leaves "ItemChange". The fixed number keeps a topic from
  // dropping out unnoticed and has to be changed whenever one is added or removed.
  std::set<std::string> topics;
  for (const Hook& hook : AllHooks())
    if (const std::string name = hook.name; name.starts_with("GameDelegateMgr.Call")) topics.insert(name.substr(20));
  EXPECT_EQ(topics.size(), 39U);
  SceneObject::Make("window");
  for (const std::string& topic : topics) {
    // The double braces are Lua, a list with one item in it. They aren't an escape, because Format
    // inserts an argument as it stands.
    const std::string argument = topic == "DTSFightItemUDPChange" ? ", {{ItemId = 5}}" : "";
    // Registers, raises, unregisters and raises again. The first call must be heard and the second
    // not, so the count ends at 1; it is also the message if the assertion fails.
    EXPECT_TRUE(Scripts::Run(Format("heard = 0 window = find('window')"
                                    "call('GameDelegateMgr.Reg{0}', window, function() heard = heard + 1 end)"
                                    "call('GameDelegateMgr.Call{0}'{1})"
                                    "call('GameDelegateMgr.UnReg{0}', window)"
                                    "call('GameDelegateMgr.Call{0}'{1})"
                                    "assert(heard == 1, heard)",
                                    topic, argument),
                             topic));
  }
}

TEST_F(PatchesTest, HearWhatTheGameRaises) {
  // The patch changes the item and then hands it to original, which tells the listeners. A
  // listener in C++ must therefore see 8 where 7 was raised.
  ASSERT_TRUE(
      Scripts::Run("hotfix('GameDelegateMgr.CallDTSFightItemUDPChange', function(items)"
                   "  set(items[1], 'HP', get(items[1], 'HP') + 1) original(items) end)",
                   "patch"));
  int8_t left = 0;
  GameDelegateMgr::RegDTSFightItemUDPChange(scope, [&](const std::vector<DTSItem>& items) { left = items[0].HP; });
  GameDelegateMgr::CallDTSFightItemUDPChange({{.HP = 7}});
  EXPECT_EQ(left, 8);
}

TEST_F(PatchesTest, GiveATeamAnotherInk) {
  // The table returned has just r and b. r comes from the original colour, here 8, b is 7, and the
  // two fields left out become 0.
  ASSERT_TRUE(
      Scripts::Run("hotfix('TeamColours.GetColor', function(...)"
                   "  return {r = get(original(...), 'r'), b = 7} end)",
                   "ink"));
  EXPECT_EQ(TeamColours::GetColor(1, 1).ToString(), "8,0,7,0");
}

TEST_F(PatchesTest, ReachRequests) {
  // RoomCmdOpr and Ask are replaced without calling original, so their requests end up in script
  // variables, where they can be looked at. Ask has to be patched before ItemOp is called, as that
  // is how the item request is caught; its index is 0, not the 2 that was passed.
  ASSERT_TRUE(
      Scripts::Run("hotfix('ServerAPI.RoomCmdOpr', function(tp, request) room = request.grid end)"
                   "hotfix('ServerAPI.Ask', function(command, request) asked = request asked.command = command end)"
                   "hotfix('ServerAPI.JoinGameRoom', function(room, reply) original(room + 1, reply) end)"
                   "hotfix('ServerAPI.MailOp', function(tp, id, reply) get(reply, 'call')({json = {tp, id}}) end)"
                   "call('ServerAPI.ItemOp', 6, 21, 2)"
                   "assert(asked.command == 4 and asked.tp == 6 and asked.itemId == 21 and asked.index == 0)",
                   "requests"));
  // Passes through two patches: the first turns 12 into 13 and calls original, which reaches the
  // patched RoomCmdOpr, and that one keeps the number.
  ServerAPI::JoinGameRoom(12);
  EXPECT_TRUE(Scripts::Run("assert(room == 13, room)", "room"));
  std::string answer;
  // The patch answers by itself. It calls the C++ callback with a Lua table, which arrives as a
  // Reply whose json is the list of both arguments.
  ServerAPI::MailOp(3, 8, {scope, [&](const Reply& reply) { answer = reply.json.Text(); }});
  EXPECT_EQ(answer, "[3,8]");
}

TEST_F(PatchesTest, ReachPreferences) {
  // 0.25 is stored through a script and read back three times as large. For the map position
  // nothing was set here, so the default {x = 4} must come back, having gone from Lua to C++ and
  // back.
  ASSERT_TRUE(
      Scripts::Run("call('PrefsService.setXsec', 0.25)"
                   "hotfix('PrefsService.getXsec', function() return original() * 3 end)"
                   "hotfix('PrefsService.SetDayModel', function(model) original(model .. '!') end)"
                   "assert(call('PrefsService.GetMiniMapPos', {x = 4}).x == 4)",
                   "preferences"));
  EXPECT_EQ(PrefsService::getXsec(), 0.75f);
  PrefsService::SetDayModel("a");
  EXPECT_EQ(PrefsService::GetDayModel(), "a!");
}

TEST_F(PatchesTest, PassFlagsAndBytes) {
  // The flags start with the lowest bit and Lua counts from 1: byte 1 sets flag 1, and byte 2 sets
  // flag 8 + 2 = 10. In DequeueLeftAlignByte the first flag is the highest: true, true, false is
  // binary 110, or 6. The flags come back as a second result, still three long but with the first
  // cleared. In the queue the two low bits of 3 come first and become the top bits of the short,
  // -32768 + 16384 = -16384, leaving 8 of 24 flags.
  EXPECT_TRUE(
      Scripts::Run("local flags = call('ArrayAction.BytesToLeftBools', {1, 2})"
                   "assert(#flags == 16 and flags[1] and flags[10] and not flags[2])"
                   "assert(call('ArrayAction.LeftBoolsToBytes', flags)[2] == 2)"
                   "assert(call('ArrayAction.BytesToUTF8', {65, 66}) == 'AB')"
                   "local byte, left = call('ArrayAction.DequeueLeftAlignByte', {true, true, false})"
                   "assert(byte == 6 and #left == 3 and not left[1])"
                   "local queue = call('QueueData.FromRightAlignByteArray', {3, 0, 5})"
                   "assert(call('QueueData.DequeueShort', queue) == -16384)"
                   "assert(#call('QueueData.ToBoolArray', queue) == 8)"
                   "hotfix('ArrayAction.BytesToUTF8', function(bytes) return 'C' .. #bytes end)",
                   "bytes"));
  EXPECT_EQ(ArrayAction::BytesToUTF8(Bytes{1, 2}), "C2");
}

TEST_F(PatchesTest, FindWhatAClassInherits) {
  const Ref<SceneObject> loaders = SceneObject::Make("loaders");
  // Both are held as the base class, so the calls below go through BundleQueue and have to find
  // the patch for the real class of the object.
  const Ref<BundleQueue> windows = loaders->Add<AssetBundleLoaderMgr>();
  const Ref<BundleQueue> effects = loaders->Add<AssetBundleLoaderEffectMgr>();
  // The cases build on each other and can't be reordered. With both patches in place, original
  // inside the heir's leads to the base's, hence "heir w all w" for one call; the loader without a
  // patch of its own goes straight to the base's. Once the heir's is withdrawn, the base's still
  // applies to both.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"hotfix('AssetBundleLoaderMgr.UnLoadAssetBundle', hear('heir'))", "heir w "},
      {"hotfix('BundleQueue.UnLoadAssetBundle', hear('all'))", "heir w all e "},
      {"hotfix('AssetBundleLoaderMgr.UnLoadAssetBundle', nil)", "all w all e "},
      {"hotfix('BundleQueue.UnLoadAssetBundle', nil)", ""},
      {"call('AssetBundleLoaderMgr.UnLoadAssetBundle', find('loaders'), 'w')", ""}};
  ASSERT_TRUE(
      Scripts::Run("function hear(who) return function(self, name)"
                   "  heard = heard .. who .. ' ' .. name .. ' ' original(self, name) end end",
                   "hear"));
  for (const auto& [patch, heard] : cases) {
    // Clears the record before the patch is set, so each case sees what its own two calls leave
    // behind.
    EXPECT_TRUE(Scripts::Run(Format("heard = '' {}", patch), "patch"));
    windows->UnLoadAssetBundle("w");
    effects->UnLoadAssetBundle("e");
    EXPECT_TRUE(Scripts::Run(Format("assert(heard == '{}', heard)", heard), "heard")) << patch;
  }
  EXPECT_FALSE(Scripts::Run("hotfix('ActGradeUI.CreateItems', nil)", "own"))
      << "its own, in the header, hides the base's";
  TakeLog();
}

TEST_F(PatchesTest, OnlyTheMakersMayPatch) {
  const std::shared_ptr<Bundle> bundle = Bundle::Open(Pack("mine", {{"a.lua", "log('a')"}}));
  std::vector<MD5Tools::Script> scripts = LuaHotFixManager::ReadSigned(*bundle);
  ASSERT_EQ(scripts.size(), 1u);
  const std::string signature = bundle->Text(MD5Tools::SignatureName);
  EXPECT_TRUE(LuaHotFixManager::IsSigned(scripts, signature));
  EXPECT_FALSE(LuaHotFixManager::IsSigned(scripts, "")) << "no signature";
  // Replaces the text but keeps the old signature, which must no longer fit.
  scripts[0].text = MD5Tools::MD5Encrypt("log('b')");
  EXPECT_FALSE(LuaHotFixManager::IsSigned(scripts, signature)) << "another script";

  // MD5Encrypt and MD5Decrypt undo each other here, whatever their names say. Small letters must
  // be read as well, and a spare digit left out; text that can't be read gives an empty result.
  EXPECT_EQ(MD5Tools::MD5Decrypt(Lower(scripts[0].text) + "A"), "log('b')") << "an odd digit at the end";
  EXPECT_FALSE(MD5Tools::MD5Decrypt("nonsense"));
}

TEST_F(PatchesTest, ModulesOfADeveloperRequireEachOther) {
  const auto write = [](const std::string& name, std::string_view text) {
    Files::Write(LuaLocalHotFixManager::localPath() + "/" + name, text);
  };
  // hours.lua needs words.lua, which pauses in the middle of loading, so require has to wait for
  // it. The second require must return the same table and not run the module again.
  write("hours.lua.txt",
        "local words = require('words') assert(words == require('words'))"
        "hotfix('UtilTool.GetTimeLong', function(s) return original(s) .. words.mark end)");
  write("words.lua.txt", "wait(0) return {mark = '！'}");
  write("LuaDispose.lua.txt", "hotfix('UtilTool.GetTimeLong', nil)");
  // Would fail if it were run as Lua, so files without the ending .lua.txt must be passed over.
  write("notes.txt", "no module");
  // The files are there in both rounds. In the first the scripts are set to come from the bundle,
  // so the local ones must stay without effect.
  for (const bool isDeveloper : {false, true}) {
    LiveForEver::hotFixLuaScriptsFrom = isDeveloper ? HotFixLuaScriptsFrom::Local : HotFixLuaScriptsFrom::AssetLoad;
    const Ref<SceneObject> object = SceneObject::Make("scene");
    object->Add<LuaLocalHotFixManager>();
    RunFrames(3);
    EXPECT_EQ(Hour(), isDeveloper ? "1小时！" : "1小时");
    // Without a frame in between, the patch must be gone as soon as DestroyNow returns.
    object->DestroyNow();
    EXPECT_EQ(Hour(), "1小时");
  }
  EXPECT_FALSE(Scripts::Run("require('words')", "later")) << "the word went with its modules";
  TakeLog();
}

}  // namespace
