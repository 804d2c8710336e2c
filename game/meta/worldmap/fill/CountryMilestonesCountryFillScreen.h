#pragma once
#include <cmath>
#include <optional>

#include "game/meta/worldmap/fill/CountryMilestonesController.h"
#include "game/meta/worldmap/fill/WorldV3CountryFillScreen.h"

namespace game {
class CountryMilestonesPrizeBubbleView;
class CurrencyFlyFx;
class WorldV3CountryFillIndicatorView;

// The same with gifts, which open as the country grows past them, and a flag that moves along with the end of the
// colour.
class CountryMilestonesCountryFillScreen : public WorldV3CountryFillScreen {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillIndicatorView> fillIndicatorView;
  Ref<CurrencyFlyFx> prizeFly;
  struct Purse {
    Ref<Rect> place;  // asleep until something flies into it
    Ref<Picture> icon;
    Ref<Label> amount;
  } coins, gems;
  bool fillsBar = false;          // with the points of each level; else a full bar is a whole country
  float secondsToGrow = 0.3f;     // from when the points flow until the country grows, besides the delay of Show
  float HideFillHudDelay = 0.8f;  // seconds that the panel of the points stays when they have run out
  float secondsToOffer = 1;       // from the end of all else until a bucket of paint is offered

  CountryMilestonesCountryFillScreen() {
    secondsToConfetti = 1.1f;
    secondsToCelebrate = 1.4f;
  }

  void SetPrizes(const CountryMilestonesContentModel& content) override;
  void ApplyPaintbucket(float from, float to) override;

 private:
  void InitializeInternal() override;
  void OnLateFrame() override;
  Times TimesFor(float gain, float delay, bool offersPaintbucket) const override;
  Routine Offer(bool offersPaintbucket) override;
  float MostProgress() const override { return INFINITY; }
  bool OffersPaintbucket(const WorldV3CountryFillShow& how) const override;
  std::string PointsText(float points) const override;
  float FullBar(float fillAmount) const override { return fillsBar ? fillAmount : 1; }
  void SetStartState(float from, const WorldV3CountryFillShow& how) override;
  void ClaimMilestones(float to) override;
  bool HasClaimedMilestone() const override { return lastGiftClaimed_.has_value(); }
  void UpdateCountryFillTextValue(float countryFillValue, bool instantly) override;
  void HideText() override;
  void HidePrompt() override;
  Tween PromptComes(float seconds) override;
  void OnGiftClaimed(const CountryMilestonesGiftPrizeModel& prize, int index);
  void CollectPrize(const CountryMilestonesPrizeBubbleView& gift, const CountryMilestonesGiftPrizeModel& prize);

  std::optional<CountryMilestonesGiftPrizeModel> lastGiftClaimed_;  // in this Show
  int hiddenCoins_ = 0, hiddenGems_ = 0;                            // that are paid, and in gifts that are still closed
  int lastFillPercentage_ = -1;
  Vec2 indicatorPlace_;  // on the coast
};

}  // namespace game
