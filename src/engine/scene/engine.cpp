/*
 * Runs the game frame by frame: functions are registered for a phase, and each step calls them in
 * a fixed order between the world's hooks and the routines. Start comes first, then steps until
 * one returns false, then Stop, which does nothing unless the engine was started. Elapsed time
 * becomes a debt that is paid in fixed steps before the frame hooks run. The cost of the parts is
 * measured along the way, with drawing kept apart.
 */
#include "engine/scene/engine.h"

#include <malloc.h>

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"

namespace {

struct Part {
  Phase phase;
  void (*run)();
  int order;
};

// A local static, since registrations made during static initialisation may come before this
// file's own variables are built.
std::vector<Part>& Parts() {
  static std::vector<Part> parts;
  return parts;
}

void RunPhase(Phase phase) {
  for (const Part& part : Parts())
    if (part.phase == phase) Guarded("engine", part.run);
}

// Milliseconds of many frames, in steps of a quarter.
class FrameTimes {
 public:
  void Add(double milliseconds) {
    ++count;
    sum += milliseconds;
    longest = std::max(longest, milliseconds);
    // 16.6 ms falls into step 66. Frames from 499.75 ms on share the last step.
    ++steps[std::min(static_cast<size_t>(milliseconds * 4), steps.size() - 1)];
  }
  std::string Text() const {
    size_t step = 0;
    // Walks up until at most 1 % of the frames lie above, which is 2 of 200. If that ends at step
    // 66, its upper border is told: 67 / 4 = 16.75 ms. Without frames it stays at step 0.
    for (int above = count - steps[0]; above * 100 > count;) above -= steps[++step];
    return Format("mean {:F1}, 99 % below {:F2}, longest {:F0} ms", sum / std::max(count, 1),
                  static_cast<double>(step + 1) / 4, longest);
  }
  int count = 0;

 private:
  double sum = 0, longest = 0;
  std::array<int, 2000> steps{};
};
FrameTimes gameTimes, drawingTimes;

double ProcessorTime() {  // of this thread, in milliseconds
  timespec used{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return static_cast<double>(used.tv_sec) * 1e3 + static_cast<double>(used.tv_nsec) * 1e-6;
}

// With the log on, a frame that a player would notice says what took its time. How long drawing takes is the card's
// affair.
class FrameLog {
 public:
  void Did(std::string_view part) {
    const double milliseconds = SinceLast();
    if (milliseconds >= 1) parts += Format(", {} {:F0}", part, milliseconds);
    own += milliseconds;
  }
  void Draw() {
    const double before = ProcessorTime();
    RunPhase(Phase::Draw);
    usedByDrawing = ProcessorTime() - before;
    // Not added to own, so slow drawing alone never causes a log line. SinceLast still has to be
    // called, or the next part would be charged with it.
    if (const double milliseconds = SinceLast(); milliseconds >= 1) parts += Format(", drawing {:F0}", milliseconds);
  }
  ~FrameLog() {
    constexpr double Noticed = 50;
    if (own > Noticed) LogInfo("frame {} took {:F0} ms{}", Time::Frame(), own, parts);
    gameTimes.Add(ProcessorTime() - start - usedByDrawing);
    drawingTimes.Add(usedByDrawing);
  }

 private:
  using Clock = std::chrono::steady_clock;
  double SinceLast() {
    const Clock::time_point now = Clock::now();
    return std::chrono::duration<double, std::milli>(now - std::exchange(last, now)).count();
  }
  Clock::time_point last = Clock::now();
  double start = ProcessorTime(), own = 0, usedByDrawing = 0;
  std::string parts;
};

Engine::Options options;
float owedFixedTime;
constexpr int TargetFrameRate = 30;
double pace = 1;
int exitCode;
bool quitting, running;

}  // namespace

InPhase::InPhase(Phase phase, void (*run)(), int order) {
  auto& parts = Parts();
  // Goes before the first of a higher order, so equal ones run as they were registered. Phases lie
  // mixed here; RunPhase sifts them.
  const auto place = std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.order > order; });
  parts.insert(place, {phase, run, order});
}

