// A program of its own, since each start of the game is a process here, and the disk fails.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "server/auth/PreferredIdStore.h"
#include "tests/engine/platform/FailingDisk.h"

using server::PreferredIdStore;

static bool Play(bool (*game)()) {
  const pid_t process = fork();
  if (process == 0) _exit(game() ? 0 : 1);
  int status = -1;
  waitpid(process, &status, 0);
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}
static std::string KnownFile() { return engine::Files::PlayerFolder() + "/known"; }

TEST(PreferredId, ASpentOneDoesNotComeBackWhenTheGameIsKilledOnAFullDisk) {
  std::string folder = testing::TempDir() + "preferred-XXXXXX";
  ASSERT_NE(mkdtemp(folder.data()), nullptr);
  engine::Files::SetPlayerFolder(folder);
  base::MainThread::Adopt();
  EXPECT_TRUE(Play([] {
    std::ofstream(KnownFile()) << PreferredIdStore::GetOrMint();
    return true;
  }));
  EXPECT_TRUE(Play([] {
    const base::LogCapture log;
    const std::string known = engine::Files::Read(KnownFile());
    if (PreferredIdStore::GetOrMint() != known) return false;
    FailingDisk::isFull = true;
    engine::Preferences::Set("more than is reserved", std::string(1 << 20, 'x'));
    PreferredIdStore::RetireIfOwnedBy(known, "the logout");
    return PreferredIdStore::GetOrMint() != known &&
           log.Has("Could not store a new preferred id after the logout: storage is full (");
  }));
  EXPECT_TRUE(Play([] { return PreferredIdStore::GetOrMint() != engine::Files::Read(KnownFile()); }));
  std::filesystem::remove_all(folder);
}
