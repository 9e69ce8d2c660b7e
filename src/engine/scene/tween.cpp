#include "engine/scene/tween.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/scene/component.h"
#include "engine/scene/engine.h"
#include "engine/ui/rect.h"
#include "engine/ui/widgets.h"

float Ease(EaseKind kind, float t) {
  const auto bounce = [](float x) {
    if (x < 1 / 2.75f) return 7.5625f * x * x;
    if (x < 2 / 2.75f) return x -= 1.5f / 2.75f, 7.5625f * x * x + 0.75f;
    if (x < 2.5f / 2.75f) return x -= 2.25f / 2.75f, 7.5625f * x * x + 0.9375f;
    return x -= 2.625f / 2.75f, 7.5625f * x * x + 0.984375f;
  };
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
      return t <= 0 ? 0 : std::exp2(10 * t - 10);
    case OutExpo:
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case InCirc:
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

struct Tween::Job {
  LifeMark owner;
  const void* target = nullptr;  // with `kind`, what only one tween may drive at a time
  int kind = 0;
  std::function<Vec4()> get;
  std::function<void(Vec4)> set;
  Vec4 from{0}, to{0};
  float seconds = 0, delay = 0, clock = 0;
  int loops = 1;
  Loop loop = Loop::Restart;
  EaseKind ease = OutQuad;
  bool hasFrom = false, running = true, backwards = false, realTime = false, kept = false, killed = false, over = false;
  std::function<void()> completed, stepped;

  void Apply() {
    const float passes =
        seconds > 0 ? std::max(0.0f, clock - delay) / seconds : static_cast<float>(loops < 0 ? 1 : loops);
    const bool ended = loops >= 0 && passes >= static_cast<float>(loops);
    float pass = ended ? static_cast<float>(loops - 1) : std::floor(passes);
    float fraction = ended ? 1 : passes - pass;
    if (loop == Loop::BackAndForth && static_cast<int64_t>(pass) % 2 == 1) fraction = 1 - fraction;
    const float eased = ::Ease(ease, fraction);
    set(from + (to - from) * eased);
  }
};

namespace {

std::vector<std::shared_ptr<Tween::Job>> jobs;

enum Kind { Custom, Place, Turn, Size_, Scale_, Colour_, Alpha, Fill_ };

Vec4 Wide(float value) { return {value, 0, 0, 0}; }
Vec4 Wide(Vec3 value) { return {value, 0}; }
Vec4 Wide(const Colour& colour) { return {colour.r, colour.g, colour.b, colour.a}; }
Colour ToColour(Vec4 value) { return {value.x, value.y, value.z, value.w}; }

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
  if (target)
    for (const auto& other : jobs)
      if (other->target == target && other->kind == kind && !other->kept) other->killed = true;
  jobs.push_back(job);
  return job;
}

void Step(Tween::Job& job) {
  if (!job.running || job.over) return;
  const float dt = job.realTime ? Time::UnscaledDelta() : Time::Delta();
  const float before = job.clock;
  job.clock += job.backwards ? -dt : dt;
  if (!job.backwards && job.clock < job.delay) return;
  if (!job.hasFrom) {
    job.from = job.get();
    job.hasFrom = true;
  }
  const float end =
      job.loops < 0 ? std::numeric_limits<float>::max() : job.delay + job.seconds * static_cast<float>(job.loops);
  if (job.backwards && job.clock <= 0) {
    job.clock = 0;
    job.running = false;
  }
  const bool ends = !job.backwards && job.clock >= end - 1e-4f;
  if (ends) job.clock = end;
  if (before == job.clock && !ends) return;
  job.Apply();
  if (job.stepped) job.stepped();
  if (!ends) return;
  job.running = false;
  job.over = true;
  if (job.completed) job.completed();
}

const InPhase tweens(Phase::Tweens, [] {
  const size_t count = jobs.size();
  for (size_t i = 0; i < count; ++i) {
    const std::shared_ptr<Tween::Job> job = jobs[i];
    if (job->killed || job->owner.Over()) continue;
    if (!Guarded("tween", [&] { Step(*job); })) job->killed = true;
  }
  std::erase_if(jobs, [](const std::shared_ptr<Tween::Job>& job) {
    return job->killed || job->owner.Over() || (job->over && !job->kept) ||
           (job->over && job.use_count() == 1);  // nobody can start it again
  });
});
const InPhase stop(Phase::Stop, [] { jobs.clear(); });

// Tweens of a scene object. `get` and `set` are called only while it lives.
template <class Get, class Set>
std::shared_ptr<Tween::Job> Drive(const Ref<SceneObject>& object, int kind, Vec4 to, float seconds, Get get, Set set) {
  SceneObject* target = object.Get();
  return Begin(
      target, target, kind, to, seconds, [target, get] { return Vec4(get(*target)); },
      [target, set](Vec4 value) { set(*target, value); });
}

}  // namespace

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
static std::shared_ptr<Tween::Job> MoveAxis(Ref<SceneObject> object, int axis, float to, float seconds) {
  return Drive(
      object, 100 + axis, Wide(to), seconds, [axis](SceneObject& o) { return Wide(o.LocalPosition()[axis]); },
      [axis](SceneObject& o, Vec4 v) {
        Vec3 position = o.LocalPosition();
        position[axis] = v.x;
        o.SetLocalPosition(position);
      });
}
Tween Tween::MoveLocalX(Ref<SceneObject> object, float to, float seconds) {
  return Tween(MoveAxis(object, 0, to, seconds));
}
Tween Tween::MoveLocalY(Ref<SceneObject> object, float to, float seconds) {
  return Tween(MoveAxis(object, 1, to, seconds));
}

