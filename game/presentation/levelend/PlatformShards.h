#pragma once
#include <optional>
#include <vector>

#include "game/presentation/levelend/MultiplierFeedbackTuning.h"

namespace game {
class BonusEndPlatformView;

// Smashes the platform on which the ball has come to rest: its piece flies apart in wedges and small debris. All of
// them are made in advance and used again.
class PlatformShards {
 public:
  void Prepare(const MultiplierFeedbackTuning& how, Scene& where);  // before each break; all pieces stay there
  void Break(BonusEndPlatformView& platform, Vec3 impact);
  void SpawnEffect(Vec3 position, std::optional<Color> platformColor) const;
  void Move();   // in every frame
  void Clear();  // at once
  void Dispose();

 private:
  struct Shard {
    Ref<Transform> place;
    Vec3 velocity, spin, scale;
    float age = 0;
    bool debris = false;
  };
  struct Impact {
    Vec3 position, axis;
    float ballFall = 0;  // speed
  };
  using Pool = std::vector<Ref<Transform>>;

  Transform& NewChunk();
  Transform& NewDebris();
  Transform& Take(bool debris);
  void Return(const Shard& shard);
  void BreakPiece(Renderer& piece, const Impact& impact);
  void Start(Transform& place, const Impact& impact, bool debris);

  const MultiplierFeedbackTuning* tuning_ = nullptr;
  Ref<Transform> poolRoot_;
  Pool chunkPool_, debrisPool_;  // those at rest
  std::vector<Shard> shards_;
};

}  // namespace game
