#include "game/run/hud/FeedbackUI.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {
constexpr float popSeconds = 0.22f, holdSeconds = 0.45f, fadeSeconds = 0.2f;
constexpr float rise = 60;
constexpr float usualOutline = 0.085f;  // relative to the size, for a text that has no outline without a style

void FeedbackUI::Show(Vec2 position, const std::string& text, Rect& parent, ComboFeedbackTier tier,
                      const ComboFeedbackData::TierStyle* style, std::function<void()> onFinished) {
  onFinished_ = std::move(onFinished);
  CurrentTier = tier;
  ApplyTierStyle(style);
  ApplyGlowImageColor(style);
  if (newText) newText->SetText(text);
  Place().SetParent(parent.Place(), Transform::Keep::Local);
  Place().SetScale(1);  // the pool may have scaled it
  Place().SetLocalRotation({});
  Get<Rect>()->SetPosition(position);

  pop_.Stop();
  if (newPanel) newPanel->Object().SetActive(true);
  if (animator) return animator->Play(isStayAnim ? newAnimStay : newAnim);
  if (!newPanel) return OnAnimationFinished();  // nothing to show
  newPanel->SetAlpha(1);
  Transform& panel = newPanel->Place();
  panel.SetLocalPosition({});
  panel.SetScale(0.3f);
  Sequence steps;
  steps.Then(panel.ScaleTo(1, popSeconds).Ease(Ease::OutBack, 2)).Pause(holdSeconds);
  steps.Then(newPanel->FadeTo(0, fadeSeconds));
  if (!isStayAnim) steps.With(panel.MoveTo({0, rise, 0}, fadeSeconds));
  steps.Call([this] { OnAnimationFinished(); });
  pop_ = steps.Play(this);
}

void FeedbackUI::ApplyTierStyle(const ComboFeedbackData::TierStyle* style) {
  if (!newText) return;
  if (!style) {
    if (!authoredStyle_) return;
    newText->SetStyle(*std::exchange(authoredStyle_, {}));
    return newText->SetColor(authoredColor_);
  }
  if (!authoredStyle_) {
    authoredStyle_ = newText->Style();
    authoredColor_ = newText->Color();
  }
  TextStyle changed = *authoredStyle_;
  static const float authoredWidth = ComboFeedbackData::TierStyle().outlineWidth;
  changed.outlineColor = style->outlineColor;
  if (changed.outline <= 0) changed.outline = changed.size * usualOutline;
  changed.outline *= style->outlineWidth / authoredWidth;
  changed.dropColor = style->glowColor;
  changed.drop *= 1 + style->glowDilate;
  changed.bottomColor = style->bottomColor;
  newText->SetStyle(changed);
  newText->SetColor(Color::White);
}

void FeedbackUI::ApplyGlowImageColor(const ComboFeedbackData::TierStyle* style) {
  if (!newGlowImage) return;
  if (style && !authoredGlow_) authoredGlow_ = newGlowImage->Color();
  if (style) {
    newGlowImage->SetColor(style->glowColor);
  } else if (authoredGlow_) {
    newGlowImage->SetColor(*authoredGlow_);
  }
}

void FeedbackUI::OnAnimationFinished() {
  if (const auto finished = std::exchange(onFinished_, nullptr)) finished();
}

void FeedbackUI::OnDisabled() {
  pop_.Stop();
  if (newPanel) newPanel->Object().SetActive(false);  // otherwise the text would stay on the screen, frozen
  onFinished_ = nullptr;
}

}  // namespace game
