/*
 * Plays storage games and fails by showing the text they return.
 */
#include <gtest/gtest.h>

#include "tests/server/support/StorageGame.h"

TEST(StorageGames, LoseNothingInTenThousandSteps) { EXPECT_EQ(PlayStorageGames(1000, 50, 200), ""); }
