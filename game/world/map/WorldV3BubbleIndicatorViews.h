#pragma once
#include <optional>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {
class WorldV3PlayerSkinView;
class WorldV3QuestIndicatorView;

// Shows a round button near the edge of the screen while a place of the map is outside the screen. The arrow of the
// button points to this place.
class WorldV3AbstractBubbleIndicatorView : public Component {
 public:
  // ---- set in the scene ----
  Ref<Button> playerIndicator;                    // the bubble
  Ref<Transform> playerIndicatorToRotate;         // the arrow of the bubble
  Ref<WorldV3AbstractBubbleIndicatorView> other;  // this bubble moves aside for it
  // A place in this lowest part of the screen also counts as outside, since panels cover the map there. 0 to 1.
  float coveredBelow = 0;

  Event<Vec2> Click;  // raised when the player taps the button, with the place on the map

  void OnClick();
  void SetEnabled(bool isEnabled) { isEnabled_ = isEnabled; }  // false: hides the button
  void Show();
  void Hide();
  bool IsVisible() const { return isVisible_; }

 protected:
  virtual std::optional<Vec2> Target() const = 0;  // unset: hides the button
  virtual bool CanBeShown() const { return isEnabled_; }
  virtual void UpdateInternal() {}

 private:
  void OnStart() override;
  int LateOrder() const override;
  void OnEnabled() override;  // hides it at first
  void OnLateFrame() override;
  bool isVisible_ = false, isEnabled_ = true;
};

class WorldV3PlayerBubbleIndicatorView : public WorldV3AbstractBubbleIndicatorView {
 public:
  Ref<WorldV3PlayerSkinView> skin;  // set in the scene

 private:
  std::optional<Vec2> Target() const override;
};

class WorldV3QuestBubbleIndicatorView : public WorldV3AbstractBubbleIndicatorView {
 public:
  Ref<Label> duration;  // set in the scene

  void SetTarget(Ref<WorldV3QuestIndicatorView> questIndicator) { target_ = questIndicator; }

 private:
  std::optional<Vec2> Target() const override;
  bool CanBeShown() const override;
  void UpdateInternal() override;
  Ref<WorldV3QuestIndicatorView> target_;
  int shownSeconds_ = -1;
};

}  // namespace game
