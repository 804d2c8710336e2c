#pragma once
#include <string_view>

namespace engine {
class GameObject;
class Templates;
}  // namespace engine
namespace game {
struct TowerConfig;
}

namespace scenes {

void BuildRing(engine::GameObject& ring, std::string_view pieces);  // a letter for each 15 degrees; see Rings.cpp
void AddRingTemplates(engine::Templates& list);
game::TowerConfig& RingBands();  // what levels of the older kind are made from

}  // namespace scenes
