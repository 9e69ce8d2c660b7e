// Bringing files up to date, with a host that does everything wrong now and then.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/assets/files.h"
#include "engine/base/random.h"
#include "login/LoginUI.h"
#include "net/LoginData.h"
#include "places.h"
#include "startup/DownLoadDataMgr.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

namespace {

// Entries without exactly one colon drop out, as "nothing" and "b:c:d" do, and so do paths that
// lead out of the folder. A path that comes twice keeps its first place but takes the later
// version, so UI/a.rs stays in front with 4 instead of 1.
TEST(VersionList, EntriesThatCount) {
  const VersionDataPool pool =
      VersionDataPool::Parse("UI/a.rs:1|nothing|b:c:d|../secret:2|/etc/passwd:3|Data/Data.rs:7\n|UI/a.rs:4|");
  EXPECT_EQ(pool.Text(), "UI/a.rs:4|Data/Data.rs:7\n");
}

// Plays both sides of an update: Publish writes a release into a folder that a HostProcess serves,
// Update runs the updater against it and notes its events in told, and Here and VersionHere read
// what has arrived.
class UpdateTest : public ClientTest {
 protected:
  // The first test expects progress in this order, and the rounds with random trouble pick an
  // index from 0 to 3, so a new name means changes there too.
  static constexpr const char* Keys[] = {"Audio/deep/two.rs", "Model/four.rs", "UI/Icons/one.rs", "three.txt"};
  static constexpr int64_t Someday = 4'000'000'000;  // after what came with the application was made

  UpdateTest() : folder(Files::Data() + "/host"), host({"--files", folder}) {}

  // Another version of every file on the host, signed with a key, or not.
  void Publish(int version, const std::string& key = DEVELOPMENT_KEY) {
    for (const char* name : Keys) Files::Write(folder + "/" + name, Content(name, version));
    const std::chrono::sys_seconds time{std::chrono::seconds(Someday + version)};
    // The tests expect this time in VersionDate.txt, 4000000001 for version 1. It follows from the
    // version and not from the clock, so two releases made within one second still differ.
    std::filesystem::last_write_time(folder + "/" + Keys[0], std::chrono::file_clock::from_sys(time));
    // With an empty key the command ends after the folder, which is how a test gets a release
    // without a signature.
    ASSERT_EQ(std::system(Format("{} {} {}", RELEASE_PROGRAM, folder, key).c_str()), 0);
  }
  static std::string Content(const std::string& key, int version) {
    // Doubling starts from a short text that names key and version: "three.txt 1 " has 12
    // characters, 14 doublings give 196608, which is too few, and the next gives 393216. The
    // version recurs all through the text, so a file cut short or mixed from two versions equals
    // no whole one.
    std::string text = Format("{} {} ", key, version);
    while (text.size() < 200000) text += text;
    return text;
  }
  // The whole way through, and what it told.
  void Update() {
    LiveForEver::GLoginData = std::make_shared<LoginData>();
    LiveForEver::GLoginData->ResURL = host.Address() + "/res/Version26/";
    const Ref<SceneObject> object = SceneObject::Make("update");
    DownLoadDataMgr& updater = *object->Add<DownLoadDataMgr>();
    told.clear();
    bool over = false;
    updater.LoadError.Add(scope, [&](const std::string&) { told += "no list; "; });
    updater.CheckVersion.Add(scope, [&](int compared, int count) { told += Format("{}/{} ", compared, count); });
    updater.CheckVersionOver.Add(scope, [&] { told += "compared; "; });
    updater.UpdateDataProgress.Add(scope, [&](int number, int count, const std::string& key, float) {
      // Progress for one file can come many times while its bytes arrive. Only the first report is
      // noted, so told doesn't depend on how the host splits the data.
      const std::string file = Format("{}/{} {}; ", number, count, key);
      if (!told.ends_with(file)) told += file;
    });
    updater.UpdateDataOver.Add(scope, [&] { over = true; });
    // A question on the screen would hold the update up, so the wait itself reads it into asked
    // and presses Cancel. Update doesn't empty asked; a test that runs several updates has to do
    // that between them.
    ASSERT_TRUE(RunUntil([&] {
      if (const std::string message = TextOf("Canvas/UIParent/TishiSelect(Clone)/Root/Msg"); !message.empty()) {
        asked = message;
        Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");
      }
      return over;
    }));
    object->DestroyNow();
  }
  static std::string Here(const std::string& name) {
    return Files::ReadText(DownLoadDataMgr::LocalDataPathParent() + "/" + name).value_or("none");
  }
  // The version of a file here; 0: none, -1: not whole.
  static int VersionHere(const std::string& key, int newest) {
    const auto text = Files::ReadText(DownLoadDataMgr::LocalDataPathParent() + "/" + key);
    if (!text) return 0;
    // The whole text is compared, from the newest version down. A whole file of a version above
    // newest would also end as -1, so callers pass the highest number that can be on the host.
    for (int version = newest; version > 0; --version)
      if (*text == Content(key, version)) return version;
    return -1;
  }

