#pragma once
#include <string>
#include <vector>

#include "base/Maths.h"

namespace game {

enum class ComboFeedbackTier { None = 0, Good = 1, Strong = 2, Excellent = 3, Perfect = 4, Legendary = 5 };

// What the game calls out for a combo, and how it looks.
struct ComboFeedbackData {
  struct TierStyle {
    base::Color outlineColor = base::Color::White, glowColor = base::Color::White;
    base::Color bottomColor = base::Color::White;  // the letters are white at the top
    float outlineWidth = 0.2f;                     // as the text has it; others in proportion
    float glowDilate = 0;                          // so much wider is the glow, as a part of the authored one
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
