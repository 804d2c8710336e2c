#include "game/meta/worldmap/WorldV3CountryFillScreen.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/kits/HapticController.h"
#include "game/meta/worldmap/CountryMilestonesPrizeBubbleView.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"
#include "game/ui/Confetti.h"
#include "game/ui/LocalizationManager.h"

namespace game {

namespace {
constexpr float full = WorldV3Controller::fullCountry;
constexpr float pause = 0.9f, delay = 0.3f;
// Then it goes on by itself, unless there is something to celebrate.
constexpr float rest = 2, restWithOffer = 3.5f;

std::string Percent(float share) { return std::to_string(RoundToInt(share * 100.0)) + "%"; }

// The more is won, the longer it is a pleasure to look at.
float SecondsFor(float gain) { return 0.38f + 1.52f * std::clamp(gain / 0.15f, 0.0f, 1.0f); }
}  // namespace

void WorldV3CountryFillScreen::OnCreated() {
  tapButton->Clicked.Add(this, [this] { GoOn(); });
  paintbucketButton->Clicked.Add(this, [this] {
    filling.Stop();  // it waits for his answer
    PaintBucketRvClick.Raise();
  });
}

void WorldV3CountryFillScreen::GoOn() {
  filling.Stop();
  Continue.Raise();
}

void WorldV3CountryFillScreen::Show(float fillAmount, float from, float to, bool allowPaintbucket) {
  Object().SetActive(true);
  SetStartState(from);
  Fill(fillAmount, from, std::min(to, 1.0f), allowPaintbucket);
}

void WorldV3CountryFillScreen::ApplyPaintbucket(float from, float to) {
  paintbucketButton->Object().SetActive(false);
  Fill(0, from, std::min(to, 1.0f), false);
}

void WorldV3CountryFillScreen::SetBlockerEnabled(bool isEnabled) {
  tapButton->SetInteractable(!isEnabled);
  paintbucketButton->SetInteractable(!isEnabled);
}

void WorldV3CountryFillScreen::Hide() {
  filling.Stop();
  Object().SetActive(false);
}

void WorldV3CountryFillScreen::SetStartState(float from) {
  filling.Stop();
  gifts.clear();
  shownPercent = -1;
  paintbucketButton->Object().SetActive(false);
  paintbucketText->SetText("+" + Percent(PaintbucketFillAmount));
  header->Object().SetActive(false);
  headerText->SetText(LocalizationManager::GetString(IsQuest ? "INSTANT_TAKEOVER" : "COMPLETED"));
  gameplayFillView->Object().SetActive(!IsFirstTimeUserExperience && !IsQuest);
  countryFlag->Object().SetActive(Country && !IsFirstTimeUserExperience);
  countryTitle->Object().SetActive(Country && !IsFirstTimeUserExperience);
  if (Country) {
    if (const auto shapes = CountryShapesController::Instance()) shapes->RebuildCountryShape(*Country);
    countryFlag->SetSprite(Country->Flag());
    countryTitle->SetText(LocalizationManager::Capitals(Country->Title()));
  }

  const std::vector<float> fractions = IsQuest ? std::vector<float>() : CountryMilestonesController::Fractions();
  for (std::size_t i = 0; i < prizeViews.size(); ++i) {
    CountryMilestonesPrizeBubbleView& bubble = *prizeViews[i];
    bubble.Object().SetActive(i < fractions.size());
    if (i >= fractions.size()) continue;
    bubble.Fraction = fractions[i];
    bubble.Get<Rect>()->SetPosition(countryFillView->PlaceAt(fractions[i]));
    if (fractions[i] <= from) {
      bubble.SetHiddenAndClaimed();
    } else {
      bubble.ResetToDefault();
    }
  }
}

// Paid before they are seen: nothing is lost when the game ends in the middle.
void WorldV3CountryFillScreen::ClaimMilestones(float from, float to) {
  for (const Ref<CountryMilestonesPrizeBubbleView>& bubble : prizeViews) {
    if (!bubble->Object().IsActive() || bubble->IsClaimed() || bubble->Fraction <= from || bubble->Fraction > to)
      continue;
    gifts.push_back({bubble, CountryMilestonesController::Claim()});
  }
}

void WorldV3CountryFillScreen::Fill(float fillAmount, float from, float to, bool allowPaintbucket) {
  SetBlockerEnabled(true);
  tapToContinue->SetColor(Color::Clear);
  ClaimMilestones(from, to);
  const bool hasGifts = !gifts.empty();
  ShowPoints(fillAmount, fillAmount);
  ShowCountry(from);

  const float seconds = SecondsFor(to - from);
  Sequence steps;
  steps.Pause(pause);
  steps.Call([this, seconds, fillAmount] {
    if (fillAmount > 0 && !IsQuest) LetPaintFly(seconds);
  });
  steps.Then(Change(fillAmount, 0, seconds,
                    [this, fillAmount](double points) { ShowPoints(static_cast<float>(points), fillAmount); }));
  steps.With(Change(from, to, seconds, [this](double share) { ShowCountry(static_cast<float>(share)); })
                 .Delay(delay)
                 .Ease(to >= full ? Ease::Linear : Ease::OutCubic));
  if (to >= full) {
    steps.Pause(0.15f);
    steps.Call([this] { PlayCelebration(); });
    steps.Pause(1.2f);
  } else if (hasGifts) {
    steps.Pause(0.9f);
  }
  const bool offersPaintbucket = allowPaintbucket && PaintbucketEnabled && !hasGifts && !IsQuest && to < full;
  steps.Call([this, offersPaintbucket] { ShowWhatNext(offersPaintbucket); });
  if (!IsQuest && to < full) steps.Pause(offersPaintbucket ? restWithOffer : rest).Call([this] { GoOn(); });
  filling = steps.Play(this);
}

void WorldV3CountryFillScreen::ShowPoints(float points, float all) {
  gameplayFillViewBar->SetValue(all > 0 ? points / all : 0);
  gameplayFillViewText->SetText("+" + Percent(all));
}

void WorldV3CountryFillScreen::ShowCountry(float share) {
  countryFillView->SetValue(share);
  gameplayFillParticles->SetTarget(
      gameplayFillParticles->Area().FromCanvas(countryFillView->Area().ToCanvas(countryFillView->FrontCenter())));
  while (!gifts.empty() && gifts.front().bubble->Fraction <= share) {
    gifts.front().bubble->Open(gifts.front().prize);
    sound->PlayOnce("REWARD_EARNED");
    gifts.erase(gifts.begin());
  }
  const int percent = RoundToInt(share * 100.0);
  if (percent == shownPercent) return;
  if (shownPercent >= 0) {
    HapticController::Play(HapticPreset::Light);
    sound->SetPitch(0.9f + 0.5f * share);
    sound->PlayOnce("Collect", 0.35f);
    sound->SetPitch(1);
  }
  shownPercent = percent;
  countryFillText->SetText(Percent(share));
}

void WorldV3CountryFillScreen::LetPaintFly(float seconds) {
  const Rect& bar = gameplayFillViewBar->Area();
  const Vec2 start = gameplayFillParticles->Area().FromCanvas(bar.Center());
  EmitterMotion motion;
  motion.emitDuration = seconds;
  motion.circleRadius = 24;
  motion.lifetime = {0.45f, 0.6f};
  motion.startSize = {64, 92};
  motion.timeScale = EmitterMotion::TimeScale::Normal;
  gameplayFillParticles->Play(static_cast<int>(10 + 16 * seconds), start, motion,
                              {.texture = "sprites/dot", .tint = Color::Hex("FFB52B")});
}

void WorldV3CountryFillScreen::PlayCelebration() {
  gameplayFillView->Object().SetActive(false);
  header->Object().SetActive(true);
  header->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);
  countryFillView->Place().ScaleTo(1.06f, 0.16f).BackAndForth(2).Play(this);
  countryCompleteConfetti->Play();
  sound->PlayOnce("JACKPOT");
  HapticController::Play(HapticPreset::Success);
}

void WorldV3CountryFillScreen::ShowWhatNext(bool offersPaintbucket) {
  SetBlockerEnabled(false);
  if (offersPaintbucket) {
    paintbucketButton->Object().SetActive(true);
    paintbucketButton->Place().ScaleTo(0, 0.25f).Backwards().Ease(Ease::OutBack).Play(this);
  }
  tapToContinue->ColorTo(Color::White, 0.2f).Play(this);
}

}  // namespace game
