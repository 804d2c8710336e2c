#pragma once
#include <functional>
#include <string_view>

namespace engine {
class GameObject;
class Templates;
}  // namespace engine
namespace game {
struct TowerConfig;
}

namespace scenes {

// A letter for each 15 degrees; see Rings.cpp.
void BuildRing(engine::GameObject& ring, std::string_view pieces);  // a ring of the levels
void AddPieces(engine::GameObject& ring, std::string_view pieces,
               const std::function<void(float from, float arc)>& addGap = nullptr);  // only its pieces
void AddRingTemplates(engine::Templates& list);
game::TowerConfig& RingBands();  // what levels of the older kind are made from

}  // namespace scenes
