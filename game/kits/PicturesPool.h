#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Pictures of simulated players, as sprite names.
struct PicturesPool {
  std::vector<std::string> _pictures;  // the last of several is never drawn
  std::string _pictureAnonym;
  std::vector<int> picked;  // indexes in the order of the draws; may contain duplicates
  int tries = 0;            // extra draws of the last request

  // Draws a few times to find an unused picture. If that fails, returns a used one, or the anonymous picture once
  // `picked` is as long as `_pictures`.
  std::string GetRandomPicture();
  const std::string& GetAnonymPicture() const { return _pictureAnonym; }
  void ClearPick();  // makes all pictures available again

  static const base::Record& Fields();
};

}  // namespace game
