// The whole game, killed again and again at random moments.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>

#include "app/DrivenGame.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Random.h"
#include "base/Routine.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Component.h"
#include "game/run/flow/FSMManager.h"
#include "game/save/CurrencyManager.h"

namespace {

struct Owned {
  int coins = 0, level = 0;
  bool operator==(const Owned&) const = default;
  static Owned Now() { return {game::CurrencyManager::GetCurrency(), engine::Preferences::GetInt("currentMaxLevel")}; }
};

// Data that the game shares with the test. The changes of a frame reach the disk between its two notes.
struct Notes {
  Owned atStart, endingFrame, finishedFrame;
  std::atomic<bool> isPlaying = false, isAtLevelEnd = false;
  std::atomic<int> frames = 0;
};

base::Routine NoteEnds(Notes& notes) {
  for (;;) {
    co_await base::EndOfFrame();
    notes.endingFrame = Owned::Now();
    base::MainThread::Post([&notes] { notes.finishedFrame = notes.endingFrame; });
  }
}

[[noreturn]] void PlayUntilKilled(const std::string& folder, Notes& notes, int seed) {
  const base::LogCapture quiet;
  engine::Files::SetPlayerFolder(folder);
  app::DrivenGame game(app::StartGame);
  game.seed = seed;
  while (!game::FSMManager::Instance()) game.RunFrame();  // until a level is loaded
  notes.atStart = notes.endingFrame = notes.finishedFrame = Owned::Now();
  engine::AppEvents::Frame.Add([&notes] {
    ++notes.frames;
    const auto phases = game::FSMManager::Instance();
    using enum game::GamePhase;
    notes.isAtLevelEnd = phases && (phases->CurrentPhase == BONUSEND || phases->CurrentPhase == SUCCESS);
  });
  base::Routines::Start(NoteEnds(notes), nullptr);
  notes.isPlaying = true;
  game.player.emplace(0.1f, 2.0f, seed);
  for (int turn = 0;; ++turn) {
    const bool wantsToRevive = turn % 4 != 0;  // the video for a revive may be missing
    if (!(wantsToRevive && app::TapOneOf(game, {"Revive"})) && !app::TapWhatLeadsOn(game)) game.Tap({0.5f, 0.3f});
    game.RunFrames(0.5);
  }
}

// Four players in parallel, each killed fifty times.
class KilledGame : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Player, KilledGame, testing::Range(0, 4));

TEST_P(KilledGame, KeepsCoinsAndLevels) {
  const std::string folder = testing::TempDir() + "killed" + std::to_string(GetParam());
  std::filesystem::remove_all(folder);
  auto& notes =
      *static_cast<Notes*>(mmap(nullptr, sizeof(Notes), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  base::Random random(7 + GetParam());
  Owned last{100, 0}, ending = last;
  int atLevelEnds = 0;
  for (int kill = 0; kill < 50; ++kill) {
    new (&notes) Notes;
    const pid_t child = fork();
    if (child == 0) PlayUntilKilled(folder, notes, 50 * GetParam() + kill);
    const auto wait = [](const auto& until) {  // at most ten seconds
      for (int waited = 0; waited < 20'000 && !until(); ++waited) usleep(500);
    };
    const bool wantsLevelEnd = kill % 2 == 1;
    wait([&] { return wantsLevelEnd ? notes.isAtLevelEnd.load() : notes.isPlaying.load(); });
    ASSERT_TRUE(notes.isPlaying) << "the game did not start within ten seconds, kill " << kill;
    const int lastFrame = notes.frames + random.Below(wantsLevelEnd ? 120 : 200);
    wait([&] { return notes.frames >= lastFrame; });
    atLevelEnds += notes.isAtLevelEnd;
    ::kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    ASSERT_TRUE(notes.atStart == last || notes.atStart == ending)
        << "kill " << kill << ": " << notes.atStart.coins << " coins, level " << notes.atStart.level << " instead of "
        << last.coins << ", " << last.level;
    last = notes.finishedFrame;
    ending = notes.endingFrame;
  }
  EXPECT_GT(atLevelEnds, 12);
  EXPECT_GT(last.level, 1);
  EXPECT_GT(last.coins, 100);
}

}  // namespace
