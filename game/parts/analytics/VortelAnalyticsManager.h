#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

// The values of "event_category" in these events.
enum class ETrackingEventCategory { SCREENVIEW = 0, GAMEPLAY = 1, METAUSAGE = 2, UIINTERACTION = 3 };
const base::EnumNames& NamesOf(ETrackingEventCategory);

// Sends the game's own analytics events. Lives as long as the program.
//
//   VortelAnalyticsManager::Track("SkinEquipped", {{"SkinID", skin.m_ID}, {"SkinName", skin.m_SkinName}});
class VortelAnalyticsManager : public SingletonMB<VortelAnalyticsManager> {
 public:
  // Receivers of the events; at first the SDK's own.
  std::vector<sdk::MorvikTevla::AnalyticsProvider> providers;
  int levelsStarted = 0;  // since the start of the program

  // Sends an event with its values as texts: "12", "True", or "" for null. Does nothing without a manager. Never
  // throws.
  static void Track(const std::string& name, const sdk::Properties& values = {});

  // ---- for callers outside this game ----

  void AddNewEvent(const std::string& key, const sdk::Value& value);  // throws if the key was already added
  void SendCustomEvent(const std::string& name);                      // with the values added since the last call
  void ClearAnalyticsDictionary() { analyticsDict_.Clear(); }

 protected:
  void OnCreated() override;

 private:
  sdk::Properties analyticsDict_;
};

}  // namespace game
