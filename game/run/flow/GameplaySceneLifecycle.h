#pragma once
#include <exception>
#include <functional>
#include <vector>

#include "base/Turn.h"
#include "game/common/Game.h"

namespace engine {
class Scene;
}

namespace game {
enum class LevelChangeOrder;
class SurvivesLevelChange;

enum class LifecycleState { Ready = 0, Suspended = 1, Preparing = 2 };

// Reuses one loaded gameplay scene for level after level: freezes it between levels, builds the next level in it, and
// checks the ball's position before it switches everything on again.
class GameplaySceneLifecycle : public Component {
 public:
  LifecycleState State() const { return state_; }

  static Ref<GameplaySceneLifecycle> Find(Ref<Scene> scene);
  // Adds a lifecycle if the scene's game manager has none.
  static Ref<GameplaySceneLifecycle> Register(Ref<Scene> scene);

  // Calls this step for all active managers, in their order.
  static void Tell(void (SurvivesLevelChange::*step)());

  bool CanReuse() const;
  void Suspend();
  void Invalidate();  // cancels a running preparation; its callbacks are not called
  // Calls `ready` when the level is built, and `failed` at an error, even at one after `ready`. Calls neither if
  // Invalidate or Suspend interrupts the preparation. Does nothing while another preparation runs.
  void Prepare(std::function<void()> ready, std::function<void(std::exception_ptr)> failed);

 protected:
  void OnDestroyed() override { Invalidate(); }

 private:
  struct Switched {  // a component that a suspension switched off
    Ref<Component> component;
    bool enabled = false;  // before the suspension
  };
  struct HeldBody {
    Ref<Body> body;
    bool kinematic = false;
    bool detectsCollisions = false;
  };

  void SuspendManagers();
  void Freeze();
  template <class T>
  void SwitchOff(std::vector<Switched>& list);
  static void Restore(std::vector<Switched>& list);
  Routine RunPreparation(std::function<void()> ready, std::function<void(std::exception_ptr)> failed);
  void PrepareSurvivors(LevelChangeOrder before, LevelChangeOrder after);
  void BuildLevel();
  void Complete(const std::function<void()>& ready);
  void GiveBack();
  void OnLevelBuilt() { baseInitialized_ = true; }

  std::vector<Switched> looks_;       // renderers and colliders; switched on again before the next level is built
  std::vector<Switched> behaviours_;  // switched on again when the next level is complete
  std::vector<HeldBody> bodies_;
  std::vector<Ref<Sound>> loopingAudio_;
  std::vector<Ref<Particles>> ambientParticles_;
  RoutineHandle preparation_;
  Turn preparing_;
  bool baseInitialized_ = false;
  LifecycleState state_ = LifecycleState::Ready;
};

}  // namespace game
