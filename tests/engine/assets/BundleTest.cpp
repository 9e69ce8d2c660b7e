#include "engine/assets/bundle.h"

#include <fstream>

#include "engine/assets/files.h"
#include "tests/Fixture.h"

namespace {

class BundleTest : public ClientTest {
 protected:
  const std::string shipped = Files::Shipped() + "/Resource/msg";
  // Read through shipped, so it has to be declared after it: members are set in the order of their
  // declaration.
  const Bytes whole = Files::Read(shipped).value();
  const std::string copy = Files::Data() + "/bundle";

  std::shared_ptr<Bundle> OpenCopy(std::span<const uint8_t> bytes) {
    Files::Write(copy, bytes);
    return Bundle::Open(copy);
  }
};

TEST_F(BundleTest, OneThatIsCutAnywhereIsRefusedWithOneLine) {
  for (size_t size = 0; size < whole.size(); ++size) {
    ASSERT_FALSE(OpenCopy(std::span(whole).first(size))) << "cut at " << size;
    // TakeLog empties the log each time, so the one line belongs to this cut.
    ASSERT_EQ(TakeLog().size(), 1u) << "cut at " << size;
  }
}

TEST_F(BundleTest, AnotherCopyStandsInForABrokenOne) {
  OpenCopy(std::span(whole).first(whole.size() / 2));
  // Both ask for the same broken copy, but the second also names a whole file to fall back on.
  const BundleRequest alone = BundleRequest::Start(copy), helped = BundleRequest::Start(copy, shipped);
  ASSERT_TRUE(RunUntil([&] { return alone.Done() && helped.Done(); }));
  EXPECT_FALSE(alone.Result());
  EXPECT_TRUE(helped.Result());
  TakeLog();
}

TEST_F(BundleTest, OneWithAWrongByteIsRefusedOrGivesTheRightAssets) {
  const auto original = Bundle::Open(shipped);
  Bytes wrong = whole;
  int refused = 0;
  for (size_t place = 0; place < whole.size(); ++place) {
    // Flips four bits, so the byte surely changes. It is put back below, and only one is wrong at
    // a time.
    wrong[place] ^= 0x55;
    const auto bundle = OpenCopy(wrong);
    refused += !bundle;
    if (bundle) ASSERT_EQ(bundle->Raw(), original->Raw()) << "byte " << place;
    wrong[place] = whole[place];
  }
  EXPECT_GT(refused, std::ssize(whole) / 2) << "only dates and the like don't count";
  TakeLog();
}

TEST_F(BundleTest, AssetsAreSharedAndOutliveTheirBundle) {
  BundleRequest request = BundleRequest::Start(shipped);
  ASSERT_TRUE(RunUntil([&] { return request.Done(); }));
  std::shared_ptr<Bundle> bundle = request.Result();
  ASSERT_TRUE(bundle);
  const auto main = bundle->Load<SceneObject>();
  ASSERT_TRUE(main);
  // The main asset is also found by its name, in capitals or with an ending, and it is the same
  // object, not a second copy.
  EXPECT_EQ(bundle->Load<SceneObject>("MSG"), main);
  EXPECT_EQ(bundle->Load<SceneObject>("msg.XML"), main);

  // The request can hold the bundle too, so both are let go before the asset is used.
  request = {};
  bundle.reset();
  EXPECT_TRUE(SceneObject::Copy(*main)->Active());
}

}  // namespace
