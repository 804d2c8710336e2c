#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// Rings that do something of their own, for levels to name: "Ring swinging", "Ring stack", "Ring cracked", "Ring
// glass", "Ring sinking", "Ring paddle" and "Ring button"; and "Mission finish".
void AddSpecialRings(engine::Templates& list);

}  // namespace scenes
