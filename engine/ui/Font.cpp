#include "engine/ui/Font.h"

#include <hb-ft.h>
#include <hb.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <utility>

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Files.h"

namespace engine {
bool Font::prefersChinese_ = false;

namespace {
const char* const USUAL = "Nunito_900Black";
const char* const JAPANESE = "MPLUSRounded1c_800_ja";
const char* const CHINESE = "NotoSansSC_900_zh";

const char* const KOREAN = "Korean_800";
const char* const HINDI = "Baloo2_800_hi";
const char* const OTHERS = "DejaVuSans_700_names";  // Greek, Hebrew, Arabic and currency signs

// The font for scripts that appear only in players' names; null for other letters.
const char* FontOfNames(char32_t character) {
  const auto isIn = [character](char32_t first, char32_t last) { return character >= first && character <= last; };
  if (isIn(0xAC00, 0xD7A3) || isIn(0x1100, 0x11FF) || isIn(0x3130, 0x318F)) return KOREAN;
  if (isIn(0x900, 0x97F)) return HINDI;
  const bool isOther = isIn(0x370, 0x3FF) || isIn(0x1F00, 0x1FFF) || isIn(0x590, 0x6FF) || isIn(0xFB1D, 0xFEFE);
  return isOther ? OTHERS : nullptr;
}

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// How badly a system font fits the game's: bold fonts fit best, narrow, slanted and technical fonts worst.
int Oddness(const std::filesystem::path& path) {
  const std::string name = path.stem().string();
  const auto has = [&name](const char* word) { return base::HasInAnyCase(name, word); };
  const bool isOdd = std::ranges::any_of(
      std::initializer_list<const char*>{"Condensed", "Italic", "Light", "Math", "Mono", "Oblique", "Serif", "Thin"},
      has);
  return (isOdd ? 2 : 0) + (has("Bold") ? 0 : 1);
}

// The fonts of the phone, or of the machine that runs the game, with the best fit first.
using FontFiles = std::vector<std::pair<int, std::string>>;
const FontFiles& SystemFonts() {
  static const auto& files = *new FontFiles([] {
    FontFiles found;
    for (const char* folder : {"/system/fonts", "/System/Library/Fonts", "/usr/share/fonts"}) {
      std::error_code unreadable;
      for (std::filesystem::recursive_directory_iterator file(folder, unreadable), end; !unreadable && file != end;
           file.increment(unreadable)) {
        const std::string kind = file->path().extension().string();
        if (kind == ".ttf" || kind == ".otf" || kind == ".ttc") {
          found.emplace_back(Oddness(file->path()), file->path().string());
        }
      }
    }
    std::ranges::sort(found);
    return found;
  }());
  return files;
}
}  // namespace

Font& Font::Named(const std::string& name) {
  static auto& fonts = *new std::map<std::string, std::unique_ptr<Font>, std::less<>>;
  std::unique_ptr<Font>& font = fonts[name];
  if (!font) {
    font.reset(new Font);
    font->LoadAsset(name);
  }
  return !font->face_ && name != USUAL ? Named(USUAL) : *font;
}

void Font::LoadAsset(const std::string& name) {
  try {
    file_ = Files::ReadAsset("fonts/" + name + ".ttf");
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
  }
  const auto* bytes = reinterpret_cast<const FT_Byte*>(file_.data());
  if (FT_New_Memory_Face(Library(), bytes, static_cast<FT_Long>(file_.size()), 0, &face_)) {
    base::LogError("cannot load the font {}", name);
    face_ = nullptr;
    return;
  }
  Prepare();
}

bool Font::LoadFile(const std::string& path) {
  if (FT_New_Face(Library(), path.c_str(), 0, &face_)) {
    face_ = nullptr;
    return false;
  }
  if (FT_IS_SCALABLE(face_)) return true;
  FT_Done_Face(std::exchange(face_, nullptr));
  return false;
}

void Font::Prepare() {
  FT_Set_Pixel_Sizes(face_, 0, static_cast<FT_UInt>(SIZE));
  shaper_ = hb_ft_font_create_referenced(face_);
  hb_ft_font_set_load_flags(shaper_, FT_LOAD_NO_HINTING);
}

bool Font::Has(char32_t character) const { return face_ && FT_Get_Char_Index(face_, character) != 0; }

Font* Font::For(char32_t character) {
  if (Has(character)) return this;
  const char* const ofNames = FontOfNames(character);
  for (const char* name : {ofNames ? ofNames : USUAL, USUAL, prefersChinese_ ? CHINESE : JAPANESE,
                           prefersChinese_ ? JAPANESE : CHINESE, OTHERS}) {
    Font& font = Named(name);
    if (font.Has(character)) return &font;
  }
  return OfSystem(character);
}

// True for letters of any script, currency signs and arrows; false for other symbols and emoji.
static bool IsWriting(char32_t character) {
  const auto isIn = [character](char32_t first, char32_t last) { return character >= first && character <= last; };
  return isIn(0xA0, 0x1FFF) || isIn(0x20A0, 0x20CF) || isIn(0x2190, 0x21FF) || isIn(0x2C00, 0xD7FF) ||
         isIn(0xF900, 0xFDFF) || isIn(0xFE70, 0xFFEF) || isIn(0x20000, 0x3FFFF);
}

// Finds a font for names with letters that no text of the game uses.
Font* Font::OfSystem(char32_t character) {
  if (!IsWriting(character)) return nullptr;
  static auto& known = *new std::map<char32_t, Font*>;
  static auto& opened = *new std::vector<std::unique_ptr<Font>>;
  const auto [place, isNew] = known.try_emplace(character, nullptr);
  if (!isNew) return place->second;
  for (const auto& font : opened) {
    if (font->Has(character)) return place->second = font.get();
  }
  for (const auto& [oddness, path] : SystemFonts()) {
    std::unique_ptr<Font> font(new Font);
    if (!font->LoadFile(path)) continue;
    if (!font->Has(character)) {
      FT_Done_Face(font->face_);
      continue;
    }
    font->Prepare();
    return place->second = opened.emplace_back(std::move(font)).get();
  }
  return nullptr;
}

const std::vector<Font::Glyph>& Font::Shape(const char32_t* text, int count) {
  static std::vector<Glyph>& glyphs = *new std::vector<Glyph>;
  static hb_buffer_t* buffer = hb_buffer_create();
  glyphs.clear();
  if (!shaper_) return glyphs;
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text), count, 0, count);
  hb_buffer_guess_segment_properties(buffer);
  static const hb_feature_t apart = {HB_TAG('l', 'i', 'g', 'a'), 0, 0,
                                     static_cast<unsigned>(-1)};  // one glyph for each letter
  hb_shape(shaper_, buffer, &apart, 1);
  if (HB_DIRECTION_IS_BACKWARD(hb_buffer_get_direction(buffer))) hb_buffer_reverse(buffer);
  unsigned found = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &found);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &found);
  const auto toPixels = [](hb_position_t length) { return static_cast<float>(length) / 64; };
  for (unsigned i = 0; i < found; ++i) {
    // Some fonts move a V so close to a space that two words look joined.
    const bool isSpace = text[infos[i].cluster] == ' ';
    const hb_position_t advance =
        isSpace ? hb_font_get_glyph_h_advance(shaper_, infos[i].codepoint) : places[i].x_advance;
    glyphs.push_back({infos[i].codepoint,
                      static_cast<int>(infos[i].cluster),
                      toPixels(advance),
                      {toPixels(places[i].x_offset), toPixels(places[i].y_offset)}});
  }
  return glyphs;
}

Font::Drawing Font::Draw(unsigned glyph) {
  if (!face_ || FT_Load_Glyph(face_, glyph, FT_LOAD_NO_HINTING) || face_->glyph->outline.n_points == 0 ||
      FT_Render_Glyph(face_->glyph, FT_RENDER_MODE_NORMAL)) {
    return {};
  }
  const FT_Bitmap& bitmap = face_->glyph->bitmap;
  return {static_cast<int>(bitmap.width),
          static_cast<int>(bitmap.rows),
          bitmap.pitch,
          {static_cast<float>(face_->glyph->bitmap_left), static_cast<float>(face_->glyph->bitmap_top)},
          bitmap.buffer};
}

}  // namespace engine
