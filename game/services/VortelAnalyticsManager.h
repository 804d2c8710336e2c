#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// Collects the values of an event one by one, then sends it. Lives as long as the program.
class VortelAnalyticsManager : public SingletonMB<VortelAnalyticsManager> {
 public:
  // Receivers of the events; at first the SDK's own.
  std::vector<sdk::MorvikTevla::AnalyticsProvider> providers;
  int levelsStarted = 0;  // since the start of the program

  // Adds a value as text: "12", "True", or "" for null. Throws if the key was already added.
  void AddNewEvent(const std::string& key, const sdk::Value& value);
  void SendCustomEvent(const std::string& name);  // with the values added since the last event
  void ClearAnalyticsDictionary() { analyticsDict_.Clear(); }

 protected:
  void OnCreated() override;

 private:
  sdk::Properties analyticsDict_;
};

}  // namespace game
