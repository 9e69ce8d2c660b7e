// Bringing files up to date, with a host that does everything wrong now and then.
#include "core/GameCache.h"
#include "engine/assets/files.h"
#include "engine/base/random.h"
#include "net/LoginData.h"
#include "net/LoginUI.h"
#include "startup/DownLoadDataMgr.h"
#include "startup/LiveForEver.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

namespace {

TEST(VersionList, EntriesThatCount) {
  const VersionDataPool pool =
      VersionDataPool::Parse("UI/a.rs:1|nothing|b:c:d|../secret:2|/etc/passwd:3|Data/Data.rs:7\n|UI/a.rs:4|");
  EXPECT_EQ(pool.Text(), "UI/a.rs:4|Data/Data.rs:7");
}

class UpdateTest : public ClientTest {
 protected:
  static constexpr const char* Keys[] = {"UI/Icons/one.rs", "Audio/deep/two.rs", "three.txt", "Model/four.rs"};

  UpdateTest() : folder(testing::TempDir() + "ink-update-" + std::to_string(getpid())), host({"--files", folder}) {}
  ~UpdateTest() override { std::filesystem::remove_all(folder); }

  // Another version of every file on the host.
  void Publish(int version) {
    std::string list;
    for (const char* key : Keys) {
      Files::Write(folder + "/" + key, Content(key, version));
      list += Format("{}{}:{}", list.empty() ? "" : "|", key, version);
    }
    Files::Write(folder + "/Version.txt", list);
    Files::Write(folder + "/VersionDate.txt", std::to_string(version));
  }
  static std::string Content(const std::string& key, int version) {
    std::string text = Format("{} {} ", key, version);
    while (text.size() < 200000) text += text;
    return text;
  }
  void Update() {
    LiveForEver::GLoginData = std::make_shared<LoginData>();
    LiveForEver::GLoginData->ResURL = host.Address() + "/res/Version26/";
    const Ref<DownLoadDataMgr> updater = LiveForEver::Root()->Add<DownLoadDataMgr>();
    const Running run = updater->Run(updater->Update());
    ASSERT_TRUE(RunUntil([&] { return run.Done(); }, 30));
    LiveForEver::Root()->Remove(*updater);
  }
  // The version of a file here; 0: none, -1: not whole.
  static int VersionHere(const std::string& key, int newest) {
    const auto text = Files::ReadText(DownLoadDataMgr::LocalDataPathParent() + "/" + key);
    if (!text) return 0;
    for (int version = newest; version > 0; --version)
      if (*text == Content(key, version)) return version;
    return -1;
  }

  std::string folder;
  HostProcess host;
};

TEST_F(UpdateTest, FilesAreWholeWhateverTheHostDoes) {
  LiveForEver::Make();
  Random::Seed(3);
  constexpr const char* Spoilt[] = {"404", "cut", "late:0.05"};
  int version = 0;
  for (int i = 0; i < 100; ++i) {
    if (i % 4 == 0) Publish(++version);
    const std::string key = Random::Range(0, 5) == 0 ? "Version.txt" : Keys[Random::Range(0, 4)];
    host.Rule("file:Version26/" + key, Spoilt[Random::Range(0, 3)], Random::Range(1, 4));
    Update();
    for (const char* name : Keys) ASSERT_GE(VersionHere(name, version), 0) << name << " in round " << i;
  }
  host.ClearRules();
  Update();
  for (const char* name : Keys) EXPECT_EQ(VersionHere(name, version), version) << name;
  for (const std::string& file : Files::List(DownLoadDataMgr::LocalDataPathParent(), true))
    EXPECT_FALSE(file.ends_with(".part")) << file;
  TakeLog();
}

TEST_F(UpdateTest, TheStartGoesOnWithWhatWasFetched) {
  Publish(1);
  GameCache::runModel = RunModel::对外测试;
  LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
  LiveForEver::isDownLoadResource = true;
  LiveForEver::Make();
  LiveForEver::Instance->LoadLoginData(8);
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(LoginUI::Instance); }, 20));
  EXPECT_EQ(VersionHere(Keys[0], 1), 1);
  LiveForEver::isDownLoadResource = false;
}

}  // namespace
