#pragma once
#include <functional>
#include <vector>

#include "game/Game.h"

namespace game {
class Disk;

// A thing on a disk that reacts to the ball.
class DiskItem : public Component {
 public:
  enum class DiskItemType {
    Breakable,
    Coin,
    BoostPowerup,
    ShieldPowerup,
    FeverPowerup,
    Boxer,
    Rotator,
    Wall,
    BigWall,
    Sticky,
    SwitchPlatform,
    Key
  };
  DiskItemType Type = DiskItemType::Breakable;
  std::vector<Ref<GameObject>> Versus;  // shown in its place
  std::function<void(DiskItem&)> OnItemHitted;

  void SetVersus(bool shown);

 private:
  void OnContactBegin(const Contact&) override { Hit(); }
  void OnTriggerEnter(Collider&) override { Hit(); }
  void Hit();
};

// A ring of the second mode's tower. Its children are its pieces.
class Disk : public Component {
 public:
  enum class DiskType {
    Begin,
    Easy,
    Mid,
    Hard,
    Asmr,
    Boss,
    Special,
    Glass,
    Moving,
    Flipping,
    Turning,
    Switch,
    Screw,
    Magnetic,
    InOut,
    Group,
    Start,
    Finish
  };
  DiskType diskType = DiskType::Begin;
  bool IsDestructible = true;  // the ball can fall past it
  std::vector<Ref<DiskItem>> platformItems;
  bool breaksLikeRings = false;  // as in the levels, where no piece hides the ball; otherwise all fly off in a row

  // Its pieces fly apart; then they and it are destroyed, with all that lies on them. `onBroken` comes right before.
  // Start it on something that lasts longer.
  Routine destroyLayerCoroutine(Ref<Transform> ball, bool smashed, std::function<void()> onBroken);
  void StartDestroyAnimation();  // the same by itself, as for one that the ball has passed

 private:
  void OnCreated() override;
  void ShowWhole(bool whole);

  Ref<Renderer> newDiskMesh_;  // all of it as one, until it breaks; few disks have that
  std::vector<Ref<Renderer>> allMeshRenderers_;
};

}  // namespace game
