/*
 * Keeps a lobby window's chat line, gift countdown and button rows up to date. OnStarted wires all
 * of it: a chat change redraws the last line, a timer rewrites the countdown, and a press on
 * HideShow goes through Slide, which flips isAway and moves the rows out or back. Introduce runs
 * apart from this as a coroutine on the news card. The first slide out records the rows' resting
 * places, and the way back depends on them.
 */
#include "lobby/LobbyBar.h"

#include "core/UtilTool.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "events/OnlineGift.h"
#include "ui/AudioManager.h"
#include "ui/ChatText.h"
#include "ui/FunctionButton.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<LobbyBar> registered;
static constexpr float SlideSeconds = 0.3f;

void LobbyBar::OnStarted() {
  line->GetOrAdd<UIWrapper>()->BindClick([] { Screens::OpenChat(ChatType::世界频道); });
  GameDelegateMgr::RegChatChange(*this, [this](const Json&) { ChatChangeCallBack(); });
  // Fills the line at once instead of waiting for the next change.
  ChatChangeCallBack();
  OnlineGift::Ask();
  Every(*this, 0, 1, [this] { WaitGiftDown(); });
  if (HideShow) HideShow->GetOrAdd<UIWrapper>()->BindClick([this] { Slide(); });
}

// Draws only the newest entry. An empty chat hides the line before lines.back() could be reached.
void LobbyBar::ChatChangeCallBack() {
  const auto& lines = GameCache::GameUserInfo->roleChat;
  line->SetActive(!lines.empty());
  if (lines.empty()) return;
  const ChatInfo& last = lines.back();
  constexpr size_t Most = 19;  // characters that stay readable in its room
  // The name is shortened by itself first, then name, colon and content together to Most. A voice
  // message from "abc" reads "abc:[语音]", 8 characters; without a sender the colon goes too.
  const std::string who = last.sendName.empty() ? "" : ChatText::Short(last.sendName) + ":";
  words->Object().GetOrAdd<ChatText>()->Say(
      Plain(ChatText::Short(who + (last.isVoiceType ? "[语音]" : last.content), Most)));
  if (TypeImg) ShowChannel(static_cast<ChatType>(last.type));
}

void LobbyBar::ShowChannel(ChatType type) {
  constexpr std::pair<ChatType, const char*> Channels[] = {{ChatType::世界频道, "func_chat"},
                                                           {ChatType::队伍, "func_guild"},
                                                           {ChatType::战队, "func_guild"},
                                                           {ChatType::房间, "func_arena"},
                                                           {ChatType::私聊, "func_friends"}};
  // A channel that isn't in the table hides the image, but its words still get a colour below, the
  // white of all but the world channel.
  const auto channel = std::ranges::find(Channels, type, [](const auto& each) { return each.first; });
  TypeImg->Object().SetActive(channel != std::end(Channels));
  if (channel != std::end(Channels)) TypeImg->SetSprite(UIService::GetUISprite(channel->second));
  const Colour colour = type == ChatType::世界频道 ? Colour::Hex("#e34860") : Colour{1, 1, 1, 1};
  words->outline = UIService::OutlineOf(colour);
  words->SetColour(colour);
}

void LobbyBar::WaitGiftDown() {
  const int64_t left = OnlineGift::SecondsLeft();
  giftTime->Set(UtilTool::GetTimeFormat(static_cast<int>(left), UtilTool::TimeType::分));
}

Routine LobbyBar::Introduce(FunctionType opened) {
  constexpr float Reading = 1.6f, Flight = 0.6f;
  PrefsService::SetGuiderFunc(opened, true, {});
  GameDelegateMgr::CallRoleInfoChange();  // its button takes its place
  // There must be a row for the opened function, as the result is dereferenced directly.
  const FunctionOpenData& rule = *GameCache::functionOpenDataList.Find(static_cast<int>(opened));
  UIWrapper& card = *news->GetOrAdd<UIWrapper>();
  if (rule.Icon) card["Icon"]->SetSprite(UIService::GetUISprite(ArtUrl(rule.Icon)));
  card["Name"]->SetText(rule.Name);
  // An earlier flight leaves the card small and at a button, so place and scale are reset before
  // it is shown.
  news->SetLocalPosition(Vec3(0));
  news->SetLocalScale(1);
  news->SetActive(true);
  AudioManager::PlayAudio(AudioName::功能开启);
  co_await Seconds(Reading);
  // The buttons are looked up only after the pause, so one that appeared meanwhile is found.
  // Without a match the card goes after 1.6 seconds, otherwise after 2.2.
  for (const Ref<FunctionButton>& button : Object().AllBelow<FunctionButton>())
    if (button->function == opened) {
      Tween::Move(news, button->Position(), Flight);
      Tween::Scale(news, 0.2f, Flight);
      co_await Seconds(Flight);
      break;
    }
  news->SetActive(false);
}

void LobbyBar::BindSlide(const Ref<SceneObject>& row, const Ref<UIWrapper>& away, const Ref<UIWrapper>& back, float way,
                         float seconds) {
  // The resting place is read once, here, so bind while the row is at rest. With place 100 and way
  // 300 it slides to -200 and returns to 100. The pressed button hides at once and the other
  // appears only when the slide has ended, so no press meets a moving row.
  const float place = row->LocalPosition().x;
  back->Hide();
  away->BindClick([=] {
    away->Hide();
    Tween::MoveLocalX(row, place - way, seconds).Then([=] { back->Show(); });
  });
  back->BindClick([=] {
    back->Hide();
    Tween::MoveLocalX(row, place, seconds).Then([=] { away->Show(); });
  });
}

// One tween can speak for all rows, because they start together and take the same time.
bool LobbyBar::TweenIsPlaying() const { return slide.Playing(); }

void LobbyBar::Slide() {
  // A press during the movement is dropped, so isAway and the rows can't drift apart.
  if (TweenIsPlaying()) return;
  isAway = !isAway;
  HideShow->Find("Hide")->SetActive(!isAway);
  HideShow->Find("Show")->SetActive(isAway);
  isAway ? PlayTweenerForward() : PlayTweenerPlayBackwards();
}

// Each over the edge that it hangs at.
void LobbyBar::PlayTweenerForward() {
  constexpr float Dots = 12;  // they stand out
  // Recorded only once, before the first move; later calls would otherwise depend on where the
  // rows happen to be.
  if (places.empty())
    for (const Ref<SceneObject>& row : rows) places.push_back(row->GetRect()->AnchoredPosition());
  for (size_t i = 0; i < rows.size(); ++i) {
    // A row 100 high gets 50 + 12 = 62: at y 40 it leaves to -62, at y -40 to 62. A y of 0 counts
    // as the upper edge.
    const float beyond = rows[i]->GetRect()->Size().y / 2 + Dots;
    slide = Tween::MoveAnchored(rows[i], {places[i].x, places[i].y > 0 ? -beyond : beyond}, SlideSeconds);
  }
}

void LobbyBar::PlayTweenerPlayBackwards() {
  for (size_t i = 0; i < places.size(); ++i) slide = Tween::MoveAnchored(rows[i], places[i], SlideSeconds);
}
