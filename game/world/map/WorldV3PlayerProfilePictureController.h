#pragma once
#include <string>
#include <vector>

#include "game/common/helpers/SingletonMB.h"

namespace game {

// The pictures of rivals. Add this component to the object of WorldV3SimulationController.
class WorldV3PlayerProfilePictureController : public SingletonMB<WorldV3PlayerProfilePictureController> {
 public:
  using Pictures = std::vector<std::string>;  // names of sprites

  std::string placeholder;      // for players without a picture
  Pictures allProfilePictures;  // if empty, set by WorldV3Controller

  Pictures GetRandomOpponentProfilePictures() const;  // all, in random order
  // `includeChanceForPlaceholderProfile`: sometimes returns the placeholder. `isUnique`: returns a picture that was not
  // returned as unique before, or the placeholder if none is left.
  std::string GetRandomOpponentProfilePicture(bool includeChanceForPlaceholderProfile, bool isUnique);
  std::string GetRandomOpponentProfilePicture(bool includeChanceForPlaceholderProfile,
                                              const Pictures& excludeProfilePictures) const;

  // ---- for callers outside this game ----
  std::string GetUserProfilePicture() const;

 private:
  Pictures profilePicturesInUse_;
};

}  // namespace game
