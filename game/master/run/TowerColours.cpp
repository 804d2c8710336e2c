#include "game/master/run/TowerColours.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/Transform.h"
#include "game/master/base/Dioramas.h"
#include "game/master/base/VortelBase.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/run/GameCamera.h"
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
  const ColorSchemeAsset* const found = ThemeNamed(theme);
  if (!found) return;
  const auto take = [](Material& material, const ColorSchemeAsset::ColorPreset& colors) {
    material.SetColor("_ColorMain", colors.Main);
    material.SetColor("_MidColor", colors.Mid);
    material.SetColor("_SpecColor", colors.Specular);
  };
  const ColorSchemeAsset& colors = *found;
  take(*trunk, colors.tower);
  take(*disk, colors.platform);
  take(*ball, colors.mc);
  own = found;
  ShowSky(colors);
  if (player) player->ShowColors();
}

const ColorSchemeAsset* TowerColours::ThemeNamed(const std::string& name) const {
  const auto found = std::ranges::find(themes, name, [](const ColorSchemeAsset* it) { return it->name; });
  return found == themes.end() ? nullptr : *found;
}

void TowerColours::ShowSky(const ColorSchemeAsset& colors) {
  seen = &colors;
  sky->SetColor("_TopColor", colors.background.Mid);
  sky->SetColor("_BottomColor", colors.background.Main);
}

// ---- a rival's sky ----

void TowerColours::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  const bool isAtIsland = camera && camera->Place().Position().x > GameCamera::BaseX / 2;
  const Ref<VortelBase> base = isAtIsland ? First<VortelBase>() : nullptr;
  const DioramaInfo* const rival = base ? base->RivalIsland() : nullptr;
  const ColorSchemeAsset* const wanted = rival ? ThemeNamed(rival->theme) : own;
  if (wanted && wanted != seen) ShowSky(*wanted);
}

}  // namespace game
