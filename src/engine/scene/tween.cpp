/*
 * Moves values from a start to an end over time, one step per frame in the Tweens phase. Each
 * factory wraps its value as a `get` and a `set` over a Vec4, and Begin puts the resulting Job on
 * a list shared with the Tween handles. A frame goes over that list twice: first clocks move on
 * and beginning tweens read their start, then values are written and callbacks run. Jobs that were
 * killed, lost their owner, or stand still with no handle left are dropped afterwards. From writes
 * to the target at once, and Complete runs the last step itself.
 */
#include "engine/scene/tween.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/scene/component.h"
#include "engine/scene/engine.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"

// `t` is the share of the time, 0..1, and the result the share of the way, which the Back and
// Elastic kinds take outside 0..1 in between. Out kinds mirror the In kinds, and the halves of the
// InOut kinds meet at 0.5: InOutQuad gives 2 * 0.25 from the left and 1 - 2 * 0.25 from the right.
float Ease(EaseKind kind, float t) {
  // Four parabolas of one steepness: 7.5625 is 2.75 squared, so the first reaches 1 at 1 / 2.75.
  // The comma shifts `x` to the low point of its arc before squaring: 0.5 becomes about -0.045,
  // which gives 0.016 + 0.75 = 0.766.
  const auto bounce = [](float x) {
    if (x < 1 / 2.75f) return 7.5625f * x * x;
    if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
    if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
    return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
  };
  // Sets how far the Back kinds overshoot: OutBack at 0.5 gives 1 + 0.25 * 0.351, about 1.088.
  constexpr float over = 1.70158f;
  const float u = 1 - t;
  switch (kind) {
    case Linear:
      return t;
    case InQuad:
      return t * t;
    case OutQuad:
      return 1 - u * u;
    case InOutQuad:
      return t < 0.5f ? 2 * t * t : 1 - 2 * u * u;
    case InCubic:
      return t * t * t;
    case OutCubic:
      return 1 - u * u * u;
    case InOutCubic:
      return t < 0.5f ? 4 * t * t * t : 1 - 4 * u * u * u;
    case InSine:
      return 1 - std::cos(t * Pi / 2);
    case OutSine:
      return std::sin(t * Pi / 2);
    case InOutSine:
      return 0.5f - 0.5f * std::cos(t * Pi);
    case InExpo:
      // At 0 the formula would leave 2^-10, about 0.001, so the start is pinned; OutExpo pins its
      // end for the same reason.
      return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case OutExpo:
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case InCirc:
      // A `t` that rounding takes past 1 would make the root NaN, hence the floor of 0.
      return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case OutCirc:
      return std::sqrt(std::max(0.0f, 1 - u * u));
    case InBack:
      return t * t * ((over + 1) * t - over);
    case OutBack:
      return 1 - u * u * ((over + 1) * u - over);
    case InOutBack: {
      constexpr float more = over * 1.525f;
      const float x = 2 * t, y = 2 * u;
      return t < 0.5f ? 0.5f * x * x * ((more + 1) * x - more) : 1 - 0.5f * y * y * ((more + 1) * y - more);
    }
    case InBounce:
      return 1 - bounce(u);
    case OutBounce:
      return bounce(t);
    case InElastic:
      return t <= 0 || t >= 1 ? t : -std::exp2(10 * t - 10) * std::sin((t * 10 - 10.75f) * 2 * Pi / 3);
    case OutElastic:
      return t <= 0 || t >= 1 ? t : std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * Pi / 3) + 1;
  }
  return t;
}

// The state of one tween. `clock` counts from the start of the delay and runs down when going
// backwards; `from` means nothing until `hasFrom` is set.
struct Tween::Job {
  LifeMark owner;
  const void* target = nullptr;  // with `kind`, the value that only one tween drives at a time
  int kind = 0;
  std::function<Vec4()> get;
  std::function<void(Vec4)> set;
  Vec4 from{0}, to{0};
  double clock = 0;
  float seconds = 0, delay = 0;
  int loops = 1;
  Loop loop = Loop::Restart;
  EaseKind ease = OutQuad;
  bool turns = false;  // the values are rotations
  // `over` says that it ran to its end, `killed` that it takes no more steps and leaves the list.
  // A kept tween that ends gets only the first.
  bool hasFrom = false, running = true, backwards = false, realTime = false, kept = false, killed = false, over = false;
  bool drives = false, overtaken = false;  // of tweens on one value, the last one that began
  std::function<void()> completed, stepped;

