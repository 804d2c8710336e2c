#include "engine/ui/GlyphAtlas.h"

#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/ui/DistanceField.h"

namespace engine {
using base::Vec2;

GlyphAtlas& GlyphAtlas::Shared() {
  static GlyphAtlas& atlas = *new GlyphAtlas;
  return atlas;
}

int GlyphAtlas::Find(Font& font, unsigned glyph) {
  const auto [found, isNew] = found_.try_emplace({&font, glyph}, static_cast<int>(glyphs_.size()));
  if (isNew) glyphs_.push_back(Draw(font, glyph));
  return found->second;
}

GlyphAtlas::Glyph GlyphAtlas::Draw(Font& font, unsigned glyph) {
  const Font::Drawing drawing = font.Draw(glyph);
  if (drawing.width == 0) return {};
  const std::vector<float> distances =
      DistancesTo({drawing.pixels, drawing.width, drawing.height, 1, drawing.pitch}, MARGIN);
  const int width = drawing.width + 2 * MARGIN, height = drawing.height + 2 * MARGIN;
  const Shelves::Spot spot = shelves_.Place(width + 1, height + 1);
  pixels_.resize(static_cast<std::size_t>(WIDTH * shelves_.Height()));
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const float inside = -distances[static_cast<std::size_t>(y * width + x)] / MARGIN;
      pixels_[static_cast<std::size_t>((spot.y + y) * WIDTH + spot.x + x)] =
          static_cast<unsigned char>(std::clamp(128 + inside * 127, 0.0f, 255.0f));
    }
  }
  changedFrom_ = std::min(changedFrom_, spot.y);
  changedTo_ = std::max(changedTo_, spot.y + height);
  const Vec2 from = {static_cast<float>(spot.x), static_cast<float>(spot.y)};
  const Vec2 size = {static_cast<float>(width), static_cast<float>(height)};
  return {from, from + size, drawing.corner + Vec2{-MARGIN, MARGIN}};
}

void GlyphAtlas::Bind() {
  if (context_ != Window::Context()) {
    context_ = Window::Context();
    texture_ = 0;
    height_ = 0;
  }
  if (texture_ == 0) glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  if (height_ < shelves_.Height() || height_ == 0) {
    height_ = std::max(height_, 1024);
    while (height_ < shelves_.Height()) height_ *= 2;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, WIDTH, height_, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
    for (const GLenum side : std::initializer_list<GLenum>{GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
      glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    gl::SetFilter(GL_LINEAR);
    changedFrom_ = 0;
    changedTo_ = shelves_.Height();
  }
  if (changedFrom_ < changedTo_) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, changedFrom_, WIDTH, changedTo_ - changedFrom_, GL_RED, GL_UNSIGNED_BYTE,
                    pixels_.data() + changedFrom_ * WIDTH);
  }
  changedFrom_ = 1 << 20;
  changedTo_ = 0;
}

}  // namespace engine
