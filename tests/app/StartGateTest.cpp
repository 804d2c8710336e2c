// A game that cannot use its files at the start must wait, show the reason, and never overwrite them.
#include <signal.h>

#include "app/DrivenGame.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/Text.h"
#include "engine/platform/PlayerFolder.h"
#include "engine/platform/Preferences.h"
#include "game/home/startup/StartGate.h"
#include "tests/engine/OwnProcess.h"
#include "tests/engine/platform/Unreadable.h"

namespace {
using engine::Preferences;

// The level shown on the home screen.
std::string FindLevel(app::DrivenGame& game) {
  game.RunFrames(20, [] { return app::FindSeen("Play").has_value(); });
  return app::FindSeen("Play") ? base::Format("level {}", Preferences::GetInt("currentMaxLevel")) : "no way in";
}

std::string NewPlayer(const std::string& name) {
  const std::string folder = OwnProcess::NewFolder(name) + "/player";
  const auto play = [] {
    Preferences::Set("currentMaxLevel", 12);
    app::DrivenGame game(app::StartGame);
    const std::string level = FindLevel(game);
    game.RunFrames(4);
    game.End();
    return level;
  };
  EXPECT_EQ(OwnProcess(folder, play).Result(), "level 12");
  return folder;
}

bool IsTold(const std::string& text) { return app::DescribeInterface().find(text) != std::string::npos; }

std::vector<std::string> FilesIn(const std::string& folder) {
  std::vector<std::string> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  return files;
}

TEST(StartGate, WaitsAndShowsTheReasonWhileFilesCannotBeRead) {
  const std::string folder = NewPlayer("unreadable");
  const std::vector<std::string> files = FilesIn(folder);
  EXPECT_GT(files.size(), 10u);
  for (const std::string& file : files) Unreadable::Refuse(file);
  const auto play = [&] {
    app::DrivenGame game(app::StartGame);
    game.RunFrames(10);
    const std::string said = IsTold("Your progress is safe") ? "says why, " : "says nothing, ";
    const bool isUntouched = FilesIn(folder).size() == files.size();
    for (const std::string& file : files) Unreadable::GiveBack(file);
    return said + (isUntouched ? "" : "writes, ") + FindLevel(game);
  };
  EXPECT_EQ(OwnProcess(folder, play).Result(), "says why, level 12");
}

TEST(StartGate, ASecondGameInTheSameFolderShowsTheReasonAndEnds) {
  const std::string folder = NewPlayer("twice");
  const auto play = [] {
    int ready[2];
    if (pipe(ready) != 0) return std::string("no pipe");
    const pid_t other = fork();
    if (other == 0) {
      engine::PlayerFolder::KeepOthersOut();
      engine::PlayerFolder::Check();
      for (char byte = 1; write(ready[1], &byte, 1) == 1;) pause();
    }
    char byte = 0;
    if (read(ready[0], &byte, 1) != 1) return std::string("no other game");
    engine::PlayerFolder::KeepOthersOut();
    app::DrivenGame game(app::StartGame);
    game.RunFrames(5);
    const std::string said = IsTold("The game is open already") ? "says why, " : "says nothing, ";
    game.RunFrames(5);
    kill(other, SIGKILL);
    waitpid(other, nullptr, 0);
    return said + (game::StartGate::HasGivenUp() ? "ends" : "goes on");
  };
  EXPECT_EQ(OwnProcess(folder, play).Result(), "says why, ends");
}

}  // namespace
