/*
 * Lets the player say one of his equipped voice lines and plays the lines of others. ReadLines
 * fills itemList, whose order matches the choices; a press shows them, and the release goes
 * through Choose to Say. Say sends the line to the server, or straight to PlayerVoive in a room
 * without one, and starts the pause that OnFrame counts down. PlayerVoive checks the settings and
 * plays the clip on a source that hangs on the speaker's fighter. While the own line plays, the
 * other sources are turned down through the shared factor others.
 */
#include "fight/hud/FightingUIVoiceChatOp.h"

#include "core/Debuger.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/ui/pointer.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"

static const RegisterComponent<FightingUIVoiceChatOp> registered;

namespace {

constexpr float Pause = 5;                      // seconds between two lines
// One limit for each choice, in the order of Choices(); a further choice needs its entry here.
constexpr size_t LongestLabels[] = {5, 10, 5};  // characters
constexpr float Behind = 0.6f;                  // how loud others are while the player speaks

}  // namespace

void FightingUIVoiceChatOp::OnStarted() {
  Instance = this;
  ReadLines();
  Hide();
  mask->fill = 0;
  CDTime->Object().SetActive(false);
  const FunctionType wheel = FunctionType::语音轮盘;
  // Both the guide's progress and the general unlocking must allow the wheel, or the whole button
  // goes.
  if (!PrefsService::GetGuiderFuncOpen(wheel) || !FunctionOpenData::IsEnoughToOpenFun(wheel)) Object().SetActive(false);
}

void FightingUIVoiceChatOp::ReadLines() {
  for (const std::string_view part : Split(GameCache::GameUserInfo->roleInfo->voices, ";")) {
    const std::optional<int64_t> id = ParseInt(part);
    const Item* const line = id && *id ? GameCache::Items.Find(static_cast<int>(*id)) : nullptr;
    // Empty, zero and unknown ids and items of another kind leave no gap, so the next valid line
    // moves up to the free choice.
    if (line && line->Is(TbItemSubType1::战斗语音)) itemList.push_back(line);
    if (id && *id && !line) Debuger::Log("item.ItemID{}", *id);
  }
  const auto choices = Choices();
  for (size_t i = 0; i < std::min(itemList.size(), choices.size()); ++i) {
    // Cut by characters, not bytes, since a cut inside a UTF-8 sequence would garble the text.
    // Seven characters become five and "..." on the first label but fit whole on the second.
    const std::u32string text = ToCodepoints(itemList[i]->Desc);
    const bool fits = text.size() <= LongestLabels[i];
    choices[i]->GetBelow<Text>()->Set(FromCodepoints(text.substr(0, LongestLabels[i])) + (fits ? "" : "..."));
  }
}

void FightingUIVoiceChatOp::Hide() {
  for (const Ref<SceneObject>& choice : Choices()) choice->SetActive(false);
}

void FightingUIVoiceChatOp::OnPointerDown(const PointerEvent&) {
  if (cdTime > 0) return;
  const auto choices = Choices();
  for (size_t i = 0; i < std::min(itemList.size(), choices.size()); ++i) choices[i]->SetActive(true);
}

void FightingUIVoiceChatOp::OnPointerUp(const PointerEvent& event) {
  const Ref<SceneObject> under = Pointers::NodeAt(event.position);
  const auto choices = Choices();
  const auto chosen =
      std::ranges::find_if(choices, [&](const Ref<SceneObject>& choice) { return under && under->IsBelow(*choice); });
  // Let go beside the choices, find_if returns the end, which gives index 3. Choose refuses that,
  // so nothing is said.
  Choose(static_cast<size_t>(chosen - choices.begin()));
  Hide();
}

void FightingUIVoiceChatOp::Choose(size_t index) {
  if (cdTime <= 0 && index < std::min(itemList.size(), Choices().size())) Say(*itemList[index]);
}

// The server sends it to everybody, the speaker included. A room of this client alone has none.
void FightingUIVoiceChatOp::Say(const Item& line) {
  constexpr int VoiceLine = 8;
  Json said = Json::Of({{"voice", line.ID}, {"id", Role::OwnId()}});
  if (GameCache::RoomInfo->grid < 0)
    PlayerVoive(said);
  else
    ServerAPI::ChatOp(said.Set("tp", VoiceLine));
  // The pause begins with the sending, without waiting for the server's echo, so a quick second
  // press can't slip in.
  cdTime = Pause;
  CDTime->Object().SetActive(true);
}

void FightingUIVoiceChatOp::OnFrame() {
  if (cdTime <= 0) return;
  cdTime = std::max(0.0f, cdTime - Time::Delta());
  // The mask fills up as the wait runs out: 2 seconds left give 1 - 2 / 5 = 0.6. At the end it
  // drops to 0 and frees the button.
  mask->SetFill(cdTime > 0 ? 1 - cdTime / Pause : 0);
  // Rounded up, so 0.3 seconds still read 1 and the label never shows 0 while waiting.
  CDTime->Set(std::to_string(Truncate(std::ceil(cdTime))));
  CDTime->Object().SetActive(cdTime > 0);
}

// Hearing

// One's own always, the others' as the settings say.
bool FightingUIVoiceChatOp::IsHeard(int speaker) {
  if (speaker == Role::OwnId()) return true;
  // Blocking comes before the setting, so a blocked player is silent even when the whole team is
  // heard.
  if (GameCache::GameUserInfo->IsBlocked(speaker)) return false;
  const RoleFriend* const known = GameCache::GameUserInfo->FindFriend(speaker);
  switch (GameCache::playerVoiceOnBattle) {
    case PlayerVoiceOnBattle::播放队伍内全部:
      return true;
    case PlayerVoiceOnBattle::播放队伍内好友:
      return known && known->FStatus() == FriendStatus::好友;
    default:
      return false;
  }
}

void FightingUIVoiceChatOp::PlayerVoive(const Json& line) {
  const Item* const item = GameCache::Items.Find(line["voice"].Int());
  const int speaker = line["id"].Int();
  const Ref<AudioSource> source = Instance && item && IsHeard(speaker) ? Instance->SourceOf(speaker) : nullptr;
  if (!source) return;
  AudioManager::PlayAudio(item->FuncParam, source, [speaker](float seconds) {
    // The screen may be gone by the time the clip starts, hence the second look at Instance.
    if (!Instance || speaker != Role::OwnId()) return;
    Instance->Quieten(Behind);
    ::After(*Instance, seconds, [] { Instance->Quieten(1); });
  });
}

Ref<AudioSource> FightingUIVoiceChatOp::SourceOf(int speaker) {
  // A reference into the map, so the new source is stored by the assignment below. If the fighter
  // isn't there yet the entry stays null and the next line tries again.
  Ref<AudioSource>& source = playerAudioList[speaker];
  if (const Ref<PlayerControllerManager> fighter = source ? nullptr : GameCache::GetPlayerPCM(speaker)) {
    source = SceneObject::Make("fightAudio", fighter->Object())->Add<AudioSource>();
    // A source made while the player speaks starts at the lowered volume, as OfOthers already
    // contains the factor.
    if (speaker != Role::OwnId()) source->SetVolume(OfOthers());
  }
  return source;
}

void FightingUIVoiceChatOp::Quieten(float factor) {
  others = factor;
  for (const auto& [id, source] : playerAudioList)
    if (id != Role::OwnId() && source) source->SetVolume(OfOthers());
}

float FightingUIVoiceChatOp::OfOthers() const {
  return AudioManager::Audio() ? others * AudioManager::AudioVolume() : 0;
}
