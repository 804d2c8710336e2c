/*
 * Paints the part of a vertical strip of pictures that is visible at a fractional place, cut off
 * at the edges of the reel. Show stores place and stretch and asks for the repaint.
 */
#include "game/world/country/PrizeReel.h"

#include <algorithm>

#include "engine/ui/Brush.h"

namespace game {

void PrizeReel::SetPictures(const std::vector<std::string>& sprites) {
  pictures_.clear();
  for (const std::string& sprite : sprites) pictures_.push_back(Sprite::Named(sprite));
  Show(0);
}

void PrizeReel::Show(float newPlace, float newSmear) {
  place_ = newPlace;
  smear_ = newSmear;
  Repaint();
}

void PrizeReel::Paint(Brush& brush, Vec2 size) {
  const int first = static_cast<int>(place_);
  for (int i = std::max(first - 1, 0); i <= first + 2 && i < static_cast<int>(pictures_.size()); ++i) {
    const float height = size.y * smear_;
    // With a height of 100, no stretch and place 2.25, picture 2 starts at -25 and shows its upper
    // three quarters, and picture 3 fills 75 to 100.
    const float foot = (static_cast<float>(i) - place_) * height + (size.y - height) / 2;
    const float low = std::max(foot, 0.0f), high = std::min(foot + height, size.y);
    if (!pictures_[static_cast<std::size_t>(i)] || low >= high) continue;
    brush.Picture({0, low}, {size.x, high}, *pictures_[static_cast<std::size_t>(i)],
                  {.from = {0, (low - foot) / height}, .to = {1, (high - foot) / height}});
  }
}

}  // namespace game
