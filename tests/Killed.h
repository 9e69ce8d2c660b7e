// What a process leaves behind that ends at any moment.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <thread>

#include "engine/base/random.h"

// Runs the work in a process of its own and kills it some moments after it has begun.
template <class Work>
void RunAndKill(Work work, const std::function<bool()>& hasBegun = [] { return true; }) {
  const pid_t child = fork();
  if (child == 0) {
    work();
    _exit(0);
  }
  const auto pause = [](int length) { std::this_thread::sleep_for(std::chrono::milliseconds(length)); };
  while (!hasBegun()) pause(1);
  pause(Random::Range(5, 60));
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
}
