#pragma once
#include <vector>

#include "base/Routine.h"
#include "engine/tween/Tween.h"
#include "game/meta/worldmap/CountryMilestonesController.h"
#include "game/meta/worldmap/WorldV3AbstractCountryFillScreen.h"

namespace engine {
class Emitter;
}
namespace game {
class Confetti;
class CountryMilestonesPrizeBubbleView;
class CurrencyFlyFx;
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillView;

// The screen after a level: its points stream out of their bar into the country, gifts open on the way, and a country
// that gets full is celebrated. Lies on a screen of its own, asleep until Show.
class WorldV3CountryFillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<Picture> countryFlag;
  Ref<Label> countryTitle, countryFillText, levelText, gameplayFillViewText, tapToContinue;
  Ref<Slider> gameplayFillViewBar;
  Ref<Rect> gameplayFillView, header;  // the points; what is said about a full country
  Ref<Label> headerText;
  Ref<Rect> flagWithPole;  // stands in the middle of a full country; the flag flies to its top
  Ref<Rect> raysNew;       // behind the country, brighter than those of the ground
  struct {
    Ref<Rect> place;
    Ref<Picture> picture;
    Ref<Label> name;
  } opponentLabelView;  // the rival who has the country
  Ref<Emitter> gameplayFillParticles;
  Ref<Confetti> countryCompleteConfetti;
  Ref<Button> tapButton;
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;
  Ref<CurrencyFlyFx> prizeFly;
  struct Purse {
    Ref<Rect> place;  // asleep until something flies into it
    Ref<Picture> icon;
    Ref<Label> amount;
  } coins, gems;
  Ref<Sound> sound;

  void Show(float fillAmount, float from, float to, bool allowPaintbucket) override;
  void ApplyPaintbucket(float from, float to) override;
  void SetBlockerEnabled(bool isEnabled) override;
  void Hide() override;

 private:
  void OnCreated() override;
  void GoOn();
  void SetStartState(float from);
  void ShowOpponent();
  void ClaimMilestones(float from, float to);
  Routine Fill(float fillAmount, float from, float to, bool allowPaintbucket);
  void ShowPoints(float points, float all);
  void ShowCountry(float share);
  void LetPaintFly(Vec2 from, float seconds);
  void CollectPrize(const CountryMilestonesPrizeBubbleView& gift, const CountryMilestonesPrize& prize);
  void PlayCelebration();
  void ShowWhatNext(bool offersPaintbucket);
  void OnRewardedVideoLoaded(bool isLoaded);

  struct Gift {
    Ref<CountryMilestonesPrizeBubbleView> bubble;
    CountryMilestonesPrize prize;
  };
  std::vector<Gift> gifts_;     // that are paid, and open when the colour reaches them
  bool waitsForVideo_ = false;  // to offer a bucket
  int shownPercent_ = -1;
  Vec2 flagPlace_;
  RoutineHandle filling_;
};

}  // namespace game
