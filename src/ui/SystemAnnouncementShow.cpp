/*
 * Feeds a banner from one static queue, which outlives any single view. Message takes the entry at
 * the front, Scroll runs its text across the strip, and the end of the run leads back to Message,
 * at once or by way of WaitInterval. The circle ends when Message finds the queue empty and closes
 * the view.
 */
#include "ui/SystemAnnouncementShow.h"

#include "core/MapAction.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

namespace {

constexpr float Start = 220, Speed = 40, Gap = 200;  // units of the interface, a second

// Some fights have their clock and score where the banner runs elsewhere.
float Height() {
  const FightStyle style = GameCache::RoomInfo->MFightStyle();
  const bool lower = MapAction::gGammeScenesStat == GammeScenesStat::战斗 &&
                     (style == FightStyle::占地 || style == FightStyle::抢气球);
  return lower ? 176 : 200;
}

}  // namespace

void SystemAnnouncementShow::Add(SystemAnnouncement announcement) {
  // Of two counted ones added in turn, the later runs first, as each goes to the very front.
  Messages.insert(announcement.AType == SystemAnnouncement::Counted ? Messages.begin() : Messages.end(),
                  std::move(announcement));
}

void SystemAnnouncementShow::Show() {
  if (!Instance) Open("systemannouncementui", {}, {.once = true});
}

std::string SystemAnnouncementShow::Message() {
  CheckMessageDate();
  if (Messages.empty()) {
    Close();
    return {};
  }
  const auto next = Messages.begin();
  // A copy, since a counted entry may be erased below before its text is used.
  const std::string text = next->AContent;
  playInterval = static_cast<float>(next->AInterval);
  bool finished = false;
  if (next->AType != SystemAnnouncement::Counted)
    Messages.splice(Messages.end(), Messages, next);
  else if (finished = --next->APlayTime <= 0; finished)
    Messages.erase(next);
  // With APlayTime 2 the first run leaves 1 and is followed by the pause; the second leaves 0, so
  // the entry is gone already and the next one follows without a pause.
  Scroll(text, [this, finished] { finished ? static_cast<void>(Message()) : WaitInterval(); });
  return text;
}

void SystemAnnouncementShow::Scroll(const std::string& text, std::function<void()> over) {
  const Ref<UIWrapper> strip = (*Window())["Mask"], line = (*Window())["Mask/Msg"];
  line->SetText(text);
  const float width = Text::Width(text, line->Get<Text>()->size);
  strip->Show();
  strip->Object().SetLocalPosition({0, Height(), 1});
  line->Object().SetLocalPosition({Start, 0, 0});
  Tween::MoveLocal(line->Object(), {Start - width - Gap, 0, 0}, width / Speed)
      .Ease(EaseKind::Linear)
      .Then([strip, over = std::move(over)] {
        strip->Hide();
        over();
      });
}

void SystemAnnouncementShow::WaitInterval() {
  After(playInterval, [this] { Message(); });
}

void SystemAnnouncementShow::CheckMessageDate() {
  const DateTime now = TimeAction::DeviceTime();
  Messages.remove_if([now](const SystemAnnouncement& one) {
    // Counted entries have no end here, and a date that gives no value keeps its entry too.
    const auto end = one.AType == SystemAnnouncement::Counted ? std::nullopt : TimeAction::Parse(one.AFinalDate);
    return end && now > *end;
  });
}
