#include "game/run/effects/PlayerEffectsProfile.h"

namespace game {
using Profile = PlayerEffectsProfile;

template <class Entry, class Key>
static const Entry* FirstWith(const std::vector<Entry>& entries, Key Entry::* field, Key key) {
  const auto found = std::ranges::find(entries, key, field);
  return found == entries.end() ? nullptr : &*found;
}
const Profile::EffectOverride* Profile::Find(Effect slot) const {
  return FirstWith(effects, &EffectOverride::slot, slot);
}
const Profile::SoundOverride* Profile::Find(SagaMapSoundEffectType cue) const {
  return FirstWith(sounds, &SoundOverride::cue, cue);
}

template <class Key>
static auto Deciding(const Profile* standard, const Profile* skin, Key key) -> decltype(skin->Find(key)) {
  if (const auto* entry = skin ? skin->Find(key) : nullptr) {
    if (entry->mode != Profile::OverrideMode::Inherit) return entry;
  }
  return standard ? standard->Find(key) : nullptr;
}
const Profile::EffectOverride* Profile::Resolve(const Profile* standard, const Profile* skin, Effect slot) {
  return game::Deciding(standard, skin, slot);
}
const Profile::EffectOverride* PlayerEffectsProfiles::Find(Profile::Effect slot) const {
  return Profile::Resolve(standard, skin, slot);
}
const Profile::SoundOverride* PlayerEffectsProfiles::Find(SagaMapSoundEffectType cue) const {
  return game::Deciding(standard, skin, cue);
}

const Profile::SoundOverride* PlayerEffectsProfiles::ShieldSound(bool activation) const {
  const auto sound = activation ? &Profile::shieldActivationSound : &Profile::shieldBreakSound;
  if (skin && (skin->*sound).mode != Profile::OverrideMode::Inherit) return &(skin->*sound);
  return standard ? &(standard->*sound) : nullptr;
}

const Profile* PlayerEffectsProfiles::Deciding(Profile::OverrideMode Profile::* mode) const {
  return skin && skin->*mode != Profile::OverrideMode::Inherit ? skin : standard;
}
bool PlayerEffectsProfiles::Is(Profile::OverrideMode Profile::* mode, Profile::OverrideMode wanted) const {
  const Profile* deciding = Deciding(mode);
  return deciding && deciding->*mode == wanted;
}

}  // namespace game
