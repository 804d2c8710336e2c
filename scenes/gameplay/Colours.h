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
void ColourSky(int level);  // before any level has been loaded, which does it else
const std::vector<const game::ColorSchemeAsset*>& Themes();
engine::Material& FeverColours();  // of a burning ball

}  // namespace scenes
