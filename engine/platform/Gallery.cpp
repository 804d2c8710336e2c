#include "engine/platform/Gallery.h"

#include <sys/wait.h>

#include <cstdio>
#include <optional>
#include <thread>
#include <utility>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/platform/Clock.h"

namespace engine {
// When the dialog was opened, by Clock::ForegroundTime; empty after an answer.
static std::optional<double> opened;
static std::optional<std::string> pretended;

// Opens the file dialog of the desktop, whichever is installed.
static std::string AskPlayer() {
  constexpr const char* dialog =
      "if command -v zenity >/dev/null; then zenity --file-selection --file-filter='*.png *.jpg *.jpeg *.PNG *.JPG'; "
      "else kdialog --getopenfilename ~ 'image/png image/jpeg'; fi 2>/dev/null";
  std::FILE* const answer = popen(dialog, "r");
  if (!answer) return "";
  std::string file;
  for (int letter = std::fgetc(answer); letter != EOF && letter != '\n'; letter = std::fgetc(answer)) {
    file += static_cast<char>(letter);
  }
  constexpr int missing = 127;
  const int status = pclose(answer);
  if (WEXITSTATUS(status) == missing) base::LogWarning("The player cannot choose a picture: install zenity or kdialog");
  return file.starts_with('/') ? file : "";
}

// Some phones never answer if the player has closed the dialog. An open dialog takes all touches, so that a later touch
// on the game shows that the dialog has gone.
bool Gallery::IsBusy() {
  constexpr double secondsToOpen = 3;
  return opened && Clock::ForegroundTime() < *opened + secondsToOpen;
}

void Gallery::Choose(std::function<void(const std::string& file)> chosen) {
  opened = Clock::ForegroundTime();
  const auto answer = [chosen = std::move(chosen)](const std::string& file) {
    base::MainThread::Post([chosen, file] {
      opened.reset();
      chosen(file);
    });
  };
  if (pretended) return answer(*pretended);
  std::thread([answer] { answer(AskPlayer()); }).detach();
}

void Gallery::Pretend(const std::string& file) { pretended = file; }

}  // namespace engine