  // Must stay above host: members are made in the order of their declaration, and host gets folder
  // as an argument.
  std::string folder, told, asked;
  HostProcess host;
};

TEST_F(UpdateTest, WhatIsMissingIsFetchedAndTheListsSaySo) {
  Publish(1);
  const std::string list = *Files::ReadText(folder + "/Version.txt") + "\n";
  Files::Write(folder + "/Version.txt", list);
  // There is no list here yet that gives this copy a version, so the update has to remove it. The
  // entry that the new list still has for it stands for the copy shipped with the application.
  Files::Write(DownLoadDataMgr::LocalDataPathParent() + "/Data/Data.rs", std::string_view("of an unknown version"));
  // This rule is not cleared before the second update, which still expects to get the file, so it
  // has to be used up by then.
  host.Rule(Format("file:Version26/{}", Keys[1]), "404");
  Update();
  // The file that fails is counted in the progress like the others; only the list written
  // afterwards leaves it out.
  EXPECT_EQ(told, Format("no list; 1/4 2/4 3/4 4/4 compared; 1/4 {}; 2/4 {}; 3/4 {}; 4/4 {}; ", Keys[0], Keys[1],
                         Keys[2], Keys[3]));
  EXPECT_EQ(Here("Data/Data.rs"), "none");
  const VersionDataPool after = VersionDataPool::Parse(Here("Version.txt"));
  EXPECT_TRUE(after.Find("Data/Data.rs")) << "came with the application";
  for (const char* const key : Keys) EXPECT_EQ(after.Find(key) != nullptr, key != Keys[1]) << key;
  // The date is what lets a later start skip the comparison. Written after a partial update, it
  // would keep the missing file from being asked for again.
  EXPECT_EQ(Here("VersionDate.txt"), "none") << "something is left for the next start";

  Update();
  // All four entries are compared again, but three already match, so the fetching counts to 1.
  EXPECT_EQ(told, Format("1/4 2/4 3/4 4/4 compared; 1/1 {}; ", Keys[1]));
  EXPECT_EQ(Here("Version.txt"), list) << "as the host wrote it";
  EXPECT_EQ(Here("VersionDate.txt"), std::to_string(Someday + 1));
  Update();
  EXPECT_EQ(told, "") << "nothing is new";
}

TEST_F(UpdateTest, AnyHostsPlainListWillDo) {
  Publish(1);
  // "nothing" has no colon and isn't counted, which leaves two entries. The version "two" shows
  // that versions needn't be numbers.
  Files::Write(folder + "/Version.txt", Format("{}:1|nothing|{}:two\n", Keys[0], Keys[3]));
  Files::Write(folder + "/VersionDate.txt", std::string_view("7\n"));
  Update();
  EXPECT_EQ(told, Format("no list; 1/2 2/2 compared; 1/2 {}; 2/2 {}; ", Keys[0], Keys[3]));
  EXPECT_EQ(VersionHere(Keys[0], 1), 1);
  // The host wrote a line break after the 7, and the date is kept without it.
  EXPECT_EQ(Here("VersionDate.txt"), "7");
  Update();
  EXPECT_EQ(told, "") << "nothing is new";
}

TEST_F(UpdateTest, FilesAreWholeWhateverTheHostDoes) {
  // A fixed seed gives the same rounds in each run, so a failure named by its round can be
  // repeated.
  Random::Seed(3);
  constexpr const char* Spoilt[] = {"404", "cut", "late:0.05"};
  int version = 0;
  for (int i = 0; i < 100; ++i) {
    // Rounds 0, 4, 8 and so on up to 96 bring a new release, 25 in all. The three rounds between
    // them have to cope with files left over from a spoilt update.
    if (i % 4 == 0) Publish(++version);
    const std::string key = Random::Range(0, 5) == 0 ? "Version.txt" : Keys[Random::Range(0, 4)];
    host.Rule("file:Version26/" + key, Spoilt[Random::Range(0, 3)], Random::Range(1, 4));
    Update();
    // Missing or old is allowed while the host misbehaves; -1, a file that is no whole version, is
    // not.
    for (const char* name : Keys) ASSERT_GE(VersionHere(name, version), 0) << name << " in round " << i;
  }
  // A rule may have uses left after the last round, and the final update must meet a host without
  // trouble.
  host.ClearRules();
  Update();
  for (const char* name : Keys) EXPECT_EQ(VersionHere(name, version), version) << name;
  for (const std::string& file : Files::List(DownLoadDataMgr::LocalDataPathParent(), true))
    EXPECT_FALSE(file.ends_with(".part")) << file;
  TakeLog();
}

TEST_F(UpdateTest, HostileHostsChangeNothing) {
  MakeInterface();
  Publish(1);
  const std::string list = folder + "/Version.txt", old = *Files::ReadText(list);
  Publish(2);
  Update();
  const std::string stranger = Files::Data() + "/stranger.key";
  Files::Write(stranger, std::string(64, 'a'));
  struct Case {
    const char* what;
    std::function<void()> spoil;
  };
  // The cases run in this order on one host folder, and each finds there what the one before it
  // left. On this side all of them start from version 2.
  const Case cases[] = {
      {"no signature", [&] { Publish(3, ""); }},
      {"a stranger's signature", [&] { Publish(3, stranger); }},
      {"another file in a signed list",
       [&] {
         // The list is signed first and changed afterwards, so its signature belongs to another
         // text.
         Publish(3);
         Files::Write(list, Replace(*Files::ReadText(list), "three.txt", "other.txt"));
       }},
      {"an old list as a new one",
       [&] {
         // The date is newer than the one kept here, so the updater has a reason to look, and then
         // finds the list of version 1.
         Files::Write(list, old);
         Files::Write(folder + "/VersionDate.txt", std::to_string(Someday + 9));
       }},
      {"other bytes than the list says",
       [&] {
         // The list is a good one for version 3. Contents 3 and 4 have the same length, so the
         // size of a file can't give the exchange away.
         Publish(3);
         for (const char* key : Keys) Files::Write(folder + "/" + key, Content(key, 4));
       }},
  };
  for (const Case& hostile : cases) {
    SCOPED_TRACE(hostile.what);
    asked.clear();
    hostile.spoil();
    Update();
    EXPECT_FALSE(asked.empty());
    // The dialog has to be gone before the next case, or its old message would be taken for a new
    // question.
    EXPECT_TRUE(RunUntil([] { return !SceneObject::FindPath("Canvas/UIParent/TishiSelect(Clone)"); }));
    for (const char* key : Keys) EXPECT_EQ(VersionHere(key, 4), 2) << key;
  }
  // A refused release must leave no trace that blocks a good one, though its date, Someday + 9,
  // was later than this one.
  Publish(3);
  Update();
  for (const char* key : Keys) EXPECT_EQ(VersionHere(key, 4), 3) << "the next good release counts";
  TakeLog();
}

class StartTest : public UpdateTest {
 protected:
  // Runs the application's own start against the host until the login window is there. What to
  // update is set by the two flags: all files, or just the tables.
  void Start(bool update, bool checkTables) {
    GameCache::runModel = RunModel::对外测试;
    LoginData::KeloNetWorkIP = LoginData::KeloNetWork = host.Address();
    LiveForEver::isDownLoadResource = update;
    LiveForEver::Make();
    LiveForEver::isNeedCheckTableData = checkTables;
    LiveForEver::Instance->LoadLoginData(8);
    EXPECT_TRUE(RunUntil([] { return static_cast<bool>(LoginUI::Instance); }));
  }
};

TEST_F(StartTest, GoesOnWithWhatWasFetched) {
  Publish(1);
  Start(true, false);
  EXPECT_EQ(VersionHere(Keys[0], 1), 1);
  EXPECT_TRUE(LiveForEver::GetIsContainsRs(Keys[0]));
}

TEST_F(StartTest, FetchesNewTablesAlone) {
  const std::string tables = *Files::ReadText(Files::Shipped() + "/Data/Data.rs");
  Files::Write(folder + "/Data/Data.rs", tables);
  Files::Write(folder + "/Data/dataVersion.txt", std::string_view("7\n"));
  // Comes after the tables are written, so that the release is made from a folder that already
  // holds them.
  Publish(1);
  // A leftover that no list vouches for. It must not count as a resource, while the tables fetched
  // in the same start do.
  Files::Write(DownLoadDataMgr::LocalDataPathParent() + "/UI/PaintTextures.rs", std::string_view("old"));
  Start(false, true);
  EXPECT_EQ(Here("Data/Data.rs"), tables);
  EXPECT_EQ(Here("Data/dataVersionDown.txt"), "7\n");
  EXPECT_TRUE(LiveForEver::GetIsContainsRs("Data/Data.rs"));
  EXPECT_FALSE(LiveForEver::GetIsContainsRs("UI/PaintTextures.rs"));
  EXPECT_FALSE(GameCache::Items.empty());
}

// The copy that came with the application takes their place.
TEST_F(StartTest, NeedsNoGoodTablesFromTheHost) {
  // These bytes are a bundle and no tables, so fetching them succeeds and reading them as tables
  // can't.
  Files::Write(folder + "/Data/Data.rs", *Files::Read(Files::Shipped() + "/Resource/msg"));
  Files::Write(folder + "/Data/dataVersion.txt", std::string_view("7"));
  Publish(1);
  Start(false, true);
  EXPECT_FALSE(GameCache::Items.empty());
  TakeLog();
}

}  // namespace
