#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/ui/ShapeBrush.h"
#include "engine/ui/TextBlock.h"

using namespace engine;
using base::Vec2;

namespace {
const TextStyle PLAIN{.font = "Nunito_900Black", .size = 40, .lineHeight = 1.2f};

TextStyle Wrapping(float smallest = 0) {
  TextStyle style = PLAIN;
  style.wraps = true;
  style.smallestSize = smallest;
  return style;
}
float Width(const std::string& text) { return TextBlock::Measure(text, PLAIN).x; }
int Lines(float height) { return static_cast<int>(std::lround((height - 40) / 48)) + 1; }

TEST(TextBlockTest, TagsAreAppliedAndOtherAngleBracketsAreShown) {
  const struct {
    const char *tagged, *plain;
    float factor;
  } cases[] = {
      {"a <color=#FFB21E>coin</color> b", "a coin b", 1},
      {"<color=red>a</color><b>b</b>", "ab", 1},
      {"<size=200%>Ball</size>", "Ball", 2},
      {"<size=20>Ball</size>", "Ball", 0.5f},
      {"<size=200%><color=white>Ball</color></size>", "Ball", 2},
  };
  for (const auto& [tagged, plain, factor] : cases) {
    EXPECT_NEAR(Width(tagged), Width(plain) * factor, 0.5f) << tagged;
  }
  for (const char* text : {"1 < 2 > 0", "I <3 you", "<player>", "a </i>", "<", "<color", "<size=>"}) {
    TextBlock block;
    block.Set(text, PLAIN, {});
    EXPECT_EQ(block.LetterCount(), static_cast<int>(std::string(text).size())) << text;
  }
  const std::string written = "<size=900%><b>Mia</b>";
  TextBlock block;
  block.Set(TextBlock::Plain(written), PLAIN, {});
  EXPECT_EQ(block.LetterCount(), static_cast<int>(written.size()));
}

TEST(TextBlockTest, LongNumbersAreGrouped) {
  TextStyle style = PLAIN;
  style.thousands = ',';
  for (const auto& [number, shown] : std::initializer_list<std::pair<const char*, const char*>>{
           {"999", "999"}, {"1000", "1,000"}, {"BEST 1234567!", "BEST 1,234,567!"}, {"12.54M", "12.54M"}}) {
    EXPECT_NEAR(TextBlock::Measure(number, style).x, Width(shown), 0.5f) << number;
  }
}

TEST(TextBlockTest, SpriteTagsShowPicturesWithinALine) {
  for (const char* tag :
       {"<sprite name=\"coin\">", "<sprite name=coin>", "<sprite=1/>", "<sprite index= 32>", "<sprite name=GE>"}) {
    TextBlock block;
    block.Set(std::string("5") + tag, PLAIN, {});
    EXPECT_EQ(block.LetterCount(), 2) << tag;
    EXPECT_NEAR(block.Size().x, Width("5") + 44, 0.5f) << tag;
  }
  const base::LogCapture log;
  EXPECT_EQ(Width("5<sprite name=nothing>"), Width("5"));
  EXPECT_TRUE(log.Has("nothing"));
}

TEST(TextBlockTest, ColouredLettersKeepTheirColourUntilRenew) {
  TextBlock block;
  const auto colors = [&block] {
    block.Set("+7", PLAIN, {});
    ShapeBrush brush;
    brush.Text({}, block, base::Color::White);
    return std::pair(brush.shapes.at(0).top, brush.shapes.at(1).top);
  };
  const auto [first, second] = colors();
  EXPECT_EQ(first, second);
  block.ColorLetter(1, base::Color::Hex("FF0000"));
  EXPECT_EQ(colors().first, first);
  EXPECT_NE(colors().second, second);
  block.Renew();
  EXPECT_EQ(colors(), std::pair(first, second));
}

TEST(TextBlockTest, WidthsIncludeKerningButNotBetweenWords) {
  EXPECT_LT(Width("AV"), Width("A") + Width("V")) << "pairs of letters must be kerned";
  const TextStyle title{.font = "Fredoka_700Bold", .size = 40};
  const auto titleWidth = [&title](const char* text) { return TextBlock::Measure(text, title).x; };
  EXPECT_NEAR(titleWidth("DES VOLCANS"),
              titleWidth("DES") + titleWidth("H H") - titleWidth("HH") + titleWidth("VOLCANS"), 1)
      << "letters must not be kerned across a space";
  EXPECT_NEAR(Width("<mspace=32>11</mspace>"), Width("<mspace=32>08</mspace>"), 0.01f);
  EXPECT_EQ(Width(""), 0);
  EXPECT_EQ(Width("a\nlonger"), Width("longer"));
}

TEST(TextBlockTest, LinesBreakWhereReadersExpectIt) {
  const struct {
    const char* text;
    const char* longestLine;
    int lines;
  } cases[] = {
      {"pass rings to charge", "pass rings", 2},
      {"one\n\ntwo", "two", 3},
      {"well-known", "known", 2},
      {"ゲーム「開始」", "「開始」", 2},  // never breaks after an opening bracket
      {"完成，获得", "完成，", 2},        // never breaks before a comma
  };
  for (const auto& [text, longestLine, lines] : cases) {
    TextBlock block;
    block.Set(text, Wrapping(), {Width(longestLine) + 4, 0});
    EXPECT_EQ(Lines(block.Size().y), lines) << text;
    EXPECT_LE(block.Size().x, Width(longestLine) + 4) << text;
  }
}

TEST(TextBlockTest, AsianTextBreaksBetweenWords) {
  TextBlock block;
  block.Set("バクダンだ！まだつづける？", Wrapping(), {Width("バクダンだ！まだつ") + 4, 0});
  EXPECT_NEAR(block.Size().x, Width("まだつづける？"), 1);
}

TEST(TextBlockTest, NoLineOfACentredTextHasASingleWord) {
  const struct {
    const char *text, *area, *longestLine;
    int lines;
  } cases[] = {
      {"A shield stops one attack", "A shield stops one", "A shield stops", 2},
      {"Your progress is saved first. Sign in again any time.", "first. Sign in again any", "in again any time.", 3},
      {"A shield stops one attack. Play for one more attack now.", "A shield stops one attack.", "one attack. Play for",
       3},
  };
  for (const auto& [text, area, longestLine, lines] : cases) {
    TextStyle style = Wrapping();
    style.align.x = 0.5f;
    TextBlock block;
    block.Set(text, style, {Width(area) + 4, 0});
    EXPECT_EQ(Lines(block.Size().y), lines) << text;
    EXPECT_NEAR(block.Size().x, Width(longestLine), 1) << text;
  }
}

TEST(TextBlockTest, ASentenceBeginsANewLineIfThatNeedsNoExtraLine) {
  const struct {
    const char *text, *area, *longestLine;
  } cases[] = {
      {"A shield! Attack once more?", "A shield! Attack once", "Attack once more?"},
      {"Welcome to your island! Drop it there now.", "Welcome to your island! Drop", "Welcome to your island!"},
      {"シールドだ！もう一度アタックする？", "シールドだ！もう一度アタック", "もう一度アタックする？"},
      {"A shield! Attack once more?", "Attack once more", "A shield! Attack"},  // would need a third line
      {"Cash! Let's build something.", "Cash! Let's build some",
       "Cash! Let's build"},  // one word is too short for a line
      {"From lvl. 12 you build", "From lvl. 12 you", "From lvl. 12"},
  };
  for (const auto& [text, area, longestLine] : cases) {
    TextBlock block;
    block.Set(text, Wrapping(), {Width(area) + 4, 0});
    EXPECT_EQ(Lines(block.Size().y), 2) << text;
    EXPECT_NEAR(block.Size().x, Width(longestLine), 1) << text;
  }
}

TEST(TextBlockTest, ShrinksUntilItFits) {
  const std::string text = "Donaudampfschifffahrt ist schön";
  const struct {
    Vec2 area;
    bool wraps;
    bool fits;
  } cases[] = {
      {{1000, 60}, false, true}, {{300, 60}, false, true}, {{300, 100}, true, true},
      {{1000, 20}, false, true}, {{200, 200}, true, true},  // the long word limits the size and is not broken
      {{40, 20}, false, false},
  };
  for (const auto& [area, wraps, fits] : cases) {
    TextStyle style = PLAIN;
    style.wraps = wraps;
    style.smallestSize = 8;
    TextBlock block;
    block.Set(text, style, area);
    EXPECT_EQ(block.Size().x <= area.x * 1.002f && block.Size().y <= area.y * 1.002f, fits) << area.x << " " << area.y;
    EXPECT_GT(block.Size().x, std::min(area.x, Width(text)) * 0.4f) << "the text is smaller than necessary";
  }
  TextBlock broken;
  broken.Set("Donaudampfschifffahrt", Wrapping(), {200, 0});
  EXPECT_LE(broken.Size().x, 200) << "a word that does not fit at the smallest size must be broken";
}

TEST(TextBlockTest, CurrencySignsMissingInOurFontsAreWritable) { EXPECT_EQ(TextBlock::Writable("₪ 5"), "₪ 5"); }

TEST(TextBlockTest, NamesInAnyScriptKeepTheirLetters) {
  for (const char* name : {"陈怡婷", "王鑫", "闫宸睿", "玥瑄璟燊", "黃鄭蘇", "澤濱齋凜颯", "髙﨑濵邉", "김민준", "쀍",
                           "Γιώργος", "דוד", "محمد", "علی\u200Cرضا", "प्रिया", "क्\u200Dष"}) {
    EXPECT_EQ(TextBlock::Writable(name), name);
  }
  const std::pair<const char*, const char*> cases[] = {
      {"Max\u200D", "Max"}, {"M\u200Cax", "Max"}, {"علی\u200C", "علی"}, {"👨\u200D👩", ""}};
  for (const auto& [typed, name] : cases) EXPECT_EQ(TextBlock::Writable(typed), name) << typed;
  EXPECT_NE(Width("علی\u200Cرضا"), Width("علیرضا")) << "the mark must keep the letters beside it apart";
}

// The glyphs from left to right.
std::vector<Vec2> Glyphs(const std::string& text) {
  TextBlock block;
  block.Set(text, PLAIN, {});
  ShapeBrush brush;
  brush.Text({}, block, base::Color::White);
  std::ranges::sort(brush.shapes, {}, [](const Shape& shape) { return shape.centre.x; });
  std::vector<Vec2> glyphs;
  for (const Shape& shape : brush.shapes) glyphs.push_back(shape.from);
  return glyphs;
}

TEST(TextBlockTest, TextThatNeedsAnotherFontIsWholeInThatFont) {
  const TextStyle title{.font = "Fredoka_700Bold", .size = 40};
  EXPECT_NEAR(TextBlock::Measure("Żaneta", title).x, Width("Żaneta"), 0.1f)
      << "a name must use one font that has all of its letters";
  EXPECT_NEAR(TextBlock::Measure("Андреи\u0306", title).x, Width("Андрей"), 0.1f)
      << "an accent must use the font of its letter";
  EXPECT_NEAR(Width("α"), Width("ά"), 0.1f) << "both letters must use the font that has both";
}

TEST(TextBlockTest, HebrewAndArabicRunFromRightToLeft) {
  const std::vector<std::pair<const char*, std::vector<const char*>>> cases = {
      {"אב גד", {"ד", "ג", "ב", "א"}},
      {"אב…", {"…", "ב", "א"}},
      {"(א) 18.90", {"1", "8", ".", "9", "0", "(", "א", ")"}},
      {"Mia אב גד 5", {"M", "i", "a", "ד", "ג", "ב", "א", "5"}},
      {"\u202Aאב\u202C", {"ב", "א"}},
      {"אב 5%", {"5", "%", "ב", "א"}},  // signs of a number stay beside it
      {"אב 3-4", {"3", "-", "4", "ב", "א"}},
      {"אב٥٦", {"٥", "٦", "ב", "א"}},
      {"<color=#FFB21E>אב</color> 5", {"5", "ב", "א"}},
      {"אב7 + Mia", {"7", "ב", "א", "+", "M", "i", "a"}},
      {"Mia (אב [ג])", {"M", "i", "a", "(", "[", "ג", "]", "ב", "א", ")"}},
  };
  for (const auto& [text, shown] : cases) {
    std::vector<Vec2> glyphs;
    for (const char* letter : shown) glyphs.push_back(Glyphs(letter).at(0));
    EXPECT_EQ(Glyphs(text), glyphs) << text;
  }
  TextBlock block;
  block.Set("אב גד", Wrapping(), {Width("אב") + 4, 0});
  ShapeBrush brush;
  brush.Text({}, block, base::Color::White);
  ASSERT_EQ(brush.shapes.size(), 4u);
  EXPECT_EQ(brush.shapes[0].from, Glyphs("ב")[0]) << "the first word must be in the first line";
  EXPECT_GT(brush.shapes[0].centre.y, brush.shapes[3].centre.y + 40);
}

TEST(TextBlockTest, UnknownCharactersAreReportedAndReplaced) {
  const base::LogCapture log;
  EXPECT_EQ(Width("a\U0001F600"), Width("a?"));
  EXPECT_TRUE(log.Has("no font has the character"));
  EXPECT_NE(TextBlock::MissingGlyphs().find("U+1F600"), std::string::npos);
  EXPECT_EQ(Width("a\u200D\uFE0F\r"), Width("a")) << "invisible characters must have no width";
  for (const char* broken : {"\xFF", "a\xC3", "\xE3\x81"})
    EXPECT_GT(Width(broken), 0) << "text with invalid UTF-8 must be visible, too";
}
}  // namespace
