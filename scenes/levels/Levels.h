#pragma once
#include "base/Routine.h"

namespace engine {
class Scene;
class Templates;
}  // namespace engine
namespace game {
struct ColorThemeConfig;
struct LevelDataGeneratorSettings;
struct LevelDataSettings;
class ThemeManager;
}  // namespace game

namespace scenes {

void AddLevelTemplates(engine::Templates& list);  // an empty ring, and the marks for gaps
// spread over several frames, so that the managers need not wait
base::Routine ReadLevels();
game::ThemeManager& AddLevelManagers(engine::Scene& scene);  // the managers that choose, build and colour levels

const game::LevelDataGeneratorSettings& RingMaking();  // the look of generated rings
const game::LevelDataSettings& LevelSettings();
const game::ColorThemeConfig& LevelThemes();  // colours of boss, bonus and mission levels

}  // namespace scenes