  // On the scale of `clock`, so with the delay: 0.5 s of delay and 3 loops of 2 s end at 6.5.
  // Endless tweens get a time that the clock never reaches.
  double End() const { return loops < 0 ? std::numeric_limits<double>::max() : delay + double(seconds) * loops; }
  bool Begun() const { return backwards || clock >= static_cast<double>(delay); }
  // Turns the clock into a value. With loops of 2 s from 0 to 10, Linear and no delay, a clock of
  // 2.5 is 1.25 passes: Restart gives 2.5, BackAndForth 7.5 and Onward 12.5.
  void Write() {
    const double passes = seconds > 0 ? std::max(0.0, clock - delay) / seconds : std::max(loops, 1);
    const bool ended = loops >= 0 && passes >= loops;
    // At the end the last pass is held at fraction 1, as rounding down would begin another pass
    // and jump to the start. Two loops of BackAndForth end in pass 1, which is turned round to
    // fraction 0, so they finish where they began.
    const double pass = ended ? loops - 1 : std::floor(passes);
    float fraction = ended ? 1 : static_cast<float>(passes - pass);
    if (loop == Loop::BackAndForth && std::fmod(pass, 2) == 1) fraction = 1 - fraction;
    // The `::` is needed because inside Tween the plain name finds the member function.
    float way = ::Ease(ease, fraction);
    if (loop == Loop::Onward) way += static_cast<float>(pass);
    set(turns ? Wide(glm::slerp(ToQuat(from), ToQuat(to), way)) : glm::mix(from, to, way));
  }

  // Quat takes `w` first while the Vec4 holds it last, so the two conversions must change
  // together.
  static Vec4 Wide(Quat turn) { return {turn.x, turn.y, turn.z, turn.w}; }
  static Quat ToQuat(Vec4 value) { return Quat(value.w, value.x, value.y, value.z); }
};

