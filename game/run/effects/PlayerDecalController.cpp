#include "game/run/effects/PlayerDecalController.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PoolManager.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformShape.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
using Mode = PlayerEffectsProfile::OverrideMode;

namespace {

// Returns the skin's splat shape. Empty if the skin has none for the current configuration.
std::optional<int> ShapeOf(const MeshSkinData& skin) {
  const NewSplatterVisualsConfig& config = Config<NewSplatterVisualsConfig>();
  const bool themed = LevelManager::CurrentType() == LevelType::FRUITS;
  if (config.UnifiedProjectorSplash) {
    return config.IsEnabled && !themed && skin.MeshSplashSpriteNew ? skin.MeshSplashSpriteNew : skin.meshSplashSprite;
  }
  return config.IsEnabled || themed ? std::nullopt : skin.meshSplashSprite;
}

// Some pieces are narrower than a whole ring: limits the paint to the piece.
void Trim(Overrides& look, const Transform& platform) {
  const Ref<PlatformMesh> piece = platform.FindAbove<PlatformMesh>();
  if (!piece || !piece->shape) return;
  const float middle = piece->circleRadius, half = piece->depth / 2;
  look.SetNumber("_InnerRadius", middle - half);
  look.SetNumber("_OuterRadius", middle + half);
}

}  // namespace

PlayerDecalController::PlayerDecalController(IPlayerDecalControllerContext& ball) : player_(ball) {
  constexpr std::size_t usualCount = 32;
  leases_.reserve(usualCount);
}

void PlayerDecalController::CheckDecals() {
  constexpr float dropSeconds = 0.2f;
  const int most = Config<SplashParticleConfig>().MaxDecals;
  if (most < 1 || std::ranges::count(leases_, true, &DecalLease::counts) < most) return;
  const auto oldest = std::ranges::find(leases_, true, &DecalLease::counts);
  if (!oldest->object) return;
  oldest->counts = false;
  Fade(*oldest, 0, dropSeconds, Ease::OutQuad);
}

void PlayerDecalController::CreateDecals() {
  const PlayerEffectsProfile* profile = player_.PlayerPresentationSystem().DecalProfile();
  if (profile && profile->decalMode == Mode::Disabled) return;
  const Ref<PoolManager> pools = player_.poolManager();
  const Ref<Transform> platform = player_.currentPlatform();
  if (!pools || !platform) return;
  const Ref<GameObject> object = pools->GetInstance(Constants::ABTests::Splash::c_SPLASH_ID());
  if (!object) return;

  // If the pool is limited, it returns the oldest splat, which may still be fading.
  if (const auto taken = std::ranges::find(leases_, object, &DecalLease::object); taken != leases_.end()) {
    Undress(*taken);
    leases_.erase(taken);
  }
  const Ref<Renderer> renderer = object->FindBelow<Renderer>();
  if (!renderer) return pools->FreeInstance(Constants::ABTests::Splash::c_SPLASH_ID(), *object);
  DecalLease& splat = leases_.emplace_back();
  splat.object = object;
  splat.renderer = renderer;
  splat.originalMaterial = renderer->SharedMaterial();
  splat.shape = renderer->overrides.Number("_Shape");
  splat.scale = object->Place().Scale();
  Place(object->Place(), *platform);
  Trim(renderer->overrides, *platform);
  Dress(splat);
}

void PlayerDecalController::Place(Transform& splat, Transform& platform) const {
  const Vec3 ball = player_.transform().Position();
  const float height = platform.Position().y + Config<SplashParticleConfig>().YOffset;
  const float turn = Random::OfDecoration().Between(0.0f, 360.0f);
  splat.SetParent(platform, Transform::Keep::World);
  splat.SetRotation(Rotation::Looking(-Vec3::Up, Vec3::Forward) * Rotation::Around(Vec3::Forward, turn));
  splat.SetPosition({ball.x, height, ball.z});
}

