#include "engine/ui/LeftwardScript.h"

#include "base/Letters.h"

namespace engine {

bool LeftwardScript::IsOfNumber(char32_t c) {
  return (c >= '0' && c <= '9') || (c >= 0x660 && c <= 0x66C && c != 0x66A) || (c >= 0x6F0 && c <= 0x6F9);
}

bool LeftwardScript::Has(char32_t c) {
  return ((c >= 0x590 && c <= 0x8FF) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFE)) && !IsOfNumber(c);
}

bool LeftwardScript::IsForeign(char32_t c) {
  if (c < 0x80) return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
  const bool isMark = c < 0xC0 || (c >= 0x2000 && c <= 0x2BFF);  // punctuation, signs of money, symbols
  return !isMark && !Has(c) && !IsOfNumber(c);
}

bool LeftwardScript::IsAllOf(std::string_view text) {
  bool has = false;
  while (!text.empty()) {
    const char32_t character = base::TakeCharacter(text);
    if (IsForeign(character)) return false;
    has = has || Has(character);
  }
  return has;
}

char32_t LeftwardScript::Mirrored(char32_t bracket) {
  constexpr std::u32string_view from = U"()[]{}<>«»", to = U")(][}{><»«";
  const std::size_t place = from.find(bracket);
  return place == from.npos ? bracket : to[place];
}

}  // namespace engine
