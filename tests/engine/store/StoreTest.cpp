/*
 * Checks that stored values outlive a reopening, a killed writer, a damaged file and a lock held
 * by another process, and that the cipher and signature functions give fixed, known bytes. The
 * store is reached through static calls and is thus shared state, so the fixture closes it after
 * each test. Opening the same path again plays the part of a restart.
 */
#include "engine/store/store.h"

#include <fcntl.h>

#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/store/cipher.h"
#include "tests/Fixture.h"
#include "tests/Killed.h"

namespace {

class StoreTest : public ClientTest {
 protected:
  // Set while the fixture is constructed, before SetUp runs, so Files::Data() has to work by then.
  const std::string file = Files::Data() + "/test.db";
  void TearDown() override {
    Store::Close();
    ClientTest::TearDown();
  }
};

TEST_F(StoreTest, ValuesKeepTheirTypeAndSurviveARestart) {
  Store::Open(file);
  Store::Set("level", 7);
  Store::Set("volume", 1.0f);
  // The length is given because a zero byte sits in the middle: 3 + 1 + 3 bytes in UTF-8. Without
  // it the text would end after the first letter.
  Store::Set("name", std::string_view("小\0墨", 7));
  Store::Set("gone", 1);
  Store::Save();
  // Comes after Save, so the reopening below also shows that a removal isn't lost without a save
  // of its own.
  Store::Remove("gone");
  Store::Open(file);
  EXPECT_EQ(Store::GetInt("level"), 7);
  EXPECT_EQ(Store::GetFloat("volume"), 1.0f);
  EXPECT_EQ(Store::GetText("name"), std::string_view("小\0墨", 7));
  EXPECT_FALSE(Store::Has("gone"));
  // A float is not converted when asked for as an int; the caller gets the default.
  EXPECT_EQ(Store::GetInt("volume", -1), -1);
}

TEST_F(StoreTest, AKillInTheMiddleOfASaveLosesNothingThatWasSaved) {
  Store::Open(file);
  Store::Set("a", 0);
  Store::Set("b", 0);
  Store::Close();
  for (int round = 0, saved = 0; round < 10; ++round) {
    RunAndKill([&] {
      Store::Open(file);
      // Has no end of its own and relies on being killed. It starts above the last value read
      // back, so the numbers only rise from round to round.
      for (int i = saved + 1;; ++i) {
        Store::Set("a", i);
        Store::Set("b", i);
        Store::Save();
      }
    });
    Store::Open(file);
    // The defaults differ on purpose: if both values were missing, -1 and -2 would still fail the
    // comparison. Equal values mean that no save was kept by half.
    EXPECT_EQ(Store::GetInt("a", -1), Store::GetInt("b", -2));
    EXPECT_GE(Store::GetInt("a", -1), saved);
    saved = Store::GetInt("a");
    Store::Close();
  }
}

TEST_F(StoreTest, OnlyThePlayerKnowsHisNumber) {
  Store::Open(file);
  const std::string ofMachine = Device::UniqueId();
  EXPECT_EQ(Device::UniqueId(), ofMachine) << "as players of earlier versions have it";
  Device::MakeId();
  const std::string own = Device::UniqueId();
  EXPECT_NE(own, ofMachine);
  Store::Open(file);
  EXPECT_EQ(Device::UniqueId(), own);
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(StoreTest, ABrokenFileIsMovedAsideAndANewOneBegun) {
  Store::Open(file);
  for (int i = 0; i < 2000; ++i) Store::Set(std::to_string(i), "a value of some length");
  Store::Close();
  const Bytes whole = Files::Read(file).value();
  // Damages the file once near its start and once in the middle. The rest is filled up to the old
  // length, so the size alone gives nothing away.
  for (const size_t keep : {size_t{50}, whole.size() / 2}) {
    Bytes broken(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(keep));
    broken.resize(whole.size(), 0xAB);
    Files::Write(file, broken);
    Store::Open(file);
    EXPECT_FALSE(Store::Has("1"));
    // In the second round a .broken file from the first already exists, and it has to be replaced
    // by the new one.
    EXPECT_EQ(Files::Read(file + ".broken"), broken);
    Store::Set("level", 3);
    Store::Open(file);
    EXPECT_EQ(Store::GetInt("level"), 3);
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("begun anew")));
    Store::Close();
  }
}

TEST_F(StoreTest, ALockedFileIsWaitedForAndNotTakenForBroken) {
  Store::Open(file);
  Store::Set("level", 9);
  Store::Close();
  int ready[2];
  ASSERT_EQ(pipe(ready), 0);
  // A second process is needed because fcntl locks belong to a process and never conflict within
  // one.
  const pid_t other = fork();
  if (other == 0) {
    const int held = open(file.c_str(), O_RDWR);
    struct flock lock = {.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 0, .l_pid = 0};
    const bool locked = fcntl(held, F_SETLK, &lock) == 0;
    if (write(ready[1], &locked, 1) != 1) _exit(1);
    // Holds the lock for 0.3 seconds while the parent tries to open the store. The exit then
    // releases it, and _exit skips the cleanup inherited from the parent.
    usleep(300'000);
    _exit(0);
  }
  bool locked = false;
  // Blocks until the child has tried its lock, so Open can't run before the file is locked.
  ASSERT_EQ(read(ready[0], &locked, 1), 1);
  EXPECT_TRUE(locked);
  Store::Open(file);
  waitpid(other, nullptr, 0);
  EXPECT_EQ(Store::GetInt("level"), 9);
  EXPECT_FALSE(Files::Exists(file + ".broken"));
}

TEST(CipherTest, SpeaksWhatOthersSpeak) {
  const Bytes key = FromHex("133457799BBCDFF1").value(), vector(8), text = FromHex("0123456789ABCDEF").value();
  const Bytes sealed = DesEncrypt(text, key, vector).value();
  // Only the first 8 bytes are compared; the padding follows them. Cut off from it, the same 8
  // bytes must fail to decrypt.
  EXPECT_EQ(Lower(Hex(std::span(sealed).first(8))), "85e813540f0ab405");
  EXPECT_EQ(DesDecrypt(sealed, key, vector), text);
  EXPECT_FALSE(DesDecrypt(std::span(sealed).first(8), key, vector)) << "without its padding";

  const Bytes secret = FromHex("9d68b2611d09c6f951f6cec145ff2f35cd9047342d34e1508eb9f3485dc22c1f").value();
  const Bytes open = FromHex("d75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a").value();
  const Bytes signature = Sign({}, secret).value();
  EXPECT_EQ(
      Lower(Hex(signature)),
      "e5564300c360ac729086e2cc806e828a84877f1eb8e5d974d873e065224901555fb8821590a33bacc61e39701cf9b46bd25bf5f0595b"
      "be24655141438e7a100b");
  EXPECT_TRUE(VerifySignature({}, signature, open));
  EXPECT_FALSE(VerifySignature(text, signature, open));
}

}  // namespace
