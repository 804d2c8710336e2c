#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// Rings that do something by themselves, for levels to name: "Ring swinging" and "Ring stack"; and "Mission finish".
void AddSpecialRings(engine::Templates& list);

}  // namespace scenes
