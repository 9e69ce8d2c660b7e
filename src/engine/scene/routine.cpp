/*
 * Keeps coroutines and timed calls as jobs in one list and continues each when what it waits for
 * has come. Separate passes serve the frame, the fixed step and the end of the frame, and the last
 * of these also sweeps out jobs that are over. Counters keep a job from going on in the same
 * moment in which it began to wait. The list has no lock, so other threads hand in their calls
 * through OnMainThread.
 */
#include "engine/scene/routine.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/world.h"

// A running routine, or a delayed call where there is no routine.
struct Job {
  LifeMark owner, activity;
  Routine::Handle routine;
  std::function<void()> call;
  double due = 0;
  double period = 0;  // of a repeated call
  int64_t suspendedAt = 0;
  bool stopped = false, stepping = false;

  ~Job() {
    if (routine) routine.destroy();
  }
  bool Over() const {
    if (stopped || owner.Over() || activity.Over()) return true;
    // A nested routine can be the method of another object; when that one ends, the whole job
    // does.
    for (Routine::Handle part = routine; part; part = part.promise().inner)
      if (part.promise().self.Over()) return true;
    return false;
  }
};

namespace {

// Routines are resumed in the order in which they were started.
std::vector<std::shared_ptr<Job>> jobs;
int64_t fixedSteps, frameEnds;

// What began to wait in one frame, fixed step or end of a frame goes on in a later one.
int64_t Moment(Wait::Kind kind) {
  return kind == Wait::Fixed ? fixedSteps : kind == Wait::FrameEnd ? frameEnds : Time::Frame();
}

Routine::Handle Innermost(Routine::Handle routine) {
  while (routine.promise().inner) routine = routine.promise().inner;
  return routine;
}

// Resumes the innermost part, and those around it that it lets go on.
void Resume(Routine::Handle routine) {
  // With A awaiting B awaiting C, C is resumed. Once C is done B goes on in the same call, and A
  // only if B is done too.
  Routine::promise_type& promise = routine.promise();
  if (promise.inner) {
    Resume(promise.inner);
    if (!promise.inner.done()) return;
    // Cleared first: going on destroys the awaiter, and with it the inner routine.
    promise.inner = nullptr;
  }
  routine.resume();
}

void Step(Job& job) {
  job.stepping = true;
  Resume(job.routine);
  job.stepping = false;
  if (job.routine.done()) {
    job.stopped = true;
    if (job.routine.promise().failure)
      Guarded("routine", [&] { std::rethrow_exception(job.routine.promise().failure); });
    return;
  }
  const Wait& wait = Innermost(job.routine).promise().wait;
  job.suspendedAt = Moment(wait.kind);
  if (wait.kind == Wait::Time) job.due = Time::Now() + wait.seconds;
}

// Sums of frame times fall short of round numbers by a hair.
bool Due(double time) { return Time::Now() >= time - 1e-4; }

bool ReadyInFrame(Job& job) {
  if (job.suspendedAt >= Time::Frame()) return false;
  if (!job.routine) return Due(job.due);
  const Wait& wait = Innermost(job.routine).promise().wait;
  switch (wait.kind) {
    case Wait::Frame:
      return true;
    case Wait::Time:
      return Due(job.due);
    case Wait::Condition: {
      bool met = false;
      if (!Guarded("condition of a routine", [&] { met = wait.condition(); })) job.stopped = true;
      return met && !job.Over();
    }
    default:
      return false;
  }
}

bool ReadyIn(Wait::Kind kind, const Job& job) {
  return job.routine && Innermost(job.routine).promise().wait.kind == kind && job.suspendedAt < Moment(kind);
}

void RunCall(Job& job) {
  if (job.period > 0) {
    // From the due time, not from now, so lateness doesn't add up: due at 1.0 and run at 1.02 with
    // a period of 0.5, it is due next at 1.5.
    job.due += job.period;
    job.suspendedAt = Time::Frame();
  } else {
    job.stopped = true;
  }
  Guarded("delayed call", job.call);
}

// Those that wait for a fixed step or a frame's end. Most wait for something else.
void RunWaiting(Wait::Kind kind) {
  // Jobs added during the pass are left out; their first part has run already.
  const size_t count = jobs.size();
  for (size_t i = 0; i < count; ++i) {
    if (!ReadyIn(kind, *jobs[i])) continue;
    // A copy, since starting a routine in the step can move the list's storage.
    const std::shared_ptr<Job> job = jobs[i];
    if (!job->Over()) Step(*job);
  }
}

std::shared_ptr<Job> Begin(const Tracked& owner, LifeMark activity, Routine routine) {
  auto job = std::make_shared<Job>();
  job->owner = owner;
  job->activity = activity;
  job->routine = routine.Release();
  jobs.push_back(job);
  Step(*job);
  return job;
}

std::mutex callsMutex;
std::vector<std::function<void()>> calls;

}  // namespace

