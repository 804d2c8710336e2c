/*
 * Plays the gain of a level in sequence: Show resets the screen and starts the routine Fill, which
 * waits, drains the bar of points, grows the country, celebrates a full one, and ends with the
 * offer of a bucket and the prompt. Most movements are tweens that run beside the routine; it
 * keeps step with them by waiting for the seconds in Times. A tap, a bucket video, Hide or a new
 * Show stops the routine through filling_, while bucket_ tells whether an offer is waiting for a
 * video or visible.
 */
#include "game/world/country/WorldV3CountryFillScreen.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Label.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/texts/PercentText.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryShapesController.h"
#include "game/world/country/PaintBucketInMainMenuButtonView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/map/WorldV3HapticsController.h"
#include "game/world/map/WorldV3OpponentLabelView.h"
#include "game/world/state/WorldV3CountryModel.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

namespace {
constexpr float full = WorldV3Controller::fullCountry;
constexpr float slide = 0.25f;   // seconds for the panel of points to slide in or out
constexpr float longest = 1.9f;  // seconds for the growth of a country

// Rounds to the nearest percent, so 0.236 is shown as 24.
int Percent(float share) { return RoundToInt(share * 100.0); }
}  // namespace

// Records the places and scales of the scene before anything has moved. SetStartState returns to
// them in each Show.
void WorldV3CountryFillScreen::InitializeInternal() {
  WorldV3AbstractCountryFillScreen::InitializeInternal();
  flagPlace_ = countryFlag->Area().Position();
  gameplayFillY_ = gameplayFillView->Position().y;
  std::vector<Ref<Rect>> pieces = {header, flagWithPole, raysNew};
  pieces.insert(pieces.end(), {countryFlag->Area(), countryFillView->Area(), tapToContinue->Area()});
  if (countryFillText) pieces.push_back(countryFillText->Area());
  for (const Ref<Rect>& piece : pieces) sizes_.emplace_back(piece->Place(), piece->Place().Scale());
  paintBucketInMainMenuButtonView->Click.Add(this, [this] {
    filling_.Stop();  // what follows waits until the video is over
    PaintBucketRvClick.Raise();
  });
  // Subscribed once for all shows; the handler ignores the event unless bucket_ waits for a video.
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &WorldV3CountryFillScreen::OnRewardedVideoLoaded);
}

// The routine must end before Continue is raised, or it could still show the prompt or go on by
// itself. Running tweens are left alone here; HideInternal stops them.
void WorldV3CountryFillScreen::OnTappedInternal() { filling_.Stop(); }

void WorldV3CountryFillScreen::Show(float fillAmount, float from, float to, const WorldV3CountryFillShow& how) {
  // Show may come before OnStart. Initialize hides the object, so it has to run before the
  // activation below.
  Initialize();
  Object().SetActive(true);
  SetEnabled(true);  // OnLateFrame moves the flag
  // A subclass may allow more than a full country, but the animation ends at 1: with a limit of 2
  // and `to` at 1.3, progressEnd_ is 1.3 and `end` is 1.
  progressEnd_ = std::clamp(to, 0.0f, MostProgress());
  const float end = std::min(progressEnd_, 1.0f);
  // Places and resets the gifts, so an override of ClaimMilestones must run after it.
  SetStartState(from, how);
  ClaimMilestones(end);  // paid first, so that nothing is lost if the program ends during the animation
  filling_ = Routines::Start(Fill(fillAmount, from, end, how), this);  // continues while hidden, as tweens do
}

// Replays the growth without the panel of points; the paint comes from the bucket instead. A
// `fillAmount` of 0 is fine, because the bar treats it as empty.
void WorldV3CountryFillScreen::ApplyPaintbucket(float from, float to) {
  const bool before = std::exchange(IsPaintbucket, true);
  Show(0, from, to, {.showFill = false, .pauseDuration = 0, .delay = 0, .allowPaintbucket = false});
  IsPaintbucket = before;  // the next Show displays the points of a level again
}
Ref<Transform> WorldV3CountryFillScreen::PaintBucketTransform() const {
  return paintBucketInMainMenuButtonView->button->Place();
}

