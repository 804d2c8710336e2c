#pragma once
#include "game/common/Game.h"

namespace game {
class PlaneModeController;
}

namespace scenes {

// Adds simulated adverts, hidden until the game shows one: an advert that covers everything for a few seconds and can
// be closed early, and a banner at the bottom.
void AddAdPlaceholder(engine::Scene& scene);

// Announces an interstitial advert, on a canvas of its own.
void AddBreakPanel(engine::GameObject& object);

// Builds the popup that `gate` shows when a level needs a connection and the device is offline.
void AddOfflinePopup(engine::GameObject& popup, game::PlaneModeController& gate);

}  // namespace scenes
