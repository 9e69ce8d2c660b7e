// What strangers could send, and what once did harm: a row each.
#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/net/web.h"
#include "net/LoginData.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

namespace {

WebRequest Wait(WebRequest request) {
  while (!request.Done()) std::this_thread::yield();
  return request;
}

class Hostile : public ClientTest {};

TEST_F(Hostile, InputIsRefused) {
  const std::string outside = Files::Data() + "-outside";
  std::filesystem::create_directories(outside);
  std::filesystem::create_directories(Files::Data());
  std::filesystem::create_directory_symlink(outside, Files::Data() + "/link");
  Files::Write(Files::Data() + "/a", "a");
  const std::string file = "file://" + Files::Data() + "/a";
  const struct {
    const char* what;
    std::function<bool()> taken;
  } cases[] = {
      {"a file outside", [&] { return Files::Write(outside + "/a", "a"); }},
      {"a file outside, from inside",
       [&] {
         return Files::Write(Format("{}/../{}/a", Files::Data(), std::filesystem::path(outside).filename().string()),
                             "a");
       }},
      {"a file outside, through a link", [&] { return Files::Write(Files::Data() + "/link/a", "a"); }},
      {"a file moved outside", [&] { return Files::Move(Files::Data() + "/a", outside + "/a"); }},
      {"a download to outside", [&] { return Wait(WebRequest::Get(file, {.toFile = outside + "/a"})).Ok(); }},
  };
  for (const auto& hostile : cases) EXPECT_FALSE(hostile.taken()) << hostile.what;
  EXPECT_TRUE(std::filesystem::is_empty(outside));
  std::filesystem::remove_all(outside);
  TakeLog();
}

// Any page in a browser can send these to the servers beside the client.
TEST_F(Hostile, RequestsDontReachTheHost) {
  const std::string folder = Files::Data() + "/files";
  Files::Write(folder + "/x/a", "a");
  HostProcess host({"--files", folder});
  const struct {
    const char *path, *header, *value;
    int status;
  } cases[] = {
      {"/res/Version26/x/a", "Accept", "*/*", 200},
      {"/res/Version26/x/a", "Origin", "http://page.example", 403},
      {"/res/Version26/x/a", "Host", "page.example", 403},
      {"/res/Version26/x/", "Accept", "*/*", 404},
      {"/res/x/", "Accept", "*/*", 404},
      {"/res/x", "Accept", "*/*", 404},
      {"/passport.jsp", "Accept", "*/*", 200},
  };
  for (const auto& request : cases) {
    const WebRequest answer =
        Wait(WebRequest::Get(host.Address() + request.path, {.headers = {{request.header, request.value}}}));
    EXPECT_EQ(answer.Status(), request.status) << request.path << " " << request.value;
  }
}

TEST_F(Hostile, NobodyReadsLoginsAlong) {
  LoginData servers;
  ASSERT_TRUE(servers.SetLoginData(R"({"passport":"a/login","URL_RES":"http://b/"})", "https://c"));
  EXPECT_EQ(servers.LoginURL, "https://a/login");
  EXPECT_EQ(servers.ResURL, "http://b/Version26/");
  HostProcess host;
  WebRequest::RequireHttps();
  EXPECT_TRUE(Wait(WebRequest::Get(host.Address() + "/passport.jsp")).Ok()) << "on this machine";
  EXPECT_THAT(Wait(WebRequest::Get("http://127.0.0.1.invalid/")).Error(), testing::HasSubstr("rotocol"));
}

}  // namespace
