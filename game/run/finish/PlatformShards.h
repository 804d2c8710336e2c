#pragma once
#include <optional>
#include <vector>

#include "game/run/finish/MultiplierFeedbackTuning.h"

namespace game {
class BonusEndPlatformView;

// Breaks the piece of a platform on which the ball has landed into flying wedges and small debris. Of the last platform
// of the bonus end, all pieces break. With `keepsLandedPieces`, all pieces break except for those that the ball
// touches. Wedges and debris are created in advance and reused.
class PlatformShards {
 public:
  // Call before each break. The first call creates wedges and debris in the scene `where`. `how` must outlive this
  // object.
  void Prepare(const MultiplierFeedbackTuning& how, Scene& where);
  void Break(BonusEndPlatformView& platform, Vec3 impact);
  void SpawnEffect(Vec3 position, std::optional<Color> platformColor) const;
  void Move();   // call in each frame
  void Clear();  // hides all pieces at once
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
  Pool chunkPool_, debrisPool_;  // pieces that are not in use
  std::vector<Shard> shards_;
};

}  // namespace game
