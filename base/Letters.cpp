#include "base/Letters.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

namespace base {

static constexpr auto white = " \t\n\v\f\r";

static char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }
static char Upper(char letter) { return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 32) : letter; }

std::string ToLower(std::string text) {
  std::ranges::transform(text, text.begin(), Lower);
  return text;
}
std::string ToUpper(std::string text) {
  std::ranges::transform(text, text.begin(), Upper);
  return text;
}
bool IsSameInAnyCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }
bool HasInAnyCase(std::string_view text, std::string_view part) {
  return part.empty() || !std::ranges::search(text, part, {}, Lower, Lower).empty();
}

std::vector<std::string> SplitLetters(std::string_view text) {
  std::vector<std::string> letters;
  for (const char byte : text) {
    const bool goesOn = (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
    if (!goesOn || letters.empty()) letters.emplace_back();
    letters.back() += byte;
  }
  return letters;
}

bool IsBeforeInUtf16(std::string_view a, std::string_view b) {
  const auto [inA, inB] = std::ranges::mismatch(a, b);
  if (inA == a.end() || inB == b.end()) return a.size() < b.size();
  const auto rank = [](char letter) {
    const int byte = static_cast<unsigned char>(letter);
    return byte >= 0xF0 ? 0xED00 + byte : byte << 8;
  };
  return rank(*inA) < rank(*inB);
}

std::size_t Utf16Length(std::string_view text) {
  return static_cast<std::size_t>(
      std::ranges::count_if(text, [](unsigned char byte) { return (byte & 0xC0) != 0x80; }) +
      std::ranges::count_if(text, [](unsigned char byte) { return byte >= 0xF0; }));
}

bool IsLetterOrDigit(std::string_view letter) {
  if (letter.empty()) return false;
  const auto first = static_cast<unsigned char>(letter[0]);
  if (first < 0x80) return std::iswalnum(first) != 0;
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  wint_t code = first & (first >= 0xF0 ? 0x07 : first >= 0xE0 ? 0x0F : 0x1F);
  for (const char byte : letter.substr(1)) code = code << 6 | (static_cast<unsigned char>(byte) & 0x3F);
  return unicode && iswalnum_l(code, unicode) != 0;
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(white) == text.npos; }
std::string_view Trim(std::string_view text) {
  if (IsBlank(text)) return {};
  text.remove_prefix(text.find_first_not_of(white));
  return text.substr(0, text.find_last_not_of(white) + 1);
}

}  // namespace base
