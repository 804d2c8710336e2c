#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/parts/widgets/ResourceCounter.h"
#include "game/save/CurrencyManager.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ACoinCounterAnimatesToTheBalance) {
  CurrencyManager::SetCurrency(950);
  Label& label = AddObject("Canvas").Add<Canvas>().Area().AddChild<Label>("Coins", Layout::Fill());
  label.Object().SetActive(false);
  ResourceCoin& counter = label.Object().Add<ResourceCoin>();
  counter.text = label;
  label.Object().SetActive(true);
  EXPECT_EQ(label.Text(), "950");

  CurrencyManager::SetCurrency(150);
  Run(0.2);
  EXPECT_GT(std::stoi(label.Text()), 150);
  EXPECT_LT(std::stoi(label.Text()), 950);
  CurrencyManager::SetCurrency(100);
  Run(0.01);
  EXPECT_LE(std::stoi(label.Text()), 150)
      << "the counter must continue from the latest balance, not from the visible number";
  Run(0.6);
  EXPECT_EQ(label.Text(), "100");

  counter.SetEnabled(false);
  CurrencyManager::SetCurrency(1500);
  Run(0.1);
  EXPECT_EQ(label.Text(), "100");
  counter.SetEnabled(true);
  EXPECT_EQ(label.Text(), "1.5k");
}

}  // namespace
}  // namespace game
