#pragma once
#include <functional>
#include <limits>

#include "game/common/Game.h"

namespace game {
class Base;
class GamePlatformView;
class PlatformDestructionSystem;
class PlayerPowerUpSystem;
class PlayerPresentation;
class PlayerRunFlow;
class PlayerRunTracking;

class IPlatformProgressTrackerContext {
 public:
  virtual ~IPlatformProgressTrackerContext() = default;
  virtual void ReportScoreAward(int amount) = 0;
  virtual void ReportComboAward(int amount, bool force) = 0;
  virtual Ref<Transform>& currentPlatform() = 0;
  virtual int& currentPlatformId() = 0;
  virtual PlatformDestructionSystem& Destruction() = 0;
  virtual Ref<Particles> extraSplash() const = 0;
  virtual bool& isActive() = 0;
  virtual bool& isInBoost() = 0;
  virtual bool onFever() const = 0;
  virtual bool showScoreTextOnPlatformPass() const = 0;
  virtual bool IsBurning() const = 0;
  virtual Ref<Material> mcMat() const = 0;
  virtual Ref<Material> burningMat() const = 0;  // the ball's look in fever
  virtual Ref<Material> brokenMat() const = 0;
  virtual void OnCurentPlatformID(int current, int last) = 0;  // raises the ball's event
  virtual float pitch() const = 0;
  virtual PlayerPresentation& PlayerPresentationSystem() = 0;
  virtual PlayerRunFlow& PlayerRunFlowSystem() = 0;
  virtual PlayerRunTracking& PlayerRunTrackingSystem() = 0;
  virtual PlayerPowerUpSystem& PowerUps() = 0;
  virtual int& scoreInRow() = 0;
  virtual bool& setUpvelocity() = 0;
  virtual RoutineHandle StartRoutine(Routine routine) = 0;
  virtual Transform& transform() = 0;
};

// The present fall of the ball. Each level begins with a new one.
struct FallState {
  // Rings passed since the last bounce. The ring from which the ball falls counts as the first. Platforms below the
  // finish count, too, and usually continue the count.
  int platformsInRow = 0;
  double lastPassTime = -std::numeric_limits<double>::infinity();
};

// Follows the ball down the tower: counts, scores and breaks the rings that the ball passes, and charges the combo.
class PlatformProgressTracker : public FallState {
 public:
  explicit PlatformProgressTracker(IPlatformProgressTrackerContext& ball) : player_(ball) {}

  // The combo is counted in points: ComboStep for a landing, and ComboStep for each ring that the ball passes after it.
  static int ComboStep();
  static bool IsCharged(int combo);  // true once three rings were passed: the fever begins

  void Update();  // call in each frame while the ball is live
  // Counts the rings that the ball has passed on its way to `touched`. Call before handling a contact: in a long frame,
  // the ball may pass rings and land before the next Update.
  void CatchUp(const Transform& touched);
  // Breaks the ring directly below the ball. `platform` has no effect.
  void ForceDestroy(Ref<Transform> platform, bool isBounce, bool showFeedback);
  void SmashStart();                           // call when a boost begins; breaks the start platform
  void BreakLayer(GameObject& go, int combo);  // breaks the ring `go`; for PlatformMovementReaction
  void ResetForNewLevel();

 private:
  void LeaveStart(const Base& tower);
  void Pass(GameObject& ring);
  void BreakPassed(GameObject& ring);
  void TintBroken(GameObject& ring);
  void PassClean(bool scores);
  void ReportFall() const;
  void PassAfterBounce(bool scores);

  struct Level {
    bool hasLeftStart = false;
    int lastNotifiedIndex = -1, lastNotifiedCount = -1;
    Ref<GameObject> cachedPlatform = {};
    Ref<GamePlatformView> cachedView = {};
  };
  IPlatformProgressTrackerContext& player_;
  Level level_;  // new in each level, like FallState
};

}  // namespace game
