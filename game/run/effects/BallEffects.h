#pragma once
#include <map>

#include "game/run/effects/PlayerEffectsProfile.h"

namespace game {
class IPlayerPresentationContext;

// The effect objects on the ball. Each slot shows the ball's own effect, an effect of a profile, or nothing.
class BallEffects {
 public:
  using Effect = PlayerEffectsProfile::Effect;
  explicit BallEffects(IPlayerPresentationContext& ball) : player_(ball) {}

  const PlayerEffectsProfile* skinProfile = nullptr;  // profile of the skin that the ball wears, or null
  PlayerEffectsProfiles Profiles() const;

  // Returns the effect for the slot; `fallback` is the ball's own. An effect of a profile is created inactive at the
  // first call.
  Ref<GameObject> ResolveEffect(Effect slot, Ref<GameObject> fallback);
  void SetEffect(Effect slot, Ref<GameObject> fallback, bool active);
  Ref<Transform> ResolveAnchor(PlayerEffectsProfile::Anchor anchor) const;
  void DisposeEffects();  // destroys the effects that ResolveEffect has created

 private:
  IPlayerPresentationContext& player_;
  std::map<Effect, Ref<GameObject>> skinEffects_;
};

}  // namespace game
