#pragma once
#include <string>
#include <vector>

#include "engine/ui/TextBlock.h"

namespace engine {

// Turns a text with its tags into glyphs, and these into lines. One is used for all texts, so that it needs no new
// memory.
class TextLayout {
 public:
  struct Letter {
    char32_t character = 0;
    int glyph = 0;                   // in the glyph atlas
    const Sprite* sprite = nullptr;  // in place of a glyph
    float size = 1;                  // of the text's size
    float advance = 0;               // lengths are parts of the text's size
    base::Vec2 offset = {};
    base::Color color = {};
    bool hasColor = false;
    int link = -1;  // in Links()
    class Font* font = nullptr;
    int level = 0;  // see LeftwardScript
  };
  struct Line {
    std::size_t first = 0, end = 0;  // letters
    float width = 0, size = 1;
  };

  void Read(const std::string& text, const TextStyle& style);
  // Breaks lines that are wider than `width`, if that is above 0: where a sentence ends, if wanted and near enough.
  // False when a word had to be broken too.
  bool Break(float width, bool bySentences = false);
  std::ptrdiff_t SentenceLines() const;  // how many lines after the first begin with a new sentence
  bool HasShortRest() const;             // whether a sentence goes on in a line with hardly more than a word
  // After the last break: the letters of each line from left to right, also of scripts that run the other way.
  void Arrange();
  base::Vec2 Size(float lineHeight) const;

  const std::vector<Letter>& Letters() const { return letters_; }
  const std::vector<Line>& Lines() const { return lines_; }
  const std::vector<std::string>& Links() const { return links_; }
  static std::string& Missing();
  static std::string Writable(std::string_view text);

 private:
  struct Look {
    float size = 1;
    base::Color color;
    bool hasColor = false;
    bool isBold = false;
    float fixedWidth = 0;
    int link = -1;
    bool operator==(const Look&) const = default;
  };
  bool ReadTag(std::string_view tag, const TextStyle& style);
  void AddSprite(std::string name);
  void AddCharacter(char32_t character, const TextStyle& style);
  void ShapeRun();
  bool IsSentenceEnd(std::size_t letter) const;  // whether one ends before it, or a part of one with a colon or dash
  void AddLine(std::size_t first, std::size_t end);
  void ArrangeLine(std::size_t first, std::size_t end);

  std::vector<Letter> letters_;
  std::vector<Line> lines_;
  std::vector<std::string> links_;

  std::vector<Look> looks_;                    // the present one last
  std::u32string run_;                         // characters in sight of one font, not yet shaped
  Font *font_ = nullptr, *runFont_ = nullptr;  // of the text; of these characters
};

}  // namespace engine
