#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

// Small components that screens are made of. Each does one thing to its own object.
namespace game {

// ---- under the finger ----

// Shrinks, and bounces back.
class SquishyButtonV2 : public Element {
 public:
  float shrinkAnimDuration = 0.07f, returnAnimDuration = 0.15f;

  void ClearTween() { playing_.Stop(); }
  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override;
  void OnTouchCancelled() override { OnRelease({}, false); }

 private:
  void OnCreated() override;
  float initScale_ = 1;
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
  float originalScale_ = 1;
  Playback playing_;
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

// ---- when told to ----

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
