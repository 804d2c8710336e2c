#pragma once
#include "game/common/Game.h"

namespace game {
class PlatformMesh;

class IPlatformDestructionSystemContext {
 public:
  virtual ~IPlatformDestructionSystemContext() = default;
  virtual Ref<Camera> m_camera() const = 0;
  virtual Transform& transform() = 0;
  virtual bool IsBurning() const = 0;
  virtual void OnBreakPlatform() = 0;  // raises the ball's event
  virtual RoutineHandle StartRoutine(Routine routine) = 0;
};

// Shows how rings break: their pieces fly away, fall and disappear.
class PlatformDestructionSystem {
 public:
  explicit PlatformDestructionSystem(IPlatformDestructionSystemContext& ball);

  // Breaks the ring, and deactivates it when its pieces have disappeared. If `fragmentsRoot` is set, the fragments
  // below it fly in place of the ring's pieces. ForceDestroyVisual starts this routine on the ball.
  Routine destroyLayerCoroutine(Ref<GameObject> layer, Ref<Transform> fragmentsRoot);
  void ForceDestroyVisual(GameObject& layer, Ref<Transform> fragmentsRoot);

  // ---- for callers outside this game ----
  // Returns the horizontal velocity of a flying piece. Its direction is outwards through the middle of the arc, and its
  // speed `chunkFanOut`. A piece without an arc flies forward with the speed `fallbackFanOut`.
  static Vec3 GetPlatformChunkForward(const Transform& piece, const Ref<PlatformMesh>& arc, float chunkFanOut,
                                      float fallbackFanOut);

 private:
  IPlatformDestructionSystemContext& player_;
};

}  // namespace game
