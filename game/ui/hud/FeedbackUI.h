#pragma once
#include <functional>
#include <optional>

#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"
#include "game/ui/hud/ComboFeedbackData.h"

namespace engine {
class Animator;
class Rect;
}  // namespace engine

namespace game {

// A short text that pops up over the run: "+12", "AMAZING!". Lies on an object of a pool; whoever took that object
// gives it back when the text has ended.
class FeedbackUI : public Component {
 public:
  Ref<Label> newText;
  Ref<Group> newPanel;             // pops up with the text in it
  bool isStayAnim = false;         // does not rise at its end
  Ref<Picture> newGlowImage;       // optional, behind the text; takes the colour of the style
  Ref<engine::Animator> animator;  // optional: plays one of these in place of the usual movement
  std::string newAnim = "Base Layer.plusUpNew", newAnimStay = "Base Layer.plusStayNew";
  ComboFeedbackTier CurrentTier = ComboFeedbackTier::None;

  // Without a style it looks as its template does.
  void Show(Vec2 position, const std::string& text, Rect& parent, ComboFeedbackTier tier,
            const ComboFeedbackData::TierStyle* style, std::function<void()> onFinished);
  void Show(Vec2 position, const std::string& text, Rect& parent, std::function<void()> onFinished) {
    Show(position, text, parent, ComboFeedbackTier::None, nullptr, std::move(onFinished));
  }
  void OnAnimationFinished();                              // for the animator, at the end of both
  bool IsShown() const { return onFinished_ != nullptr; }  // has not ended, and nobody has hidden it or its parent

 private:
  void OnDisabled() override;
  void ApplyTierStyle(const ComboFeedbackData::TierStyle* style);
  void ApplyGlowImageColor(const ComboFeedbackData::TierStyle* style);

  std::function<void()> onFinished_;
  std::optional<TextStyle> authoredStyle_;  // while another one holds
  Color authoredColor_;                     // of the text; in a style it is white
  std::optional<Color> authoredGlow_;
  Playback pop_;
};

}  // namespace game
