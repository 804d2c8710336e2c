#pragma once
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <string>

#include "base/Log.h"
#include "engine/platform/Files.h"

// Runs a game in a separate process, since games draw and leave static objects. Several may run at the same time.
class OwnProcess {
 public:
  // Returns the name of a folder that does not exist yet. Each run of a test program has its own folders, so that two
  // runs do not disturb each other. They are deleted when the program ends, unless a test has failed.
  static std::string NewFolder(const std::string& name) {
    static const FolderOfRun run;
    const std::string folder = run.path + name;
    std::filesystem::remove_all(folder);
    return folder;
  }

  // `folder` is for the player's files.
  OwnProcess(const std::string& folder, const std::function<std::string()>& game) {
    int pipes[2];
    if (pipe(pipes) != 0) throw std::runtime_error("cannot create a pipe");
    process_ = fork();
    if (process_ == 0) {
      const base::LogCapture quiet;
      engine::Files::SetPlayerFolder(folder);
      const std::string said = game();
      _exit(write(pipes[1], said.data(), said.size()) < 0);
    }
    close(pipes[1]);
    answer_ = pipes[0];
  }

  // Waits for the game and returns its result. Call it once.
  std::string Result() {
    std::string said;
    char part[4096];
    for (ssize_t count; (count = read(answer_, part, sizeof part)) > 0;) said.append(part, static_cast<size_t>(count));
    close(answer_);
    int status = 0;
    waitpid(process_, &status, 0);
    return WIFEXITED(status) && WEXITSTATUS(status) == 0 ? said : "the game crashed";
  }

 private:
  struct FolderOfRun {
    FolderOfRun() { std::filesystem::create_directories(path); }
    ~FolderOfRun() {  // the processes that the test has started leave it alone
      std::error_code error;
      if (getpid() == owner && !testing::UnitTest::GetInstance()->Failed()) std::filesystem::remove_all(path, error);
    }
    const pid_t owner = getpid();
    const std::string path = testing::TempDir() + "run" + std::to_string(owner) + "/";
  };

  pid_t process_;
  int answer_;
};
