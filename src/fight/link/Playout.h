// Plays what another client tells of a fighter: evenly, and a little later than it happened, however unevenly it
// arrives. The delay adapts to the network, so that the next state is nearly always there; where it isn't, the way
// goes on for a moment, and an error of that is worn off. After a frame that took long he hurries on, and doesn't jump.
#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "fight/link/UpProtocolItem.h"

class Playout {
 public:
  // `time`: on the clock of the client that runs the fighter, `now`: on the own one. In seconds.
  void Take(double time, const UpProtocolItem& state, double now);

  struct View {
    Vec3 place{0}, velocity{0};
    float heading = 0, figureHeading = 0;
    bool guessed = false;
  };
  // Nothing before the first state. `place`: where he is seen, and so begins. `reached` gets each state when its moment
  // has come.
  std::optional<View> GetNextPosition(double now, const Vec3& place,
                                      const std::function<void(const UpProtocolItem&)>& reached);

  void Arrive();  // nobody sees him now: where he will be carried to, he is already

  double Newest() const { return LeftJoyMessageList.empty() ? 0 : LeftJoyMessageList.back().time; }
  double Delay() const { return delay; }
  double Shown() const { return shown; }  // on the clock of the other client

 private:
  struct LeftJoyMessage {  // how he was at a moment
    double time;
    UpProtocolItem state;
  };
  double Wanted() const;
  View At(double time) const;
  void Adapt(double seconds);
  void WearOff(float seconds);
  void Correct(const Vec3& place);

  std::deque<LeftJoyMessage> LeftJoyMessageList;  // oldest first
  std::deque<double> needs;                       // how far behind one had to be to know each state before its time
  double delay = 0, shown = 0, last = 0;
  double frame = 1.0 / 30;  // of this client, as long as it usually is
  double reachedUntil = -1;
  Vec3 error{0};
  bool started = false;
};