void WorldV3CountryFillScreen::HideInternal() {
  // Stops the routine first, so that it can't start another tween after StopTweens.
  filling_.Stop();
  StopTweens(*this);
  bucket_ = Bucket::None;
}

// ---- before the animation ----

void WorldV3CountryFillScreen::SetStartState(float from, const WorldV3CountryFillShow& how) {
  HideInternal();  // stops a running animation
  // No percentage equals -1, so the first UpdatePercent of a show counts as a change, even at 0.
  shownPercent_ = -1;
  paintBucketInMainMenuButtonView->SetFillAmount(Percent(PaintbucketFillAmount));
  paintBucketInMainMenuButtonView->SetEnabled(false, true);
  if (const Ref<Rect>& flying = paintBucketInMainMenuButtonView->paintBucketParent) flying->Object().SetActive(false);
  for (const Ref<Rect>& later : {header, flagWithPole, raysNew}) later->Object().SetActive(false);
  countryCompleteConfetti->Clear();
  gameplayFillParticles->Clear();
  countryFillView->SetGlow(0);
  countryFlag->Area().SetPosition(flagPlace_);
  isFlagOnPole_ = false;
  // A stopped tween leaves its scale half-way, and relative tweens would build on that. Hence each
  // show begins with the recorded scales.
  for (const auto& [piece, size] : sizes_) piece->SetScale(size);
  HidePrompt();

  ShowTexts();
  gameplayFillView->Object().SetActive(how.showFill && !IsFirstTimeUserExperience && !IsQuest && !IsPaintbucket);
  // Selects the shape whose coast determines the places of gifts and number, so it precedes
  // SetMilestonePositions and NumberPlace.
  ShowCountry();
  ShowOpponent();
  countryFillView->SetMilestonePositions();
  if (how.removeClaimedMilestones) countryFillView->SetMilestonesClaimedUntil(from);
  if (IsQuest || IsFirstTimeUserExperience) countryFillView->SetMilestonesEnabled(false);
  // NumberPlace avoids active gifts, so their places and visibility must be settled by now.
  if (countryFillText) countryFillText->Area().SetPosition(countryFillView->NumberPlace());
}

void WorldV3CountryFillScreen::ShowTexts() {
  headerText->SetText(LocalizationManager::GetString(IsQuest ? "INSTANT_TAKEOVER" : "COMPLETED"));
  const bool hasLedOn = !IsLevelLost && LevelChoice::LastWon() == LevelType::NORMAL;  // false after a bonus level
  // With 41 stored, the text shows 41 after a won normal level, and 42 after a lost level, a
  // bucket or a bonus level.
  const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) + (hasLedOn ? 0 : 1);
  levelText->SetText(LocalizationManager::GetString("LEVEL", std::to_string(level)));
}

void WorldV3CountryFillScreen::ShowCountry() {
  const WorldV3CountryModel* const shown = IsFirstTimeUserExperience ? nullptr : Country;
  countryFlag->Object().SetActive(shown != nullptr);
  countryTitle->Object().SetActive(shown != nullptr);
  if (const auto shapes = Expected<CountryShapesController>()) shapes->ShowShape(shown);
  if (shown) {
    countryFlag->SetSprite(shown->Flag());
    countryTitle->SetText(LocalizationManager::Capitals(shown->Title()));
  }
  if (!Colors) return;
  countryFillView->SetColors(*Colors);
  // The painter holds its own copy of the colour and doesn't depend on Colors later.
  gameplayFillViewBar->SetPainter(
      [color = Colors->first](Brush& brush, Vec2 size, float share) { Moulded(brush).Bar({}, size, share, 8, color); });
}

void WorldV3CountryFillScreen::ShowOpponent() {
  const bool isStealing = StealingFromOpponent && !IsFirstTimeUserExperience;  // the first levels fill no country
  opponentLabelView->SetEnabled(isStealing);
  if (isStealing) {
    opponentLabelView->SetPlayer(*StealingFromOpponent, LocalizationManager::GetString("IN_POSSESSION_OF"));
  }
  // Asks the label's object instead of isStealing, so that the panel makes room just when the
  // label is really active.
  const bool makesRoom = opponentLabelView->Object().IsActive();
  // gameplayFillXOut is the visible place, in spite of its name. This also brings back a panel
  // that SlidePointsOut moved away in an earlier show.
  gameplayFillView->SetPosition({gameplayFillXOut, makesRoom ? gameplayFillWithOpponentLabelY : gameplayFillY_});
}

