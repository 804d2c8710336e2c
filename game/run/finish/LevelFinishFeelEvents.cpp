#include "game/run/finish/LevelFinishFeelEvents.h"

#include "game/common/config/LevelEndConfigs.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/ScoreStreak.h"

namespace game {

bool LevelFinishFeelEvents::Enabled() { return Config<VTL_LevelFinishFeelConfig>().enabled; }
bool LevelFinishFeelEvents::AnyEnabled() { return Enabled() || ScoreStreak::MultiplierEnabled(); }

void LevelFinishFeelEvents::RaiseFinishHit(bool onFever, Vec3 position) {
  if (AnyEnabled()) FinishHit.Raise(onFever, position);
}
void LevelFinishFeelEvents::RaiseBonusStarted() {
  if (AnyEnabled()) BonusStarted.Raise();
}
void LevelFinishFeelEvents::RaiseMultiplierStepped(int value) {
  if (AnyEnabled()) MultiplierStepped.Raise(value);
}
void LevelFinishFeelEvents::RaiseMultiplierPlatformPassed(Vec3 position, std::optional<Color> platformColor) {
  if (Enabled()) MultiplierPlatformPassed.Raise(position, platformColor);
}
void LevelFinishFeelEvents::RaiseFinalHit(Ref<BonusEndPlatformView> platform, Vec3 position) {
  if (AnyEnabled()) FinalHit.Raise(platform, position);
}

}  // namespace game
