#include "base/Letters.h"

#include <algorithm>
#include <clocale>
#include <cwctype>

namespace base {

static constexpr std::string_view blanks[] = {" ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\u0085",
                                              "\u00a0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                              "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200a", "\u2028",
                                              "\u2029", "\u202f", "\u205f", "\u3000"};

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

bool BeginsLetter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

std::vector<std::string> SplitLetters(std::string_view text) {
  std::vector<std::string> letters;
  for (const char byte : text) {
    if (BeginsLetter(byte) || letters.empty()) letters.emplace_back();
    letters.back() += byte;
  }
  return letters;
}

char32_t TakeCharacter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  char32_t character = length == 1 ? first : length == 0 ? 0xFFFD : first & (0x7F >> length);
  std::size_t used = 1;
  for (; used < length; ++used) {
    if (used == text.size() || BeginsLetter(text[used])) {
      character = 0xFFFD;
      break;
    }
    character = character << 6 | (static_cast<unsigned char>(text[used]) & 0x3F);
  }
  text.remove_prefix(used);
  return character;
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

static std::size_t UnitsOf(char byte) {
  return !BeginsLetter(byte) ? 0 : static_cast<unsigned char>(byte) >= 0xF0 ? 2 : 1;
}

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  for (const char byte : text) length += UnitsOf(byte);
  return length;
}

std::string_view CutToUtf16(std::string_view text, std::size_t longest) {
  std::size_t length = 0;
  for (std::size_t at = 0; at < text.size(); ++at) {
    length += UnitsOf(text[at]);
    if (length > longest) return text.substr(0, at);
  }
  return text;
}

bool IsLetterOrDigit(std::string_view letter) {
  if (letter.empty()) return false;
  const auto character = static_cast<std::wint_t>(TakeCharacter(letter));
  if (character < 0x80) return std::iswalnum(character) != 0;
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return unicode && iswalnum_l(character, unicode) != 0;
}

bool IsBlank(std::string_view text) { return Trim(text).empty(); }
std::string_view Trim(std::string_view text) {
  const auto isFirst = [&text](std::string_view blank) { return text.starts_with(blank); };
  const auto isLast = [&text](std::string_view blank) { return text.ends_with(blank); };
  const auto end = std::end(blanks);
  for (auto it = std::ranges::find_if(blanks, isFirst); it != end; it = std::ranges::find_if(blanks, isFirst)) {
    text.remove_prefix(it->size());
  }
  for (auto it = std::ranges::find_if(blanks, isLast); it != end; it = std::ranges::find_if(blanks, isLast)) {
    text.remove_suffix(it->size());
  }
  return text;
}

std::string Joined(const std::vector<std::string>& texts) {
  std::string all;
  for (const std::string& text : texts) all += (&text == &texts.front() ? "" : ", ") + text;
  return all;
}

}  // namespace base
