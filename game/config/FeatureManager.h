#pragma once
#include <functional>
#include <utility>

#include "game/kits/SingletonMB.h"

namespace game {

// A switch that is evaluated at each call.
class Feature {
 public:
  explicit Feature(std::function<bool()> isEnabled) : isEnabledFunc_(std::move(isEnabled)) {}
  bool IsEnabled() const { return isEnabledFunc_(); }  // exceptions of the lookup reach the caller
  operator bool() const;                               // false if the lookup throws, which is logged

 private:
  std::function<bool()> isEnabledFunc_;
};

// The features that menus, map, rewards and graphics ask for before they show something.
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

// if (FeatureManager::Config().SkipSagaMap) ...
//
// Lives as long as the program. Without one, the default features apply.
class FeatureManager : public SingletonMB<FeatureManager> {
 public:
  FeatureConfiguration configuration;
  static const FeatureConfiguration& Config();

 protected:
  void OnCreated() override;
};

}  // namespace game