class Scheduler {
 public:
  static Running Handle(const std::shared_ptr<Job>& job) {
    Running running;
    running.job = job;
    return running;
  }
};

bool Routine::Awaiter::await_suspend(Handle outer) {
  outer.promise().inner = inner;
  // The inner routine's first part runs here. If that was all of it, false lets the outer one go
  // on without a pause.
  Resume(inner);
  if (!inner.done()) return true;
  outer.promise().inner = nullptr;
  return false;
}

void Routine::Awaiter::await_resume() {
  if (inner.promise().failure) std::rethrow_exception(inner.promise().failure);
}

void Running::Stop() {
  // Only a mark, so a routine can stop itself; it still runs on to its next wait.
  if (const auto running = job.lock()) running->stopped = true;
}

bool Running::Done() const {
  const auto running = job.lock();
  return !running || running->Over();
}

Running StartRoutine(Component& host, Routine routine) {
  if (!host.Object().Active()) {
    LogWarning("a routine can't start on \"{}\", which is inactive", host.Name());
    return {};
  }
  return Scheduler::Handle(Begin(host, host.Object().activity, std::move(routine)));
}

Running StartRoutine(const Tracked& host, Routine routine) {
  return Scheduler::Handle(Begin(host, {}, std::move(routine)));
}

Running Every(const Tracked& owner, double first, double period, std::function<void()> call) {
  auto job = std::make_shared<Job>();
  job->owner = owner;
  job->call = std::move(call);
  job->due = Time::Now() + first;
  job->period = period;
  // Even with `first` at 0 the call comes in the next frame at the earliest.
  job->suspendedAt = Time::Frame();
  jobs.push_back(job);
  return Scheduler::Handle(job);
}

Running After(const Tracked& owner, double seconds, std::function<void()> call) {
  return Every(owner, seconds, 0, std::move(call));
}

void OnMainThread(std::function<void()> call) {
  const std::lock_guard lock(callsMutex);
  calls.push_back(std::move(call));
}

void RunMainThreadCalls() {
  std::vector<std::function<void()>> ready;
  {
    const std::lock_guard lock(callsMutex);
    // Taken out under the lock but called without it: a call may queue another, which then waits
    // for the next time.
    ready.swap(calls);
  }
  for (const auto& call : ready) Guarded("queued call", call);
}

void RunRoutines() {
  const size_t count = jobs.size();
  for (size_t i = 0; i < count; ++i) {
    const std::shared_ptr<Job> job = jobs[i];
    if (job->Over() || !ReadyInFrame(*job)) continue;
    if (job->routine)
      Step(*job);
    else
      RunCall(*job);
  }
}

void BeginFixedStepOfRoutines() { ++fixedSteps; }

void RunFixedRoutines() { RunWaiting(Wait::Fixed); }

void RunEndOfFrameRoutines() {
  // Counted up first, so earlier waits are ready, and those that begin during the pass last until
  // the next frame's end.
  ++frameEnds;
  RunWaiting(Wait::FrameEnd);
  // A coroutine must not be destroyed while it runs, so one that is still in a step stays.
  std::erase_if(jobs, [](const std::shared_ptr<Job>& job) { return job->Over() && !job->stepping; });
}

void EndAllRoutines() { jobs.clear(); }