// ---- filling the country ----

// A larger gain is counted for longer.
WorldV3CountryFillScreen::Times WorldV3CountryFillScreen::TimesFor(float gain, float delay,
                                                                   bool offersPaintbucket) const {
  constexpr float points = 1;
  // A gain of 0.075 is half of 0.15 and counts for 0.38 + 0.76 = 1.14 seconds; from 0.15 on,
  // counting takes 1.9, as long as the growth. With an offer, `all` is 1, so the bucket can appear
  // while the country still grows. Otherwise a delay of 0.3 gives 2.2.
  return {.points = points,
          .country = longest,
          .number = 0.38f + 1.52f * std::clamp(gain / 0.15f, 0.0f, 1.0f),
          .delay = delay,
          .paint = points,
          .all = offersPaintbucket ? points : delay + longest};
}
bool WorldV3CountryFillScreen::OffersPaintbucket(const WorldV3CountryFillShow&) const {
  return PaintbucketEnabled && !IsQuest && !IsFirstTimeUserExperience;
}

// `how` is taken by value, because the routine outlives the call: ApplyPaintbucket passes a
// temporary that is gone after the first wait.
Routine WorldV3CountryFillScreen::Fill(float fillAmount, float from, float to, WorldV3CountryFillShow how) {
  // The offer is decided before the first wait and holds for the whole run. An opened gift or a
  // full country rules it out.
  const bool isFull = to >= full, offersPaintbucket = !isFull && !HasClaimedMilestone() && OffersPaintbucket(how);
  // An empty country starts without colour; Grow lets it in after the delay.
  countryFillView->SetSlidersActive(from > 0);
  UpdateGameplayFillValue(fillAmount, FullBar(fillAmount));
  UpdateCountryFillImageValue(from);
  UpdateCountryFillTextValue(from, true);
  SetBlockerEnabled(true);  // last, so that a screen with missing references can be tapped away
  if (IsPaintbucket) co_await PourBucket(from);
  co_await Seconds(how.pauseDuration);
  if (canBeHurried && !isFull && !offersPaintbucket && !HasClaimedMilestone()) SetBlockerEnabled(false);

  const Times times = TimesFor(to - from, how.delay, offersPaintbucket);
  // ApplyPaintbucket has restored IsPaintbucket by the time the routine has waited, so it is
  // showFill = false that prevents a second stream of paint here.
  if (how.showFill && !IsPaintbucket) LetPaintFly(EndOfPoints(), times.paint);
  // Asks the panel rather than how.showFill, since SetStartState also hides it for quests, first
  // levels and buckets.
  if (gameplayFillView->Object().IsActive()) DrainPoints(fillAmount, times);
  // TimesFor above returns how.delay unchanged, which makes the last argument 0. An override with
  // a longer delay postpones the haptics by the difference.
  WorldV3HapticsController::PlayFillHaptics(*this, times.points, times.delay - how.delay);  // when the points arrive
  Grow(from, to, times);
  // Nothing reports that the tweens are done, so an override of TimesFor must choose `all` to fit
  // the other times.
  co_await Seconds(times.all);
  if (isFull) {
    opponentLabelView->SetEnabled(false);
    PlayCelebration();
    co_await Seconds(secondsToCelebrate);
  }
  // A gift may open longer than the growth or the celebration lasts; the offer and the prompt wait
  // for it.
  co_await Until([this] { return !countryFillView->IsAnyMilestoneAnimating(); });

  co_await Offer(offersPaintbucket);
  ShowTapToContinue();
  if (secondsToGoOn <= 0) co_return;
  co_await Seconds(isFull ? 2 * secondsToGoOn : secondsToGoOn);
  // Checked after the wait, since a video may have loaded meanwhile. If the bucket still waits for
  // one, the screen goes on without the offer.
  if (bucket_ != Bucket::Offered) OnTapped();
}

