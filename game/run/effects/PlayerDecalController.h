#pragma once
#include <optional>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class colorSchemen;
struct MeshSkinData;
class PlayerPresentation;
class PoolManager;

class IPlayerDecalControllerContext {
 public:
  virtual ~IPlayerDecalControllerContext() = default;
  virtual Ref<game::colorSchemen> colorSchemen() const = 0;
  virtual Ref<Transform>& currentPlatform() = 0;
  virtual Ref<Material> decalFadeOutMaterial() const = 0;
  virtual Ref<PoolManager>& poolManager() = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual Transform& transform() = 0;
};

// The splats that the ball leaves on rings. They stay for a while and fade. If there are too many, the oldest fades
// sooner. Each splat is borrowed from a pool.
class PlayerDecalController {
 public:
  explicit PlayerDecalController(IPlayerDecalControllerContext& ball);

  void CheckDecals();  // fades the oldest splat if there are too many; call right before CreateDecals
  void CreateDecals();
  void RemoveDecals();
  void RemoveSpots() { RemoveDecals(); }
  // Call before the platform is destroyed, since the pool needs the splats.
  void RemoveDecalsOn(const Transform& platform);

 private:
  struct DecalLease {
    Ref<GameObject> object;
    Ref<Renderer> renderer;
    Ref<Material> originalMaterial;  // the splat gets back this material, its shape and its size
    float shape = 0;
    Vec3 scale;
    Playback fading;
    bool counts = true;  // false after the splat was dropped because of too many splats
  };

  void Place(Transform& splat, Transform& platform) const;
  void Dress(DecalLease& splat);
  std::optional<Color> SplashColor(const MeshSkinData& skin, bool plain) const;
  void Fade(DecalLease& splat, float delay, float seconds, Ease ease);
  static void Undress(DecalLease& splat);  // restores the state in which the pool has created the splat
  void RemoveDecal(DecalLease& splat);
  void RemoveFaded();

  IPlayerDecalControllerContext& player_;
  std::vector<DecalLease> leases_;  // the oldest is first
};

}  // namespace game
