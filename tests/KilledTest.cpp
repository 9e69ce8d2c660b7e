// Whatever ends a client or its server, and whenever: what was confirmed is there at the next start.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <fstream>
#include <thread>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/net/web.h"
#include "places.h"
#include "tests/HostProcess.h"

namespace {

class Client {
 public:
  Client(std::string address, std::string own) : address(std::move(address)), folder(std::move(own)) {
    std::filesystem::create_directories(folder);
  }

  void Start() {
    const std::string log = Format("{}/{}.txt", folder, ++starts), story = std::string(SOURCE_FOLDER) + "/tests/killed";
    std::string words[] = {CLIENT_PROGRAM, "--unseen", "--data", folder, "--passport", address, "--scripts", story};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 1, log.c_str(), O_WRONLY | O_CREAT, 0644);
    posix_spawn_file_actions_adddup2(&files, 1, 2);
    ASSERT_EQ(posix_spawn(&process, CLIENT_PROGRAM, &files, nullptr, arguments.data(), environ), 0);
    posix_spawn_file_actions_destroy(&files);
  }

  // What his story has told since the start: the last number behind this word, 0 for none.
  int Told(std::string_view word) const {
    std::ifstream log(Format("{}/{}.txt", folder, starts));
    int number = 0;
    for (std::string line; std::getline(log, line);)
      if (const size_t at = line.find(Format("{} ", word)); at != std::string::npos)
        number = ToInt(line.substr(at + word.size() + 1));
    return number;
  }

  // Some moments after he was there again, or before, while he was on his way.
  void Kill() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    if (const int has = Told("has")) {
      EXPECT_GE(has, kept) << "confirmed at start " << starts - 1 << " or before, and gone";
      ++comebacks;
    }
    kept = std::max({kept, Told("has"), Told("kept")});
  }

  int comebacks = 0, kept = 0;

 private:
  const std::string address, folder;
  pid_t process = 0;
  int starts = 0;
};

TEST(Killed, NothingConfirmedIsLost) {
  constexpr int Rounds = 12;
  const std::string folder = Format("{}killed-{}/", testing::TempDir(), getpid()), state = folder + "state.db";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  HostProcess host({"--state", state});
  Client clients[] = {{host.Address(), folder + "1"}, {host.Address(), folder + "2"}, {host.Address(), folder + "3"}};
  for (int round = 0; round < Rounds; ++round) {
    for (Client& client : clients) client.Start();
    // One is there by then, each in his turn; whoever isn't is killed at the login, at the update, in the lobby's
    // loading ...
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(round % 5 == 4 ? 2 : 150);
    while (std::chrono::steady_clock::now() < end && clients[round % 3].Told("kept") == 0)
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    if (round % 4 == 3) {
      host.Stop();  // as hard as the clients
      host.Start({"--state", state});
    }
    for (Client& client : clients) {
      std::this_thread::sleep_for(std::chrono::milliseconds(Random::Range(0, 300)));
      client.Kill();
    }
  }
  for (const Client& client : clients) {
    EXPECT_GT(client.comebacks, 1);
    EXPECT_GT(client.kept, 1000);
  }
  if (!HasFailure()) std::filesystem::remove_all(folder);
}

// The first player ends as soon as the second one has begun, who looks a little later whether the servers still run.
TEST(Killed, ServersStayForWhoIsAtTheLogin) {
  const std::string folder = Format("{}stay-{}/", testing::TempDir(), getpid());
  std::filesystem::create_directories(folder);
  const std::string play = Format("{} --http 0 --logic 0 --tables {} --state {}state.db --stay --run sh -c",
                                  std::string_view(HOST_PROGRAM), std::string_view(SHIPPED_FOLDER), folder);
  const std::string second = "touch begun; sleep 2; flock -n state.db.runs true || touch runs";
  const std::string both =
      Format("cd {0}; {1} '{1} \"{2}\" & until [ -e begun ]; do sleep 0.1; done'", folder, play, second);
  EXPECT_EQ(std::system(both.c_str()), 0);
  EXPECT_TRUE(std::filesystem::exists(folder + "runs"));
  std::filesystem::remove_all(folder);
}

// The same from another machine: whoever asks from an address that isn't the servers' own.
TEST(Killed, ServersStayForGuestsAtTheLogin) {
  const std::string folder = Format("{}guests-{}/", testing::TempDir(), getpid()), runs = folder + "state.db.runs";
  std::filesystem::create_directories(folder);
  const std::string owner = "until [ -e asked ]; do sleep 0.1; done; touch left";
  const std::string play = Format(
      "cd {}; {} --open 127.0.0.2 --http 0 --logic 0 --tables {} --state state.db --stay --run sh -c '{}' >log & "
      "echo $! >process",
      folder, std::string_view(HOST_PROGRAM), std::string_view(SHIPPED_FOLDER), owner);
  ASSERT_EQ(std::system(play.c_str()), 0);
  const auto line = [](const std::string& file) {
    std::string text;
    for (int i = 0; i < 300 && text.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      std::getline(std::ifstream(file), text);
    }
    return text;
  };
  const WebRequest request = WebRequest::Get(line(runs) + "/passport.jsp");
  while (!request.Done()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_TRUE(request.Ok()) << request.Error();
  std::ofstream(folder + "asked") << 1;
  while (!std::filesystem::exists(folder + "left")) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  std::this_thread::sleep_for(std::chrono::seconds(2));
  EXPECT_NE(std::system(Format("flock -n {} true", runs).c_str()), 0) << "the servers have ended";
  kill(ToInt(line(folder + "process")), SIGKILL);
  std::filesystem::remove_all(folder);
}

}  // namespace
