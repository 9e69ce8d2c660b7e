#include "startup/LuaHotFixManager.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/device/device.h"
#include "engine/script/script.h"

namespace {
const RegisterComponent<LocalHotFixManagerByLuaAtPath> local;
const RegisterComponent<LuaLocalHotFixManager> modules;
constexpr std::string_view luaDisposeTxtName = "LuaDispose";
constexpr int F6 = 0x4000003f, F7 = 0x40000040;  // key codes
}  // namespace

void PatchRunner::OnStarted() {
  Scripts::Start();
  Load();
}

void PatchRunner::OnDisabled() { LuaDispose(); }
void PatchRunner::OnDestroyed() { Scripts::Stop(); }

void PatchRunner::LuaDispose() {
  if (!luaDisposeText.empty()) Scripts::Run(luaDisposeText, std::string(luaDisposeTxtName));
}

bool PatchRunner::Take(const std::string& name, const std::string& text, bool withdraws) {
  if (!withdraws) return Scripts::Run(text, name);
  luaDisposeText = text;
  return true;
}

bool LuaHotFixManager::IsSigned(const std::vector<MD5Tools::Script>& scripts, std::string_view signature) {
  return MD5Tools::IsSigned(MD5Tools::SignedBytes(scripts), signature);
}

std::vector<MD5Tools::Script> LuaHotFixManager::ReadSigned(Bundle& bundle) {
  std::vector<MD5Tools::Script> scripts;
  for (const std::string& name : bundle.Names())
    if (name != MD5Tools::SignatureName) scripts.push_back({name, bundle.Text(name)});
  if (IsSigned(scripts, bundle.Text(MD5Tools::SignatureName))) return scripts;
  LogWarning("{}: nobody we know signed these scripts", bundle.File());
  return {};
}

void LuaHotFixManager::Load() {
  const std::shared_ptr<Bundle> bundle = std::exchange(GameCache::LuaScriptsAssetBundle, nullptr);
  if (bundle) DoStringAll(ReadSigned(*bundle));
}

void LuaHotFixManager::DoStringAll(const std::vector<MD5Tools::Script>& scripts) {
  for (const auto& [name, cipher] : scripts) {
    const std::optional<std::string> text = MD5Tools::MD5Decrypt(cipher);
    if (!text) {
      LogWarning("{} can't be deciphered", name);
      continue;
    }
    Debuger::Log("解密后：{}", *text);
    if (!Take(name, *text, name == Format("{}.lua", luaDisposeTxtName))) return;
  }
}

std::string LocalHotFixManagerByLuaAtPath::Folder() { return Files::Data() + "/Patch"; }

void LocalHotFixManagerByLuaAtPath::LoadAssetAtPath() {
  // Windows can be downloaded, and nobody signed these files.
  if (LiveForEver::hotFixLuaScriptsFrom != HotFixLuaScriptsFrom::Local) return;
  for (const std::string& name : Files::List(Folder())) {
    if (!name.ends_with(".lua")) continue;
    const std::string text = Files::ReadText(Folder() + "/" + name).value_or("");
    Debuger::Log("{}:{}", name, text);
    if (!Take(name, text, Contains(name, luaDisposeTxtName))) return;
  }
}

void LocalHotFixManagerByLuaAtPath::OnFrame() {
  const bool reload = Keys::WentDown(F7);
  if (!reload && !Keys::WentDown(F6)) return;
  LuaDispose();
  if (reload) LoadAssetAtPath();
  Debuger::LogError(reload ? "重新加载Lua热补丁完成！" : "Lua热补丁已撤销！");
}

std::string LuaLocalHotFixManager::localPath() { return Files::Data() + "/LuaScripts/Resources"; }

void LuaLocalHotFixManager::LuaEnvDoString(const std::string& module) {
  if (!module.empty()) Scripts::Require(module);
}

void LuaLocalHotFixManager::OnStarted() {
  // Scenes can be downloaded, and nobody signed these files.
  if (LiveForEver::hotFixLuaScriptsFrom != HotFixLuaScriptsFrom::Local) return;
  Scripts::Start();
  Scripts::SetModules([](const std::string& name) {
    const std::string file = name + ".lua.txt";
    return Files::IsSafeRelative(file) ? Files::ReadText(localPath() + "/" + file) : std::nullopt;
  });
  for (const std::string& file : Files::List(localPath())) {
    const std::vector<std::string_view> parts = Split(file, ".");
    if (parts.size() != 3 || parts[2] != "txt") continue;
    const std::string module(parts[0]);
    if (module == luaDisposeTxtName)
      luaDispose = module;
    else
      LuaEnvDoString(module);
  }
}

void LuaLocalHotFixManager::OnDisabled() { LuaEnvDoString(luaDispose); }
void LuaLocalHotFixManager::OnDestroyed() { Scripts::SetModules({}); }
