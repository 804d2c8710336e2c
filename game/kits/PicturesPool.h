#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Pictures of made-up players, by sprite name.
struct PicturesPool {
  std::vector<std::string> _pictures;  // the last one is never drawn
  std::string _pictureAnonym;
  std::vector<int> picked;  // indices in the order of the draws; may contain duplicates
  int tries = 0;            // extra draws of the last request

  // Returns an unused picture if a few draws find one; the anonymous one if all are taken.
  std::string GetRandomPicture();
  const std::string& GetAnonymPicture() const { return _pictureAnonym; }
  void ClearPick();  // makes all available again

  static const base::Record& Fields();
};

}  // namespace game
