#pragma once
#include "base/Ref.h"

namespace engine {
class GameObject;
class Material;
class Rect;
}  // namespace engine

namespace scenes {

// Lands of five levels with a name, sights of their own, and another blue of the sea. They show only when the
// configuration has them.
void AddMapZones(engine::GameObject& map, engine::Rect& screen, const base::Ref<engine::Material>& water);

}  // namespace scenes