namespace {

// Jobs are erased only after both passes of a frame, or at Stop, which keeps the indices in ForAll
// valid while callbacks run.
std::vector<std::shared_ptr<Tween::Job>> jobs;

// Together with the target this names one value. Move, Along, Shake and MoveAnchored share Place
// and so overtake each other, while PlaceX and PlaceY run side by side. MoveAxis needs those two
// adjacent and in this order.
enum Aspect { Custom, Place, PlaceX, PlaceY, Turn, Size_, Scale_, Colour_, Alpha, GroupAlpha, Fill_ };

Vec4 Wide(float value) { return {value, 0, 0, 0}; }
Vec4 Wide(Vec3 value) { return {value, 0}; }
Vec4 Wide(const Colour& colour) { return {colour.r, colour.g, colour.b, colour.a}; }
Colour ToColour(Vec4 value) { return {value.x, value.y, value.z, value.w}; }

// Neither reads nor writes the value: that waits for the first step after the delay. Without an
// owner the job comes back killed and unlisted, so chained calls still have a job to work on but
// its closures are not called.
std::shared_ptr<Tween::Job> Begin(const Tracked* owner, const void* target, int kind, Vec4 to, float seconds,
                                  std::function<Vec4()> get, std::function<void(Vec4)> set) {
  auto job = std::make_shared<Tween::Job>();
  if (!owner) {
    job->killed = true;  // nothing to drive
    return job;
  }
  job->owner = *owner;
  job->target = target;
  job->kind = kind;
  job->to = to;
  job->seconds = seconds;
  job->get = std::move(get);
  job->set = std::move(set);
  jobs.push_back(job);
  return job;
}

// Begins to drive the value, in the place of whichever tween does so far.
void Take(Tween::Job& job) {
  // One of the flags stays set for the rest of the run; Restart and PlayBackwards clear both, so
  // that the tween takes the value again.
  if (job.drives || job.overtaken) return;
  job.drives = true;
  // A null target matches nothing, so tweens made by Value without a key leave each other alone.
  for (const auto& other : jobs)
    if (job.target && other.get() != &job && other->drives && other->target == job.target && other->kind == job.kind) {
      other->drives = false;
      other->overtaken = true;
      if (other->loops < 0 && !other->kept) other->killed = true;
    }
  // The start is read once in a tween's life. A Restart therefore begins from the same value
  // again, and Along relies on its `get` not running twice.
  if (job.hasFrom) return;
  job.from = job.get();
  job.hasFrom = true;
}

void Advance(Tween::Job& job) {
  const float dt = job.realTime ? Time::UnscaledDelta() : Time::Delta();
  job.clock += static_cast<double>(job.backwards ? -dt : dt);
  if (job.Begun()) Take(job);
}

void Apply(Tween::Job& job) {
  // The tolerance absorbs rounding in the sum of frame times. The clock is then set to exactly the
  // end, so that Write puts the final value.
  const bool ends = !job.backwards && job.clock >= job.End() - 1e-4;
  if (ends) job.clock = job.End();
  // Back at the start it only stops: `over` stays false and Then is not called, so Play can send
  // it forward again.
  if (job.backwards && job.clock <= 0) {
    job.clock = 0;
    job.running = false;
  }
  if (job.drives) job.Write();
  if (job.stepped) job.stepped();
  // `stepped` may have killed the tween or ended its owner, so both are asked once more before
  // Then.
  if (!ends || job.killed || job.owner.Over()) return;
  // The flags are settled before the callback, so a Then that calls Restart on a kept tween is not
  // undone.
  job.running = false;
  job.over = true;
  job.killed = !job.kept;
  if (job.completed) job.completed();
}

// Runs a step of every tween; one that throws ends.
void ForAll(size_t count, void (*step)(Tween::Job&)) {
  for (size_t i = 0; i < count; ++i) {
    // A copy of the pointer, because a callback may add tweens and so move the storage of the
    // list.
    const std::shared_ptr<Tween::Job> job = jobs[i];
    if (job->killed || !job->running || job->owner.Over()) continue;
    if (!Guarded("tween", [&] { step(*job); })) job->killed = true;
  }
}

const InPhase tweens(Phase::Tweens, [] {
  const size_t count = jobs.size();  // what begins meanwhile has its first step in the next frame
  // Those that begin read their start before an earlier one of the same value writes again.
  ForAll(count, Advance);
  ForAll(count, [](Tween::Job& job) {
    // A tween still in its delay has neither flag, so it gets no OnStep either; an overtaken one
    // still does.
    if (job.drives || job.overtaken) Apply(job);
  });
  std::erase_if(jobs, [](const std::shared_ptr<Tween::Job>& job) {
    const bool forgotten = !job->running && job.use_count() == 1;  // nobody can start it again
    return job->killed || forgotten || job->owner.Over();
  });
});
const InPhase stop(Phase::Stop, [] { jobs.clear(); });

// Tweens of a scene object. `get` and `set` are called only while it lives.
template <class Get, class Set>
std::shared_ptr<Tween::Job> Drive(const Ref<SceneObject>& object, int kind, Vec4 to, float seconds, Get get, Set set) {
  // A null object becomes a null owner, for which Begin makes a killed job, so the closures never
  // see a null target.
  SceneObject* target = object.Get();
  return Begin(
      target, target, kind, to, seconds, [target, get] { return Vec4(get(*target)); },
      [target, set](Vec4 value) { set(*target, value); });
}

}  // namespace

// All overloads use the kind Custom, so only `key` tells their values apart.
Tween Tween::Value(const Tracked& owner, float to, float seconds, std::function<float()> get,
                   std::function<void(float)> set, const void* key) {
  return Tween(
      Begin(&owner, key, Custom, Wide(to), seconds, [get] { return Wide(get()); }, [set](Vec4 v) { set(v.x); }));
}

Tween Tween::Value(const Tracked& owner, Vec3 to, float seconds, std::function<Vec3()> get,
                   std::function<void(Vec3)> set, const void* key) {
  return Tween(
      Begin(&owner, key, Custom, Wide(to), seconds, [get] { return Wide(get()); }, [set](Vec4 v) { set(Vec3(v)); }));
}

Tween Tween::Value(const Tracked& owner, Colour to, float seconds, std::function<Colour()> get,
                   std::function<void(Colour)> set, const void* key) {
  return Tween(Begin(
      &owner, key, Custom, Wide(to), seconds, [get] { return Wide(get()); }, [set](Vec4 v) { set(ToColour(v)); }));
}

