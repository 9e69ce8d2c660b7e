#include "lobby/LobbyBar.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/UtilTool.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "events/OnlineGift.h"
#include "ui/ChatText.h"
#include "ui/Screens.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<LobbyBar> registered;
static constexpr float SlideSeconds = 0.3f;

void LobbyBar::OnStarted() {
  line->GetOrAdd<UIWrapper>()->BindClick([] { Screens::OpenChat(ChatType::世界频道); });
  GameDelegateMgr::RegChatChange(*this, [this](const Json&) { ChatChangeCallBack(); });
  ChatChangeCallBack();
  OnlineGift::Ask();
  Every(*this, 0, 1, [this] { WaitGiftDown(); });
  if (HideShow) HideShow->GetOrAdd<UIWrapper>()->BindClick([this] { Slide(); });
}

void LobbyBar::ChatChangeCallBack() {
  const auto& lines = GameCache::GameUserInfo->roleChat;
  line->SetActive(!lines.empty());
  if (lines.empty()) return;
  const ChatInfo& last = lines.back();
  constexpr size_t Most = 19;  // characters that stay readable in its room
  const std::string who = last.sendName.empty() ? "" : ChatText::Short(last.sendName) + "：";
  words->Object().GetOrAdd<ChatText>()->Say(
      Plain(ChatText::Short(who + (last.isVoiceType ? "[语音]" : last.content), Most)));
}

void LobbyBar::WaitGiftDown() {
  const int64_t left = OnlineGift::SecondsLeft();
  giftTime->Set(UtilTool::GetTimeFormat(static_cast<int>(left), UtilTool::TimeType::分));
}

void LobbyBar::BindSlide(const Ref<SceneObject>& row, const Ref<UIWrapper>& away, const Ref<UIWrapper>& back, float way,
                         float seconds) {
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

bool LobbyBar::TweenIsPlaying() const { return slide.Playing(); }

void LobbyBar::Slide() {
  if (TweenIsPlaying()) return;
  isAway = !isAway;
  HideShow->Find("Hide")->SetActive(!isAway);
  HideShow->Find("Show")->SetActive(isAway);
  isAway ? PlayTweenerForward() : PlayTweenerPlayBackwards();
}

// Each over the edge that it hangs at.
void LobbyBar::PlayTweenerForward() {
  constexpr float Dots = 12;  // they stand out
  if (places.empty())
    for (const Ref<SceneObject>& row : rows) places.push_back(row->GetRect()->AnchoredPosition());
  for (size_t i = 0; i < rows.size(); ++i) {
    const float beyond = rows[i]->GetRect()->Size().y / 2 + Dots;
    slide = Tween::MoveAnchored(rows[i], {places[i].x, places[i].y > 0 ? -beyond : beyond}, SlideSeconds);
  }
}

void LobbyBar::PlayTweenerPlayBackwards() {
  for (size_t i = 0; i < places.size(); ++i) slide = Tween::MoveAnchored(rows[i], places[i], SlideSeconds);
}
