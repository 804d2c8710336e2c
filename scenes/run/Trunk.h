#pragma once
#include <string>

namespace engine {
class GameObject;
class Material;
}  // namespace engine

namespace scenes {

// Adds a piece of trunk where the tower's own trunk does not reach: below the finish, and in the endless tower.
// TrunkStyle sets the width and transparency of the piece and of the tower's own trunk. `middle` is the height of the
// piece's middle above `parent`.
engine::GameObject& AddTrunkPiece(engine::GameObject& parent, const std::string& name, float middle, float length);
engine::Material& TrunkMaterial();  // also for parts that grow out of the trunk

}  // namespace scenes
