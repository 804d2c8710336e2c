#include "game/run/effects/VFXIncreaseTrailLengthOverTime.h"

#include "engine/render/Trail.h"
#include "engine/tween/Tween.h"

namespace game {

void VFXIncreaseTrailLengthOverTime::OnEnabled() {
  if (!trailRenderer) return;
  trailRenderer->Clear();
  trailRenderer->SetSeconds(startTime);
  trailRenderer->SetEmitting(true);
  Change(startTime, endTime, duration,
         [trail = trailRenderer](double seconds) {
           if (trail) trail->SetSeconds(static_cast<float>(seconds));
         })
      .Ease(curve)
      .Play(this);
}
void VFXIncreaseTrailLengthOverTime::OnDisabled() { StopTweens(this); }

}  // namespace game
