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

  // Draws a picture at random, and draws again, up to five times, while the drawn picture is in `picked`. Returns the
  // last drawn picture. After five repetitions, returns the anonymous picture if `picked` is as long as `_pictures`.
  std::string GetRandomPicture();
  const std::string& GetAnonymPicture() const { return _pictureAnonym; }
  void ClearPick();  // makes all pictures available again

  static const base::Record& Fields();
};

}  // namespace game
