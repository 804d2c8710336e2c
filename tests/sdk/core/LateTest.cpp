#include <gtest/gtest.h>

#include <thread>

#include "sdk/core/CompressedFileSystem.h"

TEST(Late, AWriteKeepsItsFileSystem) {
  auto files = std::make_shared<sdk::CompressedFileSystem>();
  const std::weak_ptr seen = files;
  const base::SharedTask<> write = files->WriteAsync(testing::TempDir() + "late.bin", std::string(30000000, 'x'));
  files.reset();
  EXPECT_FALSE(seen.expired());
  EXPECT_TRUE(write.WaitHere(20));
  EXPECT_TRUE(write.HasSucceeded());
  for (int i = 0; i < 100 && !seen.expired(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_TRUE(seen.expired());
}
