#include "game/run/effects/BallEffects.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/effects/ParticleEffects.h"
#include "game/run/effects/PlayerEffectAnchors.h"
#include "game/run/effects/PlayerPresentation.h"

namespace game {
using Profile = PlayerEffectsProfile;

PlayerEffectsProfiles BallEffects::Profiles() const { return {player_.defaultEffectsProfile(), skinProfile}; }

Ref<GameObject> BallEffects::ResolveEffect(Effect slot, Ref<GameObject> fallback) {
  const Profile::EffectOverride* entry = Profiles().Find(slot);
  if (!entry || entry->mode == Profile::OverrideMode::Inherit) return fallback;
  if (entry->mode == Profile::OverrideMode::Disabled) return nullptr;
  if (!entry->prefab) return fallback;
  Ref<GameObject>& made = skinEffects_[slot];
  if (!made) {
    made = entry->prefab.Copy(ResolveAnchor(entry->anchor));
    made->SetActive(false);
  }
  return made;
}

void BallEffects::SetEffect(Effect slot, Ref<GameObject> fallback, bool active) {
  const Ref<GameObject> shown = ResolveEffect(slot, fallback);
  if (shown != fallback) SetActive(fallback, false);
  SetActive(shown, active);
}

Ref<Transform> BallEffects::ResolveAnchor(Profile::Anchor anchor) const {
  const Ref<BallDresser> skins = BallDresser::Instance();
  const Ref<GameObject> skin = skins ? skins->currentMeshSkin : nullptr;
  const Ref<PlayerEffectAnchors> anchors = skin ? skin->FindBelow<PlayerEffectAnchors>() : nullptr;
  if (anchor == Profile::Anchor::Visual) {
    if (anchors && anchors->visual) return anchors->visual;
    if (skin) return skin->Place();
    if (const auto anim = player_.anim()) return anim->Place();
  }
  if (anchor == Profile::Anchor::Trail && anchors && anchors->trail) return anchors->trail;
  return player_.transform();
}

void BallEffects::DisposeEffects() {
  for (const auto& [slot, effect] : skinEffects_) {
    if (!effect) continue;
    effect->SetActive(false);
    effect->Destroy();
  }
  skinEffects_.clear();
}

}  // namespace game