Tween Tween::Move(Ref<SceneObject> object, Vec3 to, float seconds) {
  return Tween(Drive(
      object, Place, Wide(to), seconds, [](SceneObject& o) { return Wide(o.Position()); },
      [](SceneObject& o, Vec4 v) { o.SetPosition(Vec3(v)); }));
}

Tween Tween::MoveLocal(Ref<SceneObject> object, Vec3 to, float seconds) {
  return Tween(Drive(
      object, Place, Wide(to), seconds, [](SceneObject& o) { return Wide(o.LocalPosition()); },
      [](SceneObject& o, Vec4 v) { o.SetLocalPosition(Vec3(v)); }));
}

// One axis: the others stay with whoever moves them.
static std::shared_ptr<Tween::Job> MoveAxis(Ref<SceneObject> object, Aspect kind, float to, float seconds) {
  const int axis = kind - PlaceX;
  return Drive(
      object, kind, Wide(to), seconds, [axis](SceneObject& o) { return Wide(o.LocalPosition()[axis]); },
      [axis](SceneObject& o, Vec4 v) {
        // Read anew at each step, so that what others did to the remaining axes since the last one
        // survives.
        Vec3 position = o.LocalPosition();
        position[axis] = v.x;
        o.SetLocalPosition(position);
      });
}
Tween Tween::MoveLocalX(Ref<SceneObject> object, float to, float seconds) {
  return Tween(MoveAxis(object, PlaceX, to, seconds));
}
Tween Tween::MoveLocalY(Ref<SceneObject> object, float to, float seconds) {
  return Tween(MoveAxis(object, PlaceY, to, seconds));
}

// The place at `way` (0..1) of the whole, each leg taking its share of the length.
static Vec3 PlaceOnLine(const std::vector<Vec3>& points, float way) {
  // Lengths are straight distances, not those of the curve. With legs of 3 and 1, a `way` of 0.9
  // is 3.6 of 4: the first leg takes 3, which leaves 0.6 of the second.
  float whole = 0;
  for (size_t i = 1; i < points.size(); ++i) whole += glm::distance(points[i - 1], points[i]);
  float rest = way * whole;
  for (size_t i = 1; i < points.size(); ++i) {
    const float leg = glm::distance(points[i - 1], points[i]);
    // The last leg takes all that is left, so an easing that goes past 1 runs on beyond the final
    // point.
    if (rest > leg && i + 1 < points.size()) {
      rest -= leg;
      continue;
    }
    const Vec3 from = points[i - 1], to = points[i];
    // The curve needs a neighbour on either side; at the ends of the line the end point itself
    // serves as one.
    const Vec3 before = i > 1 ? points[i - 2] : from, after = i + 1 < points.size() ? points[i + 1] : to;
    const float t = leg > 0 ? rest / leg : 1;
    // A Catmull-Rom curve: at `t` 0 it is at `from`, at 1 at `to`, and legs that meet in a point
    // share their direction there, so there is no corner.
    return 0.5f * (2.0f * from + (to - before) * t + (2.0f * before - 5.0f * from + 4.0f * to - after) * t * t +
                   (3.0f * from - before - 3.0f * to + after) * t * t * t);
  }
  // Reached when the line is a single point, the object's own place.
  return points.back();
}

Tween Tween::Along(Ref<SceneObject> object, std::vector<Vec3> points, float seconds) {
  // The tween itself runs from 0 to 1, the share of the line. Both closures hold the same points,
  // so the place that `get` puts in front at the first step, after any delay, is there for `set`.
  const auto line = std::make_shared<std::vector<Vec3>>(std::move(points));
  return Tween(Drive(
      object, Place, Wide(1), seconds,
      [line](SceneObject& o) {
        line->insert(line->begin(), o.Position());
        return Wide(0);
      },
      [line](SceneObject& o, Vec4 v) { o.SetPosition(PlaceOnLine(*line, v.x)); }));
}

