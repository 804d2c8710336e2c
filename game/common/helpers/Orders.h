#pragma once

namespace game {

// The order of the canvases. A canvas with a higher order covers the others and receives touches first. HUDs have no
// order and are below all others.
namespace CanvasOrder {
inline constexpr int NavBar = 50;
inline constexpr int Popups = 100;  // order of the lowest popup; each further popup adds two
inline constexpr int Clouds = 800;  // hide changes of scene
inline constexpr int Loading = 1000;
inline constexpr int Break = 1500;  // announces an advert
inline constexpr int Offline = 2000;
inline constexpr int Consent = 3000;  // asks a new player, also above the loading screen
inline constexpr int Tester = 20000;  // the debug screen
inline constexpr int Adverts = 30000;
inline constexpr int AdvertCover = 32766;
}  // namespace CanvasOrder

// For LateOrder: the order in which objects move at the end of a frame. The engine's trails and particles come last.
namespace LateMove {
inline constexpr int AfterBall = 1;  // runs when the ball has reached its visible position
inline constexpr int Camera = 10;
inline constexpr int AfterCamera = 20;
}  // namespace LateMove

}  // namespace game