void WorldV3CountryFillScreen::Grow(float from, float to, const Times& times) {
  // Waves run for `longest`, even if an override of TimesFor changes the time of the growth.
  countryFillView->AnimateHandles(longest, times.delay);
  if (from <= 0) CallAfter(this, Seconds(times.delay), [this] { LetColourIn(); });
  const auto grow = [this](double share) { UpdateCountryFillImageValue(static_cast<float>(share)); };
  const auto count = [this](double share) { UpdatePercent(static_cast<float>(share)); };
  // Edge and number cover the same range in separate tweens. After a small gain, the number is
  // done while the colour still moves.
  Change(from, to, times.country, grow).Delay(times.delay).Ease(times.countryEase).Play(this);
  Change(from, to, times.number, count).Delay(times.delay).Ease(times.numberEase).Play(this);
}

// Fill awaits this routine before the prompt, so an override can take its own time. Here it ends
// at once and leaves the offer on the screen.
Routine WorldV3CountryFillScreen::Offer(bool offersPaintbucket) {
  if (offersPaintbucket) ShowPaintbuckets();
  co_return;
}

Routine WorldV3CountryFillScreen::PourBucket(float from) {
  constexpr Vec2 above = {-60, 230};  // above the edge of the colour
  PaintBucketInMainMenuButtonView& offer = *paintBucketInMainMenuButtonView;
  const Tween flight =
      offer.PlayApplyAnimation(countryFillView->Area().ToCanvas(countryFillView->CenterAt(from) + above));
  flight.Play(this);
  // The paint starts 0.2 seconds before the flight ends, so that the bucket seems to pour as it
  // arrives.
  co_await Seconds(flight.Duration() - 0.2f);
  // Read after the wait, when the bucket is near the end of its flight. Without a
  // paintBucketParent, the paint comes from the button.
  const Rect& source = offer.paintBucketParent ? *offer.paintBucketParent : offer.button->Area();
  LetPaintFly(source.Center() + Vec2{90, -30}, 0.7f);
}

void WorldV3CountryFillScreen::DrainPoints(float fillAmount, const Times& times) {
  const auto show = [this, fillAmount](double points) {
    // The full bar stays fixed while the points fall: with a gain of 0.12 and FullBar unchanged,
    // 0.06 shows a half-filled bar.
    UpdateGameplayFillValue(static_cast<float>(points), FullBar(fillAmount));
    // Follows the shrinking end of the bar, so the value must be updated first.
    gameplayFillParticles->SetSource(gameplayFillParticles->Area().FromCanvas(EndOfPoints()));
  };
  Sequence steps;
  steps.Then(Change(fillAmount, 0, times.points, show).Ease(times.countryEase));
  if (times.pointsStay) steps.Pause(*times.pointsStay).Then(SlidePointsOut());
  steps.Play(this);
}
Tween WorldV3CountryFillScreen::SlidePointsOut() const {
  // Keeps the Y that ShowOpponent has chosen; just X changes.
  return gameplayFillView->MoveTo({gameplayFillXIn, gameplayFillView->Position().y}, slide);
}

void WorldV3CountryFillScreen::UpdateGameplayFillValue(float gameplayFill, float totalFill) {
  // A total of 0, as with a bucket, gives an empty bar instead of a division by zero.
  gameplayFillViewBar->SetValue(totalFill > 0 ? std::clamp(gameplayFill / totalFill, 0.0f, 1.0f) : 0);
  gameplayFillViewText->SetText(PointsText(gameplayFill));
}
Vec2 WorldV3CountryFillScreen::EndOfPoints() const {
  const Rect& bar = gameplayFillViewBar->Area();
  // With the panel hidden, the middle of the bar serves as the source.
  if (!gameplayFillView->Object().IsActive()) return bar.Center();
  return bar.ToCanvas({bar.Size().x * gameplayFillViewBar->Value(), bar.Size().y / 2});
}
std::string WorldV3CountryFillScreen::PointsText(float points) const {
  // 0.1234 becomes 12.34, or 12,34 if DecimalPoint returns a comma.
  std::string number = Format("{:.2f}", points * 100);
  std::ranges::replace(number, '.', AbbrevationUtility::DecimalPoint());
  return PercentText(number);
}

