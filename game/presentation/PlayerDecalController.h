#pragma once
#include <vector>

#include "game/Game.h"

namespace game {
class colorSchemen;
class PlayerPresentation;
class PoolManager;

class IPlayerDecalControllerContext {
 public:
  virtual ~IPlayerDecalControllerContext() = default;
  virtual Ref<game::colorSchemen> colorSchemen() const = 0;
  virtual Ref<Transform>& currentPlatform() = 0;
  virtual Ref<Material> decalFadeOutMaterial() const = 0;
  virtual Ref<PoolManager>& m_PoolManager() = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual Transform& transform() = 0;
};

// The splats that the ball leaves on rings.
class PlayerDecalController {
 public:
  explicit PlayerDecalController(IPlayerDecalControllerContext& ball) : player(ball) {}

  void CheckDecals();  // drops the oldest when there are too many; right before CreateDecals
  void CreateDecals();
  void RemoveDecals();
  void RemoveSpots() { RemoveDecals(); }

 private:
  [[maybe_unused]] IPlayerDecalControllerContext& player;
};

}  // namespace game
