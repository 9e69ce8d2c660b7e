/*
 * Hands actions to the main thread, at once or after a delay, and runs others on detached threads
 * whose number a semaphore limits.
 */
#include "startup/MultiThreading.h"

#include <semaphore>
#include <thread>

#include "core/LiveForEver.h"
#include "engine/base/guard.h"
#include "engine/scene/routine.h"

static std::counting_semaphore<MultiThreading::maxThreads> places(MultiThreading::maxThreads);

void MultiThreading::QueueOnMainThread(std::function<void()> action, float time) {
  if (time == 0) return OnMainThread(std::move(action));
  OnMainThread([=] { After(*LiveForEver::Instance, time, action); });
}

void MultiThreading::RunAsync(std::function<void()> a) {
  // Taken by the caller before the thread exists, so a ninth call blocks its caller until a place
  // is free.
  places.acquire();
  std::thread([a = std::move(a)] {
    Guarded("thread", a);
    places.release();
  }).detach();
}
