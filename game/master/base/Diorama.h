#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/data/DamageBuildingPlayerInfo.h"
#include "game/master/data/Dioramas.h"

namespace engine {
class Cutout;
}

namespace game {

// An island as it is seen: the ground with five buildings. It sways, and a building that is tapped wobbles.
class Diorama : public Component {
 public:
  bool IsAttackMode = false;  // a rival's: taps choose a target, and do not make it wobble
  float wobble = 0.6f;        // of a building that is tapped, as a share of its size

  // ---- placed by the author; all but the buildings may be missing ----
  std::vector<Ref<Cutout>> itemContainers;  // the buildings, by segment
  Ref<Cutout> ground;
  std::vector<Ref<Cutout>> plots;       // what is seen where nothing is built yet
  std::vector<Ref<Transform>> targets;  // where each building is marked: in its middle, but not over another mark

  void Dress(const DioramaInfo& info);  // before SetData; otherwise it looks like the first one
  const DioramaInfo& Info() const { return *info_; }
  void SetData(const std::vector<int>& segmentLevels, const std::vector<DamageBuildingData>& damages);

  void Grow(int segmentIndex);  // out of the ground, after it was built

  GameObject& GetItem(int segmentIndex) const;
  Vec3 MiddleOf(int segmentIndex) const;  // in the world, also of a building that is not there
  void Shake(bool IsEndShake);
  void KillTween();

 private:
  void OnCreated() override { KeepScales(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void KeepScales();  // of the buildings, to which they return
  void KeepTargetsApart();
  float HeightOf(std::size_t segment) const;  // of its picture, above the foot
  bool IsHit(std::size_t segment, Vec2 finger) const;
  void Wobble(std::size_t segment);

  const DioramaInfo* info_ = &Dioramas::Instance().At(0);
  std::vector<int> levels_;
  std::vector<float> originalScales_;
  Playback shake_;
};

}  // namespace game
