#include <gtest/gtest.h>

#include "tests/server/support/StorageGame.h"

// Set STORAGE_SEED=12 to play only that game.
TEST(Storage, LosesNothingInRandomGames) {
  const char* seed = std::getenv("STORAGE_SEED");
  EXPECT_EQ(PlayStorageGames(seed ? std::atoi(seed) : 1, seed ? 1 : 5, 200), "");
}
