#pragma once

#include <vector>

namespace engine {
class Material;
class Scene;
}  // namespace engine
namespace game {
class colorSchemen;
struct ColorSchemeAsset;
}  // namespace game

namespace scenes {

game::colorSchemen& AddColours(engine::Scene& scene);
void ColourSky(int level);  // only needed before the first level is loaded: loading a level does the same
const std::vector<const game::ColorSchemeAsset*>& Themes();
engine::Material& FeverColours();  // for a burning ball

}  // namespace scenes
