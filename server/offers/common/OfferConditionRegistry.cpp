/*
 * Evaluates offer conditions against values that registered providers supply, and shares one
 * registry between several owners. A group is decided by its rules, and a rule asks the providers
 * in the order of their registration until one has a value. Acquire creates and publishes the
 * registry if none is registered, and Release withdraws it after the last owner.
 */
#include "server/offers/common/OfferConditionRegistry.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/offers/common/OffersLogger.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

void OfferConditionRegistry::Register(std::shared_ptr<IOfferConditionProvider> provider) {
  const std::lock_guard lock(mutex_);
  providers_.push_back(base::Given(std::move(provider), "provider"));
}

std::optional<double> OfferConditionRegistry::Resolve(const std::string& field) {
  std::vector<std::shared_ptr<IOfferConditionProvider>> providers;
  {
    const std::lock_guard lock(mutex_);
    // The providers are called from a copy, without the lock, so that one of them may call
    // Register without blocking itself.
    providers = providers_;
  }
  for (const auto& provider : providers) {
    try {
      if (const auto value = provider->TryGetValue(field)) return value;
    } catch (...) {
      OffersLog().Exception(std::current_exception(), "An offer condition provider threw; asking the next one.");
    }
  }
  const bool isNews = [&] {
    const std::lock_guard lock(mutex_);
    // The insertion tells whether the field is new, so if several threads miss the same field,
    // only one of them logs it.
    return reported_.insert(field).second;
  }();
  if (isNews) {
    OffersLog().Warn("No provider is registered for the condition field '{}'; the condition counts as met.", field);
  }
  return {};
}

bool OfferConditionRegistry::IsMet(const OfferConditionRule& rule) {
  using enum OfferConditionOperator;
  const auto value = Resolve(rule.Field);
  if (!value) return true;
  switch (rule.Operator) {
    case GreaterThanOrEqual:
      return *value >= rule.Value;
    case LessThanOrEqual:
      return *value <= rule.Value;
    case GreaterThan:
      return *value > rule.Value;
    case LessThan:
      return *value < rule.Value;
    case Equal:
      return *value == rule.Value;
    case Unspecified:
      break;
  }
  return true;
}

bool OfferConditionRegistry::IsMet(const OfferConditionGroup& group) {
  const auto isMet = [this](const OfferConditionRule& rule) { return IsMet(rule); };
  if (group.Rules.empty()) return true;
  // A join other than Or works as And, which makes no difference for a single rule. The evaluation
  // stops once the result is certain, so later fields may not be asked for.
  return group.Join == OfferConditionJoin::Or ? std::ranges::any_of(group.Rules, isMet)
                                              : std::ranges::all_of(group.Rules, isMet);
}

// ---- ownership ----

namespace {
std::recursive_mutex gate;  // recursive, since code that is called while it is locked may start or end a module
std::set<const void*> owners;
std::shared_ptr<OfferConditionRegistry> current;
}  // namespace

bool OfferConditionRegistryOwnership::IsRegistered(const std::shared_ptr<OfferConditionRegistry>& registry) {
  return registry && Services::TryGet<IOfferConditionRegistry>() == registry;
}

std::shared_ptr<OfferConditionRegistry> OfferConditionRegistryOwnership::Acquire(const void* owner) {
  const std::lock_guard lock(gate);
  // The registry may have been removed or replaced in the service locator. The earlier owners are
  // then forgotten, so their Release does not affect the new registry unless they acquire it
  // again.
  if (!IsRegistered(current)) {
    const bool wasInUse = !std::exchange(owners, {}).empty();
    current = std::make_shared<OfferConditionRegistry>();
    Services::Add<IOfferConditionRegistry>(current);
    if (wasInUse) {
      OffersLog().Info(
          "The offer condition registry left the service locator while offers modules held it; registering a new one, "
          "so condition providers must be registered again.");
    }
  }
  owners.insert(owner);
  return current;
}

void OfferConditionRegistryOwnership::Release(const void* owner) {
  const std::lock_guard lock(gate);
  // A repeated Release ends here. Owners form a set, so an owner that has acquired twice releases
  // once.
  if (owners.erase(owner) == 0 || !owners.empty()) return;
  const auto last = std::exchange(current, nullptr);
  // If another registry has taken the place in the meantime, it must stay.
  if (IsRegistered(last)) Services::Remove<IOfferConditionRegistry>();
}

}  // namespace server
