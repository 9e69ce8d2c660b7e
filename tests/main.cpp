#include <gtest/gtest.h>

#include "engine/assets/files.h"
#include "places.h"

// Who names several by hand hears why the second one may wait for ever.
class OneAtATime : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest& tests) override {
    if (tests.test_to_run_count() > 1)
      std::fprintf(
          stderr,
          "%d tests in one process: what the first one leaves can harm the next; ./test -R NAME gives each its own\n",
          tests.test_to_run_count());
  }
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  Files::SetShipped(SHIPPED_FOLDER);
  // The developer's own secrets are out of reach: no test stores a password there, or finds one.
  setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);
  // Every test has a player's folder of its own.
  Files::SetData(testing::TempDir() + "ink-client-" + std::to_string(getpid()));
  testing::UnitTest::GetInstance()->listeners().Append(new OneAtATime);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(Files::Data());
  return result;
}
