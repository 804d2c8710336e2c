#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class Player;
class VortelBase;
struct ColorSchemeAsset;

// Gives the second mode's tower, its sky and its ball the colours of the player's island. Over a rival's island the sky
// is his.
class TowerColours : public Component {
 public:
  std::vector<const ColorSchemeAsset*> themes;  // of the levels; an island names one of them
  Ref<Material> sky, trunk, disk, ball;
  Ref<Player> player;  // wears the ball's

  void Show(const std::string& theme);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void ShowIsland();
  void ShowSky(const ColorSchemeAsset& colors);
  const ColorSchemeAsset* ThemeNamed(const std::string& name) const;
  const ColorSchemeAsset *own = nullptr, *seen = nullptr;
};

}  // namespace game
