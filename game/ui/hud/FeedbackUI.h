#pragma once
#include <functional>
#include <optional>

#include "engine/tween/Tween.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"
#include "game/ui/hud/ComboFeedbackData.h"

namespace engine {
class Rect;
}

namespace game {

// A short text that pops up over the run: "+12", "AMAZING!". Lies on an object of a pool; whoever took that object
// gives it back when the text has ended.
class FeedbackUI : public Component {
 public:
  Ref<Label> newText;
  Ref<Group> newPanel;      // pops up with the text in it
  bool isStayAnim = false;  // does not rise at its end
  ComboFeedbackTier CurrentTier = ComboFeedbackTier::None;

  // Without a style it looks as its template does.
  void Show(Vec2 position, const std::string& text, Rect& parent, ComboFeedbackTier tier,
            const ComboFeedbackData::TierStyle* style, std::function<void()> onFinished);

 private:
  void OnDisabled() override;
  void ApplyTierStyle(const ComboFeedbackData::TierStyle* style);
  void OnAnimationFinished();

  std::function<void()> onFinished_;
  std::optional<TextStyle> authoredStyle_;  // while another one holds
  Playback pop_;
};

}  // namespace game
