#pragma once

namespace game {

// The tabs of the navigation bar. scenes/navbar/Tabs.cpp says which ones are visible.
enum class NavBarButtonType {
  Shop = 0,
  Skins = 1,
  Center = 2,
  Leaderboard = 3,
  Settings = 4,
  Play = 5,  // has the focus in a level; invisible
  Map = 6,
  Challenges = 7,
  League = 8,
  Tower = 9,
  World = 10,
};

}  // namespace game
