// Work that moves between threads.
#pragma once

#include <functional>

class MultiThreading {
 public:
  static constexpr int maxThreads = 8;
  // In the next frame, or `time` seconds of game time later. From any thread.
  static void QueueOnMainThread(std::function<void()> action, float time = 0);
  // On a thread of its own; waits while maxThreads of them work.
  static void RunAsync(std::function<void()> a);
};
