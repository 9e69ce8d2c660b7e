/*
 * Runs the boxes of a battle from their hidden start until a fighter takes them. Once a box's time
 * has come, the client that decides draws a buff for it, shows it and tells the others, which show
 * what they hear and draw nothing themselves. Whoever decides, each frame also checks which living
 * fighter stands in a box, and a message about a buff can take a box as well. Boxes are named by
 * their place in popsList, so that order has to be the same on every client.
 */
#include "modes/PopBattleController.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/Cell.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/link/ModeMessages.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<PopController> box;
static const RegisterComponent<PopBattleController> registered;

// A box

int PopController::Draw(int number) const {
  const auto list = [](std::string_view text) { return Split(text, Semicolons); };
  const auto buffs = list(willShowIDInList), least = list(minRandomValueList), most = list(maxRandomValueList);
  int drawn = 0;
  // Both bounds are exclusive, and the last range that fits wins. With ranges -1 to 50 and 49 to
  // 100, a draw of 49 fits only the first and 50 only the second; a draw of 0 needs a lower bound
  // below 0. Entries beyond the shortest of the three lists are ignored.
  for (size_t i = 0; i < std::min({buffs.size(), least.size(), most.size()}); ++i)
    if (ToInt(least[i]) < number && number < ToInt(most[i])) drawn = ToInt(buffs[i]);
  return drawn;
}

// Measured along the axes of the world, so the turning of the box doesn't change who is in it.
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

void PopController::TakeBy(PlayerControllerManager& fighter, int number) {
  constexpr int Breaks = 60067;
  // Hidden first: Stands() is false from here on, so no second fighter gets the same box in the
  // same frame.
  Object().SetActive(false);
  // Only the client that runs the fighter gives him the buff; on the others the box just goes,
  // with its effects.
  if (fighter.playerBuffController && fighter.PlayerInfo->RunsHere())
    fighter.playerBuffController->AddBuff(buffID, number);
  const Buff* const buff = PlayerBuffController::GetBuffByID(buffID);
  using Effects = EffectRecoveryManager;
  Effects::ShowOn(fighter.Object(), Effects::GetEffectGameObject("boxes_boom", fighter.PlayerInfo->SelfTrueColor()),
                  Up);
  if (buff && buff->ItemMode && !GameCache::ArtResource.Find(buff->ItemMode))
    Debuger::LogError(
        "============= 这个Buff出错了，    buffID  :  {}       currentIndexInList     :  {}       请找原因", buffID,
        number);
  else if (buff && buff->ItemMode)
    Effects::ShowAt(Position(), Effects::GetEffectObject(ArtUrl(buff->ItemMode)));
  if (fighter.PlayerInfo->IsMain()) AudioManager::PlayAudio(Breaks);
}

// All of them

void PopBattleController::InitComplete() {
  popsList = waiting = Object().AllBelow<PopController>();
  for (const Ref<PopController>& box : popsList) box->Object().SetActive(false);
}

// Boxes never leave alreadyShowPopsList, so one that was taken long ago still keeps its neighbours
// from coming.
bool PopBattleController::isThisBuffPosHasOtherBuff(const PopController& box) const {
  constexpr float Apart = 2.236f;
  return std::ranges::any_of(alreadyShowPopsList, [&](const Ref<PopController>& other) {
    return glm::distance(other->Position(), box.Position()) < Apart;
  });
}

// Each is drawn once. Who doesn't decide may have to go on with that.
void PopBattleController::OnUpdate() {
  constexpr float OnItsWay = 1;  // seconds
  passed += Time::Delta();
  const bool draws = Decides();
  std::erase_if(waiting, [&](const Ref<PopController>& box) {
    // The extra second gives the message of the deciding client time to arrive. A box due at 30 is
    // drawn there at 30 and given up elsewhere at 31; a client that starts to decide at 30.5 still
    // finds it waiting and draws it.
    if (passed < box->effectiveTime + (draws ? 0 : OnItsWay)) return false;
    const int buff = draws ? box->Draw(Random::Range(0, 100)) : 0;
    if (buff && !isThisBuffPosHasOtherBuff(*box)) {
      alreadyShowPopsList.push_back(box);
      box->Show(buff);
      // After Show, since TellBox reads the buff from the box.
      TellBox(static_cast<size_t>(std::ranges::find(popsList, box) - popsList.begin()));
    }
    // It leaves the list whatever came of it, so a box that drew nothing or stood too near another
    // gets no second draw.
    return true;
  });
  for (size_t i = 0; i < popsList.size(); ++i)
    for (const auto& [id, fighter] : GameCache::playerDic)
      if (popsList[i]->Stands() && fighter && !fighter->PlayerInfo->Hp->IsDie() &&
          popsList[i]->isInRange(fighter->Position()))
        popsList[i]->TakeBy(*fighter, static_cast<int>(i));
}

void PopBattleController::TellBox(size_t number) const {
  const auto box = std::make_shared<RandomPopMessage>();
  box->buffIndexInList = static_cast<int16_t>(number);
  box->buffID = static_cast<int16_t>(popsList[number]->buffID);
  Tell(box);
}

void PopBattleController::TellAll() {
  // Boxes that were taken or haven't come are left out.
  for (size_t i = 0; i < popsList.size(); ++i)
    if (popsList[i]->Stands()) TellBox(i);
}

// Whose buff only lasts longer doesn't tell that he took one: he was seen there.
void PopBattleController::Hear(const PlayerInfo& by, const BaseMessage& message) {
  if (const auto* const box = dynamic_cast<const RandomPopMessage*>(&message))
    return ShowBuffFromNet(box->buffIndexInList, box->buffID);
  const auto* const buff = dynamic_cast<const BuffMessage*>(&message);
  if (!buff || buff->buffIndexInList < 0 || buff->buffIndexInList >= std::ssize(popsList)) return;
  const Ref<PopController>& taken = popsList[static_cast<size_t>(buff->buffIndexInList)];
  // If he was already seen in the box here, it no longer stands and the message changes nothing.
  if (taken->Stands() && taken->buffID == buff->BuffID) taken->TakeBy(*by.pcm, buff->buffIndexInList);
}

void PopBattleController::ShowBuffFromNet(int number, int buff) {
  if (number < 0 || number >= std::ssize(popsList)) return;
  const Ref<PopController>& box = popsList[static_cast<size_t>(number)];
  // This also makes repeated messages harmless: a box that was taken doesn't come back.
  if (std::ranges::count(alreadyShowPopsList, box)) return;  // somebody else has just come
  // Without this, OnUpdate could still draw for a box that is already there.
  std::erase(waiting, box);
  alreadyShowPopsList.push_back(box);
  box->Show(buff);
}

// The nearest one, if it is near.
std::optional<Vec3> PopBattleController::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Worthwhile = 25;
  std::optional<Vec3> nearest;
  float least = Worthwhile;
  // The limit shrinks with each find: of boxes at 30, 18 and 12 metres the first is too far, and
  // 12 replaces 18. With none standing within 25 the result is empty.
  for (const Ref<PopController>& box : popsList)
    if (const float distance = Away(fighter, box->Position()); box->Stands() && distance < least)
      nearest = box->Position(), least = distance;
  return nearest;
}
