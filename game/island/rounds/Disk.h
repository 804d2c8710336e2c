#pragma once
#include <functional>
#include <vector>

#include "game/common/Game.h"

namespace game {
class Disk;

// An object on a disk that reacts to the ball.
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
  std::vector<Ref<GameObject>> Versus;  // parts of the disk that are shown if this object is missing
  std::function<void(DiskItem&)> OnItemHitted;

  void SetVersus(bool shown);

 private:
  void OnContactBegin(const Contact&) override { Hit(); }
  void OnTriggerEnter(Collider&) override { Hit(); }
  void Hit();
};

// A disk of the second mode's tower. Its children are its pieces.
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
  bool IsDestructible = true;  // the disk breaks when the ball has fallen past it
  std::vector<Ref<DiskItem>> platformItems;
  // True: the disk breaks like the rings of ordinary levels (see BreakRing). Pieces that would hide the ball shrink.
  bool breaksLikeRings = false;

  // Lets the pieces fly apart. After their flight, calls `onBroken`, and then destroys the disk with everything on it.
  // The routine's owner must outlive the disk.
  Routine destroyLayerCoroutine(Ref<Transform> ball, bool smashed, std::function<void()> onBroken);

  // ---- for callers outside this game ----
  void StartDestroyAnimation();  // breaks a disk that the ball has passed

 private:
  void OnCreated() override;
  void ShowWhole(bool whole);

  Ref<Renderer> newDiskMesh_;  // the whole disk as one mesh, until it breaks; may be null
  std::vector<Ref<Renderer>> allMeshRenderers_;
};

}  // namespace game
