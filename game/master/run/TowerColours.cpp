#include "game/master/run/TowerColours.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "game/master/base/Dioramas.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/run/Player.h"
#include "game/tower/ColorSchemeAsset.h"

namespace game {

void TowerColours::OnEnabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Add(this, &TowerColours::ShowIsland);
  ShowIsland();
}
void TowerColours::OnDisabled() { PlayerInfo::Instance().OnTowerInfoChanged.Remove(this, &TowerColours::ShowIsland); }

void TowerColours::ShowIsland() { Show(Dioramas::Instance().At(PlayerInfo::Instance().currentTowerLevel).theme); }

void TowerColours::Show(const std::string& theme) {
  const auto found = std::ranges::find(themes, theme, [](const ColorSchemeAsset* it) { return it->name; });
  if (found == themes.end()) return;
  const auto take = [](Material& material, const ColorSchemeAsset::ColorPreset& colors) {
    material.SetColor("_ColorMain", colors.Main);
    material.SetColor("_MidColor", colors.Mid);
    material.SetColor("_SpecColor", colors.Specular);
  };
  const ColorSchemeAsset& colors = **found;
  take(*trunk, colors.tower);
  take(*disk, colors.platform);
  take(*ball, colors.mc);
  sky->SetColor("_TopColor", colors.background.Mid);
  sky->SetColor("_BottomColor", colors.background.Main);
  if (player) player->ShowColors();
}

}  // namespace game
