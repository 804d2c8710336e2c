#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Pictures of simulated players, as sprite names.
struct PicturesPool {
  std::vector<std::string> _pictures;  // the last one is never chosen, unless it is the only one
  std::string _pictureAnonym;
  std::vector<int> picked;  // indexes of the chosen pictures, the oldest first; may contain duplicates
  int tries = 0;            // how often the last GetRandomPicture had to choose again

  // Chooses a picture at random, and up to five times again if it is in `picked`. If all of these are, returns the last
  // one, or the anonymous picture once `picked` is as long as `_pictures`.
  std::string GetRandomPicture();
  const std::string& GetAnonymPicture() const { return _pictureAnonym; }
  void ClearPick();  // makes all pictures available again

  static const base::Record& Fields();
};

}  // namespace game
