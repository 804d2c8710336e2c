#pragma once
#include "base/Routine.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {
class WorldV3HomeView;
struct CountryMilestonesContentModel;
struct WorldV3CountryModel;

// The home screen in the part of the game in which the player fills countries. Shows the current country and its
// progress.
class WorldV3HomeController : public SingletonMB<WorldV3HomeController> {
 public:
  static constexpr const char* PaintPlacement = "paintbucket_in_mainmenu";  // of the video for a paint bucket

  // ---- set in the scene ----
  Ref<WorldV3HomeView> homeView;
  // After a configured number of steps, the player is offered a paint bucket, which fills a part of the country for a
  // video. True: a step is a played level or a program start, and the count begins again only if the player has seen
  // the offer. False: each call of UpdateHome is a step.
  bool countsGames = false;

  void SetHomeVisibility(bool isVisible);
  bool IsHomeVisible() const;
  void SetPrizes(const CountryMilestonesContentModel& content);  // content of the gifts
  void UpdateHome();                                             // shows the current country and progress

 private:
  void OnStart() override;
  void ShowShape(const WorldV3CountryModel* country);
  void UpdateTextureDetails();  // called for each new shape
  // The paint bucket, which is offered from time to time.
  void OnPaintBucketClicked();
  void UpdatePaintBucket(float progress);
  bool IsPaintBucketDue(int interval);
  Routine OfferPaintBucket();
  RoutineHandle offering_;
  int gamesPlayed_ = -1;
  bool isBucketDue_ = false, isShapeNew_ = true;
};

}  // namespace game
