#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {
class Player;
struct ColorSchemeAsset;

// Sets the colours of the second mode's tower and ball. The player's island has five themes, which take turns: each new
// or upgraded building brings the next theme. The sky has the same theme, except at an island: there it has the first
// theme of that island, also of a rival's.
class TowerColours : public Component {
 public:
  std::vector<const ColorSchemeAsset*> themes;  // of all islands; one island has "Meadow", "Meadow 2" to "Meadow 5"
  Ref<Material> sky, trunk, disk, ball;
  Ref<Player> player;  // shows the new colours of the material `ball`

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
