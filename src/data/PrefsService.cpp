/*
 * Keeps the device's choices in the store and passes some of them on to the running game. Effect
 * level and battle voice are also copied to GameCache, so they have to be set through here to keep
 * both in step. The announced functions work differently: they live in the role's func text, and
 * an event carries a change to whoever listens.
 */
#include "data/PrefsService.h"

#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "data/Role.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"

// The header declares this instantiation extern and relies on the one made here, which also emits
// the members that nobody calls.
template class Preferences<PrefsService>;

Vec3 PrefsService::ReadPlace(const std::string& name, const Vec3& fallback) {
  // A place counts only when both coordinates are stored, and then comes back with z 0.
  if (!Store::Has(name + "x") || !Store::Has(name + "y")) return fallback;
  return {Store::GetFloat(name + "x"), Store::GetFloat(name + "y"), 0};
}

void PrefsService::WritePlace(const std::string& name, const Vec3& place) {
  Store::Set(name + "x", place.x);
  Store::Set(name + "y", place.y);
  Store::Save();
}

bool PrefsService::getMusic() { return Read("music", 1) == 1; }
void PrefsService::setMusic(bool on) { Write("music", int{on}); }
bool PrefsService::getAudio() { return Read("audio", 1) == 1; }
void PrefsService::setAudio(bool on) { Write("audio", int{on}); }
std::string PrefsService::GetUser() { return Read("user", std::string()); }
void PrefsService::SetUser(const std::string& user) { Write("user", user); }

std::string PrefsService::GetPwd() {
  const std::string stored = Store::GetText("pwd");
  if (stored.empty()) return {};
  // A text that can't be decrypted is tested for a seal before it counts as plain. Without that
  // test, a sealed text whose key is missing would be returned as the password and overwritten.
  if (const auto password = Protected::Decrypt(stored)) return *password;
  // The key may be back another day.
  if (Protected::IsSealed(stored)) return {};
  // From a version that kept it as it is.
  SetPwd(stored);
  // Returned even if sealing failed and SetPwd removed the stored text; the next call then finds
  // nothing.
  return stored;
}

void PrefsService::SetPwd(const std::string& password) {
  // An empty password is never sealed; like a failed encryption, it removes the stored one.
  const std::optional<std::string> sealed = password.empty() ? std::nullopt : Protected::Encrypt(password);
  if (sealed)
    Store::Set("pwd", *sealed);
  else
    Store::Remove("pwd");
  Store::Save();
}

int PrefsService::GetServerId() {
  const int id = Read("serverId", 1);
  // Depends on ServerDict being filled: until then the answer is 1, whatever is stored. The stored
  // id itself stays.
  return GameData::ServerDict.Contains(id) ? id : 1;
}

void PrefsService::SetServerId(int id) { Write("serverId", id); }

int PrefsService::GetAreaIdFromResource(int fallback) {
  const int id = Read("areaId", fallback);
  return GameData::areaDict.Contains(id) ? id : fallback;
}

void PrefsService::SetAreaId(int id) { Write("areaId", id); }
int PrefsService::GetEffectLevel() { return Read("effLevel", 1); }
bool PrefsService::HasEffectLevel() { return Store::Has("effLevel"); }

void PrefsService::SetEffectLevel(int level) {
  // Written first, because UseEffectLevel reads the level back from the store.
  Write("effLevel", level);
  UseEffectLevel();
}

void PrefsService::UseEffectLevel() {
  GameCache::DeviceEffectLevel = static_cast<EffectLevel>(GetEffectLevel());
  FineDrawing::Set(GameCache::DeviceEffectLevel != EffectLevel::低级);
  FineDrawing::SoftenEdges(GameCache::DeviceEffectLevel == EffectLevel::高级);
  // The best pictures come at the full rate. Of a level that nobody knows, nothing follows.
  if (const int level = GetEffectLevel(); level >= 1 && level <= 3) Device::SetVerticalSync(level == 3 ? 1 : 2);
  // Comes last, so that listeners find the cached level and the drawing settings already changed.
  EffectLevelChanged();
}

int PrefsService::GetBattleVoiceLevel() { return Read("battleVoice", 1); }

void PrefsService::SetBattleVoiceLevel(int level) {
  GameCache::playerVoiceOnBattle = static_cast<PlayerVoiceOnBattle>(level);
  Write("battleVoice", level);
}

void PrefsService::SetPVPFight(bool on) { Write(Format("PVPFight{}", Role::OwnId()).c_str(), int{on}); }
std::string PrefsService::GetUploadStatus() { return Read("uploadStatus", std::string()); }

bool PrefsService::SetUploadStatus(int status) {
  std::string reported = GetUploadStatus();
  // The commas on both sides keep 1 from being found in 11. Adding 11 to ",1,4," gives ",1,4,11,".
  if (Contains(reported, Format(",{},", status))) return true;
  if (reported.empty()) reported = ",";
  Write("uploadStatus", reported + Format("{},", status));
  return false;
}

bool PrefsService::GetGuiderFuncOpen(FunctionType type) {
  const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(static_cast<int>(type));
  if (rule && rule->OpenLevel == 0) return true;
  if (!GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return true;
  return RoleInfo::Holds(GameCache::GameUserInfo->roleInfo->func, static_cast<int>(type));
}

void PrefsService::SetGuiderFunc(int func, const OnReply& callBack) { FunctionAnnounced(func, callBack); }

void PrefsService::SetGuiderFunc(FunctionType type, bool isOpen, const OnReply& callBack) {
  std::string& list = GameCache::GameUserInfo->roleInfo->func;
  const std::string number = std::to_string(static_cast<int>(type));
  const bool listed = RoleInfo::Holds(list, static_cast<int>(type));
  if (isOpen && !listed) list += "," + number;
  if (!isOpen && listed) {
    // The added commas let the first and last entries match too. Taking 5 from "3,5,8" turns
    // ",3,5,8," into ",3,8,", and cutting the outer commas leaves "3,8". If 5 was the only entry,
    // a single comma remains and the list becomes empty.
    const std::string rest = Replace("," + list + ",", "," + number + ",", ",");
    list = rest.size() > 2 ? rest.substr(1, rest.size() - 2) : "";
  }
  // Goes out even when the list was already as wanted, so that callBack still reaches the
  // listeners.
  FunctionAnnounced(static_cast<int>(type), callBack);
}

bool PrefsService::GetFuncOpen(OpenFuncType) { return true; }
void PrefsService::SetCharacterFunc(OpenFuncType, bool /*isOpen*/, const OnReply&) {}
void PrefsService::SetFunc(int /*func*/, const OnReply&) {}
void PrefsService::SetToFunc(OpenFuncType) {}
