#pragma once
#include <optional>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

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
  virtual Ref<PoolManager>& _poolManager() = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual Transform& transform() = 0;
};

// The splats that the ball leaves on rings. They lie there for a while and fade, the oldest sooner when there are too
// many. Each is on loan from the pool of splats.
class PlayerDecalController {
 public:
  explicit PlayerDecalController(IPlayerDecalControllerContext& ball);

  void CheckDecals();  // drops the oldest when there are too many; right before CreateDecals
  void CreateDecals();
  void RemoveDecals();
  void RemoveSpots() { RemoveDecals(); }
  void RemoveDecalsOn(const Transform& platform);  // before it is destroyed: the pool needs them again

 private:
  struct DecalLease {
    Ref<GameObject> object;
    Ref<Renderer> renderer;
    Ref<Material> originalMaterial;  // it gets this back, and its own shape and size
    float shape = 0;
    Vec3 scale;
    Playback fading;
    bool counts = true;  // until it is dropped
  };

  void Place(Transform& splat, Transform& platform) const;
  void Dress(DecalLease& splat);
  std::optional<Color> SplashColor(const MeshSkinData& skin, bool plain) const;
  void Fade(DecalLease& splat, float delay, float seconds, Ease ease);
  static void Undress(DecalLease& splat);  // it is again as the pool has made it
  void RemoveDecal(DecalLease& splat);
  void RemoveFaded();

  IPlayerDecalControllerContext& player_;
  std::vector<DecalLease> leases_;  // the oldest first
};

}  // namespace game
