#include "game/run/tower/colorSchemen.h"

#include <algorithm>
#include <stdexcept>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/platform/Device.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/ThemeManager.h"

namespace game {
using Preset = ColorSchemeAsset::ColorPreset;

namespace {
constexpr float cyclingSeconds = 0.8f;
constexpr float feverSeconds = 0.25f;

void Fade(const Ref<Material>& material, const char* property, Color color, float seconds) {
  material->ColorTo(property, color, seconds).Play(material);
}

void SwitchTo(const Ref<Material>& material, const Preset& colors, float seconds) {
  if (!material) return;
  StopTweens(material);
  if (material->ShaderName() == "Unlit/SimpleGradient") {
    Fade(material, "_TopColor", colors.Mid, seconds);
    Fade(material, "_BottomColor", colors.Main, seconds);
    return;
  }
  if (material->ShaderName() == "Unlit/LevelBackgroundShader") {
    Fade(material, "_MiddleColor", colors.Mid, seconds);
    Fade(material, "_OuterColor", colors.Main, seconds);
    return;
  }
  Fade(material, "_ColorMain", colors.Main, seconds);
  Fade(material, "_MidColor", colors.Mid, seconds);
  Fade(material, "_SpecColor", colors.Specular, seconds);
}

void SetShininess(const Ref<Material>& material, float shininess) {
  if (material) material->SetNumber("_Shininess", shininess);
}

Preset ColorsOf(const Material& material) {
  Preset colors;
  colors.Capture(material);
  return colors;
}

// Skips the last index, which only the Set functions can reach.
int Next(int& index, int count) {
  if (++index >= count - 1) index = 0;
  return index;
}
}  // namespace

// ---- choosing a scheme ----

const ColorSchemeCollectionAsset& colorSchemen::colorSchemes() const {
  if (!colorSchemePool || colorSchemePool->schemes.empty()) throw std::logic_error("there are no colour schemes");
  return ChosenOf(*colorSchemePool);
}

const ColorSchemeCollectionAsset& colorSchemen::ChosenOf(const ColorSchemePool& pool) {
  const int index = Config<ColorSchemesConfig>().colorSchemeIndex, count = pool.Count();
  if (index >= 0 && index < count) return *pool[index];
  LogError(
      "Invalid remote config, trying to use color scheme '{}' but only {} scheme assets available in pool, "
      "falling back to default color scheme.",
      index, count);
  return *pool[0];
}

int colorSchemen::EffectiveColorSchemeIndex() const {
  const int index = Config<ColorSchemesConfig>().colorSchemeIndex;
  return colorSchemePool && index >= 0 && index < colorSchemePool->Count() ? index : 0;
}

const ColorSchemeAsset& colorSchemen::currentColorScheme() const {
  return *colorSchemes()[Base::currentLevel() + (EndlessGenerator::IsSelected() ? 4 : 0)];
}

// ---- applying a scheme ----

void colorSchemen::OnStart() {
  SetUpBackground();
  ApplyColorScheme(currentColorScheme(), true, startSeconds);
  ApplyGraphicsSettings();
}

void colorSchemen::ResetForNewLevel() {
  StopRoutines();
  isGlowing = false;
  usedColorScheme_ = nullptr;
  SetUpBackground();
  if (backgroundRef) backgroundRef->SetNumber("_LevelProgress", 0);
  ApplyColorScheme(currentColorScheme(), true, 0);
  ApplyGraphicsSettings();
}

void colorSchemen::SetUpBackground() {
  if (!backgroundRef) return;
  constexpr int firstThatFollowsTheBall = 8;
  const int collection = EffectiveColorSchemeIndex();
  const bool isLegacy = collection < currentBackgroundFromIndex;
  StopTweens(backgroundRef);
  if (const Ref<Material> look = isLegacy ? legacyBackgroundTemplate : currentBackgroundTemplate) {
    backgroundRef->TakeLook(*look);
  }
  backgroundRef->SetNumber("_HorizontalGradient", collection >= firstThatFollowsTheBall ? 1.0f : 0.0f);
  skyFollowsBall_ = collection >= firstThatFollowsTheBall && backgroundRef->Has("_LevelProgress");
}

// Moves the sky with the ball from the start to the finish. Below the finish the sky stays, since the bonus end changes
// the height of the finish.
void colorSchemen::OnLateFrame() {
  if (!backgroundRef || !skyFollowsBall_) return;
  const Ref<Base> tower = Base::Instance();
  const Ref<mc> ball = mc::Instance();
  if (!tower || !ball || !tower->startPlatform) return;
  const float start = tower->startPlatform->Place().Position().y, finish = tower->finishCoordY;
  float way = start > finish ? (ball->Place().Position().y - start) / (finish - start) : 0;
  if (ball->PlayerRunFlowSystem().IsBelowFinish()) way = 1;
  backgroundRef->SetNumber("_LevelProgress", std::clamp(way, 0.0f, 1.0f));
}

void colorSchemen::ApplyRandomColorScheme() {
  const ColorSchemeCollectionAsset& all = colorSchemes();
  ApplyColorScheme(*all[Random::OfDecoration().Below(all.Count())], true, 0.5f);
}

void colorSchemen::ApplyColorScheme(const ColorSchemeAsset& colorScheme, bool overrideLastUsedColorScheme,
                                    float timeDuration) {
  if (&colorScheme == usedColorScheme_) return;
  usedColorScheme_ = &colorScheme;
  LogInfo("--- Applying color scheme for {}", colorScheme.name);
  if (const Ref<Renderer> look = glow ? glow->FindBelow<Renderer>() : nullptr) {
    mcRefGlow_ = look->SharedMaterial();
    if (mcRefGlow_ && !mcRefGlowCopy_) mcRefGlowCopy_ = mcRefGlow_->Copy("Glow");
  }

  SwitchTo(mcRef, colorScheme.mc, timeDuration);
  SwitchTo(platformRef, colorScheme.platform, timeDuration);
  for (const Ref<Material>& trunk : baseCylinderRefs) SwitchTo(trunk, colorScheme.tower, timeDuration);
  SwitchTo(badassRef, colorScheme.badass, timeDuration);
  SwitchTo(backgroundRef, colorScheme.background, timeDuration);
  if (mcRefTransp && mcRefSuper) {
    const Color bright = mcRefSuper->Color("_SpecColor");
    SwitchTo(mcRefTransp, {bright, bright, bright}, timeDuration);
  }
  for (const Ref<Material>& trail : Trails()) {
    if (!trail) continue;
    StopTweens(trail);
    Fade(trail, "_ColorMain", colorScheme.mc.Mid, timeDuration);
  }
  ColourSpot(colorScheme.mc.Mid, timeDuration);
  if (overrideLastUsedColorScheme) lastAppliedColorScheme_ = &colorScheme;
  if (splashMat) {
    StopTweens(splashMat);
    Fade(splashMat, "_Color", GetSplashColor(), timeDuration);
  }
  WhitenSplash();
}

// Sets the effect to white, so that components such as BallTint can colour it.
void colorSchemen::WhitenSplash() {
  const Ref<mc> ball = mc::Instance();
  const Ref<Particles> splash = ball ? ball->OriginalSplash() : nullptr;
  if (!splash) return;
  ParticleStyle style = splash->Style();
  style.color = Color::White;
  splash->SetStyle(std::move(style));
}

void colorSchemen::ShowSkyOf(int level) {
  if (!backgroundRef) return;
  skyFollowsBall_ = false;
  backgroundRef->SetNumber("_LevelProgress", 0);
  SwitchTo(backgroundRef, colorSchemes()[level]->background, 0);
  FinishTweens(backgroundRef);
}

std::vector<Ref<Material>> colorSchemen::SchemeMaterials() const {
  std::vector<Ref<Material>> all = {mcRef,    platformRef, badassRef, backgroundRef, mcRefTransp,
                                    trailRef, trailGlobal, trailFog,  splashMat};
  all.insert(all.end(), baseCylinderRefs.begin(), baseCylinderRefs.end());
  if (spot) all.push_back(spot->SharedMaterial());
  return all;
}

void colorSchemen::CompleteSchemeTweens() {
  for (const Ref<Material>& material : SchemeMaterials()) {
    if (material) FinishTweens(material);
  }
}

void colorSchemen::ApplyGraphicsSettings() {
  const ImprovedGraphicsConfig& looks = Config<ImprovedGraphicsConfig>();
  if (backgroundRef) backgroundRef->SetNumber("_GradientRange", looks.BgGradientRange);
  for (const Ref<Material>& trunk : baseCylinderRefs) {
    // 1: the trunk has no stripes.
    if (trunk) trunk->SetNumber("_Hollow", looks.HasImprovedGameplayGraphics() ? 0.0f : 1.0f);
  }
  if (looks.UseFlatShading()) {
    for (const Ref<Material>& trunk : baseCylinderRefs) SetShininess(trunk, looks.FlatShadingShininess);
    SetShininess(platformRef, looks.FlatShadingShininess);
    SetShininess(badassRef, looks.FlatShadingShininess);
  }
  if (dLight) dLight->SetIntensity(1);
  const KWZAutoQualitySettingsConfig& config = Config<KWZAutoQualitySettingsConfig>();
  if (config.AdaptiveShadows) {
    if (IsHighEndDevice()) StartRoutine(AdaptShadows());
  } else if (config.ForceLightAngle) {
    StartRoutine(TurnLight());
  }
}

// Adapts shadows to the configuration. Shadows are hard on each device, and all objects receive them.
Routine colorSchemen::AdaptShadows() {
  co_await NextFrame();
  EnableShadowsUnsafe(true);
  Graphics::SetShadowDistance(static_cast<float>(Config<KWZAutoQualitySettingsConfig>().ShadowDistance));
  OrientLight();
}

void colorSchemen::EnableShadowsUnsafe(bool areThrown) { Graphics::SetShadows(areThrown); }

// Waits a frame, since the camera may still move the light.
Routine colorSchemen::TurnLight() {
  co_await NextFrame();
  OrientLight();
}

void colorSchemen::OrientLight() {
  if (!dLight) return;
  const KWZAutoQualitySettingsConfig& config = Config<KWZAutoQualitySettingsConfig>();
  const std::vector<float>& angles = config.ShadowLightEuler;
  if (config.DetachShadowLight) dLight->Place().SetParent(nullptr, Transform::Keep::World);
  if (angles.size() == 3) dLight->Place().SetRotation(Rotation::Euler(angles[0], angles[1], angles[2]));
}

bool colorSchemen::IsHighEndDevice() {
  const KWZAutoQualitySettingsConfig& config = Config<KWZAutoQualitySettingsConfig>();
  const float gigahertz = static_cast<float>(Device::Megahertz()) / 1000;
  const bool isSlow = config.MinCpuGhz > 0 && gigahertz > 0 && gigahertz < config.MinCpuGhz;
  return Device::MemoryMegabytes() >= config.MinRamMB && Device::CoreCount() >= config.MinCores && !isSlow;
}

// ---- fever ----

// Returns the theme of a bonus or boss level, or null.
static const ColorTheme* ThemeInUse() {
  const Ref<ThemeManager> themes = ThemeManager::Instance();
  return themes && themes->used ? themes->colorTheme : nullptr;
}

bool colorSchemen::UsesOriginalBallColors() {
  const Ref<mc> ball = mc::Instance();
  return !ball || ball->UsesOriginalFeverVFX;
}

void colorSchemen::SetFeverColors(Ref<Material> material, const Preset& colors) {
  if (material) SwitchTo(material, colors, Config<FeverVFXConfig>().EnableColorTweening ? feverSeconds : 0);
}

void colorSchemen::SetTrailColors(Color first, Color second, Color third) {
  const Color colors[] = {first, second, third};
  const std::vector<Ref<Material>> trails = Trails();
  for (std::size_t i = 0; i < trails.size(); ++i) {
    if (!trails[i]) continue;
    StopTweens(trails[i]);
    Fade(trails[i], "_ColorMain", colors[i], Config<FeverVFXConfig>().EnableColorTweening ? feverSeconds : 0);
  }
}

Ref<Material> colorSchemen::FeverLook(FeverTypes feverType) const {
  return feverType == FeverTypes::Gold && mcRefGold ? mcRefGold : mcRefSuper;
}

void colorSchemen::GlowOn(FeverTypes feverType) {
  const bool gold = feverType == FeverTypes::Gold;
  const Ref<Material> source = FeverLook(feverType);
  if (isGlowing || !source) return;
  isGlowing = true;
  const Preset colors = ColorsOf(*source);
  if (UsesOriginalBallColors()) SetFeverColors(mcRef, colors);
  SetTrailColors(colors.Mid, colors.Mid, colors.Mid);
  const Ref<Material> glowSource = gold && mcRefGlowGold ? mcRefGlowGold : mcRefGlowCopy_;
  if (!Config<EndlessModeConfig>().IsEnabled && glowSource) SetFeverColors(mcRefGlow_, ColorsOf(*glowSource));
}

void colorSchemen::GlowOff() {
  if (!isGlowing) return;
  isGlowing = false;
  if (!lastAppliedColorScheme_) return;
  const Preset colors = BallColors();
  if (UsesOriginalBallColors()) SetFeverColors(mcRef, colors);
  const Color first = ThemeInUse() ? colors.Mid : colors.Main, third = ThemeInUse() ? colors.Mid : colors.Specular;
  SetTrailColors(first, colors.Mid, third);
  if (!Config<EndlessModeConfig>().IsEnabled) SetFeverColors(mcRefGlow_, colors);
}

Preset colorSchemen::BallColors() const {
  if (const ColorTheme* const theme = ThemeInUse())
    return {theme->mcColor.main, theme->mcColor.mid, theme->mcColor.spec};
  return (lastAppliedColorScheme_ ? *lastAppliedColorScheme_ : currentColorScheme()).mc;
}

// Uses the theme directly, since the ball gets the colours of a theme only some time after its first landing.
Color colorSchemen::GetSplashColor() const {
  if (const ColorTheme* const theme = ThemeInUse(); theme && !isGlowing) return theme->mcColor.mid;
  return mcRef ? mcRef->Color("_MidColor") : Color::White;
}

void colorSchemen::OnDestroyed() {
  if (mcRefGlowCopy_) mcRefGlowCopy_->Destroy();
}

// ---- splats ----

void colorSchemen::ColourSpot(Color color, float seconds) {
  if (!spot) return;
  spot->overrides.SetColor("_Color", color);
  const Ref<Material> paint = spot->SharedMaterial();
  if (!paint) return;
  StopTweens(paint);
  Fade(paint, "_Color", color, seconds);
}

void colorSchemen::SwitchSpot() {
  const Ref<BallDresser> skins = BallDresser::Instance();
  const int skin = skins ? skins->currentSkinPlatform : 0;
  SetSpot(skin == 0 ? 0 : skin - 16);
}

void colorSchemen::SwitchSpotColor() {
  if (!mcRefColored) return;
  const int dice = Random::OfDecoration().Below(100);
  ColourSpot(mcRefColored->Color(dice < 33 ? "_SpecColor" : dice < 66 ? "_MidColor" : "_ColorMain"), 0);
}

// ---- debug controls ----

int colorSchemen::ChangeSpot() {
  SetSpot(Next(spotIndex_, static_cast<int>(spotMaterials.size())));
  return spotIndex_;
}
int colorSchemen::SwitchSkinColor() {
  SetSkinColor(Next(skinIndex_, colorSchemes().Count()));
  return skinIndex_;
}
int colorSchemen::ChangeSpotColor() {
  SetSpotColor(Next(spotColorIndex_, colorSchemes().Count()));
  return spotColorIndex_;
}
int colorSchemen::ChangeSplashColor(const std::vector<Ref<Renderer>>& renderers) {
  SetSplashColor(renderers, Next(splashColorIndex_, colorSchemes().Count()));
  return splashColorIndex_;
}
int colorSchemen::SwitchBackground() {
  SetBackgroundColor(Next(bgColorIndex_, colorSchemes().Count()));
  return bgColorIndex_;
}
int colorSchemen::SwitchTowerColors() {
  constexpr int count = 9;
  towerSchemeIndex_ = (towerSchemeIndex_ + 1) % count;
  SetTowerColors(towerSchemeIndex_);
  return towerSchemeIndex_;
}

void colorSchemen::SetSpot(int index) {
  if (!spot || index < 0 || index >= static_cast<int>(spotMaterials.size())) return;
  spot->overrides.SetNumber("_Shape", static_cast<float>(spotMaterials[static_cast<std::size_t>(index)]));
}
void colorSchemen::SetSkinColor(int index) {
  SwitchTo(mcRef, colorSchemes()[index]->mc, cyclingSeconds);
  if (!trailRef || !mcRef) return;
  StopTweens(trailRef);
  trailRef->SetColor("_ColorMain", mcRef->Color("_MidColor"));
}
void colorSchemen::SetSpotColor(int index) { ColourSpot(colorSchemes()[index]->mc.Specular, 0); }
void colorSchemen::SetSplashColor(const std::vector<Ref<Renderer>>& renderers, int) {
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && mcRef) renderer->SetMaterial(mcRef);
  }
}
void colorSchemen::SetBackgroundColor(int index) {
  SwitchTo(backgroundRef, colorSchemes()[index]->background, cyclingSeconds);
}
void colorSchemen::SetTowerColors(int index) {
  const ColorSchemeAsset& scheme = *colorSchemes()[index];
  SwitchTo(platformRef, scheme.platform, cyclingSeconds);
  for (const Ref<Material>& trunk : baseCylinderRefs) SwitchTo(trunk, scheme.tower, cyclingSeconds);
  SwitchTo(badassRef, scheme.badass, cyclingSeconds);
}

}  // namespace game
