#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/PlayerFolder.h"
#include "tests/engine/platform/Unreadable.h"

using namespace engine;
using State = PlayerFolder::State;

namespace {

class PlayerFolderTest : public testing::Test {
 protected:
  PlayerFolderTest() {
    std::filesystem::remove_all(outside);
    Files::SetPlayerFolder(folder);
    for (const std::string& path : {preferences, preferences + ".bak", wallet}) Files::Write(path, "12");
  }
  ~PlayerFolderTest() override { std::filesystem::remove_all(outside); }

  const std::string outside = testing::TempDir() + "playerfolder", folder = outside + "/player";
  const std::string preferences = folder + "/preferences", wallet = folder + "/wallet.json";
  const base::LogCapture log;
};

TEST_F(PlayerFolderTest, FilesThatTheSystemRefusesToReadStayInPlace) {
  EXPECT_EQ(PlayerFolder::Check(), State::Ready);
  Unreadable::Refuse(wallet);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(PlayerFolder::Check(), State::Unreadable);
  const std::string reason = wallet + ": cannot be read now: Permission denied";
  EXPECT_EQ(log.text.find(reason), log.text.rfind(reason)) << "the reason must be logged only once";
  EXPECT_TRUE(log.Has(reason)) << log.text;
  PlayerFolder::SetDamagedAside();
  EXPECT_EQ(PlayerFolder::Check(), State::Unreadable);
  Unreadable::GiveBack(wallet);
  EXPECT_EQ(PlayerFolder::Check(), State::Ready);
}

TEST_F(PlayerFolderTest, BrokenFilesAreSetAsideIfACopyOfThePreferencesIsReadable) {
  for (const std::string& file : {wallet, preferences}) Unreadable::Break(file);
  PlayerFolder::SetDamagedAside();
  EXPECT_EQ(PlayerFolder::Check(), State::Ready);
  for (const std::string& file : {wallet, preferences}) {
    EXPECT_TRUE(std::filesystem::is_symlink(file + ".damaged") && !std::filesystem::is_symlink(file)) << file;
  }

  Unreadable::Break(preferences + ".bak");
  PlayerFolder::SetDamagedAside();
  EXPECT_EQ(PlayerFolder::Check(), State::Unreadable)
      << "without readable preferences, the game would start for a new player";
}

TEST_F(PlayerFolderTest, IsUsedByOneGameAtATime) {
  const auto start = [](int answer) {  // a game that reports what it finds, and keeps running
    const pid_t game = fork();
    if (game != 0) return game;
    PlayerFolder::KeepOthersOut();
    const State state = PlayerFolder::Check();
    if (write(answer, &state, sizeof state) != sizeof state) _exit(1);
    for (;;) pause();
  };
  int answers[2];
  ASSERT_EQ(pipe(answers), 0);
  const auto found = [&] {
    State state = State::Unreadable;
    EXPECT_EQ(read(answers[0], &state, sizeof state), static_cast<ssize_t>(sizeof state));
    return state;
  };
  const auto end = [](pid_t game) {
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
  };
  const pid_t first = start(answers[1]);
  EXPECT_EQ(found(), State::Ready);
  const pid_t second = start(answers[1]);
  EXPECT_EQ(found(), State::InUse);
  EXPECT_EQ(PlayerFolder::Check(), State::Ready) << "driven runs must not check whether the folder is in use";
  end(first);
  const pid_t third = start(answers[1]);
  EXPECT_EQ(found(), State::Ready);
  end(second);
  end(third);
}

}  // namespace
