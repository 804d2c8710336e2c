/*
 * Keeps the mediator's object across scene changes, and passes each tracked event on to the listed
 * providers and to GameAnalytics.
 */
#include "spare/common/MorvikTevlaMediator.h"

#include "engine/scene/GameObject.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"

namespace game {

void MorvikTevlaMediator::OnCreated() { Object().KeepBetweenScenes(); }

using Provider = sdk::MorvikTevla::AnalyticsProvider;
const std::vector<Provider> MorvikEventTrackWrapper::AnalyticsProviders = {Provider::FirebaseAnalytics,
                                                                           Provider::MorvikAnalytics};

void MorvikEventTrackWrapper::TrackCustomEvent(const std::string& name, const sdk::Properties& properties) {
  sdk::MorvikTevla::TrackCustomEventWithContext(name, properties, "", AnalyticsProviders);
  // GameAnalytics is not among the AnalyticsProviders, so it needs its own call with the same
  // data.
  sdk::GameAnalyticsWrapper::TrackDesignEvent(name, properties);
}

}  // namespace game
