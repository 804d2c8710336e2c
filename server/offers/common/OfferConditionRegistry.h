#pragma once
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "server/offers/common/OfferConditions.h"

namespace server {

// Tells the values that offers may depend on, such as the player's level. Returns empty for unknown fields.
class IOfferConditionProvider {
 public:
  virtual ~IOfferConditionProvider() = default;
  virtual std::optional<double> TryGetValue(const std::string& field) const = 0;
};

// Decides whether an offer is meant for the player.
class IOfferConditionResolver {
 public:
  virtual ~IOfferConditionResolver() = default;
  virtual bool IsMet(const OfferConditionGroup& group) = 0;
};

// The game registers its condition providers here. Available in the service registry while any kind of offers runs.
class IOfferConditionRegistry {
 public:
  virtual ~IOfferConditionRegistry() = default;
  virtual void Register(std::shared_ptr<IOfferConditionProvider> provider) = 0;
};

// A rule for a field that no provider knows counts as met, and is logged once. Thread-safe.
class OfferConditionRegistry : public IOfferConditionRegistry, public IOfferConditionResolver {
 public:
  void Register(std::shared_ptr<IOfferConditionProvider> provider) override;
  bool IsMet(const OfferConditionGroup& group) override;

 private:
  bool IsMet(const OfferConditionRule& rule);
  std::optional<double> Resolve(const std::string& field);

  std::mutex mutex_;
  std::vector<std::shared_ptr<IOfferConditionProvider>> providers_;
  std::set<std::string> reported_;  // unknown fields that were logged
};

// Shares one registry between the modules of all kinds of offers. It exists while at least one of them holds it.
// `owner` is any address that belongs to the module.
class OfferConditionRegistryOwnership {
 public:
  static std::shared_ptr<OfferConditionRegistry> Acquire(const void* owner);
  static void Release(const void* owner);
  static bool IsRegistered(const std::shared_ptr<OfferConditionRegistry>& registry);
};

}  // namespace server
