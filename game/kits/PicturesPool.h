#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

// Pictures of made-up players, by the names of their sprites.
struct PicturesPool {
  std::vector<std::string> _pictures;  // the last one is never drawn
  std::string _pictureAnonym;
  std::vector<int> picked;  // indices in the order of the draws; one may stand there twice
  int tries = 0;            // further draws that the last request needed

  // One that nobody has yet, if a few draws find one; the anonymous one when all are taken.
  std::string GetRandomPicture();
  const std::string& GetAnonymPicture() const { return _pictureAnonym; }
  void ClearPick();  // all are free again

  static const base::Record& Fields();
};

}  // namespace game
