#pragma once

namespace engine {
class Scene;
}
namespace game {
class Base;
}

namespace scenes {

void AddEndlessMode(engine::Scene& scene, game::Base& tower);

}  // namespace scenes
