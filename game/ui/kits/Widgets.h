#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/Device.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace engine {
class Animator;
}

// Small components that screens are made of. Each does one thing to its own object.
namespace game {

// ---- under the finger ----

// Shrinks, and bounces back.
class SquishyButtonV2 : public Element {
 public:
  float shrinkAnimDuration = 0.07f, returnAnimDuration = 0.15f;
  float initScale = 1;  // as it was made; to this it comes back

  void ClearTween() { playing_.Stop(); }
  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override;
  void OnTouchCancelled() override { OnRelease({}, false); }

 private:
  void OnCreated() override;
  Playback playing_;
};

// Shrinks a little, also while the game is paused.
class ButtonScaleAnim : public Element {
 public:
  float animDuration = 0.1f;
  Ref<Transform> customTarget;  // none: its own object

  float pressedScale() const { return originalScale_ * 0.9f; }
  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override { ScaleTo(originalScale_); }
  void OnTouchCancelled() override { ScaleTo(originalScale_); }

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void ScaleTo(float scale);
  Ref<Transform> target_;
  float originalScale_ = 1;  // when it was pressed
  bool wasPressed_ = false;
};

// ---- by itself ----

class ScaleUIEffect : public Component {
 public:
  float duration = 0.5f, scaleFactor = 1.1f, delay = 0;
  bool isLooping = true;  // back and forth

 private:
  void OnStart() override;
};

class Rotator : public Component {
 public:
  float rotationSpeed = 50;  // degrees a second

 private:
  void OnFrame() override;
};

// Shows the second of its texts after about `time` seconds.
class TextChangeList : public Component {
 public:
  Ref<Label> text;
  float time = 1;
  std::vector<std::string> texts;

  void ChangeText();  // to the next one

 private:
  void OnStart() override;
  std::size_t index_ = 1;
};

// Comes in from the middle of its parent, along one axis.
enum class ETransitionType { HORIZONTAL = 0, VERTICAL = 1 };
struct TransitionData {
  float delay = 0, duration = 0.3f;
  Ease ease = Ease::OutQuad;
};
class TransitionView : public Component {
 public:
  ETransitionType transitionType = ETransitionType::HORIZONTAL;
  TransitionData transitionData;
  Ref<Rect> rectTransform;  // none: its own

  void TransitionShow();
  void TransitionHide();  // back to the middle

 private:
  void OnStart() override { TransitionShow(); }
  Rect& Panel() const;
  float& Along(Vec2& place) const;
  void Slide(float from, float to, float delay);
  std::optional<Vec2> endPos_;  // where it lay before it first moved
};

// ---- around notches ----

// Keeps a panel within the part of the screen that nothing covers, also when the phone is turned.
class SafeArea : public Component {
 public:
  Ref<Rect> rectTransform;        // none: its own
  Ref<Rect> fullScreenReference;  // whose margins the ignorers below the panel take
  void Setup();

 private:
  void OnStart() override { Setup(); }
  void OnFrame() override;
  Device::Insets currentSafeAreaRect_;
  Vec2 currentScreen_;
};

// Reaches out of the SafeArea that it lies in, as far as the reference reaches out of its own parent.
class SafeAreaIgnorer : public Component {
 public:
  void UpdateRectTransform(const Rect& reference);
};

// ---- when told to ----

// For a button that refuses an offer: not seen until a while after it was told to come.
class NoThanksButton : public Component {
 public:
  float delayTime = 0;
  void DelayActivate();

 private:
  void OnStart() override;
};

class AnimatorPlay : public Component {
 public:
  Ref<engine::Animator> anim;
  std::string boolParameter;               // a state of `anim`
  void SetBoolParameterValue(bool value);  // off: back to its first state
};

// Fills by its width. The area lies with its pivot at the left end, half of its full width left of where it is
// anchored.
class RectSizeFill : public Component {
 public:
  void SetAmount(float amount, float animatedDuration);
  float GetAmount() const;
};

// Lets a slider rest only at one of two values.
class SliderSnap : public Component {
 public:
  Ref<engine::Slider> slider;
  float valueA = 0, valueB = 1;

  void SnapToClosest();
};

// The same text on several labels, such as one and its shadow.
class MultiTMProText : public Component {
 public:
  std::vector<Ref<Label>> texts;

  void SetText(const std::string& text);
  void SetColor(int index, Color color);
};

class SoftCurrencyHolder : public Component {
 public:
  Ref<Label> Text;
  void UpdateSoftCurrencyText(const std::string& text);
};

}  // namespace game
