#pragma once
#include "server/core/TrackerRegistryBase.h"
#include "server/offers/single/SingleOfferServerConfig.h"

namespace server {

// For the analytics: the player has seen an offer, and his time with it has begun.
struct SingleOfferRunStartedEvent {
  std::string OfferId, FeatureInstanceId;
  OfferTimerMode TimerMode = OfferTimerMode::Unspecified;
  std::optional<base::Date> ExpiresAt;
};

class ISingleOffersEventTracker {
 public:
  virtual ~ISingleOffersEventTracker() = default;
  virtual void OnSingleOfferRunStarted(const SingleOfferRunStartedEvent& event) = 0;
};

// For whoever wants to hear of it, too. Found in the service registry while the module runs.
class ISingleOffersTrackerRegistry {
 public:
  virtual ~ISingleOffersTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<ISingleOffersEventTracker> tracker) = 0;
};

class SingleOffersTrackerRegistry : public TrackerRegistryBase<ISingleOffersEventTracker>,
                                    public ISingleOffersTrackerRegistry {
 public:
  void Register(std::shared_ptr<ISingleOffersEventTracker> tracker) override {
    TrackerRegistryBase::Register(std::move(tracker));
  }
  void NotifyRunStarted(const SingleOfferRunStartedEvent& event) const;

 private:
  void LogWarning(const std::string& message) const override;
};

// Sends it to the analytics.
class SingleOffersKelEventTracker : public ISingleOffersEventTracker {
 public:
  void OnSingleOfferRunStarted(const SingleOfferRunStartedEvent& event) override;
};

}  // namespace server
