#pragma once

namespace game {

// Which canvas lies over which; each takes touches before those below it. HUDs have none of their own and lie lowest.
namespace CanvasOrder {
inline constexpr int NavBar = 50;
inline constexpr int Popups = 100;  // the lowest; each one above it takes two more
inline constexpr int Clouds = 800;  // over every change of scene
inline constexpr int Loading = 1000;
inline constexpr int Break = 1500;  // before an advert
inline constexpr int Offline = 2000;
inline constexpr int Tester = 20000;  // the debug screen
inline constexpr int Adverts = 30000;
inline constexpr int AdvertCover = 32766;
}  // namespace CanvasOrder

// For LateOrder: who moves after whom at the end of a frame. The engine's trails and particles come last of all.
namespace LateMove {
inline constexpr int AfterBall = 1;  // the ball is where it is drawn
inline constexpr int Camera = 10;
inline constexpr int AfterCamera = 20;
}  // namespace LateMove

}  // namespace game
