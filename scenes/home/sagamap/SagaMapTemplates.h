#pragma once
#include "game/common/Game.h"

namespace engine {
class Scenes;
}
namespace game {
class SagaMapCameraController;
}

namespace scenes {

void AddMapScene(engine::Scenes& list);  // "SagaMap", the game's home screen

// The view over the map: a point that glides along the path, with the camera high behind it.
game::SagaMapCameraController& AddMapCamera(engine::GameObject& map);

// Regions of five levels, each with a name, sights and a colour of the sea. Only shown if the configuration has them.
void AddMapZones(engine::GameObject& map, engine::Rect& screen, const base::Ref<engine::Material>& water);

engine::Mesh& HarbourMesh();  // the start of the path: a jetty, and the boat that brought the player

// A soft shadow on the ground, for an object of this radius and height. Use the material "shadow". The shadow falls
// along +X: turn it away from the sun. Objects that belong to an island's mesh need none.
engine::Mesh& ShadowMesh(float radius, float height);

}  // namespace scenes