void WorldV3CountryFillScreen::UpdateCountryFillImageValue(float countryFillValue) {
  // SetValue also passes the share to the gifts, so the growth itself lets them open. The paint is
  // aimed afterwards, at the new edge.
  countryFillView->SetValue(countryFillValue);
  AimPaint();
}
void WorldV3CountryFillScreen::LetColourIn() {
  countryFillView->SetSlidersActive(true);
  countryFillView->AnimateHandleIn();
}
void WorldV3CountryFillScreen::AimPaint() {
  const Vec2 front = countryFillView->Area().ToCanvas(countryFillView->CenterAt(countryFillView->Value()));
  gameplayFillParticles->SetTarget(gameplayFillParticles->Area().FromCanvas(front));
}

// Plays a sound for each percent, but not too often.
void WorldV3CountryFillScreen::UpdatePercent(float share) {
  UpdateCountryFillTextValue(share, false);
  const int percent = Percent(share);
  constexpr double shortest = 0.08;  // seconds between two sounds
  const double now = Clock::RealTime();
  // shownPercent_ changes even if the sound is skipped, so a percent that comes too early stays
  // silent and isn't made up for. Counting 15 percent in 1.9 seconds leaves about 0.127 between
  // steps, and each is heard; 40 percent leave 0.0475, and roughly every second one is.
  if (std::exchange(shownPercent_, percent) == percent || now - heardAt_ < shortest) return;
  heardAt_ = now;
  sound->SetPitch(0.9f + 0.5f * share);
  sound->PlayOnce("Collect", 0.35f);
  // Cheer uses the same Sound, so the pitch, 0.9 to 1.4 while counting, returns to normal.
  sound->SetPitch(1);
}
void WorldV3CountryFillScreen::UpdateCountryFillTextValue(float countryFillValue, bool /*instantly*/) {
  if (countryFillText) countryFillText->SetText(PercentText(Percent(countryFillValue)));
}
// Leaves the text at scale 0; the next SetStartState restores it from sizes_.
void WorldV3CountryFillScreen::HideText() {
  if (countryFillText) countryFillText->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(this);
}

void WorldV3CountryFillScreen::LetPaintFly(Vec2 from, float seconds) {
  EmitterMotion motion;
  motion.emitDuration = seconds;
  motion.circleRadius = 24;
  motion.lifetime = {0.45f, 0.6f};
  motion.startSize = {40, 68};
  motion.timeScale = EmitterMotion::TimeScale::Normal;
  EmitterVisual paint = {.texture = "sprites/paint-ball"};
  if (Colors) paint = {.texture = "sprites/disc", .tint = Colors->first};
  // The number of drops grows with the time: 26 for 1 second, 21 for 0.7.
  gameplayFillParticles->Play(static_cast<int>(10 + 16 * seconds), gameplayFillParticles->Area().FromCanvas(from),
                              motion, paint);
  // Aims at once, because the growth, which aims again at each step, may start later.
  AimPaint();
}

// ---- a full country ----

Vec2 WorldV3CountryFillScreen::FlagOnPole() const {
  const Rect& flag = countryFlag->Area();
  const Vec2 pole = flagWithPole->Size();
  // Puts the flag's centre half its width to the right of the pole's top and half its height
  // below, so that its upper left corner touches the top.
  const Vec2 top = flagWithPole->ToCanvas({pole.x / 2, pole.y}) + Vec2{flag.Size().x, -flag.Size().y} * 0.5f;
  // Shifts the position by the way its centre still has to go on the canvas.
  return flag.Position() + top - flag.Center();
}

void WorldV3CountryFillScreen::OnFrame() {
  const float height = Canvas::ScreenSize().y;
  // A new screen height can move the pole, so a flag that has arrived is placed again. The first
  // frame counts as a change too, which is harmless while isFlagOnPole_ is false.
  const bool isNewShape = std::exchange(height_, height) != height;
  if (isNewShape && isFlagOnPole_) countryFlag->Area().SetPosition(FlagOnPole());
}

