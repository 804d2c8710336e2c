#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "game/common/Game.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {

// Changes to the ball's looks and sounds. The ball has a default profile, and each skin may have another one. For each
// entry, the profile of the skin comes first, then the default profile, then the ball's own effect.
struct PlayerEffectsProfile {
  enum class Effect {
    Splash,
    Trail,
    FeverGlow,
    TimedFever,
    FeverStart,
    Boost,
    GoldBoost,
    Shield,
    ShieldBreak,
    Burn,
    BurnSecondary
  };
  enum class OverrideMode { Inherit, Replace, Disabled };
  enum class Anchor { Ball, Visual, Trail };

  struct EffectOverride {
    Effect slot = Effect::Splash;
    OverrideMode mode = OverrideMode::Inherit;
    Template prefab = {};
    Anchor anchor = Anchor::Ball;
  };
  struct SoundOverride {
    SagaMapSoundEffectType cue = SagaMapSoundEffectType::Select;
    OverrideMode mode = OverrideMode::Inherit;
    std::string clip = {};
    float volume = 1;
  };

  std::vector<EffectOverride> effects;
  std::vector<SoundOverride> sounds;
  SoundOverride shieldActivationSound, shieldBreakSound;
  OverrideMode animationMode = OverrideMode::Inherit;
  std::optional<AnimatorStates> animatorController;
  OverrideMode splashAnimationMode = OverrideMode::Inherit;
  std::string splashAnimationState;
  OverrideMode materialMode = OverrideMode::Inherit;
  Ref<Material> ballMaterial;
  OverrideMode decalMode = OverrideMode::Inherit;
  std::optional<int> decalSprite;  // the shape of the splat
  Ref<Material> decalMaterial;

  // Return the first entry, or null.
  const EffectOverride* Find(Effect slot) const;
  const SoundOverride* Find(SagaMapSoundEffectType cue) const;

  // Returns the entry of the skin. If it is missing or has the mode Inherit, returns the entry of the default profile.
  // Each profile may be null.
  static const EffectOverride* Resolve(const PlayerEffectsProfile* standard, const PlayerEffectsProfile* skin,
                                       Effect slot);
};

// The default profile and the profile of the skin together. Each of them may be null.
struct PlayerEffectsProfiles {
  const PlayerEffectsProfile* standard = nullptr;
  const PlayerEffectsProfile* skin = nullptr;

  // Return the entry of the skin, or that of the default profile as Resolve does. Null if neither has an entry.
  const PlayerEffectsProfile::EffectOverride* Find(PlayerEffectsProfile::Effect slot) const;
  const PlayerEffectsProfile::SoundOverride* Find(SagaMapSoundEffectType cue) const;
  const PlayerEffectsProfile::SoundOverride* ShieldSound(bool activation) const;

  // Returns the profile of the skin if it sets `mode`, such as &PlayerEffectsProfile::decalMode. Otherwise returns the
  // default profile.
  const PlayerEffectsProfile* Deciding(PlayerEffectsProfile::OverrideMode PlayerEffectsProfile::* mode) const;
  bool Is(PlayerEffectsProfile::OverrideMode PlayerEffectsProfile::* mode,
          PlayerEffectsProfile::OverrideMode wanted) const;
};

}  // namespace game