Tween Tween::Shake(Ref<SceneObject> object, Vec3 strength, float seconds, float swings) {
  const auto home = std::make_shared<Vec3>();
  Tween tween(Drive(
      object, Place, Wide(1), seconds,
      [home](SceneObject& o) {
        *home = o.LocalPosition();
        return Wide(0);
      },
      [home, strength, swings = swings * seconds](SceneObject& o, Vec4 v) {
        // The captured `swings` is the number for the whole time, each half a sine wave: 10 a
        // second over 0.5 s make 5. The factor 1 - v.x shrinks them to nothing, so the object ends
        // exactly at home.
        const float turn = v.x * swings * Pi;
        // Unequal beats of the axes, so that it is no straight line.
        const Vec3 swing(std::sin(turn * 1.13f), std::sin(turn), std::sin(turn * 0.87f));
        o.SetLocalPosition(*home + strength * swing * (1 - v.x));
      }));
  // Keeps the beats even; the default OutQuad would crowd them at the beginning.
  return tween.Ease(Linear);
}

Tween Tween::MoveAnchored(Ref<SceneObject> object, Vec2 to, float seconds) {
  // Without a Rect the object counts as null, so the closures can use GetRect unchecked.
  if (object && !object->GetRect()) object = nullptr;
  return Tween(Drive(
      object, Place, Vec4(to, 0, 0), seconds,
      [](SceneObject& o) { return Vec4(o.GetRect()->AnchoredPosition(), 0, 0); },
      [](SceneObject& o, Vec4 v) { o.GetRect()->SetAnchoredPosition(Vec2(v)); }));
}

Tween Tween::Size(Ref<SceneObject> object, Vec2 to, float seconds) {
  if (object && !object->GetRect()) object = nullptr;
  return Tween(Drive(
      object, Size_, Vec4(to, 0, 0), seconds, [](SceneObject& o) { return Vec4(o.GetRect()->SizeDelta(), 0, 0); },
      [](SceneObject& o, Vec4 v) { o.GetRect()->SetSizeDelta(Vec2(v)); }));
}

Tween Tween::Scale(Ref<SceneObject> object, Vec3 to, float seconds) {
  return Tween(Drive(
      object, Scale_, Wide(to), seconds, [](SceneObject& o) { return Wide(o.LocalScale()); },
      [](SceneObject& o, Vec4 v) { o.SetLocalScale(Vec3(v)); }));
}

static std::shared_ptr<Tween::Job> TurnTo(Ref<SceneObject> object, bool local, Quat to, float seconds) {
  auto job = Drive(
      object, Turn, Tween::Job::Wide(to), seconds,
      [local](SceneObject& o) { return Tween::Job::Wide(local ? o.LocalRotation() : o.Rotation()); },
      [local](SceneObject& o, Vec4 v) {
        const Quat turned = Tween::Job::ToQuat(v);
        local ? o.SetLocalRotation(turned) : o.SetRotation(turned);
      });
  // Makes Write use slerp and From convert degrees. Setting it after Drive is soon enough, as no
  // value has been written yet.
  job->turns = true;
  return job;
}
Tween Tween::Rotate(Ref<SceneObject> object, Vec3 toDegrees, float seconds) {
  return Tween(TurnTo(object, false, Euler(toDegrees), seconds));
}
Tween Tween::RotateLocal(Ref<SceneObject> object, Vec3 toDegrees, float seconds) {
  return Tween(TurnTo(object, true, Euler(toDegrees), seconds));
}
Tween Tween::LookAt(Ref<SceneObject> object, Vec3 point, float seconds) {
  // The direction is worked out once, at the call, so later movement is not followed. The plain
  // rotation only fills the argument for a null object.
  return Tween(TurnTo(object, false, object ? LookRotation(point - object->Position()) : Quat(1, 0, 0, 0), seconds));
}
// Blends the angles as plain numbers, with `turns` left false, yet shares the kind Turn, so it and
// Rotate overtake each other.
Tween Tween::SpinLocal(Ref<SceneObject> object, Vec3 toDegrees, float seconds) {
  return Tween(Drive(
      object, Turn, Wide(toDegrees), seconds, [](SceneObject& o) { return Wide(o.LocalEuler()); },
      [](SceneObject& o, Vec4 v) { o.SetLocalEuler(Vec3(v)); }));
}

