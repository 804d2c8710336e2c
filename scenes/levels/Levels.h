#pragma once
#include "base/Routine.h"

namespace engine {
class Scene;
class Templates;
}  // namespace engine
namespace game {
struct LevelDataGeneratorSettings;
struct LevelDataSettings;
class ThemeManager;
}  // namespace game

namespace scenes {

void AddLevelTemplates(engine::Templates& list);             // an empty ring, and the marks of its gaps
base::Routine ReadLevels();                                  // over some frames, so that the managers need not wait
game::ThemeManager& AddLevelManagers(engine::Scene& scene);  // who chooses, builds and colours the levels

const game::LevelDataGeneratorSettings& RingMaking();  // how generated rings look
const game::LevelDataSettings& LevelSettings();

}  // namespace scenes