void PlayerDecalController::Dress(DecalLease& splat) {
  const PlayerEffectsProfile* profile = player_.PlayerPresentationSystem().DecalProfile();
  const bool replaces = profile && profile->decalMode == Mode::Replace;
  const Ref<BallDresser> skins = BallDresser::Instance();
  const SkinData* skin = skins ? skins->GetSkinData() : nullptr;
  Overrides& look = splat.renderer->overrides;
  if (skin) {
    const NewSplatterVisualsConfig& visuals = Config<NewSplatterVisualsConfig>();
    const bool plain = !visuals.IsEnabled && !visuals.UnifiedProjectorSplash;
    if (plain && player_.decalFadeOutMaterial()) splat.renderer->SetMaterial(player_.decalFadeOutMaterial());
    if (replaces && profile->decalMaterial) splat.renderer->SetMaterial(profile->decalMaterial);
    if (const std::optional<Color> color = SplashColor(skin->meshSkinData, plain)) look.SetColor("_Color", *color);
    if (const std::optional<int> shape = ShapeOf(skin->meshSkinData)) {
      look.SetNumber("_Shape", static_cast<float>(*shape));
    }
    const SplashParticleConfig& config = Config<SplashParticleConfig>();
    if (!config.PersistentDecals) Fade(splat, config.Delay, config.Duration, Ease::InOutSine);
  }
  if (replaces && profile->decalSprite) look.SetNumber("_Shape", static_cast<float>(*profile->decalSprite));
}

// Plain splats, which appear while NewSplatterVisualsConfig is off, are white or have the ball's colour in the colour
// scheme. Other splats have the current colour of the ball, unless the skin has its own.
std::optional<Color> PlayerDecalController::SplashColor(const MeshSkinData& skin, bool plain) const {
  const Ref<game::colorSchemen> colors = player_.colorSchemen();
  if (plain) {
    if (!colors || !skin.OverrideColor) return Color::White;
    const ColorSchemeAsset* const scheme = colors->GetCurrentColorScheme();
    return scheme ? std::optional(scheme->mc.Mid.WithAlpha(1)) : std::nullopt;
  }
  const Ref<Material> own = skin.colorsSplats ? player_.PlayerPresentationSystem().MaterialOverride() : nullptr;
  if (own && own->Has("_MidColor")) return own->Color("_MidColor");
  return colors ? std::optional(colors->GetSplashColor()) : std::nullopt;
}

// Fades from the current opacity to 0.
void PlayerDecalController::Fade(DecalLease& splat, float delay, float seconds, Ease ease) {
  const auto read = [](Renderer& renderer) { return renderer.overrides.Number("_Transparency"); };
  const auto write = [](Renderer& renderer, float part) { renderer.overrides.SetNumber("_Transparency", part); };
  splat.fading.Stop();
  if (!splat.renderer->overrides.Has("_Transparency")) write(*splat.renderer, 1);
  Sequence steps;
  steps.Then(TweenTo(*splat.renderer, read, write, 0.0f, seconds).Ease(ease).Delay(delay));
  steps.Call([this] { RemoveFaded(); });
  splat.fading = steps.Play(splat.object);
}

void PlayerDecalController::RemoveFaded() {
  std::erase_if(leases_, [this](DecalLease& splat) {
    const bool faded = splat.renderer && splat.renderer->overrides.Has("_Transparency") &&
                       splat.renderer->overrides.Number("_Transparency") == 0;
    if (faded) RemoveDecal(splat);
    return faded;
  });
}

void PlayerDecalController::Undress(DecalLease& splat) {
  splat.fading.Stop();
  if (!splat.renderer) return;
  splat.renderer->SetMaterial(splat.originalMaterial);
  splat.renderer->overrides.Clear();
  splat.renderer->overrides.SetNumber("_Shape", splat.shape);
  splat.object->Place().SetScale(splat.scale);
}

// Restores the size only after the splat has left its platform, which may be shrinking.
void PlayerDecalController::RemoveDecal(DecalLease& splat) {
  const Ref<PoolManager> pools = player_.poolManager();
  if (splat.object && pools) pools->FreeInstance(Constants::ABTests::Splash::c_SPLASH_ID(), *splat.object);
  Undress(splat);
}

void PlayerDecalController::RemoveDecals() {
  for (DecalLease& splat : leases_) RemoveDecal(splat);
  leases_.clear();
}

void PlayerDecalController::RemoveDecalsOn(const Transform& platform) {
  std::erase_if(leases_, [&](DecalLease& splat) {
    Ref<Transform> place = splat.object ? splat.object->Place().Parent() : nullptr;
    while (place && place.Get() != &platform) place = place->Parent();
    if (place) RemoveDecal(splat);
    return static_cast<bool>(place);
  });
}

}  // namespace game
