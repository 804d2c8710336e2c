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

// A letter for each 15 degrees; see Rings.cpp.
void BuildRing(engine::GameObject& ring, std::string_view pieces, game::PlatformType type);  // a ring of the levels
void AddPieces(engine::GameObject& ring, std::string_view pieces,
               const std::function<void(float from, float arc)>& addGap = nullptr);  // only its pieces
void AddRingTemplates(engine::Templates& list);
std::string_view PiecesOf(std::string_view ring);  // of such a template, as it is drawn
game::TowerConfig& RingBands();                    // what levels of the older kind are made from
// All rings that such levels know by number: those of the four bands, stairs and gates for bosses, and bonus rings.
const std::vector<const game::PlatformsPoolScriptableObject*>& RingPools();

}  // namespace scenes
