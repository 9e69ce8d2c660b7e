#include "modes/PopBattleController.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "data/ArtResource.h"
#include "data/Cell.h"
#include "data/CombatRows.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/net/bytes.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<PopController> box;
static const RegisterComponent<PopBattleController> registered;

// A box

int PopController::Draw(int number) const {
  const auto list = [](std::string_view text) { return Split(text, Semicolons); };
  const auto buffs = list(willShowIDInList), least = list(minRandomValueList), most = list(maxRandomValueList);
  int drawn = 0;
  for (size_t i = 0; i < std::min({buffs.size(), least.size(), most.size()}); ++i)
    if (ToInt(least[i]) < number && number < ToInt(most[i])) drawn = ToInt(buffs[i]);
  return drawn;
}

bool PopController::isInRange(Vec3 place) const {
  const Vec3 way = place - Position();
  return std::abs(way.x) < width && std::abs(way.y) < 2.5f && std::abs(way.z) < height;
}

void PopController::Show(int buff) {
  buffID = buff;
  Object().SetActive(true);
}

void PopController::OnFrame() {
  constexpr float Turning = 60;  // degrees a second
  Object().Turn(Turning * Time::Delta());
}

void PopController::TakeBy(PlayerControllerManager& fighter) {
  constexpr int Breaks = 60067;
  Object().SetActive(false);
  if (fighter.playerBuffController && fighter.PlayerInfo->RunsHere()) fighter.playerBuffController->AddBuff(buffID);
  const Buff* const buff = PlayerBuffController::GetBuffByID(buffID);
  using Effects = EffectRecoveryManager;
  Effects::ShowOn(fighter.Object(), Effects::GetEffectGameObject("boxes_boom", fighter.PlayerInfo->SelfTrueColor()),
                  Up);
  if (buff && buff->ItemMode) Effects::ShowAt(Position(), Effects::GetEffectGameObject(ArtUrl(buff->ItemMode)));
  if (fighter.PlayerInfo->IsMain()) AudioManager::PlayAudio(Breaks);
}

// All of them

void PopBattleController::Begin() {
  popsList = waiting = Object().AllBelow<PopController>();
  for (const Ref<PopController>& box : popsList) box->Object().SetActive(false);
}

bool PopBattleController::HasNeighbour(const PopController& box) const {
  constexpr float Apart = 2.24f;
  return std::ranges::any_of(alreadyShowPopsList, [&](const Ref<PopController>& other) {
    return glm::distance(other->Position(), box.Position()) < Apart;
  });
}

void PopBattleController::EachFrame() {
  passed += Time::Delta();
  if (Decides())
    std::erase_if(waiting, [this](const Ref<PopController>& box) {
      if (passed < box->effectiveTime) return false;
      const int buff = box->Draw(Random::Range(0, 100));
      if (buff && !HasNeighbour(*box)) {
        alreadyShowPopsList.push_back(box);
        box->Show(buff);
      }
      return true;
    });
  for (size_t i = 0; i < popsList.size(); ++i)
    if (const Ref<PopController>& box = popsList[i]; box->Stands())
      for (const auto& [id, fighter] : GameCache::playerDic)
        if (box->Stands() && fighter && fighter->PlayerInfo->RunsHere() && !fighter->PlayerInfo->Hp->IsDie() &&
            box->isInRange(fighter->Position()))
          Do(*fighter->PlayerInfo, {TakesBox, static_cast<int16_t>(i)});
}

void PopBattleController::Happen(PlayerInfo& by, const Deed& deed) {
  if (deed[0] != TakesBox) return;
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(by.UserId);
  if (fighter && deed[1] >= 0 && static_cast<size_t>(deed[1]) < popsList.size())
    popsList[static_cast<size_t>(deed[1])]->TakeBy(*fighter);
}

// What was drawn for each box, and that none was yet.
void PopBattleController::Tell(ByteWriter& state) const {
  for (const Ref<PopController>& box : popsList)
    state.I32(std::ranges::count(waiting, box) ? NotDrawn : box->Stands() ? box->buffID : 0);
}

void PopBattleController::Hear(ByteReader& state) {
  for (const Ref<PopController>& box : popsList) {
    const int drawn = state.I32();
    if (state.Failed() || drawn == NotDrawn) continue;
    if (drawn == 0) box->Object().SetActive(false);  // or somebody took it while this client was away
    if (std::erase(waiting, box) == 0 || drawn == 0) continue;
    alreadyShowPopsList.push_back(box);
    box->Show(drawn);
  }
}

// The nearest one, if it is near.
std::optional<Vec3> PopBattleController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Worthwhile = 25;
  std::optional<Vec3> nearest;
  float least = Worthwhile;
  for (const Ref<PopController>& box : popsList)
    if (const float distance = Away(fighter, box->Position()); box->Stands() && distance < least)
      nearest = box->Position(), least = distance;
  return nearest;
}
