#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// Builds events of the game value by value and sends them. Lives as long as the program.
class VortelAnalyticsManager : public SingletonMB<VortelAnalyticsManager> {
 public:
  std::vector<sdk::MorvikTevla::AnalyticsProvider> providers;  // that hear of them: the maker's own, if nobody adds one
  int levelsStarted = 0;                                       // since the start of the program

  // Adds a value as text: "12", "True", and nothing for none. Throws when the key waits already.
  void AddNewEvent(const std::string& key, const sdk::Value& value);
  void SendCustomEvent(const std::string& name);  // with what was added since the last one
  void ClearAnalyticsDictionary() { analyticsDict_.Clear(); }

 protected:
  void OnCreated() override;

 private:
  sdk::Properties analyticsDict_;
};

}  // namespace game
