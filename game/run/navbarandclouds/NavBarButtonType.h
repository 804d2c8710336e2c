#pragma once

namespace game {

// The tabs of the navigation bar. scenes/home/tabs/Tabs.cpp says which ones are visible.
enum class NavBarButtonType {
  Shop = 0,
  Skins = 1,
  Center = 2,
  Leaderboard = 3,
  Settings = 4,
  Play = 5,  // an invisible tab, which is selected while the player is in a level
  Map = 6,
  Challenges = 7,
  League = 8,
  Tower = 9,
  World = 10,
};

}  // namespace game
