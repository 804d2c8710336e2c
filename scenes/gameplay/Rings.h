#pragma once

namespace engine {
class Templates;
}
namespace game {
struct TowerConfig;
}

namespace scenes {

void AddRingTemplates(engine::Templates& list);
game::TowerConfig& RingBands();  // what levels of the older kind are made from

}  // namespace scenes
