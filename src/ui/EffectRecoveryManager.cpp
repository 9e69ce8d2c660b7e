/*
 * Lends out copies of effect templates and takes them back for reuse. Take picks a free copy from
 * the pool of a key, or makes one, and lists it as used; ShowOn and ShowAt place it and switch it
 * on. The effect's RecoveryTime returns it after a time or when it is hidden. Switching on goes
 * through TakeBack and returning through AddEffectGameObjectToUnsingDic, so the lists follow the
 * effect. An effect without RecoveryTime stays listed as used until someone hands it in.
 */
#include "ui/EffectRecoveryManager.h"

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "ui/AudioManager.h"
#include "ui/SetPaticleColor.h"

namespace {

const RegisterComponent<RecoveryTime> registered;

struct Pool {
  std::vector<Ref<SceneObject>> free, used;  // free: the oldest first
};
std::unordered_map<std::string, Pool> pools;
std::unordered_map<std::string, std::shared_ptr<SceneObject>> templates;  // null: there is none
// Set while ClearAll destroys effects: one that tries to return meanwhile is turned away.
bool clearing = false;

std::shared_ptr<SceneObject> TemplateOf(const std::string& name) {
  const auto known = templates.find(name);
  // A null entry counts as known, too, so a missing effect is looked for only once until ClearAll.
  if (known != templates.end()) return known->second;
  const std::string file = "Effects/" + name + ".rs";
  if (BundleStore::IsDownloaded(file)) Debuger::LogError("ContainsRs:{}", BundleStore::FileOf(file));
  const std::shared_ptr<Bundle> bundle = BundleStore::Open(file);
  Debuger::Log("GetEffObjByBundle:<color=red>{} </color>-> {}", name, bundle ? file : "null");
  return templates[name] = bundle ? bundle->Load<SceneObject>() : nullptr;
}

Ref<SceneObject> Make(const std::string& name, const std::string& key, const Colour* colour) {
  const std::shared_ptr<SceneObject> source = TemplateOf(name);
  if (!source) {
    Debuger::LogError("    没有这个名字的特效 ： {}", name);
    return {};
  }
  const Ref<SceneObject> effect = SceneObject::Copy(*source);
  // The copy carries the key of its pool, as that is how it finds its way back.
  if (const Ref<RecoveryTime> recovery = effect->Get<RecoveryTime>()) recovery->pathNameOrEffectName = key;
  if (colour) effect->GetOrAdd<SetPaticleColor>()->SetWillColor(*colour);
  return effect;
}

Ref<SceneObject> Take(const std::string& name, const std::string& key, const Colour* colour) {
  Pool& pool = pools[key];
  // Effects destroyed elsewhere leave empty references, which must go before the first one is
  // handed out.
  std::erase_if(pool.free, [](const Ref<SceneObject>& effect) { return !effect; });
  Ref<SceneObject> effect;
  if (pool.free.empty()) {
    effect = Make(name, key, colour);
    if (!effect) return {};
  } else {
    // Still switched off, and placed as it was last; ShowOn or ShowAt sets both anew.
    effect = pool.free.front();
    pool.free.erase(pool.free.begin());
  }
  pools[key].used.push_back(effect);
  return effect;
}

// Whoever shows an effect again that had returned keeps it.
void TakeBack(const std::string& key, const Ref<SceneObject>& effect) {
  const auto pool = pools.find(key);
  // Only an effect that really was in the free list moves over, so `used` gets no duplicates from
  // being switched on repeatedly.
  if (pool != pools.end() && std::erase(pool->second.free, effect)) pool->second.used.push_back(effect);
}

}  // namespace

// The tint is part of the key, so each colour has its own pool and a reused copy needs no new
// tint.
std::string EffectRecoveryManager::KeyOf(const std::string& name, const Colour& colour) {
  return Format("{}[{},{},{},{}]", name, colour.r, colour.g, colour.b, colour.a);
}

Ref<SceneObject> EffectRecoveryManager::GetEffectObject(const std::string& name) {
  return Take(name, KeyOf(name), nullptr);
}

Ref<SceneObject> EffectRecoveryManager::GetEffectGameObject(const std::string& name, const Colour& EffectColor) {
  return Take(name, KeyOf(name, EffectColor), &EffectColor);
}

