/*
 * Checks how several owners share one condition registry in the service locator. The first Acquire
 * registers it, later ones return the same object, and the release by the last owner removes it.
 * The locator is shared by the whole process, so each test has to leave it without a registry.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/offers/common/OfferConditionRegistry.h"

using namespace server;
using Services = sdk::MorvikTevlaServices;
using Ownership = OfferConditionRegistryOwnership;

namespace {
// Owners are told apart by address, so the values do not matter.
const int single = 1, endless = 2;  // two owners

TEST(OfferConditionRegistry, IsRegisteredWhileAnOwnerHoldsIt) {
  const auto registry = Ownership::Acquire(&endless);
  EXPECT_EQ(Ownership::Acquire(&single), registry);
  EXPECT_EQ(Ownership::Acquire(&single), registry);
  EXPECT_TRUE(Ownership::IsRegistered(registry));
  Ownership::Release(&single);
  Ownership::Release(&single);  // a repeated release has no effect
  EXPECT_TRUE(Ownership::IsRegistered(registry));
  Ownership::Release(&endless);
  EXPECT_FALSE(Services::IsRegistered<IOfferConditionRegistry>());
}

TEST(OfferConditionRegistry, IsReplacedIfOtherCodeHasRemovedIt) {
  const base::LogCapture log;
  const auto first = Ownership::Acquire(&endless);
  EXPECT_FALSE(log.Has("left the service locator"));
  // Removed without the owners' knowledge: the next Acquire has to notice this, log it and
  // register a new registry.
  Services::Remove<IOfferConditionRegistry>();
  const auto second = Ownership::Acquire(&single);
  EXPECT_NE(first, second);
  EXPECT_TRUE(log.Has("The offer condition registry left the service locator while offers modules held it"));
  Ownership::Release(&endless);  // an owner of the first registry only
  EXPECT_TRUE(Ownership::IsRegistered(second));

  Services::Remove<IOfferConditionRegistry>();
  const auto others = std::make_shared<OfferConditionRegistry>();
  Services::Add<IOfferConditionRegistry>(others);
  // The release must leave a registry alone that other code has added.
  Ownership::Release(&single);
  EXPECT_THROW(Ownership::Acquire(&single), base::ArgumentError);  // another registry is registered
  EXPECT_EQ(Services::TryGet<IOfferConditionRegistry>(), others);
  Services::Remove<IOfferConditionRegistry>();
}
}  // namespace
