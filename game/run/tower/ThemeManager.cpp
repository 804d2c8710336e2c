#include "game/run/tower/ThemeManager.h"

#include "base/Log.h"
#include "base/Routine.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/Objects.h"
#include "game/levels/ASMRPlatform.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/colorSchemen.h"

namespace game {

namespace {
void Write(const Ref<Material>& material, const ColorSet& colors) {
  if (!material) return;
  material->SetColor("_ColorMain", colors.main);
  material->SetColor("_MidColor", colors.mid);
  material->SetColor("_SpecColor", colors.spec);
}

// Sets the two colours of a sky: the lower and the upper one, as in the colour schemes.
void WriteSky(const Ref<Material>& sky, const ColorSet& colors) {
  Write(sky, colors);
  if (!sky) return;
  sky->SetColor("_BottomColor", colors.main);
  sky->SetColor("_TopColor", colors.mid);
}

void PutOn(const Ref<Renderer>& renderer, const Ref<Material>& material) {
  if (renderer && material) renderer->SetMaterial(material);
}

Ref<Material> TrunkMaterial() {
  const Ref<Base> tower = Base::Instance();
  const Ref<Renderer> look = tower && tower->mainBranch ? tower->mainBranch->FindBelow<Renderer>() : nullptr;
  return look ? look->SharedMaterial() : nullptr;
}
}  // namespace

void ThemeManager::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  if (bg) initialBackground_ = bg->SharedMaterial();
  if (pillarRenderer) initialPillar_ = pillarRenderer->SharedMaterial();
}

void ThemeManager::SetColorTheme(const ColorTheme* theme) {
  if (!theme) return;
  StopRoutines();
  colorTheme = theme;
  used = true;
  PutOn(bg, theme->useBackgroundImage ? theme->backgroundMat : initialBackground_);
  PutOn(pillarRenderer, theme->usePillarMat ? theme->pillarMat : initialPillar_);
  StartRoutine(ApplyColorsSoon());
  if (theme->useGradient) TintRings();
  RebindPlayerSkin();
}

// Waits until the colour scheme of the level has been applied, since it would otherwise replace the colours of the
// theme.
Routine ThemeManager::ApplyColorsSoon() {
  co_await Seconds(0.1);
  ApplyColorsNow();
}

void ThemeManager::ApplyColors() const {
  const ColorTheme& theme = *colorTheme;
  if (!theme.backgroundMat) WriteSky(bgPlaneMat, theme.bgColor);
  Write(mcMat, theme.mcColor);
  Write(platformMat, theme.platformColor);
  Write(dangerMat, theme.dangerColor);
  Write(TrunkMaterial(), theme.baseColor);
  for (const Ref<Material>& trail : {trailMat, trail1Mat, trail2Mat}) {
    if (trail) trail->SetColor("_ColorMain", theme.mcColor.mid);
  }
}

void ThemeManager::TintRings() const {
  const Ref<Base> tower = Base::Instance();
  const std::size_t count = tower ? tower->platforms.size() : 0;
  for (std::size_t i = 0; i + 1 < count; ++i) {
    const Ref<GameObject>& ring = tower->platforms[i];
    const Ref<ASMRPlatform> tinted = ring ? ring->Get<ASMRPlatform>() : nullptr;
    if (!tinted) continue;
    const float place = static_cast<float>(i + 1) / static_cast<float>(count - 1);
    tinted->SetMaterial(sharedPlatformMaterial, colorTheme->gradient.At(place));
  }
}

void ThemeManager::SelectColorTheme(int index, const std::vector<const ColorTheme*>& themes, LevelType type,
                                    bool additionalItems) {
  if (themes.empty()) {
    LogWarning("There is no colour theme for levels of type {}.", NameOf(type));
  } else {
    SetColorTheme(themes[static_cast<std::size_t>(std::max(index, 0)) % themes.size()]);
  }
  if (additionalItems) SetLevelItems(type);
}

void ThemeManager::SetLevelItems(LevelType type) {
  const Ref<SceneLoader> loader = SceneLoader::Instance();
  if (loader && !loader->IsSagaMap()) {
    Show(progressBar, true);
    Show(bossRibbon, false);
    Show(asmrRibbon, false);
  } else if (type == LevelType::BOSS || type == LevelType::ASRM) {
    Show(type == LevelType::BOSS ? bossRibbon : asmrRibbon, true);
    Show(progressBar, false);
  }
}

void ThemeManager::ApplyColorsNow() {
  if (const Ref<colorSchemen> scheme = Expected<colorSchemen>()) scheme->CompleteSchemeTweens();
  if (const Ref<Material> trunk = TrunkMaterial()) FinishTweens(trunk);
  if (colorTheme) ApplyColors();
}

static Color MidColorOf(const Ref<Material>& material) {
  return material ? material->Color("_MidColor") : Color::White;
}
Color ThemeManager::GetSplashColor() const { return colorTheme ? colorTheme->mcColor.mid : MidColorOf(mcMat); }
Color ThemeManager::GetPlatformColor() const {
  return colorTheme ? colorTheme->platformColor.mid : MidColorOf(platformMat);
}

void ThemeManager::SuspendForLevelTransition() { StopRoutines(); }

void ThemeManager::PrepareForNewLevel() {
  StopRoutines();
  if (const Ref<BallDresser> skins = Expected<BallDresser>()) skins->ClearThemeSkin();
  colorTheme = nullptr;
  used = false;
  PutOn(bg, initialBackground_);
  PutOn(pillarRenderer, initialPillar_);
  Show(bossRibbon, false);
  Show(asmrRibbon, false);
  Show(progressBar, true);
}

void ThemeManager::RebindPlayerSkin() {
  const Ref<BallDresser> skins = Expected<BallDresser>();
  if (!skins) return;
  if (colorTheme && colorTheme->playerSkin) {
    skins->ApplyThemeSkin(colorTheme->playerSkin);
  } else {
    skins->ClearThemeSkin();
  }
}

}  // namespace game
