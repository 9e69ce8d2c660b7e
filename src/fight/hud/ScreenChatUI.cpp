/*
 * Sends chat lines across the screen from right to left. ScreenChatController picks lines from
 * ChatCache in turn and hands them to Show, which reuses an idle line or loads a new one. Each
 * line takes a free lane, noted in the shared HeightList, and is placed on the layer ScreenChats,
 * whose movement carries it along. Timers then free the lane first and later put the line back
 * among the idle ones.
 */
#include "fight/hud/ScreenChatUI.h"

#include "core/ChatCache.h"
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/TeamColours.h"
#include "data/PrefsService.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"
#include "ui/ChatText.h"
#include "ui/UIService.h"

static const RegisterComponent<ScreenChatController> replay;

constexpr int LaneStep = 20;  // the height of a line

void ScreenChatUI::Show(const std::string& msg) {
  if (!UnUsingScreenChatUI.empty()) {
    const Ref<ScreenChatUI> line = UnUsingScreenChatUI.front();
    UnUsingScreenChatUI.erase(UnUsingScreenChatUI.begin());
    line->Object().SetActive(true);
    return line->ReliveChat(msg);
  }
  AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
      *LiveForEver::Instance, "screenchatui", [msg](std::shared_ptr<SceneObject> source) {
        const Ref<SceneObject> made = SceneObject::Copy(*source, LiveForEver::Instance->ScreenChats);
        made->GetRect()->Fill();
        // Set before OnStarted reads it to play the line for the first time.
        made->Add<ScreenChatUI>()->chatMsg = msg;
      });
}

void ScreenChatUI::FlyOver() { LiveForEver::Instance->ScreenChats->SetActive(PrefsService::GetDanMuToggle() == 1); }

void ScreenChatUI::OnStarted() {
  UIWrapper& window = *Object().GetOrAdd<UIWrapper>();
  msgText = window["Mask/Msg"];
  halfScreenHeight = Truncate(window["Mask/Top"]->Object().GetRect()->AnchoredPosition().y);
  halfScreenWidth = Truncate(window["Mask/Right"]->Object().GetRect()->AnchoredPosition().x);
  SetAndPlay();
}

void ScreenChatUI::ReliveChat(const std::string& msg) {
  chatMsg = msg;
  SetAndPlay();
}

void ScreenChatUI::SetAndPlay() {
  Debuger::Log("{}", chatMsg);
  const Colour colour =
      TeamColours::GetColor(Random::Range(0, TeamColours::Schemes), Random::Range(0, TeamColours::SchemeColours))
          .ToColor();
  Text& label = *msgText->Get<Text>();
  label.outline = UIService::OutlineOf(colour);
  label.SetColour(colour);
  msgText->Get<ChatText>()->Say(chatMsg);
  // Measured only after Say has set the text, as the start and both timers depend on the width.
  const int width = Truncate(msgText->Get<Text>()->Measure().x);
  // Nobody can read lines that cover each other.
  const bool hasLane = GetHight();
  msgText->SetShow(hasLane);
  // With every lane taken the line stays hidden and tries again in a second, from the start and
  // with a new colour.
  if (!hasLane) return void(After(1, [this] { SetAndPlay(); }));
  HeightList.push_back(height);
  // In from the right, wherever the layer has moved to.
  msgText->Object().SetLocalPosition({halfScreenWidth + width / 2, height, 0});
  LiveForEver& root = *LiveForEver::Instance;
  // Cancels how far the layer has already moved, or the line would start that much too far along.
  Object().SetLocalPosition({-root.ScreenChats->LocalPosition().x, 0, 0});

  // The lane is free again as soon as the whole text is in.
  constexpr float Speed = 80, Gap = 24;
  ::After(root, (static_cast<float>(width) + Gap) / Speed,
          [lane = height] { HeightList.erase(std::ranges::find(HeightList, lane)); });
  ::After(root, static_cast<float>(halfScreenWidth + width / 2) / 40, [line = Ref(this)] {
    if (!line) return;
    line->Object().SetActive(false);
    UnUsingScreenChatUI.push_back(line);
  });
}

// Begins anywhere and goes upwards.
bool ScreenChatUI::GetHight() {
  const int lanes = halfScreenHeight / LaneStep + 1, first = Random::Range(0, lanes);
  for (int tries = 0; tries < lanes; ++tries) {
    // A half height of 200 gives 11 lanes, from 0 to 200. Starting at 9 it tries 180, 200, then 0
    // and on.
    height = (first + tries) % lanes * LaneStep;
    if (std::ranges::find(HeightList, height) == HeightList.end()) return true;
  }
  return false;
}

void ScreenChatController::OnFrame() {
  constexpr double WholePass = 50, Pause = 30;  // seconds
  std::deque<ChatInfo>& lines = ChatCache::ChatList2;
  if (PrefsService::GetDanMuToggle() == 0 || lines.empty()) return;
  const double now = Time::Now();
  // One pass takes about 50 seconds whatever the count: ten lines come 5 seconds apart. The check
  // above keeps the size from being 0.
  if (now - lastTime <= WholePass / static_cast<double>(lines.size())) return;
  if (index >= lines.size()) {
    // lastTime is left alone, so the next frame goes straight on with the first line.
    index = 0;
    return;
  }
  ChatInfo& line = lines[index++];
  lastTime = now;
  // A line skipped here has still used its turn, since index and lastTime have moved on. In a
  // short list, this also keeps a line from returning within 30 seconds.
  if (line.grid != 0 || now - line.lastShowTime <= Pause) return;
  line.lastShowTime = now;
  ScreenChatUI::Show(Plain(line.content));
}
