#include "engine/render/Photo.h"

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <string_view>
#include <utility>

#include "engine/render/Gl.h"
#include "engine/render/Jpeg.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
namespace {
constexpr long long mostPixels = 40'000'000;  // of what is read as a whole

unsigned char Byte(const std::string& bytes, std::size_t at) { return static_cast<unsigned char>(bytes[at]); }

// How a phone was held: 1 to 8 as the JPEG's "Exif" part has it, 1 when it does not say.
int Orientation(std::string_view file) {
  const std::size_t exif = file.substr(0, 65536).find(std::string_view("Exif\0\0", 6));
  if (!file.starts_with("\xFF\xD8") || exif == std::string_view::npos) return 1;
  const std::string_view table = file.substr(exif + 6);
  const bool lowFirst = table.starts_with("II");
  const auto number = [&](std::size_t at, std::size_t length) {
    std::size_t value = 0;
    for (std::size_t i = 0; i < length; ++i) {
      const std::size_t place = at + (lowFirst ? length - 1 - i : i);
      value = value << 8 | (place < table.size() ? static_cast<unsigned char>(table[place]) : 0);
    }
    return value;
  };
  const std::size_t entries = number(4, 4);
  for (std::size_t i = 0, count = number(entries, 2); i < count; ++i) {
    const std::size_t entry = entries + 2 + 12 * i;
    if (number(entry, 2) != 0x0112) continue;
    const std::size_t value = number(entry + 8, 2);
    return value >= 1 && value <= 8 ? static_cast<int>(value) : 1;
  }
  return 1;
}

struct Share {
  int pixel = 0;
  float part = 0;
};
// Which of the pixels that begin at `first` a pixel of the smaller picture lies on, and with how much of itself.
std::vector<std::vector<Share>> SharesOf(int first, int length, int width) {
  std::vector<std::vector<Share>> all(static_cast<std::size_t>(width));
  const float step = static_cast<float>(length) / static_cast<float>(width);
  for (int i = 0; i < width; ++i) {
    const float from = step * static_cast<float>(i), to = std::min(from + step, static_cast<float>(length));
    for (int pixel = static_cast<int>(from); pixel < std::min(length, static_cast<int>(std::ceil(to))); ++pixel) {
      const float at = static_cast<float>(pixel);
      all[static_cast<std::size_t>(i)].push_back({first + pixel, (std::min(to, at + 1) - std::max(from, at)) / step});
    }
  }
  return all;
}
}  // namespace

// Most are photos, which need not be read in full. The others are screenshots and drawings.
static std::optional<gl::Pixels> ReadPixels(const std::string& file) {
  if (std::optional<Jpeg> jpeg = Jpeg::Read(file, Photo::LongestSide)) {
    return gl::Pixels{jpeg->width, jpeg->height, std::move(jpeg->bytes)};
  }
  const auto* const data = reinterpret_cast<const unsigned char*>(file.data());
  const int length = static_cast<int>(file.size());
  int width = 0, height = 0;
  if (!stbi_info_from_memory(data, length, &width, &height, nullptr)) return {};
  if (static_cast<long long>(width) * height > mostPixels) return {};
  unsigned char* const pixels = stbi_load_from_memory(data, length, &width, &height, nullptr, 4);
  if (!pixels) return {};
  const std::size_t size = std::size_t{4} * static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
  gl::Pixels read{width, height, std::string(reinterpret_cast<const char*>(pixels), size)};
  stbi_image_free(pixels);
  return read;
}

std::optional<Photo> Photo::Read(const std::string& file) {
  std::optional<gl::Pixels> pixels = ReadPixels(file);
  if (!pixels) return {};
  const int width = pixels->width, height = pixels->height, orientation = Orientation(file);
  Photo photo;
  if (orientation == 1) {
    photo.width_ = width;
    photo.height_ = height;
    photo.bytes_ = std::move(pixels->bytes);
    return photo;
  }
  const auto isOneOf = [orientation](const char* these) { return std::strchr(these, '0' + orientation) != nullptr; };
  const bool lies = orientation >= 5, mirroredX = isOneOf("2378"), mirroredY = isOneOf("3467");
  photo.width_ = lies ? height : width;
  photo.height_ = lies ? width : height;
  photo.bytes_.reserve(pixels->bytes.size());
  for (int y = 0; y < photo.height_; ++y) {
    for (int x = 0; x < photo.width_; ++x) {
      const int column = lies ? y : x, row = lies ? x : y;
      const int from = (mirroredY ? height - 1 - row : row) * width + (mirroredX ? width - 1 - column : column);
      photo.bytes_.append(pixels->bytes, std::size_t{4} * static_cast<std::size_t>(from), 4);
    }
  }
  return photo;
}

Photo Photo::Square(int width) const {
  const int side = std::min(width_, height_);
  const auto columns = SharesOf((width_ - side) / 2, side, width), rows = SharesOf((height_ - side) / 2, side, width);
  Photo square;
  square.width_ = square.height_ = width;
  for (const auto& row : rows) {
    for (const auto& column : columns) {
      std::array<float, 3> color{};
      float alpha = 0;
      for (const auto& [y, high] : row) {
        for (const auto& [x, wide] : column) {
          const std::size_t at = static_cast<std::size_t>(y * width_ + x) * 4;
          const float weight = high * wide * Byte(bytes_, at + 3);
          alpha += weight;
          for (std::size_t i = 0; i < 3; ++i) color[i] += weight * Byte(bytes_, at + i);
        }
      }
      for (const float part : color) square.bytes_ += static_cast<char>(std::lround(alpha > 0 ? part / alpha : 0));
      square.bytes_ += static_cast<char>(std::lround(std::min(alpha, 255.0f)));
    }
  }
  return square;
}

std::string Photo::ToPng() const {
  std::string png;
  const auto add = [](void* to, void* bytes, int length) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), static_cast<std::size_t>(length));
  };
  stbi_write_png_to_func(add, &png, width_, height_, 4, bytes_.data(), width_ * 4);
  return png;
}

void Photo::ShowAs(const std::string& sprite) const {
  gl::Pixels pixels{width_, height_, bytes_};
  for (std::size_t i = 0; i < pixels.bytes.size(); ++i) {
    if (i % 4 != 3) pixels.bytes[i] = static_cast<char>(Byte(bytes_, i) * Byte(bytes_, i | 3) / 255);
  }
  SpriteAtlas::Shared().AddDrawn(sprite, width_, [pixels = std::move(pixels)] { return pixels; });
}

}  // namespace engine
