// A server to play against. It keeps no data when it ends.
//
//   ./serve                          serves until it is stopped
//   standin GAME --drive SCRIPT      serves one driven run, on its own port; all devices belong to one player with a
//                                    linked account
//   standin --guests GAME --drive SCRIPT   the same, but every device begins as a guest
//   standin --busy GAME --drive SCRIPT     with guests, and merging two accounts takes 2 s
//   standin --faulty GAME --drive SCRIPT   with guests, and every fifth call fails in some way, or is answered with odd
//                                          values; FAULTS=12 in the environment chooses others
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/StandInConfigs.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInOffers.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/StandInQuests.h"
#include "tests/server/support/StandInStorage.h"

static int Run(char** command, const std::string& url) {
  setenv("TOWER_SERVER", url.c_str(), 1);
  pid_t game = 0;
  if (posix_spawn(&game, command[0], nullptr, nullptr, command, environ) != 0) return 1;
  int status = 0;
  waitpid(game, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}

int main(int argumentCount, char** arguments) {
  const bool servesOneRun = argumentCount > 1;
  const std::string option = servesOneRun && arguments[1][0] == '-' ? arguments[1] : "";
  const auto server = std::make_shared<StandInServer>();
  StandInAccounts accounts(server);
  const StandInPresence presence(server);
  const StandInStorage storage(server);
  const StandInOffers offers(server);
  StandInConfigs configs(server);
  configs.Set("jackpot", "2000");
  StandInLiveOps liveOps(server);
  liveOps.Run("daily_rewards", "week");
  liveOps.Run("battle_pass", "season");
  liveOps.Run("lava_quest", "quest");
  liveOps.Run("streak_tournament", "tournament");
  StandInQuests quests(server);
  // Gives players something to see.
  quests.synced = [&] { configs.Set("jackpot", std::to_string(1000 * ++quests.won)); };
  liveOps.Run("single_offer", "welcome");
  liveOps.Run("endless_offer", "stairs");
  if (servesOneRun && option.empty()) accounts.BelongToOnePlayer("player", "his Google account");
  const StandInNetwork network(server, servesOneRun ? 0 : 7350);
  const char* const seed = std::getenv("FAULTS");
  if (option == "--faulty") server->FailAtRandom(20, seed ? static_cast<unsigned>(std::atoi(seed)) : 7);
  server->sendsOddFields = option == "--faulty";
  if (option == "--busy") server->Next("nakama.api.AccountService/MergeAccount", Fault::Slow(2), 100);
  // Otherwise this server is silent only when the computer is too busy to run it, and the game has to wait.
  if (option.empty() || option == "--guests") setenv("TOWER_SERVER_PATIENCE", "5", 0);
  char** const command = arguments + (option.empty() ? 1 : 2);
  if (servesOneRun) std::_Exit(Run(command, network.Url()));  // does not wait for open connections
  std::printf("Serving at %s. Play with ./play --server stand-in\n", network.Url().c_str());
  for (std::size_t told = 0;;) {
    const auto asked = server->WasAsked();
    for (; told < asked.size(); ++told) {
      std::printf("%s %s %s\n", asked[told].userId.c_str(), asked[told].method.c_str(), asked[told].request.c_str());
    }
    std::fflush(stdout);
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
  }
}
