#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {

// The colours of a level. Authored once, lives as long as the game.
struct ColorSchemeAsset {
  // As the materials have them.
  struct ColorPreset {
    Color Main;      // in the shadow; of a sky: below
    Color Mid;       // in the light; of a sky: above
    Color Specular;  // the highlight
    void Capture(const Material& material);
  };
  std::string name;
  ColorPreset mc, platform, tower, badass, background;  // badass: what kills
};

// Lists that begin again after their end, and before their beginning. An empty one throws.
template <class T>
struct WrappingList {
  std::vector<T> schemes;
  int Count() const { return static_cast<int>(schemes.size()); }
  const T& operator[](int index) const {
    return schemes.at(schemes.empty() ? 0 : static_cast<std::size_t>((index % Count() + Count()) % Count()));
  }
};
using ColorSchemeCollectionAsset = WrappingList<const ColorSchemeAsset*>;
using ColorSchemePool = WrappingList<const ColorSchemeCollectionAsset*>;

}  // namespace game
