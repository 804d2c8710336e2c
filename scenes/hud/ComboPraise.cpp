/*
 * Supplies the words and the pair of colours for each of the five tiers of combo praise, as one
 * table.
 */
#include "scenes/hud/ComboPraise.h"

namespace scenes {
using base::Color;
using enum game::ComboFeedbackTier;

const game::ComboFeedbackData& ComboPraise() {
  // Is built on the first call and then shared, so the returned reference stays valid until the
  // program ends.
  static const game::ComboFeedbackData praise{{
      {Good, {"NICE!", "COOL!", "GOOD!", "SWEET!"}, {Color::Hex("12AFC4"), Color::Hex("06566E")}},
      {Strong, {"GREAT!", "SUPERB!", "WOW!", "IMPRESSIVE!"}, {Color::Hex("35BE55"), Color::Hex("0F6230")}},
      {Excellent, {"EXCELLENT!", "AMAZING!", "BRILLIANT!"}, {Color::Hex("7442F0"), Color::Hex("37148F")}},
      {Perfect, {"PERFECT!", "INCREDIBLE!", "SENSATIONAL!"}, {Color::Hex("E0287D"), Color::Hex("7A0F4C")}},
      {Legendary, {"LEGENDARY!", "UNSTOPPABLE!", "PHENOMENAL!"}, {Color::Hex("E2503C"), Color::Hex("5A1400")}},
  }};
  return praise;
}

}  // namespace scenes
