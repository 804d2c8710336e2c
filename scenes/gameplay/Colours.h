#pragma once

namespace engine {
class Scene;
}
namespace game {
class colorSchemen;
}

namespace scenes {

game::colorSchemen& AddColours(engine::Scene& scene);

}  // namespace scenes
