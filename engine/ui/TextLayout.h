#pragma once
#include <string>
#include <vector>

#include "engine/ui/TextBlock.h"

namespace engine {

// Converts a text with tags into glyphs and lines. All lengths are relative to the size of the text. One instance is
// used for all texts, to reuse its memory.
class TextLayout {
 public:
  struct Letter {
    char32_t character = 0;
    int glyph = 0;                   // in the glyph atlas
    const Sprite* sprite = nullptr;  // replaces the glyph if not null
    float size = 1;
    float advance = 0;
    base::Vec2 offset = {};
    base::Color color = {};
    bool hasColor = false;
    int link = -1;  // index in Links()
    class Font* font = nullptr;
    int level = 0;  // see LeftwardScript
  };
  struct Line {
    std::size_t first = 0, end = 0;  // range of letters
    float width = 0, size = 1;
  };

  void Read(const std::string& text, const TextStyle& style);
  // Breaks lines wider than `width`; 0: no limit. `bySentences` prefers breaks after a sentence. Returns false if a
  // word had to be broken.
  bool Break(float width, bool bySentences = false);
  std::ptrdiff_t SentenceLines() const;  // number of automatic line breaks that follow a sentence
  bool HasShortRest() const;             // true if a sentence continues in a line much shorter than the widest
  // Call it after the last Break. Sorts the letters of each line from left to right, also in right-to-left scripts.
  void Arrange();
  base::Vec2 Size(float lineHeight) const;

  const std::vector<Letter>& Letters() const { return letters_; }
  const std::vector<Line>& Lines() const { return lines_; }
  const std::vector<std::string>& Links() const { return links_; }
  static std::string& Missing();                       // see TextBlock::MissingGlyphs
  static std::string Writable(std::string_view text);  // removes characters that no font has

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
  bool IsSentenceEnd(std::size_t letter) const;  // true if a sentence, colon or dash precedes `letter`
  void AddLine(std::size_t first, std::size_t end);
  void ArrangeLine(std::size_t first, std::size_t end);

  std::vector<Letter> letters_;
  std::vector<Line> lines_;
  std::vector<std::string> links_;

  std::vector<Look> looks_;                    // the present look is last
  std::u32string run_;                         // characters of one font, not yet shaped
  Font *font_ = nullptr, *runFont_ = nullptr;  // the text's font; the font of `run_`
};

}  // namespace engine
