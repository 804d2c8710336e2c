#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/offers/common/OfferConditionRegistry.h"

using namespace server;
using Services = sdk::MorvikTevlaServices;
using Ownership = OfferConditionRegistryOwnership;

namespace {
const int single = 1, endless = 2;  // who hold it

TEST(OfferConditionRegistry, IsThereFromTheFirstToTheLastWhoHoldsIt) {
  const auto registry = Ownership::Acquire(&endless);
  EXPECT_EQ(Ownership::Acquire(&single), registry);
  EXPECT_EQ(Ownership::Acquire(&single), registry);
  EXPECT_TRUE(Ownership::IsRegistered(registry));
  Ownership::Release(&single);
  Ownership::Release(&single);  // holds it no more
  EXPECT_TRUE(Ownership::IsRegistered(registry));
  Ownership::Release(&endless);
  EXPECT_FALSE(Services::IsRegistered<IOfferConditionRegistry>());
}

TEST(OfferConditionRegistry, IsAnotherOneWhenSomebodyHasTakenItAway) {
  const base::LogCapture log;
  const auto first = Ownership::Acquire(&endless);
  EXPECT_FALSE(log.Has("left the service locator"));
  Services::Remove<IOfferConditionRegistry>();
  const auto second = Ownership::Acquire(&single);
  EXPECT_NE(first, second);
  EXPECT_TRUE(log.Has("The offer condition registry left the service locator while offers modules held it"));
  Ownership::Release(&endless);  // it held the first
  EXPECT_TRUE(Ownership::IsRegistered(second));

  Services::Remove<IOfferConditionRegistry>();
  const auto others = std::make_shared<OfferConditionRegistry>();
  Services::Add<IOfferConditionRegistry>(others);
  Ownership::Release(&single);
  EXPECT_THROW(Ownership::Acquire(&single), base::ArgumentError);  // the place is taken
  EXPECT_EQ(Services::TryGet<IOfferConditionRegistry>(), others);
  Services::Remove<IOfferConditionRegistry>();
}
}  // namespace
