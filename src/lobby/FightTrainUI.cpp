/*
 * Shows a pair of cards to choose from, with the player's model, level and progress beside them.
 * The table Choices holds both pairs: kind picks the row, the card's place the column, and isLower
 * the card whose words are told. Show hands kind to the window, and OnStarted fills the cards from
 * it. A swipe moves and scales both cards, and taps on them do nothing until that is over.
 */
#include "lobby/FightTrainUI.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/TextRows.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "lobby/FightGameList.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/RTTManager.h"
#include "ui/Screens.h"
#include "ui/TouchWidgets.h"
#include "ui/UIService.h"

namespace {

const Screens::Is trainings("FightTrainUI", [](int) { FightTrainUI::Show(FightTrainUI::Kind::Training); }),
    fights("SelectFightModelUI", [](int) { FightTrainUI::Show(FightTrainUI::Kind::Fight); });

constexpr const char* StageName = "CharacterModel";

// The card's object is renamed to node in OnStarted, and ChangeFightModel finds it again by that
// name, so nodes within a pair must differ.
struct Choice {
  const char *node, *name, *picture;
  void (*go)();       // null: not offered here
  const char* title;  // what is told while it is in front
  const char* text;   // null: the rule of that number
  int rule;
};
// The upper one first
constexpr Choice Choices[][2] = {
    {{"NewerTrain", "新手训练", "hat_pirate", [] { Screens::Open("NewerTrainUI"); }, "竞技赛说明",
      "新手训练关卡，潘妮指引", 0},
     {"StrengthenTrain", "强化训练", "shoes_running", [] { Screens::Open("GuiderStart"); }, "竞技赛说明",
      "强化训练关卡", 0}},
    {{"AthleticsGame", "竞技赛", "func_arena", [] { FightGameList::Show(false); }, "竞技赛说明", nullptr, 103},
     {"RankGame", "战阶赛", "func_rank", nullptr, "战阶赛说明", nullptr, 104}},
};

// Its first words are brighter.
std::string Told(int rule) {
  // The text is cut at each percent sign and empty parts are dropped: "A%B%%C" gives A in white,
  // followed by " B C".
  const std::string whole = Ruleread::TextOf(rule);
  std::string text;
  for (const std::string_view part : Split(whole, "%"))
    if (!part.empty()) text += text.empty() ? Format("<color=#FFFFFF>{}</color>", part) : Format(" {}", part);
  return text;
}

}  // namespace

void FightTrainUI::Show(Kind kind) {
  Open("fighttrainui", [kind](FightTrainUI& window) { window.kind = kind; }, {.once = true});
}

void FightTrainUI::OnEnabled() {
  UISingleton::OnEnabled();
  LiveForEver::Instance->ScreenChats->SetActive(false);
  const Ref<RawImage> picture = Object().Find("ModelImg")->Get<RawImage>();
  // Hidden until the model is there; if none comes, it stays hidden.
  picture->Object().SetActive(false);
  UIService::CreateCharacterModelImg(*this, CharacterLook::Own(), StageName, [picture](RTTUnit* unit) {
    if (unit) picture->SetTexture(unit->Texture());
    picture->Object().SetActive(unit != nullptr);
  });
}

void FightTrainUI::OnDisabled() {
  // Found by the name under which OnEnabled had it made, so both must use the same one.
  RTTManager::DestroyUnit(StageName);
  UISingleton::OnDisabled();
}

void FightTrainUI::OnStarted() {
  UIWrapper& window = *Window();
  window["Back"]->BindClick(
      [this] {
        AudioManager::PlayAudio(AudioName::返回);
        Close();
      },
      false);
  for (size_t i = 0; i < std::size(Choices[0]); ++i) {
    // The enum's value is the row, so Kind and the table must keep the same order.
    const Choice& choice = Choices[static_cast<size_t>(kind)][i];
    UIWrapper& card = *window[i == 0 ? "Upper" : "Lower"];
    card.Object().SetName(choice.node);
    card["Name"]->SetText(choice.name);
    card["Picture"]->SetSprite(UIService::GetUISprite(choice.picture));
    // A card without a go is hidden, which keeps taps from its handler; that one calls go without
    // asking whether it is null.
    card.SetShow(choice.go != nullptr);
    card.BindClick([this, go = choice.go] {
      if (!isMove) go();
    });
  }
  Get<ButtonGesture>()->DragEvent.Add(*this, [this](const PointerEvent& event) { ChangeFightModel(event.moved); });
  ShowPerson();
  ShowWords();
}

void FightTrainUI::ChangeFightModel(Vec2 delta) {
  constexpr float Way = 215, Seconds = 0.5f, Behind = 0.78f, InFront = 1.3f;
  // Only a swipe that changes the front counts: with the lower card in front, one of positive y
  // does nothing, and with the upper one in front, one of negative y.
  if (isMove || delta.y == 0 || (delta.y > 0) == isLower) return;
  isMove = true;
  isLower = delta.y > 0;
  // With the lower card in front the upper one shrinks to 0.78 and the lower grows to 1.3; on the
  // way back both return to 1.
  const float scales[] = {isLower ? Behind : 1, isLower ? InFront : 1};
  for (size_t i = 0; i < std::size(scales); ++i) {
    const Ref<SceneObject> card = Object().Find(Choices[static_cast<size_t>(kind)][i].node);
    Tween::Scale(card, Vec3(scales[i], scales[i], 1), Seconds);
    // The target is reckoned from where the card stands now, so a move must not start in the
    // middle of another; isMove sees to that. Way is added one way and taken off the other, which
    // brings the cards back to their first places.
    Tween::MoveLocalY(card, card->LocalPosition().y + (isLower ? Way : -Way), Seconds).Then([this] { isMove = false; });
  }
  ShowWords();
}

void FightTrainUI::ShowWords() {
  const Choice& choice = Choices[static_cast<size_t>(kind)][isLower];
  UIWrapper& told = *(*Window())["GameState"];
  told["Text"]->SetText(choice.title);
  told["Text (1)"]->SetText(choice.text ? choice.text : Told(choice.rule));
}

void FightTrainUI::ShowPerson() {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  UIWrapper& person = *(*Window())["PersonInfo"];
  person["Grade"]->SetText(std::to_string(role.level));
  person["Step"]->SetText(UIService::GetStep(role.step));
  const auto show = [&person](const char* name, int now, int whole) {
    UIWrapper& bar = *person[name];
    bar["NowExp"]->SetText(std::to_string(now));
    bar["UpExp"]->SetText(std::to_string(whole));
    // A whole of 0 gives an empty bar instead of a division by zero; 30 of 120 fills a quarter.
    bar["jindutiao"]->SetFillAmount(whole > 0 ? static_cast<float>(now) / static_cast<float>(whole) : 0);
  };
  show("Exp", role.exp, role.upExp);
  show("StepExp", role.stepExp, role.stepUpExp);
}
