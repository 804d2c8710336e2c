#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/Device.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace engine {
class Animator;
}

// Small components for screens. Each affects its own object, or the objects that its fields refer to.
namespace game {

// ---- while touched ----

// Shrinks and bounces back.
class SquishyButtonV2 : public Element {
 public:
  float shrinkAnimDuration = 0.07f, returnAnimDuration = 0.15f;
  float initScale = 1;  // the authored scale, to which it returns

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
  Ref<Transform> customTarget;  // null: this object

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
  float originalScale_ = 1;  // at the time of the press
  bool wasPressed_ = false;
};

// ---- automatic ----

class ScaleUIEffect : public Component {
 public:
  float duration = 0.5f, scaleFactor = 1.1f, delay = 0;
  bool isLooping = true;  // back and forth

 private:
  void OnStart() override;
};

class Rotator : public Component {
 public:
  float rotationSpeed = 50;  // degrees per second

 private:
  void OnFrame() override;
};

// Changes once to its second text, after about `time` seconds.
class TextChangeList : public Component {
 public:
  Ref<Label> text;
  float time = 1;
  std::vector<std::string> texts;

  void ChangeText();  // shows the next text; the first one comes after the last one

 private:
  void OnStart() override;
  std::size_t index_ = 1;
};

// A TransitionView slides to its place from the anchor of its layout, along one axis. By default, the anchor is the
// middle of the parent.
enum class ETransitionType { HORIZONTAL = 0, VERTICAL = 1 };
struct TransitionData {
  float delay = 0, duration = 0.3f;
  Ease ease = Ease::OutQuad;
};
class TransitionView : public Component {
 public:
  ETransitionType transitionType = ETransitionType::HORIZONTAL;
  TransitionData transitionData;
  Ref<Rect> rectTransform;  // null: its own area

  void TransitionShow();

  // ---- for callers outside this game ----
  void TransitionHide();  // slides back to the anchor

 private:
  void OnStart() override { TransitionShow(); }
  Rect& Panel() const;
  float& Along(Vec2& place) const;
  void Slide(float from, float to, float delay);
  std::optional<Vec2> endPos_;  // its place before the first movement
};

// ---- for screens with notches ----

// Keeps a panel within the safe area of the screen, also when the phone is turned.
class SafeArea : public Component {
 public:
  Ref<Rect> rectTransform;        // null: its own area
  Ref<Rect> fullScreenReference;  // passed to the SafeAreaIgnorers below the panel; may be null
  void Setup();

 private:
  void OnStart() override { Setup(); }
  void OnFrame() override;
  Device::Insets currentSafeAreaRect_;
  Vec2 currentScreen_;
};

// For an area inside a SafeArea. Makes it reach beyond the edges of its parent, by the same lengths as `reference`
// reaches beyond the edges of its own parent.
class SafeAreaIgnorer : public Component {
 public:
  void UpdateRectTransform(const Rect& reference);
};

// ---- on request ----

// For a button that refuses an offer: appears some time after DelayActivate.
class NoThanksButton : public Component {
 public:
  float delayTime = 0;

  // ---- for callers outside this game ----
  void DelayActivate();

 private:
  void OnStart() override;
};

class AnimatorPlay : public Component {
 public:
  Ref<engine::Animator> anim;
  std::string boolParameter;  // a state of `anim`

  // ---- for callers outside this game ----
  void SetBoolParameterValue(bool value);  // false returns to the first state
};

// A bar that fills by changing its width. Its pivot must be at its left end, and half of the full width to the left of
// its anchor.
class RectSizeFill : public Component {
 public:
  // ---- for callers outside this game ----
  void SetAmount(float amount, float animatedDuration);
  float GetAmount() const;
};

// Moves a slider to the nearer of two values.
class SliderSnap : public Component {
 public:
  Ref<engine::Slider> slider;
  float valueA = 0, valueB = 1;

  // ---- for callers outside this game ----
  void SnapToClosest();
};

// Sets the same text on several labels, such as a label and its shadow.
class MultiTMProText : public Component {
 public:
  std::vector<Ref<Label>> texts;

  void SetText(const std::string& text);
  void SetColor(int index, Color color);
};

class SoftCurrencyHolder : public Component {
 public:
  Ref<Label> Text;

  // ---- for callers outside this game ----
  void UpdateSoftCurrencyText(const std::string& text);
};

}  // namespace game
