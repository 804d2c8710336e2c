#pragma once
#include <functional>
#include <utility>

#include "game/common/helpers/SingletonMB.h"

namespace game {

// A switch that is evaluated at each call.
class Feature {
 public:
  explicit Feature(std::function<bool()> isEnabled) : isEnabledFunc_(std::move(isEnabled)) {}
  bool IsEnabled() const { return isEnabledFunc_(); }  // throws if the lookup throws
  operator bool() const;                               // logs an exception of the lookup and returns false

 private:
  std::function<bool()> isEnabledFunc_;
};

// The features that menus, map, rewards and graphics check before they show something.
struct FeatureConfiguration {
  FeatureConfiguration();

  Feature LetterCollection;
  Feature BonusEnd;
  Feature SingularMissions;
  Feature WorldLeaderboard;
  Feature Notifications;
  Feature ImprovedGraphics;
  Feature ImprovedGraphicsv2;
  Feature SagaMapRework;
  Feature SkipSagaMap;
  Feature SkipSagaMapOnFirstLevels;
};

// Holds the features: `if (FeatureManager::Config().SkipSagaMap)`. Lives as long as the program. If no scene contains a
// manager, the default features apply.
class FeatureManager : public SingletonMB<FeatureManager> {
 public:
  FeatureConfiguration configuration;
  static const FeatureConfiguration& Config();

 protected:
  void OnCreated() override;
};

}  // namespace game
