#include "startup/VersionComparer.h"

#include "core/LiveForEver.h"
#include "engine/assets/files.h"
#include "startup/MultiThreading.h"
#include "startup/ResourceDownloader.h"
#include "tests/Fixture.h"

namespace {

class VersionComparerTest : public ClientTest {};

TEST_F(VersionComparerTest, FetchesWhatChangedAndAsksAgainForWhatFailed) {
  const std::string server = Files::Data() + "/version_server";
  Files::Write(server + "/a.rs", std::string_view("new"));
  const BundleVersion list{2, {}, {{"a.rs", "a.rs", "2"}, {"gone.rs", "gone.rs", "2"}, {"evil", "../evil", "1"}}};
  ASSERT_TRUE(VersionComparer::SaveBundleVersion(server + "/android/BundleVersion.xml", list));
  EXPECT_EQ(VersionComparer::GetBundleVersionFileURL("x/"), VersionComparer::GetBundleVersionFileURL("x"));
  // Comments, lines without an equals sign and the blanks around key and value all fall away,
  // which leaves one pair.
  const auto config = VersionComparer::LoadFromString("# a=1\n//b=2\nx\n UseServerAssets = 1 \r\n");
  EXPECT_THAT(config, testing::ElementsAre(testing::Pair("UseServerAssets", "1")));

  const Ref<SceneObject> object = SceneObject::Make("updates");
  const Ref<VersionComparer> comparer = object->Add<VersionComparer>();
  const Ref<ResourceDownloader> downloader = object->Add<ResourceDownloader>();
  std::vector<std::string> stored;
  bool finished = false;
  downloader->DownloadBatchFiles(
      {"file://" + server + "/a.rs", "file://" + server + "/gone.rs"}, {"a.rs", "gone.rs"},
      [&](const std::string& name) { stored.push_back(name); },
      [&](const std::vector<std::string>& all) { finished = all.size() == 2; });
  EXPECT_TRUE(RunUntil([&] { return finished; }));
  EXPECT_THAT(stored, testing::ElementsAre("a.rs"));
  EXPECT_EQ(Files::ReadText(ResourceDownloader::StoredPath("a.rs")), "new");

  const VersionComparer::FileVersions known = {{"a.rs", "a.rs", "2"}, {"gone.rs", "gone.rs", "2"}};
  // a.rs is known and stored, so it isn't wanted. gone.rs is known but has no file, and "evil" is
  // not known at all, which makes two.
  const auto wanted = VersionComparer::CompareFileVersion(&known, list.Files);
  ASSERT_EQ(wanted.size(), 2u);
  EXPECT_EQ(wanted[0].FileName, "gone.rs") << "the list knows it, the folder doesn't";

  // Without a setting no server is asked.
  finished = false;
  comparer->DownloadFinishedEvent.Add(scope, [&] { finished = true; });
  comparer->UpdateVersion("file://" + server);
  EXPECT_TRUE(RunUntil([&] { return finished; }));
  TakeLog();
}

TEST_F(VersionComparerTest, WorkMovesBetweenThreads) {
  LiveForEver::Make();
  std::string order;
  std::atomic<int> ended = 0;
  for (int i = 0; i < 20; ++i) MultiThreading::RunAsync([&] { ++ended; });
  MultiThreading::RunAsync([&] {
    // Queued first but due half a second later, so it has to run after "soon".
    MultiThreading::QueueOnMainThread([&] { order += "late"; }, 0.5f);
    MultiThreading::QueueOnMainThread([&] { order += "soon "; });
    ++ended;
  });
  // Waiting for all 21 tasks also keeps order and ended alive for as long as the threads use them.
  EXPECT_TRUE(RunUntil([&] { return order == "soon late" && ended == 21; }));
}

}  // namespace
