#include "fight/hud/ScreenChatUI.h"

#include "core/ChatCache.h"
#include "core/Debuger.h"
#include "core/PrefsService.h"
#include "data/TeamColours.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/ui/widgets.h"
#include "startup/LiveForEver.h"
#include "ui/AssetBundleLoaderMgr.h"

static const RegisterComponent<ScreenChatController> replay;

namespace {

constexpr int LaneStep = 20, LaneGap = 11, LaneTries = 6;
constexpr std::string_view CodeBlanks = "      ";  // under a picture
constexpr float PictureHeight = 1;                 // over the text's middle

// "#7" to "#24", also "#07": the number of a picture. `length` is that of the code.
std::optional<int> PictureAt(std::string_view text, size_t& length) {
  const auto digit = [&](size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9' ? text[i] - '0' : -1; };
  if (text.empty() || text[0] != '#' || digit(1) < 0) return {};
  const int first = digit(1), second = digit(2);
  const bool two = second >= 0 && (first < 2 || (first == 2 && second <= 4));
  length = two ? 3 : 2;
  return two ? first * 10 + second : first;
}

}  // namespace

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
        made->Add<ScreenChatUI>()->chatMsg = msg;
      });
}

void ScreenChatUI::OnStarted() {
  UIWrapper& window = *Object().GetOrAdd<UIWrapper>();
  msgText = window["Mask/Msg"];
  halfScreenHeight = Truncate(window["Mask/Top"]->Object().GetRect()->AnchoredPosition().y);
  halfScreenWidth = Truncate(window["Mask/Right"]->Object().GetRect()->AnchoredPosition().x);
  Run(SetText());
}

void ScreenChatUI::ReliveChat(const std::string& msg) {
  chatMsg = msg;
  Run(SetText());
}

// Pictures stand over blanks in the text.
Routine ScreenChatUI::SetText() {
  Debuger::Log("{}", chatMsg);
  if (ExpContainer) ExpContainer->Destroy();
  ExpContainer = SceneObject::Make("expContainer", msgText->Object());
  ExpContainer->Add<Rect>();
  resultText.clear();
  const float size = msgText->Get<Text>()->size, blanks = Text::Width(CodeBlanks, size);
  for (size_t i = 0, length = 0; i < chatMsg.size(); i += length) {
    length = 1;
    if (const auto picture = PictureAt(std::string_view(chatMsg).substr(i), length)) {
      // The answer may come when this routine has ended.
      const auto source = std::make_shared<std::optional<std::shared_ptr<SceneObject>>>();
      AssetBundleLoaderMgr::Instance->LoadUIAssetBundle(
          *this, Format("exp{}", *picture), [source](std::shared_ptr<SceneObject> loaded) { *source = loaded; },
          [source] { source->emplace(); });
      co_await Until([source] { return source->has_value(); });
      if (source->value()) {
        const float x = Text::Width(resultText, size) + blanks / 2;
        SceneObject::Copy(*source->value(), ExpContainer)->SetLocalPosition({x, PictureHeight, 0});
        resultText += CodeBlanks;
        continue;
      }
    }
    resultText.append(chatMsg, i, length);
  }
  msgText->SetText(resultText);
  SetAndPlay();
}

void ScreenChatUI::SetAndPlay() {
  msgText->SetTextColor(
      TeamColours::GetColor(Random::Range(0, TeamColours::Schemes), Random::Range(0, TeamColours::SchemeColours))
          .ToColour());
  const int width = Truncate(Text::Width(resultText, msgText->Get<Text>()->size));
  ExpContainer->SetLocalPosition({-width / 2, 0, 0});
  height = Random::Range(0, std::max(1, halfScreenHeight));
  GetHight();
  HeightList.push_back(height);
  // In from the right, wherever the layer has moved to.
  msgText->Object().SetLocalPosition({halfScreenWidth + width / 2, height, 0});
  LiveForEver& root = *LiveForEver::Instance;
  Object().SetLocalPosition({-root.ScreenChats->LocalPosition().x, 0, 0});

  // The lane is free again before the text has left the screen.
  ::After(root, width / 100, [lane = height] { HeightList.erase(std::ranges::find(HeightList, lane)); });
  ::After(root, static_cast<float>(halfScreenWidth + width / 2) / 40, [line = Ref(this)] {
    if (!line) return;
    line->Object().SetActive(false);
    UnUsingScreenChatUI.push_back(line);
  });
}

void ScreenChatUI::GetHight() {
  const auto taken = [](int lane) {
    return std::ranges::any_of(HeightList, [lane](int other) { return std::abs(other - lane) < LaneGap; });
  };
  for (int tries = 0; tries < LaneTries; ++tries) {
    height = height + LaneStep > halfScreenHeight ? 0 : height + LaneStep;
    if (!taken(height)) return;
  }
}

void ScreenChatController::OnFrame() {
  constexpr double WholePass = 50, Pause = 30;  // seconds
  std::deque<ChatInfo>& lines = ChatCache::ChatList2;
  if (PrefsService::GetDanMuToggle() == 0 || lines.empty()) return;
  const double now = Time::Now();
  if (now - lastTime <= WholePass / static_cast<double>(lines.size())) return;
  if (index >= lines.size()) {
    index = 0;
    return;
  }
  ChatInfo& line = lines[index++];
  lastTime = now;
  if (line.grid != 0 || now - line.lastShowTime <= Pause) return;
  line.lastShowTime = now;
  ScreenChatUI::Show(Plain(line.content));
}
