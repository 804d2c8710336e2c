#pragma once
#include <functional>
#include <limits>

#include "game/Game.h"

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
  virtual bool _onFever() const = 0;
  virtual bool _showScoreTextOnPlatformPass() const = 0;
  virtual bool IsBurning() const = 0;
  virtual Ref<Material> mcMat() const = 0;
  virtual Ref<Material> burningMat() const = 0;  // what the ball looks like in fever
  virtual Ref<Material> brokenMat() const = 0;
  virtual void OnCurentPlatformID(int current, int last) = 0;  // tells the subscribers of the ball's event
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

// Follows the ball down the tower: counts, scores and breaks the rings it passes, and charges the combo.
class PlatformProgressTracker {
 public:
  explicit PlatformProgressTracker(IPlatformProgressTrackerContext& ball) : player_(ball) {}

  // A ring passed without a bounce adds this to the combo; more than three of them charge it.
  static int ComboStep();
  static bool IsCharged(int combo);

  int platformsInRow = 0;  // passed without a bounce
  double lastPassTime = -std::numeric_limits<double>::infinity();

  void Update();  // in every frame while the ball is live
  // Before the ball touches something: in a long frame it falls past rings and lands, all at once.
  void CatchUp(const Transform& touched);
  // Breaks the ring that the ball is above, whichever one is given.
  void ForceDestroy(Ref<Transform> platform, bool isBounce, bool showFeedback);
  void SmashStart();                           // where the ball began, for a boost that takes it down from there
  void BreakLayer(GameObject& go, int combo);  // asked for by special rings
  void ResetForNewLevel();

 private:
  void LeaveStart(const Base& tower);
  void Pass(GameObject& ring);
  void BreakPassed(GameObject& ring);
  void TintBroken(GameObject& ring);
  void PassClean(bool scores);
  void ReportFall() const;
  void PassAfterBounce(bool scores);

  IPlatformProgressTrackerContext& player_;
  bool hasLeftStart_ = false;
  int lastNotifiedIndex_ = -1;
  int lastNotifiedCount_ = -1;
  Ref<GameObject> cachedPlatform_;
  Ref<GamePlatformView> cachedView_;
};

}  // namespace game
