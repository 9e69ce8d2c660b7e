/*
 * Runs the host program as a child process and steers it from tests. Start passes `http` and
 * `logic` as arguments and replaces them with the two numbers that the host prints. Rules are then
 * posted to it over HTTP until Stop kills it.
 */
#include "tests/HostProcess.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/json.h"
#include "engine/net/web.h"
#include "places.h"

void HostProcess::Start(const std::vector<std::string>& more) {
  std::vector<std::string> words{HOST_PROGRAM,          "--child",  "--http",      std::to_string(http), "--logic",
                                 std::to_string(logic), "--tables", SHIPPED_FOLDER};
  words.insert(words.end(), more.begin(), more.end());
  std::vector<char*> arguments;
  // These pointers lead into `words`, which mustn't change from here until execv.
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  int toHost[2], fromHost[2];
  // Close-on-exec leaves the host only the copies made by dup2, its standard input and output.
  ASSERT_TRUE(pipe2(toHost, O_CLOEXEC) == 0 && pipe2(fromHost, O_CLOEXEC) == 0);
  process = fork();
  if (process == 0) {
    dup2(toHost[0], 0);
    dup2(fromHost[1], 1);
    execv(arguments[0], arguments.data());
    // _exit skips the exit handlers that the child shares with the test program.
    _exit(1);
  }
  close(toHost[0]);
  // With this end still open here, reading would never meet the end of file if the host died
  // early.
  close(fromHost[1]);
  input = toHost[1];
  FILE* const output = fdopen(fromHost[0], "r");
  EXPECT_EQ(fscanf(output, "%d %d", &http, &logic), 2) << "the host didn't start";
  fclose(output);
}

void HostProcess::Stop() {
  if (process == 0) return;
  close(input);
  kill(process, SIGKILL);
  // Collects the killed child, which would otherwise remain as a zombie.
  waitpid(process, nullptr, 0);
  process = 0;
}

void HostProcess::Rule(const std::string& on, const std::string& what, int times, const std::string& msg) {
  Post(Json::Of({{"on", on}, {"do", what}, {"times", times}, {"msg", msg}}).Text());
}

void HostProcess::ClearRules() { Post("null"); }

void HostProcess::Post(const std::string& body) {
  const WebRequest request = WebRequest::Post(Address() + "/rules", Bytes(body.begin(), body.end()), {});
  while (!request.Done()) usleep(200);
  EXPECT_TRUE(request.Ok()) << request.Error();
}
