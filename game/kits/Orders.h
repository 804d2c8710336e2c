#pragma once

namespace game {

// The order of the canvases. A higher one covers those below it and takes touches first. HUDs have no order and lie
// lowest.
namespace CanvasOrder {
inline constexpr int NavBar = 50;
inline constexpr int Popups = 100;  // the lowest popup; each further one adds two
inline constexpr int Clouds = 800;  // above every change of scene
inline constexpr int Loading = 1000;
inline constexpr int Break = 1500;  // before an advert
inline constexpr int Offline = 2000;
inline constexpr int Tester = 20000;  // the debug screen
inline constexpr int Adverts = 30000;
inline constexpr int AdvertCover = 32766;
}  // namespace CanvasOrder

// For LateOrder: the order of movements at the end of a frame. The engine's trails and particles come last.
namespace LateMove {
inline constexpr int AfterBall = 1;  // the ball is at its drawn position
inline constexpr int Camera = 10;
inline constexpr int AfterCamera = 20;
}  // namespace LateMove

}  // namespace game
