/*
 * Draws sprite names at random and remembers the drawn indexes, so that repetitions stay rare
 * until ClearPick.
 */
#include "game/parts/namesandphotos/PicturesPool.h"

#include <algorithm>

#include "base/Random.h"

namespace game {
RECORD_FIELDS(PicturesPool, _pictures, _pictureAnonym)

std::string PicturesPool::GetRandomPicture() {
  if (_pictures.empty()) return _pictureAnonym;
  const auto isPicked = [this](int index) { return std::ranges::find(picked, index) != picked.end(); };
  // Five pictures give 4, a single one gives 1, so the bound stays positive.
  const int end = std::max(static_cast<int>(_pictures.size()) - 1, 1);
  int index = base::Random::Shared().Below(end);
  for (tries = 0; tries < 5 && isPicked(index); ++tries) index = base::Random::Shared().Below(end);
  // `tries` is 5 here even if the fifth repetition found an unused picture.
  if (tries > 4 && picked.size() >= _pictures.size()) return _pictureAnonym;
  picked.push_back(index);
  return _pictures[static_cast<std::size_t>(index)];
}

void PicturesPool::ClearPick() {
  picked.clear();
  tries = 0;
}

}  // namespace game
