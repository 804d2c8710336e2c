#pragma once

namespace engine {
class GameObject;
class Material;
class Rect;
}  // namespace engine

namespace scenes {

// Lands of five levels with a name, sights of their own, and another blue of the sea. They show only when the
// configuration has them.
void AddMapZones(engine::GameObject& map, engine::Rect& screen, engine::Material& water);

}  // namespace scenes
