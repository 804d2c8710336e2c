#include "game/run/finish/ScoreBankFeedback.h"

#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/run/finish/HudBurst.h"
#include "game/run/finish/LevelEndHurry.h"

namespace game {

void ScoreBankFeedback::OnCreated() {
  if (!scoreAnchor) return;
  scoreAnchorScale_ = scoreAnchor->Place().Scale();
  scoreLabel_ = scoreAnchor->FindBelow<Label>();
  if (scoreLabel_) scoreLabelColor_ = scoreLabel_->Color();
}

void ScoreBankFeedback::OnDisabled() {
  if (instance_ == Ref<ScoreBankFeedback>(this)) instance_ = nullptr;
  ResetFeedback();
}

// Returns the middle of the score as it is written now.
Vec2 ScoreBankFeedback::ScoreCenter(const Rect& flying) const {
  if (!scoreAnchor) {
    const Ref<Transform> above = flying.Place().Parent();
    const Ref<Rect> parent = above ? above->Get<Rect>() : nullptr;
    if (!parent) return {};
    const Vec2 size = parent->Size(), pivot = parent->GetLayout().pivot;
    return parent->ToCanvas({size.x * pivot.x, size.y * pivot.y});
  }
  if (!scoreLabel_ || !scoreLabel_->IsAwake() || scoreLabel_->LetterCount() == 0) return scoreAnchor->Center();
  return PointOfText(*scoreLabel_, {0.5f, 0.5f});
}

Playback ScoreBankFeedback::Fly(Rect& root, Ref<Group> group, Vec2 targetOffset, std::function<void()> onLanded) {
  const Vec2 target = PositionAt(root, ScoreCenter(root)) + targetOffset;
  Sequence steps;
  steps.Then(root.MoveTo(target, flyDuration).Ease(flyEase));
  if (flyEndScale != 1) {
    steps.With(StretchTo(root.Place(), root.Place().Scale() * flyEndScale, flyDuration).Ease(Ease::InQuad));
  }
  if (group && flyFadeStart < 1) {
    steps.With(group->FadeTo(0, (1 - flyFadeStart) * flyDuration).Delay(flyDuration * flyFadeStart));
  }
  if (onLanded) steps.Call(std::move(onLanded));
  return steps.InRealTime().Play(root);
}

void ScoreBankFeedback::Land(bool playBurst) {
  Punch();
  Tint();
  if (!playBurst || !burst) return;
  burst->Object().SetActive(true);
  burst->Clear();
  burst->Play();
}

void ScoreBankFeedback::Punch() {
  if (!scoreAnchor) return;
  constexpr int swingsPerSecond = 6;
  punch_.Stop();
  Transform& place = scoreAnchor->Place();
  place.SetScale(scoreAnchorScale_);
  punch_ = StretchTo(place, scoreAnchorScale_ * (1 + scorePunch), scorePunchDuration)
               .Punch(swingsPerSecond, 0.6f)
               .InRealTime()
               .Play(scoreAnchor);
}

void ScoreBankFeedback::Tint() {
  if (!scoreLabel_ || scoreTintOut <= 0) return;
  EndTint();
  Sequence steps;
  steps.Then(scoreLabel_->ColorTo(scoreTintColor.WithAlpha(scoreLabelColor_.a), scoreTintIn));
  steps.Then(scoreLabel_->ColorTo(scoreLabelColor_, scoreTintOut).Ease(Ease::InQuad));
  tint_ = steps.InRealTime().Play(scoreLabel_);
}

void ScoreBankFeedback::EndPunch() {
  if (punch_.IsPlaying() && scoreAnchor) scoreAnchor->Place().SetScale(scoreAnchorScale_);
  punch_.Stop();
}
void ScoreBankFeedback::EndTint() {
  if (tint_.IsPlaying() && scoreLabel_) scoreLabel_->SetColor(scoreLabelColor_);
  tint_.Stop();
}

void ScoreBankFeedback::ResetFeedback() {
  EndPunch();
  EndTint();
  if (burst) burst->Clear();
}

static Routine Count(std::int64_t amount, std::function<void(std::int64_t)> onDelta, float seconds, Ease ease) {
  std::int64_t shown = 0;
  for (float time = 0; time < seconds && !LevelEndHurry::IsHurried(); time += Clock::RealFrameTime()) {
    const double part = Evaluate(ease, time / seconds);
    const auto value = static_cast<std::int64_t>(static_cast<double>(amount) * part);
    onDelta(value - std::exchange(shown, value));
    co_await NextFrame();
  }
  onDelta(amount - shown);
}
Routine ScoreBankFeedback::CountUp(std::int64_t amount, std::function<void(std::int64_t)> onDelta) const {
  return Count(amount, std::move(onDelta), countUpDuration, countUpEase);
}

}  // namespace game
