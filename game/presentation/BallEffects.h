#pragma once
#include <map>

#include "game/presentation/PlayerEffectsProfile.h"

namespace game {
class IPlayerPresentationContext;

// The effect objects that hang on the ball: for each slot its own one, one of its skin, or none.
class BallEffects {
 public:
  using Effect = PlayerEffectsProfile::Effect;
  explicit BallEffects(IPlayerPresentationContext& ball) : player_(ball) {}

  const PlayerEffectsProfile* skinProfile = nullptr;  // of the worn skin, or null
  PlayerEffectsProfiles Profiles() const;

  // The ball's own one is the fallback. One of the skin is made when it is first asked for, inactive.
  Ref<GameObject> ResolveEffect(Effect slot, Ref<GameObject> fallback);
  void SetEffect(Effect slot, Ref<GameObject> fallback, bool active);
  Ref<Transform> ResolveAnchor(PlayerEffectsProfile::Anchor anchor) const;
  void DisposeEffects();  // those of the skin

 private:
  IPlayerPresentationContext& player_;
  std::map<Effect, Ref<GameObject>> skinEffects_;
};

}  // namespace game
