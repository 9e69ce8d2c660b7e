#include <gtest/gtest.h>

#include "engine/assets/files.h"
#include "places.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  Files::SetShipped(SHIPPED_FOLDER);
  // The developer's own secrets are out of reach: no test stores a password there, or finds one.
  setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);
  // Every test has a player's folder of its own.
  Files::SetData(testing::TempDir() + "ink-client-" + std::to_string(getpid()));
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(Files::Data());
  return result;
}
