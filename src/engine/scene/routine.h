// Stepped routines, delayed calls: code that goes on over several frames.
//
//   Routine Door::OpenSlowly(float seconds) {
//     while (angle < 90) {
//       angle += 90 / seconds * Time::Delta();
//       co_await NextFrame();
//     }
//     co_await Seconds(0.5f);
//   }
//   ...
//   Run(OpenSlowly(2));
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/base/ref.h"

class Component;
class SceneObject;

// What a routine waits for.
struct Wait {
  enum Kind : uint8_t { Frame, Time, Fixed, FrameEnd, Condition, Nested } kind = Frame;
  double seconds = 0;
  std::function<bool()> condition;

  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    handle.promise().wait = std::move(*this);
  }
  void await_resume() const noexcept {}
};
inline Wait NextFrame() { return {}; }
// Game time; 0 is the next frame.
inline Wait Seconds(double seconds) { return {Wait::Time, seconds, nullptr}; }
inline Wait FixedStep() { return {Wait::Fixed, 0, nullptr}; }
inline Wait EndOfFrame() { return {Wait::FrameEnd, 0, nullptr}; }
// Asked once per frame, first in the next one. Loads, web requests and replies have a Done() for this.
inline Wait Until(std::function<bool()> condition) { return {Wait::Condition, 0, std::move(condition)}; }

// What a coroutine returns. It does nothing until it is run or awaited, and parameters are taken by value. It ends
// with its host, when the host's object is deactivated, and when the object whose method it is dies. No lambda is a
// coroutine.
class [[nodiscard]] Routine {
 public:
  struct promise_type {
    promise_type() = default;
    template <class First, class... Rest>
    explicit promise_type(First& first, Rest&...) {
      if constexpr (std::is_base_of_v<Tracked, First>) self = first;
    }
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }

    LifeMark self;
    Wait wait;
    std::exception_ptr failure;
    std::coroutine_handle<promise_type> inner;  // the awaited routine, stepped in this one's place
  };
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle, other.handle);
    return *this;
  }
  ~Routine() {
    if (handle) handle.destroy();
  }
  Handle Release() { return std::exchange(handle, nullptr); }

  // `co_await Other()` runs another routine as a part of this one, its first part at once.
  struct Awaiter {
    Handle inner;
    Awaiter(Handle inner) : inner(inner) {}
    Awaiter(const Awaiter&) = delete;
    ~Awaiter() {
      if (inner) inner.destroy();
    }
    bool await_ready() const noexcept { return false; }
    bool await_suspend(Handle outer);
    void await_resume();
  };
  Awaiter operator co_await() && { return Awaiter(Release()); }

 private:
  explicit Routine(Handle handle) : handle(handle) {}
  Handle handle;
};

// A running routine or a delayed call, to stop it early. Copies are the same one.
class Running {
 public:
  Running() = default;
  void Stop();
  bool Done() const;

 private:
  friend class Scheduler;
  std::weak_ptr<struct Job> job;
};

// Runs the first part at once, inside this call. A component ends its routines when its object is deactivated as well;
// any other owner only when it ends.
Running StartRoutine(Component& host, Routine routine);
Running StartRoutine(const Tracked& host, Routine routine);

// Calls once, `seconds` of game time from now. Survives deactivation, dies with its owner.
Running After(const Tracked& owner, double seconds, std::function<void()> call);
// Calls after `first` seconds and then each `period` seconds.
Running Every(const Tracked& owner, double first, double period, std::function<void()> call);
// Queues a call for the next frame from any thread.
void OnMainThread(std::function<void()> call);
