#pragma once
#include <optional>
#include <utility>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {
struct CountryMilestonesContentModel;

// Options for showing how a country fills.
struct WorldV3CountryFillShow {
  bool showFill = true;                      // shows the points that flow into the country
  float pauseDuration = 0.6f, delay = 0.3f;  // seconds until the points flow, and from then until the country grows
  bool removeClaimedMilestones = true;       // shows gifts that were passed earlier as open
  bool allowPaintbucket = true;
};

// Shown after a level: the points flow into the country. WorldV3Controller sets the fields, calls Show, and waits for
// Continue.
class WorldV3AbstractCountryFillScreen : public Component {
 public:
  // ---- set in the scene; each may be null ----
  Ref<Button> tapButton;    // covers the whole screen
  Ref<GameObject> blocker;  // blocks touches on everything below

  Event<> Continue;            // the player has tapped, or the screen has been shown long enough
  Event<> PaintbucketClick;    // the player uses a bucket; the controller then calls ApplyPaintbucket
  Event<> PaintBucketRvClick;  // the player wants a bucket for a video

  const WorldV3CountryModel* Country = nullptr;
  bool PaintbucketEnabled = false;
  float PaintbucketFillAmount = 0;  // fraction of a country
  bool IsFirstTimeUserExperience = false, IsQuest = false;
  bool IsPaintbucket = false;                              // the gain comes from a bucket
  bool IsLevelLost = false;                                // no level was won: the player lost it, or used a bucket
  std::optional<WorldV3PlayerModel> StealingFromOpponent;  // the rival that owns the country
  std::optional<std::pair<Color, Color>> Colors;           // of the full and the empty part; unset: unchanged

  void Initialize();  // works once, and hides the screen; called by Show and at the start
  virtual void SetPrizes(const CountryMilestonesContentModel&) {}  // for the gifts within the country
  // The gain of the level, and the progress before and after it, as fractions of a country. `to` may be above 1.
  virtual void Show(float fillAmount, float from, float to, const WorldV3CountryFillShow& how) = 0;
  virtual void ApplyPaintbucket(float from, float to) = 0;
  virtual Ref<Transform> PaintBucketTransform() const { return nullptr; }  // the button for a bucket
  float ProgressEnd() const { return progressEnd_; }                       // progress after the last Show
  void SetBlockerEnabled(bool isEnabled);                                  // blocks touches during animations
  void Hide();

  void OnTapped();
  void FireContinue() { Continue.Raise(); }
  void FirePaintbucketClick() { PaintbucketClick.Raise(); }

  // ---- for callers outside this game ----
  void OnPaintbucketClicked() { FirePaintbucketClick(); }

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
