#pragma once
#include <optional>
#include <utility>

#include "base/Event.h"
#include "game/Game.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {
struct CountryMilestonesContentModel;

// How a country is shown while it fills.
struct WorldV3CountryFillShow {
  bool showFill = true;                      // with the points that flow into it
  float pauseDuration = 0.6f, delay = 0.3f;  // seconds before the points flow, and from then until it grows
  bool removeClaimedMilestones = true;       // gifts that it has passed are open already
  bool allowPaintbucket = true;
};

// After a level: the player's points flow into his country. WorldV3Controller sets what it shows, calls Show, and waits
// for Continue.
class WorldV3AbstractCountryFillScreen : public Component {
 public:
  // ---- placed by the author; any may be missing ----
  Ref<Button> tapButton;    // the whole screen
  Ref<GameObject> blocker;  // keeps fingers away from all that lies below it

  Event<> Continue;            // the player taps to go on
  Event<> PaintbucketClick;    // he uses a bucket; the controller answers with ApplyPaintbucket
  Event<> PaintBucketRvClick;  // he wants one for a video

  const WorldV3CountryModel* Country = nullptr;
  bool PaintbucketEnabled = false;
  float PaintbucketFillAmount = 0;  // of a country
  bool IsFirstTimeUserExperience = false, IsQuest = false;
  bool IsPaintbucket = false;                              // what is gained comes out of a bucket, not from a level
  bool IsLevelLost = false;                                // and brings less
  std::optional<WorldV3PlayerModel> StealingFromOpponent;  // whose country it is
  std::optional<std::pair<Color, Color>> Colors;           // of its full and its empty part; none: as they are

  void Initialize();                                               // once; hides it. Show and its start do it, too
  virtual void SetPrizes(const CountryMilestonesContentModel&) {}  // of gifts on the way
  // What the level gave and the country before and after, all as shares of a country. `to` may be above 1.
  virtual void Show(float fillAmount, float from, float to, const WorldV3CountryFillShow& how) = 0;
  virtual void ApplyPaintbucket(float from, float to) = 0;
  virtual Ref<Transform> PaintBucketTransform() const { return nullptr; }  // of the screen's bucket
  float ProgressEnd() const { return progressEnd_; }                       // where the last Show leads
  void SetBlockerEnabled(bool isEnabled);                                  // no touches while something is played
  void Hide();

  void OnTapped();
  void FireContinue() { Continue.Raise(); }
  void OnPaintbucketClicked() { FirePaintbucketClick(); }
  void FirePaintbucketClick() { PaintbucketClick.Raise(); }

 protected:
  virtual void InitializeInternal();
  virtual void OnTappedInternal() {}
  virtual void HideInternal() {}
  float progressEnd_ = 0;

 private:
  void OnStart() override { Initialize(); }
  bool isInitialized_ = false;
};

}  // namespace game