void Engine::Start(const Options& chosen) {
  options = chosen;
  quitting = false;
  exitCode = 0;
  owedFixedTime = 0;
  running = true;
  // Larger blocks go back to the system as soon as they are freed. By itself this border would rise with each of them.
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  // What each frame takes and gives back isn't: where the processor draws, that are some 20 MB, and getting them anew
  // took longer than the picture.
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_ARENA_MAX, 2);  // each thread that ever read a file would keep some memory of its own
  RunPhase(Phase::Start);
}

const Engine::Options& Engine::Settings() { return options; }

bool Engine::Step(float realSeconds) {
  World& world = World::Get();
  FrameLog log;
  Time::BeginFrame(realSeconds);
  RunMainThreadCalls();
  log.Did("results");

  owedFixedTime += Time::Delta();
  // The small margin lets a step run that rounding has left a hair short. What remains is carried
  // over: were a step 0.02 s, a frame of 0.05 s would run two and owe 0.01.
  while (owedFixedTime >= Time::FixedDelta - 1e-5f) {
    owedFixedTime -= Time::FixedDelta;
    Time::BeginFixedStep();
    BeginFixedStepOfRoutines();
    RunPhase(Phase::FixedEvents);
    world.RunFixedHooks();
    RunPhase(Phase::Physics);
    RunFixedRoutines();
  }
  Time::EndFixedSteps();
  log.Did("fixed steps");

  RunPhase(Phase::Input);
  log.Did("input");
  world.StartPending();
  world.RunFrameHooks();
  log.Did("components");
  RunRoutines();
  log.Did("routines");
  RunPhase(Phase::Tweens);
  RunPhase(Phase::Animation);
  RunPhase(Phase::InverseKinematics);
  log.Did("animation");
  // Once more, for components added since the frame hooks: they are started before their first
  // late hook.
  world.StartPending();
  world.RunLateHooks();
  world.StartPending();
  log.Did("late hooks");
  RunPhase(Phase::Layout);
  log.Did("layout");
  log.Draw();
  RunEndOfFrameRoutines();
  world.FinishDestroying();
  log.Did("what ended");
  return !quitting;
}

int Engine::Run() {
  using Clock = std::chrono::steady_clock;
  constexpr double Usual = 1.0 / TargetFrameRate;
  Clock::time_point last = Clock::now();
  while (!quitting) {
    if (!options.drawing) {
      Step();
      continue;
    }
    const auto frame = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(Usual / pace));
    std::this_thread::sleep_until(last + frame);
    const Clock::time_point now = Clock::now();
    const double passed = std::chrono::duration<double>(now - last).count();
    // Pace 2 waits half as long and still passes 1/30 s. After a slow frame the game advances by
    // no more than the real time: 0.05 s gives 0.05, not 0.1.
    Step(static_cast<float>(std::min(passed * pace, std::max(passed, Usual))));
    // After a long frame the next one is not hurried.
    last = std::max(last + frame, now - frame / 2);
  }
  return exitCode;
}

void Engine::SetPace(double chosen) { pace = std::clamp(chosen, 0.1, 10.0); }

// Only sets a flag: the current frame goes on to its end, and the first code wins.
void Engine::Quit(int code) {
  if (quitting) return;
  quitting = true;
  exitCode = code;
}

bool Engine::Quitting() { return quitting; }

void Engine::Stop() {
  if (!running) return;
  // Cleared first, so that a hook that calls Stop again gets no further. Components hear OnQuit
  // while the scene still stands; the Stop phase comes last, after the world was cleared and the
  // routines ended.
  running = false;
  World& world = World::Get();
  world.RunApplicationHooks(&Component::OnQuit, "OnQuit");
  OnStop().Raise();
  world.Clear();
  EndAllRoutines();
  RunPhase(Phase::Stop);
}

void Engine::SetPaused(bool paused) {
  World::Get().RunApplicationHooks(paused ? &Component::OnPaused : &Component::OnResumed,
                                   paused ? "OnPaused" : "OnResumed");
}

std::string Engine::TakeFrameTimes() {
  const FrameTimes game = std::exchange(gameTimes, {}), drawing = std::exchange(drawingTimes, {});
  return Format("{} frames: {}; drawing: {}", game.count, game.Text(), drawing.Text());
}

Event<>& Engine::OnStop() {
  static Event<> stop;
  return stop;
}
