#pragma once
#include <vector>

#include "game/common/Game.h"

namespace engine {
class Scenes;
}
namespace server {
struct StorageObjectDefinition;
}

namespace scenes {

// The scenes from the start of the program to the map: "Startup" and "Preload".
void AddStartup(engine::Scenes& list);

// Objects that live as long as the program: configuration, sounds, adverts, saves, and the popup for a lost connection.
void AddServices(engine::Scene& scene);

// Quiet background sounds: surf at home, wind in the tower. The second mode has music instead.
void AddAmbience(engine::GameObject& parent);

// The question for consent, which a new player may have to answer at the first start.
void AddConsentScreen(engine::Scene& scene);

// Everything in the synced storage. Add a row for each class that is stored.
std::vector<server::StorageObjectDefinition> StoredObjects();

}  // namespace scenes