Ref<SceneObject> EffectRecoveryManager::GetEffectGameObject(int effectRID, const Colour& EffectColor) {
  if (const ArtResource* const art = GameCache::ArtResource.Find(effectRID))
    return GetEffectGameObject(art->Url, EffectColor);
  // The empty reference can go straight into ShowOn or ShowAt, which pass it through.
  Debuger::LogError("{}-----在Resource表中不存在", effectRID);
  return {};
}

Ref<SceneObject> EffectRecoveryManager::AddObjByEffectCache(const std::string& name, const Colour& EffectColor) {
  // Not listed as used. The copy joins the pool of its key when it first returns.
  return Make(name, KeyOf(name, EffectColor), &EffectColor);
}

Ref<SceneObject> EffectRecoveryManager::ShowOn(Ref<SceneObject> parent, Ref<SceneObject> effect, Vec3 place, Vec3 turn,
                                               float size) {
  if (!effect) return effect;
  // The parent comes first, as place, turn and size are relative to it. Switching on comes last,
  // so that the effect starts where it belongs.
  effect->SetParent(parent);
  effect->SetLocalPosition(place);
  effect->SetLocalEuler(turn);
  effect->SetLocalScale(Vec3(size));
  effect->SetActive(true);
  // With a source on the parent or above it the sound plays there, otherwise at the effect's place
  // in the world.
  const Ref<AudioSource> source = parent ? parent->GetAbove<AudioSource>() : nullptr;
  if (const Ref<RecoveryTime> life = effect->Get<RecoveryTime>())
    source ? life->OnInitWithAudioSourceAndClip(source) : life->SoundHere();
  return effect;
}
Ref<SceneObject> EffectRecoveryManager::ShowAt(Vec3 position, Ref<SceneObject> effect, Quat turn) {
  if (!effect) return effect;
  effect->SetParent(nullptr);
  effect->Place(position, turn);
  // A reused effect may still have the size that an earlier ShowOn gave it.
  effect->SetLocalScale(Vec3(1));
  effect->SetActive(true);
  if (const Ref<RecoveryTime> life = effect->Get<RecoveryTime>()) life->SoundHere();
  return effect;
}

void EffectRecoveryManager::PreLoadEffObject(const std::string& effName) { TemplateOf(effName); }

void EffectRecoveryManager::InitEffectGameObject(const std::string& name, const Colour& EffectColor) {
  const std::string key = KeyOf(name, EffectColor);
  if (!pools[key].free.empty()) return;
  // The copy isn't put into the pool here: hiding it runs OnDisabled, which returns it if
  // IsDisableRecovery is set.
  if (const Ref<SceneObject> effect = Make(name, key, &EffectColor)) effect->SetActive(false);
}

// An unknown key gets an empty pool, so the reference is valid. The list itself shrinks as effects
// return: copy it before hiding what is in it.
const std::vector<Ref<SceneObject>>& EffectRecoveryManager::InUse(const std::string& key) { return pools[key].used; }

void EffectRecoveryManager::AddEffectGameObjectToUnsingDic(const std::string& key, Ref<SceneObject> effect) {
  if (clearing || !effect) return;
  Pool& pool = pools[key];
  // Hiding it below returns it once more.
  if (std::find(pool.free.begin(), pool.free.end(), effect) != pool.free.end()) return;
  // Must come before the hiding, or the nested call wouldn't find the effect and would list it
  // twice.
  pool.free.push_back(effect);
  std::erase(pool.used, effect);
  effect->SetActive(false);
}

void EffectRecoveryManager::ClearAll() {
  clearing = true;
  // The pools are moved out first, so nothing that happens during the destruction can change the
  // lists this loop walks.
  for (auto& [key, pool] : std::exchange(pools, {}))
    for (const auto* list : {&pool.used, &pool.free})
      for (const Ref<SceneObject>& effect : *list)
        if (effect) effect->DestroyNow();
  templates.clear();
  clearing = false;
}

// What brings an effect back

void RecoveryTime::OnCreated() {
  // Remembered because the reference gets empty when the bone is destroyed; AniBoneReset can then
  // tell a lost bone from none at all.
  isHasAniBone = static_cast<bool>(AniBoneTf);
  if (skillClipName) AudioManager::GetAudio(skillClipName, {});
}

