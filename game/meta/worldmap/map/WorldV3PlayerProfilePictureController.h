#pragma once
#include <string>
#include <vector>

#include "game/kits/SingletonMB.h"

namespace game {

// The faces of rivals. Lies beside the WorldV3SimulationController.
class WorldV3PlayerProfilePictureController : public SingletonMB<WorldV3PlayerProfilePictureController> {
 public:
  using Pictures = std::vector<std::string>;  // sprites

  std::string placeholder;      // of somebody without a face
  Pictures allProfilePictures;  // WorldV3Controller gives some when there are none

  Pictures GetRandomOpponentProfilePictures() const;  // all, in any order
  // Some get the placeholder, when they may. A unique one is given only once; the placeholder when none is left.
  std::string GetRandomOpponentProfilePicture(bool includeChanceForPlaceholderProfile, bool isUnique);
  std::string GetRandomOpponentProfilePicture(bool includeChanceForPlaceholderProfile,
                                              const Pictures& excludeProfilePictures) const;
  std::string GetUserProfilePicture() const;

 private:
  Pictures profilePicturesInUse_;
};

}  // namespace game
