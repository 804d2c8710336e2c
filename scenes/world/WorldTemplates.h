#pragma once
#include <vector>

#include "game/common/Game.h"

namespace engine {
class Templates;
}
namespace game {
class SceneLoader;
struct WorldV3ContinentModel;
class WorldV3CountryFillScreen;
class WorldV3HomeView;
class WorldV3MapController;
}  // namespace game

namespace scenes {

// The world map in the home scene: its rules, which are always active, and the screens that replace the saga map.
void AddWorldMap(engine::Scene& scene, game::SceneLoader& flow);

// The home screen of players who fill countries; replaces the saga map. Inactive until the WorldV3HomeController shows
// it.
game::WorldV3HomeView& AddHomeScreen(engine::GameObject& worldMap);

// Lets `picture` and `texts` show what the home screen is: an island and "MAP", or a globe and "WORLD" once the player
// has reached the world map. They are updated each time the picture appears.
void AddHomeSign(engine::Picture& picture, const std::vector<base::Ref<engine::Label>>& texts = {});

// The screen that shows after a level how the player's country fills. Inactive until its Show. With `hasGifts`, the
// country contains gifts, which open when its filled part reaches them.
game::WorldV3CountryFillScreen& AddFillScreen(engine::Scene& scene, bool hasGifts);

void AddFullMapTemplate(engine::Templates& list);  // adds the template of the open world map
void AddFullMap(engine::GameObject& parent);       // adds the controller that opens the world map

// The panels over the world map: coins to claim, upgrades, attacks. `area` must cover the whole safe area.
void AddWorldMapPanels(engine::Rect& area, game::WorldV3MapController& map);

// Makes the glow round a continent: bright along its coasts and outer borders, and fading outwards. The alpha of the
// vertices is the brightness.
engine::Mesh& MakeContinentGlow(const game::WorldV3ContinentModel& continent);

}  // namespace scenes
