#pragma once
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "server/offers/common/OfferConditions.h"

namespace server {

// Tells what offers may ask of the player, such as his level; none for fields that it does not know.
class IOfferConditionProvider {
 public:
  virtual ~IOfferConditionProvider() = default;
  virtual std::optional<double> TryGetValue(const std::string& field) const = 0;
};

// Says whether the player is one of those for whom an offer is meant.
class IOfferConditionResolver {
 public:
  virtual ~IOfferConditionResolver() = default;
  virtual bool IsMet(const OfferConditionGroup& group) = 0;
};

// For the game, which registers what it knows of the player. Found in the service registry while there are offers of
// any kind.
class IOfferConditionRegistry {
 public:
  virtual ~IOfferConditionRegistry() = default;
  virtual void Register(std::shared_ptr<IOfferConditionProvider> provider) = 0;
};

// A field that nobody knows cannot be judged: its rule counts as met, and the log says so once. From any thread.
class OfferConditionRegistry : public IOfferConditionRegistry, public IOfferConditionResolver {
 public:
  void Register(std::shared_ptr<IOfferConditionProvider> provider) override;
  bool IsMet(const OfferConditionGroup& group) override;

 private:
  bool IsMet(const OfferConditionRule& rule);
  std::optional<double> Resolve(const std::string& field);

  std::mutex mutex_;
  std::vector<std::shared_ptr<IOfferConditionProvider>> providers_;
  std::set<std::string> reported_;  // fields that nobody knows
};

// The one registry, which all modules of offers hold together: it is there from the first to the last of them. The
// owner is any address of the module's own.
class OfferConditionRegistryOwnership {
 public:
  static std::shared_ptr<OfferConditionRegistry> Acquire(const void* owner);
  static void Release(const void* owner);
  static bool IsRegistered(const std::shared_ptr<OfferConditionRegistry>& registry);
};

}  // namespace server
