/*
 * Checks that coin and gem balances stay between 0 and the largest int, and that a real change is
 * logged with the file and line that asked for it.
 */
#include "SaveTest.h"
#include "game/save/CurrencyManager.h"

namespace game {
namespace {

TEST_F(SaveTest, BalancesStayInTheirRange) {
  std::vector<int> coins, gems;
  const Subscription first = CurrencyManager::CurrencyChanged.Add([&](int balance) { coins.push_back(balance); });
  const Subscription second = CurrencyManager::GemChanged.Add([&](int balance) { gems.push_back(balance); });
  // The wallet starts with 100 coins, so adding 200 gives 300. Adding 0 still raises the event,
  // -500 and -5 both stop at 0, and the last sum stops at the largest int.
  CurrencyManager::AddCurrency(200);
  CurrencyManager::AddCurrency(0);
  CurrencyManager::AddCurrency(-500);
  CurrencyManager::SetCurrency(-5);
  CurrencyManager::SetCurrency(2'000'000'000);
  CurrencyManager::AddCurrency(2'000'000'000);
  CurrencyManager::AddGem(3);
  CurrencyManager::CurrencyChanged.Remove(first);
  CurrencyManager::GemChanged.Remove(second);
  EXPECT_THAT(coins, testing::ElementsAre(300, 300, 0, 0, 2'000'000'000, 2'147'483'647));
  EXPECT_THAT(gems, testing::ElementsAre(3));
  EXPECT_EQ(Preferences::GetInt("currency"), 2'147'483'647);
}

TEST_F(SaveTest, TheLogTellsWhichCodeChangedABalance) {
  CurrencyManager::SetCurrency(10);
  const LogCapture log;
  CurrencyManager::AddCurrency(-3);
  // A change of 0 logs nothing, though it raises the event.
  CurrencyManager::AddCurrency(0);
  CurrencyManager::AddGem(5);
  EXPECT_THAT(log.text, testing::MatchesRegex("Info: Coins: 10 to 7, by CurrencyTest.cpp:[0-9]+\n"
                                              "Info: Gems: 0 to 5, by CurrencyTest.cpp:[0-9]+\n"));
}

}  // namespace
}  // namespace game
