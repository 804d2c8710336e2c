#include "engine/ui/TextLayout.h"

#include <algorithm>
#include <cstdlib>

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Font.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/LeftwardScript.h"

namespace engine {
using base::Color;
using base::TakeCharacter;
using base::Vec2;

namespace {
// Marks that join or separate letters in Arabic and Indian scripts. Names are misspelt without them.
bool IsJoiner(char32_t c) { return c == 0x200C || c == 0x200D; }
bool TakesJoiners(char32_t letter) {
  return (letter >= 0x600 && letter <= 0x8FF) || (letter >= 0x900 && letter <= 0xDFF);
}

bool IsInvisible(char32_t c) {  // marks that only join, direct or modify other characters
  return c < 0x20 || (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || c == 0x2060 ||
         (c >= 0x2066 && c <= 0x2069) || c == 0x61C || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}
bool IsSpace(char32_t c) { return c == ' ' || c == 0x3000; }
bool IsAsian(char32_t c) {
  return (c >= 0x2E80 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF);
}

bool IsAccent(char32_t c) { return c >= 0x300 && c < 0x370; }  // belongs to the letter before it

constexpr float fullEnough = 0.4f;  // shortest good line, as a share of the widest

bool IsKatakana(char32_t c) { return c >= 0x30A0 && c <= 0x30FF; }

// True if a line may end between these characters.
bool MayBreak(char32_t before, char32_t after) {
  static const std::u32string_view notFirst =
      U"、。，．・：；？！」』】）〉》〕ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)%";
  static const std::u32string_view notLast = U"「『【（〈《〔([っッ";
  constexpr char32_t joined = 0xA0;
  if (IsSpace(after) || before == joined || after == joined) return false;
  if (IsSpace(before)) return true;
  if (before == '-') return true;
  if (!IsAsian(before) && !IsAsian(after)) return false;
  if (before >= '0' && before <= '9') return false;           // a number stays with its unit
  if (IsKatakana(before) && IsKatakana(after)) return false;  // keeps foreign words whole
  return notFirst.find(after) == notFirst.npos && notLast.find(before) == notLast.npos;
}

// Asian texts have no spaces. Most words begin where the kind of letter changes, except before the small ending letters
// of Japanese.
bool IsWordEnd(char32_t before, char32_t after) {
  const auto isEnding = [](char32_t c) { return c >= 0x3041 && c <= 0x3096; };
  const auto isMark = [](char32_t c) { return (c >= 0x3000 && c <= 0x3003) || (c >= 0xFF00 && c <= 0xFF1F); };
  if (!IsAsian(before) || isMark(before) || before == U'を') return true;
  if (before == U'お' || before == U'ご') return false;  // polite words begin with these
  return !isEnding(after) && (isEnding(before) || IsKatakana(before) != IsKatakana(after));
}

float ToNumber(std::string_view text) { return std::strtof(std::string(text).c_str(), nullptr); }

Color ToColor(std::string_view text) {
  static const std::pair<std::string_view, const char*> names[] = {
      {"white", "FFFFFF"}, {"black", "000000"},  {"red", "FF0000"},    {"green", "008000"},
      {"blue", "0000FF"},  {"yellow", "FFFF00"}, {"orange", "FF8000"}, {"purple", "A020F0"}};
  for (const auto& [name, hex] : names) {
    if (text == name) return Color::Hex(hex);
  }
  return Color::Hex(text);
}

// Returns the picture for a number or name of an older set, or for a currency code.
std::string PictureFor(const std::string& name) {
  static const std::map<std::string, std::string, std::less<>> known = {
      {"0", "icons/gem-stone"},         {"1", "icons/coin"},           {"6", "icons/coin"},
      {"32", "glyphs/clock"},           {"iconCash", "icons/cash"},    {"CO", "icons/coin"},
      {"CO_Multiplier", "icons/coin"},  {"Vortel_COIN", "icons/coin"}, {"GE", "icons/gem-stone"},
      {"Vortel_GEM", "icons/gem-stone"}};
  const auto found = known.find(name);
  if (found != known.end()) return found->second;
  return name.find('/') == name.npos ? "icons/" + name : name;
}
}  // namespace

std::string& TextLayout::Missing() {
  static std::string& missing = *new std::string;
  return missing;
}

std::string TextLayout::Writable(std::string_view text) {
  Font& font = Font::Named(TextStyle().font);
  std::string writable;
  std::string_view joiner;  // kept if both letters around it are of a script that uses joiners
  char32_t last = 0;
  while (!text.empty()) {
    const std::string_view before = text;
    const char32_t character = TakeCharacter(text);
    const std::string_view bytes = before.substr(0, before.size() - text.size());
    if (IsJoiner(character)) joiner = bytes;
    const bool isKnown = character < ' ' || (!IsInvisible(character) && font.For(character));
    if (!isKnown) continue;
    if (TakesJoiners(last) && TakesJoiners(character)) writable += joiner;
    writable += bytes;
    joiner = {};
    last = character;
  }
  return writable;
}

static bool IsDigit(char32_t character) { return character >= '0' && character <= '9'; }

// True between two groups of digits: `before` is a digit, and `rest` begins with 3, 6, 9... digits.
static bool BeginsGroup(char32_t before, std::string_view rest) {
  if (!IsDigit(before)) return false;
  const std::size_t digits = std::min(rest.find_first_not_of("0123456789"), rest.size());
  return digits > 0 && digits % 3 == 0;
}

// One font for all letters of a Latin text: the font for titles lacks some letters of Polish, Turkish and other
// languages.
static Font& FontFor(std::string_view text, const TextStyle& style) {
  Font& wanted = Font::Named(style.font);
  while (!text.empty()) {
    const char32_t character = TakeCharacter(text);
    const bool isLatin = (character >= 0x100 && character < 0x250) || (character >= 0x1E00 && character < 0x1F00);
    if ((isLatin || IsAccent(character)) && wanted.For(character) != &wanted) return Font::Named(TextStyle().font);
  }
  return wanted;
}

void TextLayout::Read(const std::string& text, const TextStyle& style) {
  letters_.clear();
  links_.clear();
  looks_.assign(1, {});
  font_ = &FontFor(text, style);
  std::string_view rest = text;
  char32_t last = 0;
  while (!rest.empty()) {
    const std::size_t end = rest[0] == '<' ? rest.find('>') : rest.npos;
    if (end != rest.npos && ReadTag(rest.substr(1, end - 1), style)) {
      rest.remove_prefix(end + 1);
    } else {
      if (style.thousands != 0 && BeginsGroup(last, rest)) AddCharacter(style.thousands, style);
      AddCharacter(last = TakeCharacter(rest), style);
    }
  }
  ShapeRun();
}

// Returns false if this is not a tag but text.
bool TextLayout::ReadTag(std::string_view tag, const TextStyle& style) {
  if (tag.starts_with('/')) {
    static const std::string_view closing[] = {"/color", "/size", "/b", "/mspace", "/link"};
    if (std::find(std::begin(closing), std::end(closing), tag) == std::end(closing)) return false;
    ShapeRun();
    if (looks_.size() > 1) looks_.pop_back();
    return true;
  }
  const std::size_t nameEnd = std::min(tag.find_first_of("= "), tag.size());
  const std::string_view name = tag.substr(0, nameEnd);
  std::string_view value = tag.substr(nameEnd);
  value.remove_prefix(std::min(value.find('=') + 1, value.size()));
  while (!value.empty() && (value.front() == '"' || value.front() == ' ')) value.remove_prefix(1);
  const char* atEnd = name == "link" ? "\" " : "\"/ ";  // an address may end with a slash
  value = value.substr(0, value.find_last_not_of(atEnd) + 1);
  if (name == "sprite" && !value.empty()) {
    ShapeRun();
    AddSprite(std::string(value));
    return true;
  }
  Look look = looks_.back();
  if (name == "b" && value.empty()) {
    look.isBold = true;
  } else if (name == "color" && !value.empty()) {
    look.color = ToColor(value);
    look.hasColor = true;
  } else if (name == "size" && !value.empty()) {
    look.size = value.ends_with('%') ? ToNumber(value) / 100 : ToNumber(value) / style.size;
  } else if (name == "mspace" && !value.empty()) {
    look.fixedWidth = ToNumber(value) / style.size;
  } else if (name == "link" && !value.empty()) {
    look.link = static_cast<int>(links_.size());
    links_.emplace_back(value);
  } else {
    return false;
  }
  ShapeRun();
  looks_.push_back(look);
  return true;
}

void TextLayout::AddSprite(std::string name) {
  const Sprite* sprite = Sprite::Named(PictureFor(name));
  if (!sprite) return;
  const Look& look = looks_.back();
  const float size = look.size * 1.1f;
  letters_.push_back({.character = 0xFFFC,
                      .sprite = sprite,
                      .size = size,
                      .advance = size * sprite->size.x / sprite->size.y,
                      .color = Color::White});
}

void TextLayout::AddCharacter(char32_t character, const TextStyle& style) {
  if (character == '\n') {
    ShapeRun();
    letters_.push_back({.character = '\n', .size = looks_.back().size});
    return;
  }
  if (IsJoiner(character) && !run_.empty() && TakesJoiners(run_.back())) {
    run_ += character;  // not drawn: only changes the shape of its neighbours
    return;
  }
  if (IsInvisible(character)) return;
  if (character == 0xA0 || character == 0x202F) character = 0xA0;  // some fonts lack the narrow space
  const bool isBold = looks_.back().isBold && style.font == "Nunito_700Bold";
  Font& wanted = isBold ? Font::Named("Nunito_900Black") : *font_;
  Font* font = (IsAccent(character) && !run_.empty() ? *runFont_ : wanted).For(character);
  if (!font) {
    const std::string code = base::Format("U+{:X}", static_cast<std::uint32_t>(character));
    if (Missing().find(code + " ") == std::string::npos) {
      base::LogWarning("no font has the character {}", code);
      Missing() += code + " ";
    }
    character = '?';
    font = &wanted;
  }
  if (font != runFont_) ShapeRun();
  runFont_ = font;
  run_ += character;
}

void TextLayout::ShapeRun() {
  if (run_.empty()) return;
  const Look& look = looks_.back();
  const float scale = look.size / Font::SIZE;
  for (const Font::Glyph& glyph : runFont_->Shape(run_.data(), static_cast<int>(run_.size()))) {
    Letter letter{.character = run_[static_cast<std::size_t>(glyph.letter)],
                  .glyph = GlyphAtlas::Shared().Find(*runFont_, glyph.id),
                  .size = look.size,
                  .advance = glyph.advance * scale,
                  .offset = glyph.offset * scale,
                  .color = look.color,
                  .hasColor = look.hasColor,
                  .link = look.link,
                  .font = runFont_};
    if (look.fixedWidth > 0) {
      letter.offset.x += (look.fixedWidth - letter.advance) / 2;
      letter.advance = look.fixedWidth;
    }
    letters_.push_back(letter);
  }
  run_.clear();
}

void TextLayout::AddLine(std::size_t first, std::size_t end) {
  Line line{.first = first, .end = end, .size = first < end ? 0.0f : 1.0f};
  float width = 0;
  for (std::size_t i = first; i < end; ++i) {
    width += letters_[i].advance;
    line.size = std::max(line.size, letters_[i].size);
    if (!IsSpace(letters_[i].character)) line.width = width;  // ignores spaces at the end of a line
  }
  lines_.push_back(line);
}

bool TextLayout::IsSentenceEnd(std::size_t letter) const {
  static const std::u32string_view marks = U".!?:—。！？：";
  if (IsDigit(letters_[letter].character)) return false;  // this is an abbreviation before a number
  while (letter > 0 && IsSpace(letters_[letter - 1].character)) --letter;
  return letter > 0 && marks.find(letters_[letter - 1].character) != marks.npos;
}

std::ptrdiff_t TextLayout::SentenceLines() const {
  return std::ranges::count_if(lines_, [this](const Line& line) {
    return line.first > 0 && line.first < line.end && IsSentenceEnd(line.first);
  });
}

bool TextLayout::HasShortRest() const {
  const float widest = std::ranges::max(lines_, {}, &Line::width).width;
  return std::ranges::any_of(lines_, [&](const Line& line) {
    const bool goesOn = line.first > 0 && line.first < line.end && letters_[line.first - 1].character != '\n' &&
                        !IsSentenceEnd(line.first);
    return goesOn && line.width < fullEnough * widest;
  });
}

bool TextLayout::Break(float widest, bool bySentences) {
  lines_.clear();
  bool keepsWords = true;
  std::size_t first = 0, mayEnd = 0, shouldEnd = 0, sentenceEnd = 0;
  float width = 0;
  for (std::size_t i = 0; i < letters_.size(); ++i) {
    const Letter& letter = letters_[i];
    if (letter.character == '\n') {
      AddLine(first, i);
      first = mayEnd = i + 1;
      width = 0;
      continue;
    }
    if (i > first && MayBreak(letters_[i - 1].character, letter.character)) {
      mayEnd = i;
      const bool isWordEnd = IsWordEnd(letters_[i - 1].character, letter.character);
      if (isWordEnd && width > fullEnough * widest) {
        shouldEnd = i;
        if (bySentences && IsSentenceEnd(i)) sentenceEnd = i;
      }
    }
    width += letter.advance;
    if (widest <= 0 || width <= widest || i == first || IsSpace(letter.character)) continue;
    if (mayEnd <= first) {
      mayEnd = i;
      keepsWords = false;
    }
    if (shouldEnd > first) mayEnd = shouldEnd;
    if (sentenceEnd > first) mayEnd = sentenceEnd;
    AddLine(first, mayEnd);
    first = mayEnd;
    width = 0;
    for (std::size_t j = first; j <= i; ++j) width += letters_[j].advance;
  }
  if (!letters_.empty()) AddLine(first, letters_.size());
  return keepsWords;
}

void TextLayout::Arrange() {
  if (std::ranges::none_of(letters_, LeftwardScript::Has, &Letter::character)) return;
  std::u32string text;
  for (const Letter& letter : letters_) text += letter.character;
  const std::vector<signed char> levels = LeftwardScript::Levels(text);
  for (std::size_t i = 0; i < letters_.size(); ++i) {
    Letter& letter = letters_[i];
    letter.level = levels[i];
    const char32_t mirrored = LeftwardScript::Mirrored(letter.character);
    if (letter.level % 2 == 0 || mirrored == letter.character) continue;
    letter.glyph = GlyphAtlas::Shared().Find(*letter.font, letter.font->Shape(&mirrored, 1).at(0).id);
  }
  for (const Line& line : lines_) ArrangeLine(line.first, line.end);
}

// Reverses numbers first, then the right-to-left text around them.
void TextLayout::ArrangeLine(std::size_t first, std::size_t end) {
  while (end > first && IsSpace(letters_[end - 1].character)) --end;
  for (const int level : {2, 1}) {
    for (std::size_t i = first; i < end; ++i) {
      const std::size_t from = i;
      while (i < end && letters_[i].level >= level) ++i;
      std::reverse(letters_.data() + from, letters_.data() + i);
    }
  }
}

Vec2 TextLayout::Size(float lineHeight) const {
  Vec2 size;
  for (const Line& line : lines_) {
    size.x = std::max(size.x, line.width);
    size.y += line.size * (&line == &lines_.front() ? 1 : lineHeight);
  }
  return size;
}

}  // namespace engine
