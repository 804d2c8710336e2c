#include "engine/ui/LeftwardScript.h"

#include <fribidi/fribidi.h>

#include <algorithm>

#include "base/Letters.h"

namespace engine {

static bool IsForeign(char32_t c) { return fribidi_get_bidi_type(c) == FRIBIDI_TYPE_LTR; }

bool LeftwardScript::Has(char32_t c) { return c >= 0x590 && FRIBIDI_IS_RTL(fribidi_get_bidi_type(c)); }

bool LeftwardScript::IsAllOf(std::string_view text) {
  bool has = false;
  while (!text.empty()) {
    const char32_t character = base::TakeCharacter(text);
    if (IsForeign(character)) return false;
    has = has || Has(character);
  }
  return has;
}

// In mixed text, ends each right-to-left name after its last word, so that a number after it keeps its place.
static void EndNames(std::u32string& text) {
  bool isInName = false;
  for (std::size_t i = text.size(); i-- > 0;) {
    if (text[i] == '\n' || (text[i] == ' ' && !isInName)) text[i] = 0x200E;  // a left-to-right mark
    isInName = LeftwardScript::Has(text[i]) || (isInName && !IsForeign(text[i]));
  }
}

std::vector<signed char> LeftwardScript::Levels(std::u32string text) {
  const bool isMixed = std::ranges::any_of(text, IsForeign);
  if (isMixed) EndNames(text);
  FriBidiParType direction = isMixed ? FRIBIDI_PAR_LTR : FRIBIDI_PAR_RTL;
  std::vector<signed char> levels(text.size());
  fribidi_log2vis(reinterpret_cast<const FriBidiChar*>(text.data()), static_cast<FriBidiStrIndex>(text.size()),
                  &direction, nullptr, nullptr, nullptr, levels.data());
  return levels;
}

char32_t LeftwardScript::Mirrored(char32_t bracket) {
  FriBidiChar mirrored = bracket;
  fribidi_get_mirror_char(bracket, &mirrored);
  return mirrored;
}

}  // namespace engine
