#include "tools/FirstPlayers.h"

#include <fcntl.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <optional>
#include <sstream>
#include <stdexcept>

#include "app/DrivenGame.h"
#include "app/Finger.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "base/Random.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/tower/DynamicDifficulty.h"

using namespace game;

namespace {
constexpr int level = 101;
constexpr double frame = 1.0 / 30;                      // seconds
constexpr double longestRun = 120, longestChange = 10;  // seconds

// A finger, and the person who moves it.
struct Hand {
  app::Finger finger;
  std::optional<app::FingerPlayer> player;
};

// Runs the game without sound, which would take a quarter of the time.
void RunUntil(double atMost, Hand& hand, const std::function<bool()>& isDone) {
  constexpr int movesInFrame = 2;
  constexpr auto move = static_cast<float>(frame / movesInFrame);
  for (double time = 0; time < atMost && !isDone(); time += frame) {
    if (hand.player) hand.player->Look();
    for (int i = 0; i < movesInFrame && hand.player; ++i) hand.player->Move(hand.finger, move);
    Loop::RunFrame(frame);
    base::StepTasks(frame);
  }
}

// Builds the chosen level in the scene of the last one.
void BuildLevel(Hand& hand) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level - 1);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level - 1);
  const Ref<GameplaySceneLifecycle> scene = GameplaySceneLifecycle::Register(Scenes::Active());
  bool isReady = false;
  scene->Suspend();
  scene->Prepare([&] { isReady = true; }, nullptr);
  RunUntil(longestChange, hand, [&] { return isReady; });
  if (!isReady) throw std::runtime_error("the level was not built");
}

bool IsLost(int attempt) {
  constexpr float goodReaction = 0.25f, goodError = 10, slowReaction = 0.35f, slowError = 14;
  base::Random::Shared() = base::Random::OfDecoration() = base::Random(attempt + 1);
  Hand hand;
  BuildLevel(hand);
  const double wait = 0.2 + std::fmod(0.7 * attempt, 2.5);  // varies the positions of swinging parts
  RunUntil(wait, hand, [] { return false; });
  const bool isGood = attempt % 2 == 0;
  hand.player.emplace(isGood ? goodReaction : slowReaction, isGood ? goodError : slowError, attempt + 1);
  const auto phase = [] { return FSMManager::Instance()->CurrentPhase; };
  RunUntil(longestRun, hand, [&] { return phase() != GamePhase::MAIN_MENU && phase() != GamePhase::GAME; });
  hand.finger.Release();
  return phase() != GamePhase::BONUSEND && phase() != GamePhase::SUCCESS;
}

// Reads lines with the number of an attempt and the stretches of a level, and answers each with one letter.
void Play(int orders, int answers) {
  DynamicDifficulty::ForcedAssist = [] { return 0; };  // losses do not make the next level easier
  app::DrivenGame game(app::StartGame);
  app::GoToLevel(game, level);
  Graphics::HideWorld(true);  // nobody looks at it
  LevelScriptableObject wanted;
  LevelChoice::Specific = &wanted;
  FILE* const lines = fdopen(orders, "r");
  char* line = nullptr;
  std::size_t size = 0;
  while (getline(&line, &size, lines) > 0) {
    std::istringstream words(line);
    int attempt = 0;
    words >> attempt;
    std::getline(words >> std::ws, wanted.stretches);
    const char answer = IsLost(attempt) ? 'l' : 'w';
    if (write(answers, &answer, 1) != 1) return;
  }
}

// Runs in the new process.
[[noreturn]] void Live(int orders, int answers) {
  // The end of the orders stops the player, even if the tool was stopped. So the player can clean up.
  signal(SIGINT, SIG_IGN);
  const int nowhere = open("/dev/null", O_WRONLY);
  const int errors = dup(STDERR_FILENO);
  dup2(nowhere, STDOUT_FILENO);
  dup2(nowhere, STDERR_FILENO);             // the log of the game
  char folder[] = "/dev/shm/tower-XXXXXX";  // in memory, since the game often waits until a file is on the disk
  int result = 1;
  if (mkdtemp(folder)) {
    engine::Files::SetPlayerFolder(folder);
    try {
      Play(orders, answers);
      result = 0;
    } catch (const std::exception& error) {
      dprintf(errors, "A simulated player stopped: %s\n", error.what());
    }
    std::filesystem::remove_all(folder);
  }
  _exit(result);
}
}  // namespace

FirstPlayers::FirstPlayers(int count) {
  signal(SIGPIPE, SIG_IGN);  // so that `write` tells when the other process has stopped
  for (int i = 0; i < count; ++i) {
    int orders[2], answers[2];
    if (pipe2(orders, O_CLOEXEC) != 0 || pipe2(answers, O_CLOEXEC) != 0)
      throw std::runtime_error("cannot create a pipe");
    std::fflush(nullptr);
    const pid_t process = fork();
    if (process < 0) throw std::runtime_error("cannot start a process for a player");
    if (process == 0) {
      for (const Player& other : players_)
        close(other.orders);  // otherwise the others would wait for this process, too
      close(orders[1]);
      Live(orders[0], answers[1]);
    }
    close(orders[0]);
    close(answers[1]);
    players_.push_back({process, orders[1], answers[0]});
  }
}

FirstPlayers::~FirstPlayers() {
  for (const Player& player : players_) {
    close(player.orders);  // the player stops
    close(player.answers);
    waitpid(player.process, nullptr, 0);
  }
}

int FirstPlayers::CountLost(const std::string& stretches, int first, int end) {
  const auto playerOf = [this](int attempt) { return players_[static_cast<std::size_t>(attempt) % players_.size()]; };
  for (int attempt = first; attempt < end; ++attempt) {
    const std::string order = std::to_string(attempt) + " " + stretches + "\n";
    if (write(playerOf(attempt).orders, order.data(), order.size()) != static_cast<ssize_t>(order.size()))
      throw std::runtime_error("a simulated player has stopped");
  }
  int lost = 0;
  for (int attempt = first; attempt < end; ++attempt) {
    char answer = 0;
    if (read(playerOf(attempt).answers, &answer, 1) != 1) throw std::runtime_error("a simulated player has stopped");
    lost += answer == 'l' ? 1 : 0;
  }
  return lost;
}
