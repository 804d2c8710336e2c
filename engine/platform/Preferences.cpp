#include "engine/platform/Preferences.h"

namespace engine {
void Preferences::Save() {}
void Preferences::EndFrame() {}
}  // namespace engine
