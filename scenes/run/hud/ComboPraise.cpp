#include "game/run/hud/ComboFeedbackData.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/HudTemplates.h"

namespace scenes {
using base::Color;
using game::ComboFeedbackData;
using enum game::ComboFeedbackTier;

static ComboFeedbackData::TierData Tier(game::ComboFeedbackTier tier, const char* outline, const char* drop,
                                        std::initializer_list<const char*> keys) {
  ComboFeedbackData::TierData data{tier, {}, {Color::Hex(outline), Color::Hex(drop)}};
  for (const char* key : keys) data.messages.push_back(Say(key));
  return data;
}

const ComboFeedbackData& ComboPraise() {
  static const ComboFeedbackData praise{{
      Tier(Good, "12AFC4", "06566E", {"PRAISE_NICE", "PRAISE_COOL", "PRAISE_GOOD", "PRAISE_SWEET"}),
      Tier(Strong, "35BE55", "0F6230", {"PRAISE_GREAT", "PRAISE_SUPERB", "PRAISE_WOW", "PRAISE_IMPRESSIVE"}),
      Tier(Excellent, "7442F0", "37148F", {"PRAISE_EXCELLENT", "PRAISE_AMAZING", "PRAISE_BRILLIANT"}),
      Tier(Perfect, "E0287D", "7A0F4C", {"PRAISE_PERFECT", "PRAISE_INCREDIBLE", "PRAISE_SENSATIONAL"}),
      Tier(Legendary, "E2503C", "5A1400", {"PRAISE_LEGENDARY", "PRAISE_UNSTOPPABLE", "PRAISE_PHENOMENAL"}),
  }};
  return praise;
}

}  // namespace scenes
