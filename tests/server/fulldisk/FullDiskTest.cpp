// A separate program, since each start of the game is a process here, and the disk fails.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "tests/engine/platform/FailingDisk.h"

using server::NakamaAutoAuthSuppress;
using server::PreferredIdStore;

static bool Play(bool (*game)()) {
  const pid_t process = fork();
  if (process == 0) _exit(game() ? 0 : 1);
  int status = -1;
  waitpid(process, &status, 0);
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}
static std::string KnownFile() { return engine::Files::PlayerFolder() + "/known"; }

static void FillDisk() {
  FailingDisk::isFull = true;
  engine::Preferences::Set("more than is reserved", std::string(1 << 20, 'x'));
}

struct FullDisk : testing::Test {
  FullDisk() {
    EXPECT_NE(mkdtemp(folder.data()), nullptr);
    engine::Files::SetPlayerFolder(folder);
    base::MainThread::Adopt();
  }
  ~FullDisk() override { std::filesystem::remove_all(folder); }
  std::string folder = testing::TempDir() + "fulldisk-XXXXXX";
};

TEST_F(FullDisk, ARetiredPreferredIdStaysRetiredAfterAKill) {
  EXPECT_TRUE(Play([] {
    std::ofstream(KnownFile()) << PreferredIdStore::GetOrMint();
    return true;
  }));
  EXPECT_TRUE(Play([] {
    const base::LogCapture log;
    const std::string known = engine::Files::Read(KnownFile());
    if (PreferredIdStore::GetOrMint() != known) return false;
    FillDisk();
    PreferredIdStore::RetireIfOwnedBy(known, "the logout");
    return PreferredIdStore::GetOrMint() != known &&
           log.Has("Could not store a new preferred id after the logout: storage is full (");
  }));
  EXPECT_TRUE(Play([] { return PreferredIdStore::GetOrMint() != engine::Files::Read(KnownFile()); }));
}

TEST_F(FullDisk, ASuppressedAutoSignInIsStoredWhenSetAgain) {
  EXPECT_TRUE(Play([] {
    const base::LogCapture log;
    FillDisk();
    NakamaAutoAuthSuppress::SetSuppressed(true);
    FailingDisk::Work();
    NakamaAutoAuthSuppress::SetSuppressed(true);
    return log.Has("Could not persist the auto-auth suppress flag (");
  }));
  EXPECT_TRUE(Play([] { return NakamaAutoAuthSuppress::IsSuppressed(); }));
}
