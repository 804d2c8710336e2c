#pragma once
#include "base/Routine.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class WorldV3HomeView;
struct CountryMilestonesContentModel;
struct WorldV3CountryModel;

// The home screen of players who fill countries: the outline of the present one, as full as it is.
class WorldV3HomeController : public SingletonMB<WorldV3HomeController> {
 public:
  static constexpr const char* PaintPlacement = "paintbucket_in_mainmenu";  // of the video for its bucket of paint

  // ---- placed by the author ----
  Ref<WorldV3HomeView> homeView;
  // What brings the next bucket of paint nearer: each level and each start of the game, and an offer counts when it
  // could be seen. False: each UpdateHome.
  bool countsGames = false;

  void SetHomeVisibility(bool isVisible);
  bool IsHomeVisible() const;
  void SetPrizes(const CountryMilestonesContentModel& content);  // of its gifts
  void UpdateHome();  // country and progress as they are now; it may be another country than before

 private:
  void OnStart() override;
  void ShowShape(const WorldV3CountryModel* country);
  void UpdateTextureDetails();  // when there is a new shape, whoever has asked for it
  // The bucket of paint, which is offered now and then.
  void OnPaintBucketClicked();
  void UpdatePaintBucket(float progress);
  bool IsPaintBucketDue(int interval);
  Routine OfferPaintBucket();
  RoutineHandle offering_;
  int gamesPlayed_ = -1;
  bool isBucketDue_ = false, isShapeNew_ = true;
};

}  // namespace game
