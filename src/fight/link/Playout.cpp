#include "fight/link/Playout.h"

#include <algorithm>
#include <vector>

namespace {

constexpr size_t Remembered = 50;  // arrivals that the delay is chosen by: some five seconds
constexpr double Covered = 0.96;   // of them come in time, or
constexpr double Dares = 0.05;     // seconds later: a short guess is seldom wrong, and he is shown nearer to now
constexpr double Pace = 0.05, Hurry = 0.3;  // how much slower or faster it plays to reach another delay, and more for
                                            // each second that is missing
constexpr double TooFar = 3;                // seconds: it jumps there
constexpr double LongestGuess = 0.2;        // seconds
constexpr float Fastest = 25;               // metres a second; who covers more was carried
constexpr float WornOff = 0.12f;            // seconds after which a third of an error is left, but
constexpr float FastestWear = 5;            // metres a second
constexpr float LargestError = 4;
constexpr double UsualFrames = 12;  // that make up how long a frame of this client usually is
// After a longer one it plays so much faster, instead of a jump, and more for each second that is missing; but in no
// frame so many seconds beyond its length: that is less than half a metre, however fast he runs.
constexpr double Catches = 1.1, CatchesMore = 0.5, AtOnce = 0.03;

bool WasCarried(const Vec3& from, const Vec3& to, double seconds) {
  return glm::distance(from, to) > 1 + Fastest * static_cast<float>(seconds);
}

float Turned(float from, float to, float share) {
  const float way = std::remainder(to - from, 360.0f);
  return from + way * share;
}

}  // namespace

void Playout::Take(double time, const UpProtocolItem& state, double now) {
  constexpr double LongAgo = 2;  // the other clock was set back, or another client runs him now
  if (!LeftJoyMessageList.empty() && std::abs(time - LeftJoyMessageList.back().time) > LongAgo) {
    LeftJoyMessageList.clear();
    needs.clear();
    started = false;
  }
  if (!LeftJoyMessageList.empty() && time <= LeftJoyMessageList.back().time) return;  // known, or too late to matter
  if (!LeftJoyMessageList.empty()) {
    needs.push_back(now - LeftJoyMessageList.back().time);
    if (needs.size() > Remembered) needs.pop_front();
  }
  const bool guessing = started && !LeftJoyMessageList.empty() && shown > LeftJoyMessageList.back().time;
  const Vec3 guess = guessing ? At(shown).place : Vec3(0);
  LeftJoyMessageList.push_back({time, state});
  if (guessing) Correct(guess + error);
}

void Playout::Arrive() {
  for (size_t i = LeftJoyMessageList.size(); i-- > 1;) {
    const LeftJoyMessage &from = LeftJoyMessageList[i - 1], &to = LeftJoyMessageList[i];
    if (!WasCarried(from.state.Pos, to.state.Pos, to.time - from.time)) continue;
    LeftJoyMessageList.erase(LeftJoyMessageList.begin(), LeftJoyMessageList.begin() + static_cast<ptrdiff_t>(i));
    error = Vec3(0);
    return;
  }
}

// He is seen there, and goes over to where he should be.
void Playout::Correct(const Vec3& place) {
  error = place - At(shown).place;
  if (glm::length(error) > LargestError) error = Vec3(0);
}

double Playout::Wanted() const {
  if (needs.empty()) return delay;
  std::vector<double> sorted(needs.begin(), needs.end());
  const auto at = sorted.begin() + static_cast<ptrdiff_t>(Covered * static_cast<double>(sorted.size() - 1));
  std::nth_element(sorted.begin(), at, sorted.end());
  return *at - Dares;
}

void Playout::Adapt(double seconds) {
  const double change = Wanted() - delay, most = (Pace + Hurry * std::abs(change)) * seconds;
  delay += std::abs(change) > TooFar ? change : std::clamp(change, -most, most);
}

void Playout::WearOff(float seconds) {
  const float length = glm::length(error);
  if (length <= 0) return;
  const float worn = std::min(length * (1 - std::exp(-seconds / WornOff)), FastestWear * seconds);
  error *= 1 - worn / length;
}

std::optional<Playout::View> Playout::GetNextPosition(double now, const Vec3& place,
                                                      const std::function<void(const UpProtocolItem&)>& reached) {
  if (LeftJoyMessageList.empty()) return {};
  if (!std::exchange(started, true)) {
    constexpr double FirstDelay = 0.2;
    delay = now - LeftJoyMessageList.back().time + FirstDelay;
    shown = now - delay;
    last = now;
    reachedUntil = LeftJoyMessageList.front().time - 1;
    Correct(place);
  }
  const double passed = now - std::exchange(last, now);
  Adapt(passed);
  frame += (std::min(passed, 2 * frame) - frame) / UsualFrames;
  const double behind = std::max(0.0, now - delay - shown);  // never back
  const double hurries = std::min(frame * (Catches + CatchesMore * behind), passed + AtOnce);
  shown += behind > TooFar ? behind : std::min(behind, hurries);
  WearOff(static_cast<float>(std::min(passed, frame)));
  for (size_t i = 0; i < LeftJoyMessageList.size(); ++i)
    if (LeftJoyMessageList[i].time <= shown && LeftJoyMessageList[i].time > reachedUntil) {
      reachedUntil = LeftJoyMessageList[i].time;
      reached(UpProtocolItem(LeftJoyMessageList[i].state));
    }
  while (LeftJoyMessageList.size() > 2 && LeftJoyMessageList[1].time <= shown) LeftJoyMessageList.pop_front();
  View view = At(shown);
  view.place += error;
  return view;
}

Playout::View Playout::At(double time) const {
  const auto after =
      std::ranges::find_if(LeftJoyMessageList, [time](const LeftJoyMessage& moment) { return moment.time > time; });
  if (after == LeftJoyMessageList.begin()) {
    const UpProtocolItem& first = after->state;
    return {.place = first.Pos, .heading = first.Heading(), .figureHeading = static_cast<float>(first.PersonAngle)};
  }
  const LeftJoyMessage& from = *(after - 1);
  const Vec3 place = from.state.Pos;
  const float figure = from.state.PersonAngle;
  View view{.place = place, .heading = from.state.Heading(), .figureHeading = figure};
  if (after != LeftJoyMessageList.end()) {
    const LeftJoyMessage& to = *after;
    const Vec3 next = to.state.Pos;
    const double length = to.time - from.time;
    if (WasCarried(place, next, length)) return view;
    const auto share = static_cast<float>((time - from.time) / length);
    view.place = glm::mix(place, next, share);
    view.velocity = (next - place) / static_cast<float>(length);
    view.heading = Turned(view.heading, to.state.Heading(), share);
    view.figureHeading = Turned(figure, to.state.PersonAngle, share);
    return view;
  }
  view.guessed = true;
  if (LeftJoyMessageList.size() < 2 ||
      (from.state.MoveAngle == UpProtocolItem::Stands && from.state.JumpState() == SkyType::地面))
    return view;
  const LeftJoyMessage& before = *(after - 2);
  const Vec3 last = before.state.Pos;
  const double length = from.time - before.time;
  if (WasCarried(last, place, length)) return view;
  view.velocity = (place - last) / static_cast<float>(length);
  view.place += view.velocity * static_cast<float>(std::min(time - from.time, LongestGuess));
  return view;
}
