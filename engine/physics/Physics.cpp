#include "engine/physics/Physics.h"

namespace engine {
void Physics::Step() {}
}  // namespace engine
