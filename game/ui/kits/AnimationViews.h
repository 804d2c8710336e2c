#pragma once
#include <optional>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/Promise.h"

namespace game {

// Moves its own object in, or out again. What it promises comes a little before its tween ends, so that the next one of
// a sequence overlaps it. It stands still with the game.
class AbstractAnimationView : public Component {
 public:
  float duration = 0.1f;
  Ease easeIn = Ease::OutBack, easeOut = Ease::InBack;
  float blockModifier = 0.8f;  // the part of the duration after which the next one may begin
  float finishDelay = 0;       // and how much later still
  Event<AbstractAnimationView&> StartPlay;

  Promise Play(bool disableObjectWhenFinished = false, bool forward = true);  // of an earlier Play: never kept
  void Rewind(bool enableObject);                                             // to where it comes in from
  void Initialize();                                                          // what both do at first
  Ref<Rect> RectTransform();                                                  // of its object

 private:
  virtual void InitializeInternal() {}  // once, before all else: remembers how the object was placed
  virtual void RewindInternal() = 0;
  virtual Tween PlayInternal(bool forward) = 0;
  void OnFrame() override;

  Ref<Rect> rect_;
  Promise finishPromise_;
  double playEndTime_ = 0;  // game time
  bool initialized_ = false, isPlaying_ = false, disableObjectOnFinish_ = false;
};

// The text of its object, or else the picture, or else the group. Shares are of the alpha that it has at first.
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

// From outside the canvas to its place, and out again.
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
  float fromMultiplier = 0, toMultiplier = 1;
  bool punch = false;  // swings by so much instead of growing to it

 private:
  void InitializeInternal() override;
  void RewindInternal() override;
  Tween PlayInternal(bool forward) override;
  Vec3 startScale_;
};

}  // namespace game
