#pragma once
#include "base/Routine.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class WorldV3HomeView;

// The home screen of players who fill countries: the outline of the present one, as full as it is.
class WorldV3HomeController : public SingletonMB<WorldV3HomeController> {
 public:
  Ref<WorldV3HomeView> homeView;  // placed by the author

  void SetHomeVisibility(bool isVisible);
  bool IsHomeVisible() const;
  void UpdateHome();  // country and progress as they are now; it may be another country than before

 private:
  void OnStart() override;
  // The bucket of paint, which is offered now and then.
  void UpdatePaintBucket(float progress);
  void CountTowardsPaintBucket(int interval);
  Routine OfferPaintBucket();
  RoutineHandle offering_;
  int gamesPlayed_ = -1;
  bool isBucketDue_ = false;
};

}  // namespace game
