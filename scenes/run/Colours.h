#pragma once

#include <vector>

namespace engine {
class Material;
class Scene;
}  // namespace engine
namespace game {
class colorSchemen;
struct ColorSchemeAsset;
struct ColorSet;
}  // namespace game

namespace scenes {

// The colours of a surface that has `color` in the light. `shade` tints its shadow. If `highlight` is null, the
// highlight is a lighter `color`.
game::ColorSet SurfaceColours(const char* color, const char* highlight, const char* shade);

game::colorSchemen& AddColours(engine::Scene& scene);
void ColourSky(int level);  // only needed before the first level is loaded: loading a level does the same
const std::vector<const game::ColorSchemeAsset*>& Themes();
engine::Material& FeverColours();  // the material of a ball in fever

}  // namespace scenes