Tween Tween::MoveAnchored(Ref<SceneObject> object, Vec2 to, float seconds) {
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

// Turns take the shorter way.
static std::shared_ptr<Tween::Job> TurnTo(Ref<SceneObject> object, bool local, Quat to, float seconds) {
  const auto start = std::make_shared<std::optional<Quat>>();
  return Drive(
      object, Turn, Wide(1), seconds,
      [start, local](SceneObject& o) {
        *start = local ? o.LocalRotation() : o.Rotation();
        return Wide(0);
      },
      [start, local, to](SceneObject& o, Vec4 v) {
        const Quat turned = glm::slerp(start->value_or(to), to, v.x);
        if (local)
          o.SetLocalRotation(turned);
        else
          o.SetRotation(turned);
      });
}
Tween Tween::Rotate(Ref<SceneObject> object, Vec3 toDegrees, float seconds) {
  return Tween(TurnTo(object, false, Euler(toDegrees), seconds));
}
Tween Tween::RotateLocal(Ref<SceneObject> object, Vec3 toDegrees, float seconds) {
  return Tween(TurnTo(object, true, Euler(toDegrees), seconds));
}
Tween Tween::LookAt(Ref<SceneObject> object, Vec3 point, float seconds) {
  return Tween(TurnTo(object, false, object ? LookRotation(point - object->Position()) : Quat(1, 0, 0, 0), seconds));
}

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
  const Ref<Group> group = node ? node->GetOrAdd<Group>() : nullptr;
  return Tween(Begin(
      group.Get(), group.Get(), Alpha, Wide(to), seconds, [group] { return Wide(group->alpha); },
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
  if (job) {
    job->from = Wide(value);
    job->hasFrom = true;
    // Shown at once, so that no frame is drawn with the old value.
    if (!job->killed) job->set(job->from);
  }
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
  job->running = !job->over;
}
void Tween::PlayBackwards() {
  if (!job) return;
  job->backwards = job->running = true;
  job->over = false;
}
void Tween::Restart() {
  if (!job) return;
  job->clock = 0;
  job->backwards = job->over = false;
  job->running = true;
}
void Tween::Complete() {
  if (!job || job->killed || job->over || job->loops < 0) return;
  job->clock = job->delay + job->seconds * static_cast<float>(job->loops);
  job->backwards = false;
  job->running = true;
  Guarded("tween", [&] { Step(*job); });
}
void Tween::Kill() {
  if (job) job->killed = true;
}
bool Tween::Playing() const { return job && job->running && !job->killed && !job->over && !job->owner.Over(); }

void Tween::KillAll(const Tracked& target) {
  for (const auto& job : jobs)
    if (job->target == &target || job->owner == LifeMark(target)) job->killed = true;
}
