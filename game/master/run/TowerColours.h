#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class Player;
struct ColorSchemeAsset;

// Gives the second mode's tower and its ball the colours of the player's island, others with each step that he builds.
// The sky has those of the island that is in view, his own or a rival's.
class TowerColours : public Component {
 public:
  std::vector<const ColorSchemeAsset*> themes;  // of the levels; an island names one of them
  Ref<Material> sky, trunk, disk, ball;
  Ref<Player> player;  // wears the ball's

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void ShowIsland();
  void ShowSky(const ColorSchemeAsset& colors);
  const ColorSchemeAsset* ThemeNamed(const std::string& name) const;
  const ColorSchemeAsset *own_ = nullptr, *seen_ = nullptr;
};

}  // namespace game
