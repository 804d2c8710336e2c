#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Routine.h"
#include "engine/tween/Tween.h"
#include "game/world/country/WorldV3AbstractCountryFillScreen.h"

namespace engine {
class Emitter;
}
namespace game {
class Confetti;
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillView;
class WorldV3OpponentLabelView;

// The fill screen: points stream from their bar into the country, and a full country is celebrated. It is a screen of
// its own, inactive until Show.
class WorldV3CountryFillScreen : public WorldV3AbstractCountryFillScreen {
 public:
  // ---- set in the scene ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<Picture> countryFlag;
  Ref<Label> countryTitle, levelText, gameplayFillViewText, tapToContinue;
  Ref<Label> countryFillText;  // the progress; may be null
  Ref<Slider> gameplayFillViewBar;
  Ref<Rect> gameplayFillView, header;                   // panel of the points; header of a full country
  float gameplayFillXIn = -1500, gameplayFillXOut = 0;  // X of the hidden and of the visible panel
  float gameplayFillWithOpponentLabelY = 0;             // Y of the panel below a rival's name
  float headerGrowsFrom = 1;                            // initial scale of the header
  Ref<Label> headerText;
  Ref<Rect> flagWithPole;                           // in the middle of a full country; the flag flies to its top
  Ref<Rect> raysNew;                                // brighter rays behind the country
  Ref<WorldV3OpponentLabelView> opponentLabelView;  // the rival that owns the country
  Ref<Emitter> gameplayFillParticles;
  Ref<Confetti> countryCompleteConfetti;
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;
  Ref<Sound> sound;
  // A tap during the animation closes the screen, unless the screen offers a paint bucket, opens a gift or celebrates a
  // full country.
  bool canBeHurried = false;
  // How long the screen stays after the animation; twice as long for a full country. If this is 0, or if a paint bucket
  // is offered, the screen waits for a tap.
  float secondsToGoOn = 0;
  float secondsToConfetti = 0;      // before the confetti of a full country; the flag needs 0.7 to reach its pole
  float secondsToCelebrate = 0.3f;  // celebration of a full country before the player can continue

  void Show(float fillAmount, float from, float to, const WorldV3CountryFillShow& how) override;
  void ApplyPaintbucket(float from, float to) override;
  Ref<Transform> PaintBucketTransform() const override;
  void ShowPaintbuckets();  // offers a bucket as soon as a video is loaded
  void OnRewardedVideoLoaded(bool isLoaded);
  void PlayCelebration();  // call when the country is full

 protected:
  struct Times {                    // seconds
    float points, country, number;  // the points leave their bar; the country grows; its percentage counts up
    float delay;                    // between the start of the points and of the country's growth
    float paint;                    // stream of paint from the points into the country
    float all;  // until the celebration of a full country, the offer of a paint bucket, or the prompt to continue
    // How long the empty panel stays; unset: until a bucket is offered or the country is full.
    std::optional<float> pointsStay = {};
    Ease countryEase = Ease::OutQuad, numberEase = Ease::Linear;
  };
  virtual Times TimesFor(float gain, float delay, bool offersPaintbucket) const;
  virtual Routine Offer(bool offersPaintbucket);    // runs before the player can continue
  virtual float MostProgress() const { return 1; }  // upper limit of the country's progress after Show
  // With a full country or an opened gift, the screen offers no paint bucket, whatever this returns.
  virtual bool OffersPaintbucket(const WorldV3CountryFillShow& how) const;
  virtual std::string PointsText(float points) const;                   // `points`: fraction of a country
  virtual float FullBar(float fillAmount) const { return fillAmount; }  // a full bar, as a fraction of a country
  virtual void SetStartState(float from, const WorldV3CountryFillShow& how);
  virtual void ClaimMilestones(float /*to*/) {}               // opens all gifts up to this progress
  virtual bool HasClaimedMilestone() const { return false; }  // true if a gift was opened since Show
  virtual void UpdateCountryFillTextValue(float countryFillValue, bool instantly);
  virtual void HideText();  // called when the country is full
  virtual void HidePrompt();
  virtual Tween PromptComes(float seconds);  // animates the prompt to continue

  void InitializeInternal() override;
  void OnTappedInternal() override;
  void HideInternal() override;

  enum class Bucket { None, WaitsForVideo, Offered };
  Bucket bucket_ = Bucket::None;  // since Show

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
  void LetColourIn();  // animates the first colour in an empty country
  void UpdatePercent(float share);
  void LetPaintFly(Vec2 from, float seconds);
  void AimPaint();           // aims the flying paint at the edge of the filled part
  Vec2 EndOfPoints() const;  // end of the filled bar, on the canvas
  Vec2 FlagOnPole() const;   // the flag's position on the pole
  void Cheer();              // confetti, rays and header
  void ShowTapToContinue();

  int shownPercent_ = -1;
  double heardAt_ = 0;
  std::vector<std::pair<Ref<Transform>, Vec3>> sizes_;  // original scales of animated objects
  Vec2 flagPlace_;
  bool isFlagOnPole_ = false;
  float height_ = 0;  // of the screen
  float gameplayFillY_ = 0;
  RoutineHandle filling_;
};

}  // namespace game
