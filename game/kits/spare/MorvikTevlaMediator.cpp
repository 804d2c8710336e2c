/*
 * Keeps the mediator's object when scenes change, and sends a custom event along two routes with
 * the same name and properties: through MorvikTevla to two chosen providers, and through the game
 * analytics wrapper.
 */
#include "game/kits/spare/MorvikTevlaMediator.h"

#include "engine/scene/GameObject.h"
#include "sdk/analytics/GameAnalyticsWrapper.h"

namespace game {

void MorvikTevlaMediator::OnCreated() { Object().KeepBetweenScenes(); }

void MorvikEventTrackWrapper::TrackCustomEvent(const std::string& name, const sdk::Properties& properties) {
  using Provider = sdk::MorvikTevla::AnalyticsProvider;
  sdk::MorvikTevla::TrackCustomEventWithContext(name, properties, "",
                                                {Provider::FirebaseAnalytics, Provider::MorvikAnalytics});
  sdk::GameAnalyticsWrapper::TrackDesignEvent(name, properties);
}

}  // namespace game
