#pragma once
#include <optional>

#include "base/Event.h"
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3StateModel.h"

namespace game {

// After a level: the player's points flow into his country. WorldV3Controller sets what it shows, calls Show, and waits
// for Continue.
class WorldV3AbstractCountryFillScreen : public Component {
 public:
  Event<> Continue;            // the player taps to go on
  Event<> PaintbucketClick;    // he uses a bucket; the controller answers with ApplyPaintbucket
  Event<> PaintBucketRvClick;  // he wants one for a video

  const WorldV3CountryModel* Country = nullptr;
  bool PaintbucketEnabled = false;
  float PaintbucketFillAmount = 0;  // of a country
  bool IsFirstTimeUserExperience = false, IsQuest = false;
  bool IsPaintbucket = false;                              // what is gained comes out of a bucket, not from a level
  std::optional<WorldV3PlayerModel> StealingFromOpponent;  // whose country it is

  // What the level gave and the country before and after, all as shares of a country. `to` may be above 1.
  virtual void Show(float fillAmount, float from, float to, bool allowPaintbucket) = 0;
  virtual void ApplyPaintbucket(float from, float to) = 0;
  virtual void SetBlockerEnabled(bool isEnabled) = 0;  // no touches while the bucket is emptied
  virtual void Hide() = 0;
};

}  // namespace game
