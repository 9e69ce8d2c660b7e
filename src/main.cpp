#include <fcntl.h>
#include <sys/file.h>

#include <cstdio>

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/Settings.h"
#include "data/GameCache.h"
#include "dev/DebugUILine.h"
#include "dev/ShowFPS.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/script/script.h"
#include "engine/store/store.h"
#include "fight/paint/PaintText.h"
#include "login/StartUI.h"
#include "net/LoginData.h"
#include "social/VoiceChatBridge.h"

// Two clients with one folder would be one player. The lock goes with the process.
static bool IsTaken(const std::string& folder) {
  const int lock = open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  return lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) != 0;
}

// Updates bring scripts along, and nobody runs those of a friend's machine. Builds for players know who signed them.
static bool BringsScripts(const std::string& server) {
  return LiveForEver::isDownLoadResource && !Settings::ForPlayers && !server.starts_with("http://127.") &&
         !server.starts_with("http://localhost");
}

// --offscreen      draws without a display
// --unseen         plays in real time and draws nothing: for stories that need no pictures
// --size 960x720   of the window, instead of 1280x720
// --data DIR       the player's folder, instead of the usual one
// --scripts DIR    runs the folder's Lua scripts from the first frame on; several folders side by side
// --passport URL   where the servers are asked for, and what they keep, instead of the usual place
// --update         fetches new resources before the login
// --dev            writes everything to the log, shows frame rate, ping and memory, runs the patches in DIR/Patch;
//                  F8 shows what takes touches
// --channel 4      with --dev: runs as the build for that channel, see net/PhoneSide.h
int main(int argc, char** argv) {
  Engine::Options options{.title = "泼墨联盟"};
  std::vector<std::string> scripts;
  bool unseen = false;
  RunModel channel = RunModel::对外测试;  // none: accounts are typed in
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    if (option == "--offscreen") options.offscreen = true;
    if (option == "--unseen") options.offscreen = unseen = true;
    if (option == "--size" && i + 1 < argc) {
      const std::vector<std::string_view> sides = Split(argv[++i], "x");
      options.width = std::clamp(ToInt(sides[0]), 320, 8192);
      options.height = std::clamp(sides.size() > 1 ? ToInt(sides[1]) : 0, 180, 8192);
    }
    if (option == "--update") LiveForEver::isDownLoadResource = true;
    if (option == "--dev") SetLogEnabled(Debuger::EnableLog = true);
    if (option == "--channel" && i + 1 < argc) channel = static_cast<RunModel>(ToInt(argv[++i]));
    if (option == "--scripts" && i + 1 < argc) scripts.push_back(argv[++i]);
    if (option == "--passport" && i + 1 < argc) {
      LoginData::KeloNetWorkIP = LoginData::KeloNetWork = argv[++i];
      PaintText::store = VoiceChatBridge::store = LoginData::KeloNetWork + "/";
    }
    if (option == "--data" && i + 1 < argc) Files::SetData(argv[++i]);
  }
  if (BringsScripts(LoginData::KeloNetWork)) {
    std::fputs("--update fetches scripts: only from servers on this machine.\n", stderr);
    return 1;
  }
  GameCache::runModel = LogEnabled() ? channel : RunModel::对外测试;
  const std::string store = Files::Data() + "/store.db";
  const bool isFirstStart = !Files::Exists(store);
  Store::Open(store);
  if (IsTaken(Files::Data())) {
    std::fprintf(stderr, "A client plays with %s already. \"./play --join\" starts another player's.\n",
                 Files::Data().c_str());
    return 1;
  }
  Files::RemoveUnfinished();
  if (isFirstStart) Device::MakeId();
  if (Settings::ForPlayers) WebRequest::RequireHttps();
  BuiltIn::ReadAhead();
  Engine::Start(options);
  LogInfo("the engine runs");
  Screen::Keep(unseen);
  if (LogEnabled()) LiveForEver::hotFixLuaScriptsFrom = HotFixLuaScriptsFrom::Local;
  for (const std::string& folder : scripts)
    if (!Scripts::RunFolder(folder)) return 1;
  LiveForEver::Make();
  StartUI::Show();
  if (LogEnabled()) {
    ShowFPS::Show();
    DebugUILine::Show();
  }
  const int code = Engine::Run();
  Engine::Stop();
  Store::Close();
  return code;
}
