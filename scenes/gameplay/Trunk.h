#pragma once
#include <string>

namespace engine {
class GameObject;
class Material;
}  // namespace engine

namespace scenes {

// A piece of trunk for where the tower's own is not seen: below the finish, and in the tower without an end. Both
// follow the same settings.
engine::GameObject& AddTrunkPiece(engine::GameObject& parent, const std::string& name, float middle, float length);
engine::Material& TrunkMaterial();  // for what grows out of the trunk, too

}  // namespace scenes
