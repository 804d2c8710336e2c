#include "scenes/Authored.h"

namespace scenes {

void AddAll() {}

}  // namespace scenes