void WorldV3CountryFillScreen::PlayCelebration() {
  SlidePointsOut().Play(this);
  // A gift that is just opening stays visible; Fill waits for it after the celebration.
  if (!countryFillView->IsAnyMilestoneAnimating()) countryFillView->SetMilestonesEnabled(false);
  HideText();
  flagWithPole->SetPosition(countryFillView->CenterAt(0.5f));
  flagWithPole->Object().SetActive(!IsFirstTimeUserExperience);
  // Needs the pole in its final place and at its full scale, so it comes after SetPosition and
  // before the tween that starts the pole at 0.
  const Vec2 onPole = FlagOnPole();
  flagWithPole->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);

  // The flag grows for 0.3 seconds while it flies for 0.6, and then shrinks by the same 0.4 in
  // 0.1. After these 0.7 seconds OnFrame takes over its place.
  Sequence steps;
  steps.Then(countryFlag->Place().ScaleTo(0.4f, 0.3f).Relative());
  steps.With(countryFlag->Area().MoveTo(onPole, 0.6f).Ease(Ease::InOutCubic));
  steps.Then(countryFlag->Place().ScaleTo(-0.4f, 0.1f).Relative());
  steps.Call([this] {
    isFlagOnPole_ = true;
    WorldV3HapticsController::PlayHighlight();
  });
  steps.Play(this);
  CallAfter(this, Seconds(secondsToConfetti), [this] { Cheer(); });
}

void WorldV3CountryFillScreen::Cheer() {
  sound->PlayOnce("JACKPOT");
  countryCompleteConfetti->Play();
  raysNew->Object().SetActive(true);
  raysNew->Place().ScaleTo(1, 0.3f).Play(this);
  countryFillView->Place().ScaleTo(0.06f, 0.16f).Relative().BackAndForth(2).Play(this);
  header->Object().SetActive(true);
  header->Place().ScaleTo(headerGrowsFrom, 0.3f).Backwards().Ease(Ease::OutBack).Play(this);

  // Flares up and then swings between 1 and 0.45, also while the prompt is shown. HideInternal
  // stops it, and SetStartState sets the glow back to 0.
  Sequence steps;
  steps.Then(Change(0, 1, 0.25f, [this](double light) { countryFillView->SetGlow(static_cast<float>(light)); }));
  steps.Then(Change(1, 0.45, 0.7f, [this](double light) { countryFillView->SetGlow(static_cast<float>(light)); })
                 .Ease(Ease::InOutSine)
                 .BackAndForth(40));
  steps.Play(this);
}

// ---- next steps ----

void WorldV3CountryFillScreen::ShowPaintbuckets() {
  // Must be set before the call below, which ignores other states. If no video is ready, bucket_
  // stays like this, and the later event makes the offer.
  bucket_ = Bucket::WaitsForVideo;
  OnRewardedVideoLoaded(sdk::MorvikTevla::IsRewardedVideoAvailable());
}
void WorldV3CountryFillScreen::OnRewardedVideoLoaded(bool isLoaded) {
  // Passing this check moves bucket_ on to Offered, so further events don't repeat the offer.
  // After Hide it is None, and a late video changes nothing.
  if (!isLoaded || bucket_ != Bucket::WaitsForVideo) return;
  bucket_ = Bucket::Offered;
  WorldV3PersistenceController().SetPaintBucketRvShownOnce(true);
  SlidePointsOut().Play(this);
  paintBucketInMainMenuButtonView->SetEnabled(true);
}

void WorldV3CountryFillScreen::ShowTapToContinue() {
  // From here on taps reach the button, even while the prompt still grows.
  SetBlockerEnabled(false);
  PromptComes(0.2f).Play(this);
}
void WorldV3CountryFillScreen::HidePrompt() { tapToContinue->Object().SetActive(false); }
// Shows the prompt right away but returns the tween unplayed; the caller has to play it and
// chooses its owner.
Tween WorldV3CountryFillScreen::PromptComes(float seconds) {
  tapToContinue->Object().SetActive(true);
  return tapToContinue->Place().ScaleTo(0, seconds).Backwards();
}

}  // namespace game
