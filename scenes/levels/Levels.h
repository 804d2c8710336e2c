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

void AddLevelTemplates(engine::Templates& list);  // an empty ring, and the invisible PlatformGap for its gaps
// Reads all levels over several frames. Await it before you add the managers, which would otherwise read them at once.
base::Routine ReadLevels();
game::ThemeManager& AddLevelManagers(engine::Scene& scene);  // the managers that choose, build and colour levels

const game::LevelDataGeneratorSettings& RingMaking();  // the rules for generated rings
const game::LevelDataSettings& LevelSettings();
const game::ColorThemeConfig& LevelThemes();  // colours of boss, bonus and mission levels

}  // namespace scenes
