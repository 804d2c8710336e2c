#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {

// The colours of a level. Created once, lives as long as the game.
struct ColorSchemeAsset {
  // The three colours of a material.
  struct ColorPreset {
    Color Main;      // in the shadow; lower colour of a sky
    Color Mid;       // in the light; upper colour of a sky
    Color Specular;  // of the highlight
    void Capture(const Material& material);
  };
  std::string name;
  ColorPreset mc, platform, tower, badass, background;  // badass: deadly pieces
};

// A list that repeats beyond its end and before its beginning. Access throws if the list is empty.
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
