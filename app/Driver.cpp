#include "app/Driver.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <stdexcept>

#include "app/ScriptPlayer.h"
#include "engine/platform/Files.h"

namespace app {
using namespace engine;

namespace {
bool HasFaults(const Script& script) {
  bool faulty = false;
  for (const Line& line : script.lines) {
    try {
      if (!line.IsEmpty()) CheckCommand(line);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s:%d: %s\n  %s\n", script.path.c_str(), line.number, line.text.c_str(), error.what());
      faulty = true;
    }
  }
  return faulty;
}

// Runs in a separate process until the script's end or the next start of the game.
int PlayOneStart(const Script& script, Progress& progress, const std::function<void()>& startGame) {
  std::fflush(nullptr);
  const pid_t process = fork();
  if (process < 0)
    throw std::runtime_error(std::string("cannot start a process for the game: ") + std::strerror(errno));
  if (process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    const int result = PlayScript(script, progress, startGame);
    std::fflush(nullptr);
    _exit(result);
  }
  int status = 0;
  while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
  }
  if (progress.goesOn) return 0;
  if (WIFEXITED(status)) return WEXITSTATUS(status);
  const Line& line = script.lines[std::min(progress.line, script.lines.size() - 1)];
  std::fprintf(stderr, "%s:%d: %s\n  the game crashed: %s\n", script.path.c_str(), line.number, line.text.c_str(),
               strsignal(WTERMSIG(status)));
  return 1;
}
}  // namespace

int Drive(const std::string& scriptPath, const std::function<void()>& startGame) {
  const Script script = Script::Read(scriptPath);
  if (HasFaults(script)) return 2;

  void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::runtime_error("cannot allocate shared memory");
  auto& progress = *new (shared) Progress;
  char folder[] = "/tmp/tower-XXXXXX";
  if (!mkdtemp(folder)) throw std::runtime_error("cannot create a folder for the player's files");
  Files::SetPlayerFolder(folder);

  int result = 0;
  do {
    progress.goesOn = false;
    result = PlayOneStart(script, progress, startGame);
    ++progress.starts;
  } while (progress.goesOn);
  std::filesystem::remove_all(folder);
  munmap(shared, sizeof(Progress));
  return result;
}

}  // namespace app