void RecoveryTime::OnInitWithAudioSourceAndClip(Ref<AudioSource> audioSource, int clipName) {
  playerAudioSource = audioSource;
  if (clipName) skillClipName = clipName;
  // Looping sounds are left to OnFrame, which starts them and repeats them.
  if (!isLoop && audioPlayType == AudioPlayType::开始时播放 && audioSource && skillClipName)
    AudioManager::PlayAudio(skillClipName, playerAudioSource);
}

void RecoveryTime::SoundHere() const {
  if (!isLoop && audioPlayType == AudioPlayType::开始时播放 && skillClipName)
    AudioManager::PlayAt(skillClipName, Position());
}

void RecoveryTime::OnEnabled() {
  isNotRecovery = true;
  // Covers effects that are switched on directly rather than through Take.
  TakeBack(pathNameOrEffectName, Object());
  Arm();
}

// Both times may be set; the earlier one returns the effect, and the later finds nothing left to
// do. Zero means no timer.
void RecoveryTime::Arm() {
  if (Recovery_Time > 0) ::After(waits, Recovery_Time, [this] { Recovery(); });
  if (autoRecieveTime > 0) ::After(waits, autoRecieveTime, [this] { Recovery(); });
}

void RecoveryTime::OnFrame() {
  if (!isLoop || Time::SinceSceneLoad() < nextLoopTime) return;
  AudioManager::PlayAudio(skillClipName, playerAudioSource);
  // The next start is one clip length away: with 2 seconds, a sound begun at 10 is repeated at 12.
  nextLoopTime = Time::SinceSceneLoad() + clipLength;
}

void RecoveryTime::OnDisabled() {
  // Timers belong to one activation; OnEnabled sets them again.
  waits.Close();
  if (audioPlayType == AudioPlayType::结束时播放 && playerAudioSource && skillClipName)
    AudioManager::PlayAudio(skillClipName, playerAudioSource);
  if (IsDisableRecovery) Recovery();
}

// Once per activation, however many reasons there are.
void RecoveryTime::Recovery() {
  if (!IsNeedToUnUsingEffect) return Object().SetActive(false);
  // The flag is cleared before the call, because that hides the effect and may lead here again
  // through OnDisabled.
  if (std::exchange(isNotRecovery, false))
    EffectRecoveryManager::AddEffectGameObjectToUnsingDic(pathNameOrEffectName, Object());
}

void RecoveryTime::WaitForRecoveryWithTime() {
  if (!nextEffectObjectName.empty())
    if (const Ref<SceneObject> next = EffectRecoveryManager::GetEffectObject(nextEffectObjectName)) {
      // The follower starts at the parent's origin, not at this effect's own offset. It is
      // detached once it is on, so it doesn't depend on that parent any longer.
      next->SetParent(Object().Parent(), Keep::Local);
      next->SetLocalPosition(Vec3(0));
      next->SetLocalScale(1);
      if (const Ref<RecoveryTime> recovery = next->Get<RecoveryTime>())
        recovery->OnInitWithAudioSourceAndClip(playerAudioSource);
      next->SetActive(true);
      next->SetParent({});
    }
  Recovery();
}

// With the time at zero, Arm sets no timer for it; the value waits in reRecovery_Time.
void RecoveryTime::PauseRecovery() { reRecovery_Time = std::exchange(Recovery_Time, 0); }

void RecoveryTime::ResumeRecovery() {
  // Without a pause before it there is nothing stored, and Recovery_Time keeps its value.
  if (reRecovery_Time > 0) Recovery_Time = std::exchange(reRecovery_Time, 0);
  isNotRecovery = true;
  Arm();
}

void RecoveryTime::ChangeAniBoneToPerson(Ref<SceneObject> person) {
  if (!AniBoneTf) return;
  AniBoneTf->SetParent(person);
  // Off and on again, so that whatever reacts to being enabled runs with the bone in place.
  person->SetActive(false);
  person->SetActive(true);
}

void RecoveryTime::AniBoneReset() {
  if (AniBoneTf)
    AniBoneTf->SetParent(Object());
  else if (isHasAniBone)
    Object().Destroy();  // it went with the character that had it
}
