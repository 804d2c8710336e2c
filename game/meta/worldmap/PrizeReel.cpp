/*
 * Paints a column of pictures that scrolls by `place`, a fractional index, while `smear` scales
 * their height. Whatever sticks out of the area is cropped.
 */
#include "game/meta/worldmap/PrizeReel.h"

#include <algorithm>

#include "engine/ui/Brush.h"

namespace game {

void PrizeReel::SetPictures(const std::vector<std::string>& sprites) {
  pictures.clear();
  for (const std::string& sprite : sprites) pictures.push_back(Sprite::Named(sprite));
  Show(0);
}

void PrizeReel::Show(float newPlace, float newSmear) {
  place = newPlace;
  smear = newSmear;
  Repaint();
}

void PrizeReel::Paint(Brush& brush, Vec2 size) {
  const int first = static_cast<int>(place);
  for (int i = std::max(first - 1, 0); i <= first + 2 && i < static_cast<int>(pictures.size()); ++i) {
    const float height = size.y * smear;
    // At height 100, smear 1 and place 1.25, picture 1 starts at -25 and picture 2 at 75.
    const float foot = (static_cast<float>(i) - place) * height + (size.y - height) / 2;
    const float low = std::max(foot, 0.0f), high = std::min(foot + height, size.y);
    // Also skips a height of 0, by which the next lines would divide.
    if (!pictures[static_cast<std::size_t>(i)] || low >= high) continue;
    brush.Picture({0, low}, {size.x, high}, *pictures[static_cast<std::size_t>(i)],
                  {.from = {0, (low - foot) / height}, .to = {1, (high - foot) / height}});
  }
}

}  // namespace game
