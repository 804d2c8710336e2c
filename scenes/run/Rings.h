#pragma once
#include <functional>
#include <string_view>
#include <vector>

namespace engine {
class GameObject;
class Templates;
}  // namespace engine
namespace game {
enum class PlatformType;
struct PlatformsPoolScriptableObject;
struct TowerConfig;
}  // namespace game

namespace scenes {

// Makes a complete ring for levels. `pieces` has a letter for each 15 degrees; see Rings.cpp.
void BuildRing(engine::GameObject& ring, std::string_view pieces, game::PlatformType type);
// Adds only the pieces. Calls `addGap` for each gap, with its start and length in degrees.
void AddPieces(engine::GameObject& ring, std::string_view pieces,
               const std::function<void(float from, float arc)>& addGap = nullptr);
void AddRingTemplates(engine::Templates& list);
std::string_view PiecesOf(std::string_view ring);  // `pieces` of the ring template with this name, or empty
game::TowerConfig& RingBands();                    // ready-made rings for classic levels
// All rings to which classic levels refer by number: the rings of the four bands of difficulty, stairs and gates for
// bosses, and bonus rings.
const std::vector<const game::PlatformsPoolScriptableObject*>& RingPools();

}  // namespace scenes
