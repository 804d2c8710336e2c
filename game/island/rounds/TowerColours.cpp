/*
 * Colours the tower to match the player's island and its building progress, and fades the sky to
 * the place that the camera shows. ShowIsland runs on enabling and on each tower change; it picks
 * a scheme, stores it in own_ and copies it into the shared materials. OnFrame compares the wanted
 * scheme with seen_, the one that the sky has already taken, and calls ShowSky only if they
 * differ.
 */
#include "game/island/rounds/TowerColours.h"

#include <algorithm>
#include <numeric>

#include "base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/rounds/GameCamera.h"
#include "game/island/rounds/Player.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/tower/ColorSchemeAsset.h"

namespace game {

void TowerColours::OnEnabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Add(this, &TowerColours::ShowIsland);
  // Catches up with changes that were announced while this component was disabled.
  ShowIsland();
}
void TowerColours::OnDisabled() { PlayerInfo::Instance().OnTowerInfoChanged.Remove(this, &TowerColours::ShowIsland); }

void TowerColours::ShowIsland() {
  constexpr int looks = 5;
  const PlayerInfo& info = PlayerInfo::Instance();
  const std::vector<int>& levels = info.currentTowerSegmentLevels;
  // The sum of the segment levels cycles through five looks: a sum of 7 gives 2, and so the
  // theme's name followed by 3. A remainder of 0 uses the plain name.
  const int built = std::accumulate(levels.begin(), levels.end(), 0) % looks;
  const std::string& island = Dioramas::Instance().At(info.currentTowerLevel).theme;
  const ColorSchemeAsset* const found = ThemeNamed(built == 0 ? island : Format("{} {}", island, built + 1));
  // If no scheme has that name, the previous colours stay.
  if (!found || found == own_) return;
  const auto take = [](Material& material, const ColorSchemeAsset::ColorPreset& colors) {
    material.SetColor("_ColorMain", colors.Main);
    material.SetColor("_MidColor", colors.Mid);
    material.SetColor("_SpecColor", colors.Specular);
  };
  own_ = found;
  take(*trunk, own_->tower);
  take(*disk, own_->platform);
  take(*ball, own_->mc);
  // The player holds copies of its look's colours, so it must copy them again after a material has
  // changed.
  if (player) player->ShowColors();
}

const ColorSchemeAsset* TowerColours::ThemeNamed(const std::string& name) const {
  const auto found = std::ranges::find(themes, name, [](const ColorSchemeAsset* it) { return it->name; });
  return found == themes.end() ? nullptr : *found;
}

// ---- sky ----

void TowerColours::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  // The border is at x = 45, halfway between the tower and the island, so the sky changes in the
  // middle of a slide.
  const bool isAtIsland = camera && camera->Place().Position().x > GameCamera::BaseX / 2;
  const Ref<VortelBase> base = isAtIsland ? First<VortelBase>() : nullptr;
  const Ref<Diorama> island = base ? base->Shown() : nullptr;
  // At the island, the sky uses the plain theme of the island on show, without the number for
  // building progress. An unknown theme leaves the sky as it is.
  const ColorSchemeAsset* const wanted = island ? ThemeNamed(island->Info().theme) : own_;
  if (wanted && wanted != seen_) ShowSky(*wanted);
}

void TowerColours::ShowSky(const ColorSchemeAsset& colors) {
  // The first sky appears at once; later ones fade in over 0.3 s.
  const float seconds = seen_ ? 0.3f : 0;
  // Set before the fade ends, or OnFrame would restart the fade in every frame.
  seen_ = &colors;
  // Ends a fade that is still running, so that two do not write the same colours.
  StopTweens(sky);
  sky->ColorTo("_TopColor", colors.background.Mid, seconds).Play(sky);
  sky->ColorTo("_BottomColor", colors.background.Main, seconds).Play(sky);
}

}  // namespace game
