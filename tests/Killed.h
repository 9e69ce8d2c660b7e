// What a process leaves behind that ends at any moment.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "engine/base/random.h"

// Runs the work in a process of its own and kills it some moments later.
template <class Work>
void RunAndKill(Work work) {
  const pid_t child = fork();
  if (child == 0) {
    work();
    _exit(0);
  }
  std::this_thread::sleep_for(std::chrono::milliseconds(Random::Range(5, 60)));
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
}
