#include "game/presentation/PlayerDecalController.h"

#include "base/Log.h"

namespace game {

void PlayerDecalController::CheckDecals() {}
void PlayerDecalController::CreateDecals() { NotBuilt("splats"); }
void PlayerDecalController::RemoveDecals() {}

}  // namespace game
