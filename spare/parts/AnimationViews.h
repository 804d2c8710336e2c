#pragma once
#include <optional>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "spare/common/Promise.h"

namespace game {

// Animates its object as it appears or disappears. The promise that Play returns is fulfilled shortly before the tween
// ends, so that the next animation of a sequence overlaps. Stops while the game is paused.
class AbstractAnimationView : public Component {
 public:
  float duration = 0.1f;
  Ease easeIn = Ease::OutBack, easeOut = Ease::InBack;
  float blockModifier = 0.8f;  // the part of the duration after which the promise is fulfilled
  float finishDelay = 0;       // seconds by which the promise is fulfilled later
  Event<AbstractAnimationView&> StartPlay;

  Promise Play(bool disableObjectWhenFinished = false, bool forward = true);  // an earlier promise is never fulfilled
  void Rewind(bool enableObject);  // to the start of the animation; also activates or deactivates the object
  void Initialize();               // called first by Play and Rewind
  Ref<Rect> RectTransform();       // of this object

 private:
  virtual void InitializeInternal() {}  // called once, before anything else; stores how the object was placed
  virtual void RewindInternal() = 0;
  virtual Tween PlayInternal(bool forward) = 0;
  void OnFrame() override;

  Ref<Rect> rect_;
  Promise finishPromise_;
  double playEndTime_ = 0;  // game time
  bool initialized_ = false, isPlaying_ = false, disableObjectOnFinish_ = false;
};

// Fades the object's text, else its picture, else its group. `from` and `to` are shares of the original alpha.
class FadeAnimationView : public AbstractAnimationView {
 public:
  float from = 0, to = 1;

 private:
  void InitializeInternal() override;
  void RewindInternal() override;
  Tween PlayInternal(bool forward) override;
  std::optional<Color> startValue_;
};

enum class Directions { Left = 0, Right = 1, Top = 2, Bottom = 3 };

// Moves the object from outside the canvas to its place, and out again.
class MoveAnimationView : public AbstractAnimationView {
 public:
  Directions inPosition = Directions::Left, outPosition = Directions::Right;

 private:
  void InitializeInternal() override;
  void RewindInternal() override;
  Tween PlayInternal(bool forward) override;
  Vec2 inPos_, outPos_, currentPos_;
};

class UiScaleAnimationView : public AbstractAnimationView {
 public:
  float fromMultiplier = 0, toMultiplier = 1;  // factors for the original size
  // True: grows by `toMultiplier` times the original size, and swings back to the size before. Backwards, grows by
  // `fromMultiplier`.
  bool punch = false;

 private:
  void InitializeInternal() override;
  void RewindInternal() override;
  Tween PlayInternal(bool forward) override;
  Vec3 startScale_;
};

}  // namespace game
