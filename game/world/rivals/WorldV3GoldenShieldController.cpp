#include "game/world/rivals/WorldV3GoldenShieldController.h"

#include <algorithm>

#include "game/common/config/Config.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/analytics/Analytics.h"
#include "game/world/ServiceLocator.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "game/world/state/WorldV3PersistenceController.h"

namespace game {

static void Tell(bool isActive) {
  if (const auto world = Expected<WorldV3SimulationController>()) world->SetGoldenShieldActive(isActive);
}

void WorldV3GoldenShieldController::OnCreated() {
  const WorldV3PersistenceController stored;
  isGoldenShieldActive_ = Config<GoldenShieldConfig>().IsEnabled && stored.IsGoldenShieldActive();
  activatedTime_ = stored.GoldenShieldActivatedTime();
  if (const auto world = Expected<WorldV3SimulationController>()) {
    world->SubscribeOnCreated(0, [self = Ref<WorldV3GoldenShieldController>(*this)] {
      if (self) Tell(self->isGoldenShieldActive_);
    });
  }
}
void WorldV3GoldenShieldController::OnFrame() {
  if (!isGoldenShieldActive_ || !Date::IsKnown()) return;
  const Date now = ServiceLocator::TimeProvider().UtcNow();  // a corrected clock must not extend the shield
  if (activatedTime_ > now) WorldV3PersistenceController().SetGoldenShieldActivatedTime(activatedTime_ = now);
  if (MissingTime() <= 0) SetActivated(false);
}

bool WorldV3GoldenShieldController::IsOffered() {
  const GoldenShieldConfig& config = Config<GoldenShieldConfig>();
  return config.IsEnabled && ServiceLocator::GetGameCount() >= config.FirstTimeAppearance;
}
int WorldV3GoldenShieldController::goldenShieldDurationSeconds() {
  return Config<GoldenShieldConfig>().DurationInSeconds;
}
double WorldV3GoldenShieldController::MissingTime() const {
  const double passed = std::max(ServiceLocator::TimeProvider().UtcNow().SecondsSince(activatedTime_), 0.0);
  return goldenShieldDurationSeconds() - passed;
}

void WorldV3GoldenShieldController::SetActivated(bool isActivated) {
  isGoldenShieldActive_ = isActivated;
  WorldV3PersistenceController stored;
  if (isActivated) stored.SetGoldenShieldActivatedTime(activatedTime_ = ServiceLocator::TimeProvider().UtcNow());
  stored.SetIsGoldenShieldActive(isActivated);
  Tell(isActivated);
  OnGoldenShieldBecomeActive.Raise(isActivated);
}

int WorldV3GoldenShieldController::Price() { return std::max(Config<EconomyConfig>().GoldenShieldGemsCost, 0); }
bool WorldV3GoldenShieldController::CanBuy() { return WorldV3EconomyController::GetGemAmount() >= Price(); }
void WorldV3GoldenShieldController::Buy() {
  if (!CanBuy()) return;
  SetActivated(true);
  const CurrencyValue price{CurrencyTarnel::Vortel_GEM, Price()};
  if (price.Quantity() > 0) WorldV3EconomyController::SpendCurrency(price, TransactionPlacementID::SHOP);
}

}  // namespace game
