#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <mutex>
#include <new>
#include <string>
#include <vector>

#include "base/Errors.h"
#include "server/core/SimpleName.h"

namespace server {

// Registers trackers for the events of a feature. Each feature derives its own interface, by which the registry is
// found in the service registry while the feature's module runs.
template <class Tracker>
class ITrackerRegistry {
 public:
  virtual ~ITrackerRegistry() = default;
  virtual void Register(std::shared_ptr<Tracker> tracker) = 0;
};

// Passes a feature's events to all trackers. If a tracker fails, the others still get the event. Thread-safe.
template <class Tracker, class Contract>
class TrackerRegistryBase : public Contract {
 public:
  void Register(std::shared_ptr<Tracker> tracker) override {
    if (!tracker) throw base::ArgumentNullError("tracker");
    {
      const std::lock_guard lock(mutex_);
      if (std::ranges::find(trackers_, tracker) == trackers_.end()) {
        trackers_.push_back(std::move(tracker));
        return;
      }
    }
    LogWarning(base::Format("{}: tracker '{}' already registered; ignoring duplicate.", SimpleName(typeid(*this)),
                            NameOf(*tracker)));
  }

 protected:
  virtual void LogWarning(const std::string& message) const = 0;
  // Returns false for exceptions that must reach the caller of Dispatch.
  virtual bool ShouldCatch(const std::exception_ptr& error) const { return !base::As<std::bad_alloc>(error); }

  void Dispatch(const std::function<void(Tracker&)>& action, const std::string& methodName) const {
    std::vector<std::shared_ptr<Tracker>> trackers;
    {
      const std::lock_guard lock(mutex_);
      trackers = trackers_;
    }
    for (const auto& tracker : trackers) {
      try {
        action(*tracker);
      } catch (...) {
        const std::exception_ptr error = std::current_exception();
        if (!Catches(error)) throw;
        LogWarning(base::Format("{} failed on {}: {}", NameOf(*tracker), methodName, base::Describe(error)));
      }
    }
  }

 private:
  bool Catches(const std::exception_ptr& error) const {
    try {
      return ShouldCatch(error);
    } catch (...) {
      return false;  // the caller of Dispatch gets the tracker's exception
    }
  }
  static std::string NameOf(const Tracker& tracker) { return base::TypeName(typeid(tracker)); }
  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<Tracker>> trackers_;
};

}  // namespace server
