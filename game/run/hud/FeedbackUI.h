#pragma once
#include <functional>
#include <optional>

#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/common/Game.h"
#include "game/run/hud/ComboFeedbackData.h"

namespace engine {
class Animator;
class Rect;
}  // namespace engine

namespace game {

// A short text that pops up over the run: "+12", "AMAZING!". Its object comes from a pool. The caller that took the
// object returns it in `onFinished`.
class FeedbackUI : public Component {
 public:
  Ref<Label> newText;
  Ref<Group> newPanel;             // carries the text, and pops up
  bool isStayAnim = false;         // does not rise at the end
  Ref<Picture> newGlowImage;       // optional, behind the text; has the colour of the style
  Ref<engine::Animator> animator;  // optional: plays one of these states instead of the default movement
  std::string newAnim = "Base Layer.plusUpNew", newAnimStay = "Base Layer.plusStayNew";
  ComboFeedbackTier CurrentTier = ComboFeedbackTier::None;

  // Without a style the text looks like its template. `onFinished` is called when the text has disappeared, but not if
  // the object was deactivated before.
  void Show(Vec2 position, const std::string& text, Rect& parent, ComboFeedbackTier tier,
            const ComboFeedbackData::TierStyle* style, std::function<void()> onFinished);
  void Show(Vec2 position, const std::string& text, Rect& parent, std::function<void()> onFinished) {
    Show(position, text, parent, ComboFeedbackTier::None, nullptr, std::move(onFinished));
  }
  void OnAnimationFinished();                              // call it at the end of both states of `animator`
  bool IsShown() const { return onFinished_ != nullptr; }  // false once the text has ended or was hidden

 private:
  void OnDisabled() override;
  void ApplyTierStyle(const ComboFeedbackData::TierStyle* style);
  void ApplyGlowImageColor(const ComboFeedbackData::TierStyle* style);

  std::function<void()> onFinished_;
  std::optional<TextStyle> authoredStyle_;  // set while another style is in use
  Color authoredColor_;                     // of the text, which is white while a style is in use
  std::optional<Color> authoredGlow_;
  Playback pop_;
};

}  // namespace game
