#include "engine/tween/Tweens.h"

namespace engine {
void Tweens::Run() {}
}  // namespace engine
