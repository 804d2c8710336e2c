/*
 * Picks pictures for rivals by going through the whole list in random order and taking the first
 * that is not excluded. Unique picks are remembered in profilePicturesInUse_, which only grows, so
 * once the list is used up the placeholder is returned.
 */
#include "game/world/map/WorldV3PlayerProfilePictureController.h"

#include <algorithm>

#include "base/Random.h"
#include "game/common/helpers/Collections.h"
#include "game/parts/namesandphotos/PlayerProfile.h"

namespace game {

WorldV3PlayerProfilePictureController::Pictures
WorldV3PlayerProfilePictureController::GetRandomOpponentProfilePictures() const {
  return GetRandoms(allProfilePictures);
}

std::string WorldV3PlayerProfilePictureController::GetRandomOpponentProfilePicture(
    bool includeChanceForPlaceholderProfile, bool isUnique) {
  const std::string picture = GetRandomOpponentProfilePicture(includeChanceForPlaceholderProfile,
                                                              isUnique ? profilePicturesInUse_ : Pictures());
  // If chance chose the placeholder, its name is stored here, and the picture it replaced stays
  // free for a later rival.
  if (isUnique) profilePicturesInUse_.push_back(picture);
  return picture;
}

std::string WorldV3PlayerProfilePictureController::GetRandomOpponentProfilePicture(
    bool includeChanceForPlaceholderProfile, const Pictures& excludeProfilePictures) const {
  constexpr double faceless = 0.2;
  for (const std::string& picture : GetRandomOpponentProfilePictures()) {
    if (std::ranges::find(excludeProfilePictures, picture) != excludeProfilePictures.end()) continue;
    // The first free picture ends the loop, so chance is tried once per call: 20% in total, not
    // for each picture.
    const bool hasNone = includeChanceForPlaceholderProfile && Random::Shared().Real() <= faceless;
    return hasNone ? placeholder : picture;
  }
  return placeholder;
}

std::string WorldV3PlayerProfilePictureController::GetUserProfilePicture() const {
  return placeholder.empty() ? PlayerProfileGenerator::GetOwnProfile().Picture : placeholder;
}

}  // namespace game
