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
  float _shrinkAnimDuration = 0.07f, _returnAnimDuration = 0.15f;

  void ClearTween() { playing.Stop(); }
  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override;
  void OnTouchCancelled() override { OnRelease({}, false); }

 private:
  void OnCreated() override;
  float initScale = 1;
  Playback playing;
};

// Shrinks a little, also while the game is paused.
class ButtonScaleAnim : public Element {
 public:
  float animDuration = 0.1f;
  Ref<Transform> customTarget;  // none: its own object

  float pressedScale() const { return _originalScale * 0.9f; }
  bool TakesTouches() const override { return true; }
  void OnPress(Vec2) override;
  void OnRelease(Vec2, bool) override { ScaleTo(_originalScale); }
  void OnTouchCancelled() override { ScaleTo(_originalScale); }

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void ScaleTo(float scale);
  Ref<Transform> target;
  float _originalScale = 1;
  Playback playing;
};

// ---- by itself ----

class ScaleUIEffect : public Component {
 public:
  float m_Duration = 0.5f, m_ScaleFactor = 1.1f, m_Delay = 0;
  bool m_IsLooping = true;  // back and forth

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
  std::size_t _index = 1;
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
  std::vector<Ref<Label>> _texts;

  void SetText(const std::string& text);
  void SetColor(int index, Color color);
};

class SoftCurrencyHolder : public Component {
 public:
  Ref<Label> Text;
  void UpdateSoftCurrencyText(const std::string& text);
};

}  // namespace game