// The widget is the owner and ends the tween, while the node is the target by which rival tweens
// are matched.
Tween Tween::Tint(Ref<SceneObject> node, Colour to, float seconds) {
  const Ref<Graphic> graphic = node ? node->Get<Graphic>() : nullptr;
  return Tween(Begin(
      graphic.Get(), node.Get(), Colour_, Wide(to), seconds, [graphic] { return Wide(graphic->colour); },
      [graphic](Vec4 v) { graphic->SetColour(ToColour(v)); }));
}

Tween Tween::Fade(Ref<SceneObject> node, float to, float seconds) {
  const Ref<Graphic> graphic = node ? node->Get<Graphic>() : nullptr;
  return Tween(Begin(
      graphic.Get(), node.Get(), Alpha, Wide(to), seconds, [graphic] { return Wide(graphic->colour.a); },
      [graphic](Vec4 v) { graphic->SetAlpha(v.x); }));
}

Tween Tween::FadeGroup(Ref<SceneObject> node, float to, float seconds) {
  // The Group is added at the call, not at the first step.
  const Ref<Group> group = node ? node->GetOrAdd<Group>() : nullptr;
  return Tween(Begin(
      group.Get(), node.Get(), GroupAlpha, Wide(to), seconds, [group] { return Wide(group->alpha); },
      [group](Vec4 v) { group->SetAlpha(v.x); }));
}

Tween Tween::Fill(Ref<SceneObject> node, float to, float seconds) {
  const Ref<Image> image = node ? node->Get<Image>() : nullptr;
  return Tween(Begin(
      image.Get(), node.Get(), Fill_, Wide(to), seconds, [image] { return Wide(image->fill); },
      [image](Vec4 v) { image->SetFill(v.x); }));
}

Tween& Tween::From(float value) { return From(Vec3(value)); }
Tween& Tween::From(Vec3 value) {
  if (!job || job->killed) return *this;
  job->from = job->turns ? Job::Wide(Euler(value)) : Wide(value);
  // Take will no longer read the start, even if a delay lets the value change meanwhile.
  job->hasFrom = true;
  job->set(job->from);  // at once, so that no frame is drawn with the old value
  return *this;
}
Tween& Tween::Ease(EaseKind kind) {
  if (job) job->ease = kind;
  return *this;
}
Tween& Tween::Delay(float seconds) {
  if (job) job->delay = seconds;
  return *this;
}
Tween& Tween::Loops(int count, Loop loop) {
  if (job) job->loops = count, job->loop = loop;
  return *this;
}
Tween& Tween::RealTime() {
  if (job) job->realTime = true;
  return *this;
}
Tween& Tween::Keep() {
  if (job) job->kept = true;
  return *this;
}
Tween& Tween::Then(std::function<void()> call) {
  if (job) job->completed = std::move(call);
  return *this;
}
Tween& Tween::OnStep(std::function<void()> call) {
  if (job) job->stepped = std::move(call);
  return *this;
}

void Tween::Pause() {
  if (job) job->running = false;
}
void Tween::Play() {
  if (!job) return;
  job->backwards = false;
  // A tween that ran to its end stays there; it takes Restart or PlayBackwards to move it again.
  job->running = !job->over;
}
void Tween::PlayBackwards() {
  if (!job) return;
  job->backwards = job->running = true;
  job->over = job->drives = job->overtaken = false;
}
void Tween::Restart() {
  if (!job) return;
  job->clock = 0;
  job->running = true;
  job->backwards = job->over = job->drives = job->overtaken = false;
}
void Tween::Complete() {
  // Does nothing for a paused tween, nor for an endless one, which has no end value to jump to.
  if (!Playing() || job->loops < 0) return;
  job->backwards = false;
  job->clock = job->End();
  Guarded("tween", [&] {
    // A tween still in its delay has not read its start yet, and Write needs it. Apply then runs
    // OnStep and Then before this call returns.
    Take(*job);
    Apply(*job);
  });
}
void Tween::Kill() {
  // Only a mark: the job leaves the list at the end of the next Tweens phase.
  if (job) job->killed = true;
}
// True during the delay as well, and for an overtaken tween whose time still runs.
bool Tween::Playing() const { return job && job->running && !job->killed && !job->owner.Over(); }

void Tween::KillAll(const Tracked& target) {
  for (const auto& job : jobs)
    if (job->target == &target || job->owner == LifeMark(target)) job->killed = true;
}
