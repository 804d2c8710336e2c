#include "game/parts/analytics/VortelAnalyticsManager.h"

#include <stdexcept>
#include <utility>

#include "engine/scene/GameObject.h"
#include "game/common/helpers/KeepFirst.h"

namespace game {
ENUM_NAMES(ETrackingEventCategory, SCREENVIEW, GAMEPLAY, METAUSAGE, UIINTERACTION)

void VortelAnalyticsManager::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  providers.push_back(sdk::MorvikTevla::AnalyticsProvider::MorvikAnalytics);
}

static std::string ToText(const sdk::Value& value) {
  if (value.IsNone()) return "";
  if (value == sdk::Value(true)) return "True";
  if (value == sdk::Value(false)) return "False";
  std::string text = value.ToText();
  const bool isNumber = value != sdk::Value(text);
  if (isNumber && text.ends_with(".0")) text.resize(text.size() - 2);
  return text;
}

void VortelAnalyticsManager::Track(const std::string& name, const sdk::Properties& values) {
  const Ref<VortelAnalyticsManager> analytics = Instance();
  if (!analytics) return;
  sdk::Properties texts;
  for (const auto& [key, value] : values) texts[key] = ToText(value);
  sdk::MorvikTevla::TrackCustomEventWithContext(name, texts, "", analytics->providers);
}

void VortelAnalyticsManager::AddNewEvent(const std::string& key, const sdk::Value& value) {
  if (analyticsDict_.Has(key)) throw std::invalid_argument("the event has a '" + key + "' already");
  analyticsDict_[key] = ToText(value);
}

void VortelAnalyticsManager::SendCustomEvent(const std::string& name) {
  const sdk::Properties properties = std::exchange(analyticsDict_, {});
  sdk::MorvikTevla::TrackCustomEventWithContext(name, properties, "", providers);
}

}  // namespace game
