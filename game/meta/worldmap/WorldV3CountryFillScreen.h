#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/meta/worldmap/CountryMilestonesController.h"
#include "game/meta/worldmap/WorldV3AbstractCountryFillScreen.h"

namespace engine {
class Emitter;
}
namespace game {
class Confetti;
class CountryMilestonesPrizeBubbleView;
class WorldV3CountryFillView;

// The screen after a level: its points stream out of their bar into the country, gifts open on the way, and a country
// that gets full is celebrated. Lies on a screen of its own, asleep until Show.
class WorldV3CountryFillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  std::vector<Ref<CountryMilestonesPrizeBubbleView>> prizeViews;  // in the country's area; may be none
  Ref<Picture> countryFlag;
  Ref<Label> countryTitle, countryFillText, gameplayFillViewText, tapToContinue, paintbucketText;
  Ref<Slider> gameplayFillViewBar;
  Ref<Rect> gameplayFillView, header;  // the points; what is said about a full country
  Ref<Label> headerText;
  Ref<Emitter> gameplayFillParticles;
  Ref<Confetti> countryCompleteConfetti;
  Ref<Button> tapButton, paintbucketButton;
  Ref<Sound> sound;

  void Show(float fillAmount, float from, float to, bool allowPaintbucket) override;
  void ApplyPaintbucket(float from, float to) override;
  void SetBlockerEnabled(bool isEnabled) override;
  void Hide() override;

 private:
  void OnCreated() override;
  void GoOn();
  void SetStartState(float from);
  void Fill(float fillAmount, float from, float to, bool allowPaintbucket);
  void ClaimMilestones(float from, float to);
  void ShowPoints(float points, float all);
  void ShowCountry(float share);
  void LetPaintFly(float seconds);
  void PlayCelebration();
  void ShowWhatNext(bool offersPaintbucket);

  struct Gift {
    Ref<CountryMilestonesPrizeBubbleView> bubble;
    CountryMilestonesPrize prize;
  };
  std::vector<Gift> gifts;  // that are paid, and open when the colour reaches them
  int shownPercent = -1;
  Playback filling;
};

}  // namespace game
