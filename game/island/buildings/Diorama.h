#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/DamageBuildingPlayerInfo.h"
#include "game/parts/islanddata/Dioramas.h"

namespace engine {
class Cutout;
}

namespace game {

// An island: its ground and five buildings. It floats up and down, and tapped buildings wobble.
class Diorama : public Component {
 public:
  bool IsAttackMode = false;  // true for a rival's island: a tap chooses a target, and no building wobbles
  float wobble = 0.6f;        // strength, as a fraction of the building's size

  // ---- set in the scene; only the buildings are required ----
  std::vector<Ref<Cutout>> itemContainers;  // the buildings, by number
  Ref<Cutout> ground;
  std::vector<Ref<Cutout>> plots;  // shown in place of missing and damaged buildings
  // In the middle of each building, with some distance between them. The hammers (BuildingSign) and the marks of
  // PanelAttackController follow these objects.
  std::vector<Ref<Transform>> targets;

  void Dress(const DioramaInfo& info);  // call before SetData; otherwise the first island's look is used
  const DioramaInfo& Info() const { return *info_; }
  void SetData(const std::vector<int>& segmentLevels, const std::vector<DamageBuildingData>& damages);

  void Grow(int segmentIndex);  // animates a building after it was built, upgraded or repaired

  GameObject& GetItem(int segmentIndex) const;
  Vec3 MiddleOf(int segmentIndex) const;  // in world space; valid also for a missing building
  void Shake(bool IsEndShake);            // true: a strong, short shake for a hit; false: trembles for 1.6 s
  void KillTween();

 private:
  void OnCreated() override { KeepScales(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void KeepScales();  // stores the buildings' original scales
  void KeepTargetsApart();
  float HeightOf(std::size_t segment) const;  // height of the picture above the building's foot
  bool IsHit(std::size_t segment, Vec2 finger) const;
  void Wobble(std::size_t segment);

  const DioramaInfo* info_ = &Dioramas::Instance().At(0);
  std::vector<int> levels_;
  std::vector<float> originalScales_;
  Playback shake_;
};

}  // namespace game
