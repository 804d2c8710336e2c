#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Routine.h"
#include "engine/tween/Tween.h"
#include "game/meta/worldmap/fill/WorldV3AbstractCountryFillScreen.h"

namespace engine {
class Emitter;
}
namespace game {
class Confetti;
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillView;
class WorldV3OpponentLabelView;

// The screen after a level: its points stream out of their bar into the country, and one that gets full is celebrated.
// Lies on a screen of its own, asleep until Show.
class WorldV3CountryFillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<Picture> countryFlag;
  Ref<Label> countryTitle, levelText, gameplayFillViewText, tapToContinue;
  Ref<Label> countryFillText;  // how full it is; may be missing
  Ref<Slider> gameplayFillViewBar;
  Ref<Rect> gameplayFillView, header;                   // the points; what is said about a full country
  float gameplayFillXIn = -1500, gameplayFillXOut = 0;  // where the points are when they are gone, and when they flow
  float gameplayFillWithOpponentLabelY = 0;             // their height below a rival's name
  float headerGrowsFrom = 1;                            // to the size that the author gave it
  Ref<Label> headerText;
  Ref<Rect> flagWithPole;                           // stands in the middle of a full country; the flag flies to its top
  Ref<Rect> raysNew;                                // behind the country, brighter than those of the ground
  Ref<WorldV3OpponentLabelView> opponentLabelView;  // the rival who has the country
  Ref<Emitter> gameplayFillParticles;
  Ref<Confetti> countryCompleteConfetti;
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;
  Ref<Sound> sound;
  bool canBeHurried = false;        // a tap ends it while nothing is offered, given or celebrated
  float secondsToGoOn = 0;          // by itself, unless something is offered; 0: it waits for the player
  float secondsToConfetti = 0;      // of a full country; its flag needs 0.7 to its pole
  float secondsToCelebrate = 0.3f;  // a full country, before he may go on

  void Show(float fillAmount, float from, float to, const WorldV3CountryFillShow& how) override;
  void ApplyPaintbucket(float from, float to) override;
  Ref<Transform> PaintBucketTransform() const override;
  void ShowPaintbuckets();  // offers one; as soon as there is a video
  void OnRewardedVideoLoaded(bool isLoaded);
  void PlayCelebration();  // of a full country

 protected:
  struct Times {  // in seconds
    float points, country, number;
    float delay;                           // from when the points flow until the country grows
    float paint;                           // that flies from the points into the country
    float all;                             // until something else comes; with an offer it may be shorter
    std::optional<float> pointsStay = {};  // in their empty panel; none: until something else needs the room
    Ease countryEase = Ease::OutQuad, numberEase = Ease::Linear;
  };
  virtual Times TimesFor(float gain, float delay, bool offersPaintbucket) const;
  virtual Routine Offer(bool offersPaintbucket);                            // before the player may go on
  virtual float MostProgress() const { return 1; }                          // of ProgressEnd
  virtual bool OffersPaintbucket(const WorldV3CountryFillShow& how) const;  // when it would not make the country full
  virtual std::string PointsText(float points) const;                       // a share of a country
  virtual float FullBar(float fillAmount) const { return fillAmount; }      // the points that fill their bar
  virtual void SetStartState(float from, const WorldV3CountryFillShow& how);
  virtual void ClaimMilestones(float /*to*/) {}               // that lie on the way
  virtual bool HasClaimedMilestone() const { return false; }  // in this Show
  virtual void UpdateCountryFillTextValue(float countryFillValue, bool instantly);
  virtual void HideText();  // a full country speaks for itself
  virtual void HidePrompt();
  virtual Tween PromptComes(float seconds);  // the player may go on

  void InitializeInternal() override;
  void OnTappedInternal() override;
  void HideInternal() override;

  enum class Bucket { None, WaitsForVideo, Offered };
  Bucket bucket_ = Bucket::None;  // of paint, in this Show

 private:
  void OnFrame() override;
  void ShowTexts();
  void ShowCountry();
  void ShowOpponent();
  Routine Fill(float fillAmount, float from, float to, WorldV3CountryFillShow how);
  void Grow(float from, float to, const Times& times);
  Routine PourBucket(float from);
  void DrainPoints(float fillAmount, const Times& times);
  Tween SlidePointsOut() const;
  void UpdateGameplayFillValue(float gameplayFill, float totalFill);
  void UpdateCountryFillImageValue(float countryFillValue);
  void LetColourIn();  // into a country that was empty
  void UpdatePercent(float share);
  void LetPaintFly(Vec2 from, float seconds);
  void AimPaint();           // at the end of the country's colour
  Vec2 EndOfPoints() const;  // in their bar, on the canvas
  Vec2 FlagOnPole() const;   // its position there
  void Cheer();              // confetti, light and what is said
  void ShowTapToContinue();

  int shownPercent_ = -1;
  double heardAt_ = 0;
  std::vector<std::pair<Ref<Transform>, Vec3>> sizes_;  // of what grows and shrinks, as the author placed it
  Vec2 flagPlace_;
  bool isFlagOnPole_ = false;
  float height_ = 0;  // of the screen
  float gameplayFillY_ = 0;
  RoutineHandle filling_;
};

}  // namespace game
