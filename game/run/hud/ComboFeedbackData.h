#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace game {

enum class ComboFeedbackTier { None = 0, Good = 1, Strong = 2, Excellent = 3, Perfect = 4, Legendary = 5 };

// The praise for combos, and its style.
struct ComboFeedbackData {
  struct TierStyle {
    base::Color outlineColor = base::Color::White, glowColor = base::Color::White;
    base::Color bottomColor = base::Color::White;  // the letters are white at the top
    float outlineWidth = 0.2f;                     // 0.2 keeps the outline of the text, 0.4 doubles its width
    float glowDilate = 0;                          // lengthens the shadow below the letters by this fraction
  };
  struct TierData {
    ComboFeedbackTier tier = ComboFeedbackTier::None;
    std::vector<std::string> messages;
    TierStyle style;
  };
  std::vector<TierData> tiers;

  const TierData* GetTier(ComboFeedbackTier tier) const {
    for (const TierData& one : tiers) {
      if (one.tier == tier) return &one;
    }
    return nullptr;
  }
};

}  // namespace game
