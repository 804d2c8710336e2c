#include "game/run/finish/MultiplierFeedback.h"

#include <algorithm>
#include <limits>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/LevelEndHurry.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/LevelPoints.h"
#include "game/run/finish/ScoreBankFeedback.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/tower/Base.h"

namespace game {
using Events = LevelFinishFeelEvents;

struct MultiplierFeedback::PayoffHandler {
  Ref<MultiplierFeedback> self;
  Routine operator()(std::int64_t oldScore, std::int64_t newScore, int multiplier, SetScore setScore) const {
    return PayOff(self, oldScore, newScore, multiplier, std::move(setScore));
  }
};

void MultiplierFeedback::OnCreated() {
  if (multiplierRoot) labelHome_ = multiplierRoot->Position();
}

void MultiplierFeedback::OnEnabled() {
  if (!tuning) {
    LogError("{}: MultiplierFeedback has no tuning asset assigned.", LogName());
    return SetEnabled(false);
  }
  Events::FinishHit.Add(this, &MultiplierFeedback::OnFinishHit);
  Events::BonusStarted.Add(this, &MultiplierFeedback::Reset);
  Events::MultiplierStepped.Add(this, &MultiplierFeedback::OnMultiplierStepped);
  Events::FinalHit.Add(this, &MultiplierFeedback::OnFinalHit);
  Base::OnBaseInitialized.Add(this, &MultiplierFeedback::Reset);
  Events::Payoff = PayoffHandler{this};
  if (Events::Enabled()) shards_.Prepare(*tuning, Object().HomeScene());
  Reset();
}

void MultiplierFeedback::OnDisabled() {
  Events::FinishHit.Remove(this, &MultiplierFeedback::OnFinishHit);
  Events::BonusStarted.Remove(this, &MultiplierFeedback::Reset);
  Events::MultiplierStepped.Remove(this, &MultiplierFeedback::OnMultiplierStepped);
  Events::FinalHit.Remove(this, &MultiplierFeedback::OnFinalHit);
  Base::OnBaseInitialized.Remove(this, &MultiplierFeedback::Reset);
  const auto* mine = Events::Payoff.target<PayoffHandler>();  // null if another component has set its handler since
  if (mine && mine->self == Ref<MultiplierFeedback>(this)) Events::Payoff = nullptr;
  Reset();
}

void MultiplierFeedback::OnDestroyed() {
  slowMotion_.End(SlowMotion::Rest::Forget);
  shards_.Dispose();
}

void MultiplierFeedback::Reset() {
  shownValue_ = 0;
  shards_.Clear();
  HideLabel();
  RestoreScore();
  if (levelPoints) levelPoints->Hide();
  slowMotion_.End(SlowMotion::Rest::Forget);
}

void MultiplierFeedback::OnFrame() {
  shards_.Move();
  slowMotion_.Update();
}

// ---- events ----

void MultiplierFeedback::OnMultiplierStepped(int value) {
  if (ScoreStreak::MultiplierEnabled() && shownValue_ < value) {
    ShowValue(value, tuning->stepPunch, tuning->stepPunchDuration);
  }
}

void MultiplierFeedback::OnFinalHit(Ref<BonusEndPlatformView> platform, Vec3 position) {
  if (platform && platform->isFinishPlatform && !tuning->showsFinishValue) {
    HideLabel();
    shownValue_ = platform->Value;
  } else if (platform && ScoreStreak::MultiplierEnabled()) {
    ShowFinal(platform->Value);
  }
  if (!Events::Enabled()) return;
  shards_.Prepare(*tuning, Object().HomeScene());
  if (platform) {
    const Vec3 axis = platform->Place().Position();
    shards_.Break(*platform, position);
    shards_.SpawnEffect({axis.x, position.y, axis.z}, platform->PlatformColor);
  } else {
    shards_.SpawnEffect(position, std::nullopt);
  }
  slowMotion_.Start(*this, tuning->slowMoTimeScale, tuning->slowMoDelay, tuning->slowMoMaxDuration);
}

// ---- the label ----

void MultiplierFeedback::ShowFinal(int value) {
  ShowValue(value, tuning->finalPunch, tuning->finalPunchDuration);
  if (levelPoints && multiplierRoot) JumpOutOfBall();
}

// Returns the position that places the middle of an area with this scale at a point of the canvas.
static Vec2 CentredAt(const Rect& area, Vec2 canvasPoint, float scale) {
  const Vec2 size = area.Size(), pivot = area.GetLayout().pivot;
  return PositionAt(area, canvasPoint) + Vec2{size.x * (pivot.x - 0.5f), size.y * (pivot.y - 0.5f)} * scale;
}

void MultiplierFeedback::JumpOutOfBall() {
  const Ref<mc> ball = mc::Instance();
  const Ref<LevelFinishFeelController> hud = Context();
  const Ref<Camera> camera = hud ? hud->WorldCamera() : nullptr;
  if (!ball || !camera) return;
  labelTween_.Stop();
  if (multiplierGroup) multiplierGroup->SetAlpha(1);
  constexpr float small = 0.3f;
  const float large = tuning->scaleAtBall, seconds = tuning->finalPunchDuration;
  const Vec2 middle = PointOnCanvas(*camera, ball->Place().Position());
  multiplierRoot->SetPosition(CentredAt(*multiplierRoot, middle, small));
  multiplierRoot->Place().SetScale(small);
  const Vec2 above = CentredAt(*multiplierRoot, (middle + levelPoints->root->Center()) * 0.5f, large);
  Sequence steps;
  steps.Then(multiplierRoot->Place().ScaleTo(large, seconds).Ease(Ease::OutBack, 2));
  steps.With(multiplierRoot->MoveTo(above, seconds).Ease(Ease::OutBack));
  labelTween_ = steps.InRealTime().Play(multiplierRoot);
}

void MultiplierFeedback::ShowValue(int value, float punch, float seconds) {
  const bool isFirst = shownValue_ < 1;
  shownValue_ = value;
  if (!multiplierRoot) return;
  multiplierRoot->Object().SetActive(true);
  if (multiplierLabel) {
    multiplierLabel->SetText(Format(tuning->labelFormat, value));
    if (!tuning->stepColors.empty()) {
      multiplierLabel->SetColor(StepColor(value));
      StepColorChanged.Raise(multiplierLabel->Color());
    }
  }
  labelTween_.Stop();
  PlaceLabel();
  if (isFirst) {
    Appear(ScaleFor(value));
  } else {
    PunchLabel(ScaleFor(value), punch, seconds);
  }
}

void MultiplierFeedback::Appear(float scale) {
  Transform& place = multiplierRoot->Place();
  place.SetScale(0);
  Sequence steps;
  steps.Then(place.ScaleTo(scale, tuning->appearDuration).Ease(Ease::OutBack));
  if (multiplierGroup) {
    multiplierGroup->SetAlpha(0);
    steps.With(multiplierGroup->FadeTo(1, tuning->appearDuration));
  }
  labelTween_ = steps.InRealTime().Play(multiplierRoot);
}

void MultiplierFeedback::PunchLabel(float scale, float punch, float seconds) {
  Transform& place = multiplierRoot->Place();
  if (multiplierGroup) multiplierGroup->SetAlpha(1);
  Sequence steps;
  const float peak = std::max(std::min(scale * (1 + punch), FittingScale()), scale);
  steps.Then(place.ScaleTo(peak, seconds * 0.35f).Ease(Ease::OutQuad));
  steps.Then(place.ScaleTo(scale, seconds * 0.65f).Ease(Ease::OutBack));
  labelTween_ = steps.InRealTime().Play(multiplierRoot);
}

Color MultiplierFeedback::StepColor(int value) const {
  const std::vector<Color>& colors = tuning->stepColors;
  if (colors.size() == 1) return colors[0];
  const int first = tuning->firstValue, last = std::max(tuning->lastColorValue, first + 1);
  const float part = std::clamp(static_cast<float>(value - first) / static_cast<float>(last - first), 0.0f, 1.0f);
  const float place = part * static_cast<float>(colors.size() - 1);
  const std::size_t index = std::min(static_cast<std::size_t>(place), colors.size() - 2);
  return Mix(colors[index], colors[index + 1], place - static_cast<float>(index));
}

float MultiplierFeedback::ScaleFor(int value) const {
  const auto steps = static_cast<float>(std::max(value - tuning->firstValue, 0));
  const float scale = std::min(tuning->baseScale + tuning->scalePerStep * steps, tuning->maxScale);
  return std::max(std::min(scale, FittingScale()), tuning->minScale);
}

// Returns the largest scale at which the text fits between the edges of the screen.
float MultiplierFeedback::FittingScale() const {
  const Ref<Transform> parent = multiplierRoot->Place().Parent();
  const Ref<Rect> panel = parent ? parent->Get<Rect>() : nullptr;
  const float width = multiplierLabel ? multiplierLabel->TextSize().x : 0;
  if (!panel || width <= 0) return std::numeric_limits<float>::max();
  const float middle = panel->FromCanvas(multiplierRoot->Center()).x;
  const float room = std::min(middle, panel->Size().x - middle) - tuning->screenMargin;
  return std::max(2 * room / width, 0.0f);
}

void MultiplierFeedback::PlaceLabel() {
  const Ref<LevelFinishFeelController> hud = Context();
  // Moves the label back to its own place, since it may have flown to the score.
  if (!hud || !hud->scoreAnchor) return multiplierRoot->SetPosition(labelHome_);
  multiplierRoot->SetPosition(PositionAt(*multiplierRoot, hud->ScorePoint(nullptr, {0.5f, 0})) +
                              tuning->offsetFromScore);
}

void MultiplierFeedback::HideLabel() {
  labelTween_.Stop();
  if (multiplierGroup) multiplierGroup->SetAlpha(0);
  if (multiplierRoot) multiplierRoot->Object().SetActive(false);
}

// ---- the score ----

void MultiplierFeedback::PunchScore() {
  constexpr int swingsPerSecond = 6;
  RestoreScore();
  const Ref<LevelFinishFeelController> hud = Context();
  if (!hud || !hud->scoreAnchor) return;
  // Ends the animation of earlier points.
  if (const Ref<ScoreBankFeedback> bank = Expected<ScoreBankFeedback>()) bank->EndPunch();
  punchedAnchor_ = hud->scoreAnchor;
  Transform& place = punchedAnchor_->Place();
  punchedAnchorScale_ = place.Scale();
  scoreTween_ = StretchTo(place, punchedAnchorScale_ * (1 + tuning->scorePunch), tuning->scorePunchDuration)
                    .Punch(swingsPerSecond, 0.6f)
                    .InRealTime()
                    .Play(punchedAnchor_);
}

void MultiplierFeedback::RestoreScore() {
  scoreTween_.Stop();
  if (punchedAnchor_) punchedAnchor_->Place().SetScale(punchedAnchorScale_);
  punchedAnchor_ = nullptr;
}

Routine MultiplierFeedback::RunPayoff(std::int64_t oldScore, std::int64_t newScore, int multiplier, SetScore setScore) {
  return PayOff(this, oldScore, newScore, multiplier, std::move(setScore));
}

// Also finishes the score if the HUD disappears in the meantime.
Routine MultiplierFeedback::PayOff(Ref<MultiplierFeedback> self, std::int64_t oldScore, std::int64_t newScore,
                                   int multiplier, SetScore setScore) {
  if (self && !self->tuning) self = nullptr;
  const MultiplierFeedbackTuning tuning = self ? *self->tuning : MultiplierFeedbackTuning();
  const bool showsMultiplier = ScoreStreak::MultiplierEnabled();
  if (self && showsMultiplier && self->shownValue_ < multiplier) self->ShowFinal(multiplier);
  const Ref<ScoreBankFeedback> bank = showsMultiplier ? ScoreBankFeedback::Instance() : nullptr;
  const bool multipliesPoints = self && self->levelPoints && bank && multiplier > 1 && newScore > oldScore;
  if (multipliesPoints) self->levelPoints->Show((newScore - oldScore) / (multiplier - 1));
  co_await LevelEndHurry::Pause(bank ? Config<VTL_ScoreStreak>().multiplierBankDelay : tuning.payoffDelay);
  if (multipliesPoints) {
    co_await MultiplyPoints(self, bank, oldScore, newScore, multiplier, setScore);
  } else if (bank) {
    co_await LandInScore(self, bank, oldScore, newScore, setScore);
  } else {
    co_await GrowScore(self, tuning, oldScore, newScore, setScore);
  }
  setScore(newScore);
  co_await LevelEndHurry::Pause(tuning.payoffTail);
  if (!self) co_return;
  self->RestoreScore();
  self->slowMotion_.End(SlowMotion::Rest::Keep);
}

Routine MultiplierFeedback::LandInScore(Ref<MultiplierFeedback> self, Ref<ScoreBankFeedback> bank,
                                        std::int64_t oldScore, std::int64_t newScore, SetScore setScore) {
  if (self && self->multiplierRoot && self->multiplierRoot->Object().IsActiveInScene()) {
    const float scale = self->multiplierRoot->Place().Scale().y * bank->flyEndScale;
    const float height = self->multiplierLabel ? self->multiplierLabel->TextSize().y : 0;
    self->labelTween_.Stop();
    self->labelTween_ = bank->Fly(*self->multiplierRoot, self->multiplierGroup, {0, scale * height / 2}, nullptr);
    co_await Until([flight = self->labelTween_] { return LevelEndHurry::IsHurried() || !flight.IsPlaying(); });
  }
  if (self) self->HideLabel();
  if (!bank) co_return;
  bank->Land(true);
  HapticController::Play(HapticPreset::Light);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
  const auto add = [shown = oldScore, setScore](std::int64_t delta) mutable { setScore(shown += delta); };
  co_await bank->CountUp(newScore - oldScore, add);
}

// The multiplier hits the points of this level, and the product flies to the score. The golden multiplier arrives by
// itself.
Routine MultiplierFeedback::MultiplyPoints(Ref<MultiplierFeedback> self, Ref<ScoreBankFeedback> bank,
                                           std::int64_t oldScore, std::int64_t newScore, int multiplier,
                                           SetScore setScore) {
  const Ref<LevelPoints> points = self ? self->levelPoints : nullptr;
  const std::int64_t gain = newScore - oldScore, product = gain + gain / (multiplier - 1);
  const auto hasLanded = [](const Playback& flight) {
    return Until([flight] { return LevelEndHurry::IsHurried() || !flight.IsPlaying(); });
  };
  if (points && self->multiplierRoot->Object().IsActiveInScene()) {
    Rect& label = *self->multiplierRoot;
    self->labelTween_.Stop();
    constexpr float seconds = 0.2f;
    self->labelTween_ = Sequence()
                            .Then(label.MoveTo(CentredAt(label, points->root->Center(), 1), seconds).Ease(Ease::InBack))
                            .With(label.Place().ScaleTo(1, seconds).Ease(Ease::InQuad))
                            .InRealTime()
                            .Play(label);
    co_await hasLanded(self->labelTween_);
  }
  if (self) self->HideLabel();
  if (points) points->Multiply(product);
  HapticController::Play(HapticPreset::Medium);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
  co_await LevelEndHurry::Pause(points ? points->productStays : 0);
  if (points && bank) co_await hasLanded(bank->Fly(*points->root, points->group, {}, nullptr));
  if (points) points->Hide();
  ScoreStreak::Hold(gain);  // the number on the screen counts up from the points of earlier levels
  setScore(newScore);
  const bool isWhole = product == newScore;  // the number that has landed is the score itself
  if (isWhole) ScoreStreak::Reveal(ScoreStreak::Unshown);
  if (bank) {
    bank->Land(true);
    HapticController::Play(HapticPreset::Light);
    if (!isWhole) co_await bank->CountUp(product, ScoreStreak::Reveal);
  }
  ScoreStreak::Reveal(ScoreStreak::Unshown);
}

Routine MultiplierFeedback::GrowScore(Ref<MultiplierFeedback> self, MultiplierFeedbackTuning tuning,
                                      std::int64_t oldScore, std::int64_t newScore, SetScore setScore) {
  if (self) {
    self->HideLabel();
    self->PunchScore();
  }
  HapticController::Play(HapticPreset::Light);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
  for (float time = 0; time < tuning.countUpDuration && !LevelEndHurry::IsHurried(); time += Clock::RealFrameTime()) {
    const double part = Evaluate(tuning.countUpEase, time / tuning.countUpDuration);
    setScore(oldScore + static_cast<std::int64_t>(part * static_cast<double>(newScore - oldScore)));
    co_await NextFrame();
  }
}

}  // namespace game
