// A game's server to play against: ./serve. It forgets everything when it ends.
#include <chrono>
#include <cstdio>
#include <thread>

#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/StandInConfigs.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInOffers.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/StandInQuests.h"
#include "tests/server/support/StandInStorage.h"

int main() {
  constexpr int port = 7350;
  const auto server = std::make_shared<StandInServer>();
  const StandInAccounts accounts(server);
  const StandInPresence presence(server);
  const StandInStorage storage(server);
  const StandInOffers offers(server);
  StandInConfigs configs(server);
  configs.Set("greeting", R"({"text":"Hello"})");
  StandInLiveOps liveOps(server);
  liveOps.Run("daily_rewards", "week");
  liveOps.Run("battle_pass", "season");
  liveOps.Run("lava_quest", "quest");
  liveOps.Run("streak_tournament", "tournament");
  StandInQuests quests(server);
  quests.winsWithEachSync = true;  // so that there is something to see
  liveOps.Run("single_offer", "welcome");
  liveOps.Run("endless_offer", "stairs");
  const StandInNetwork network(server, port);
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
