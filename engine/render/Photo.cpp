#include "engine/render/Photo.h"

#include <jpeglib.h>  // after <cstdio>, which it needs
#include <stb/stb_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <string_view>
#include <utility>

#include "base/Log.h"
#include "engine/render/Gl.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
namespace {
// A JPEG is scaled down while it is read, whatever its size; one that is made to appear in stages is kept whole until
// then. A PNG is read whole.
constexpr long mostBytesOfStages = 100'000'000;
constexpr int mostStages = 100;
constexpr long long mostPixels = 4096 * 4096;  // enough for a camera of 16 megapixels
constexpr unsigned leastSide = 256;            // pixels that remain of its shorter side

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

struct Pixels {
  int width = 0, height = 0;
  std::vector<unsigned char> bytes;  // red, green, blue and alpha
};

// What the library of JPEGs calls has the C form of an exception: it leaves to `failed`.
struct JpegReader {
  JpegReader() {
    info.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr reader) { Fail(reader); };
    errors.output_message = [](j_common_ptr) {};
    progress.progress_monitor = [](j_common_ptr reader) {
      if (reinterpret_cast<j_decompress_ptr>(reader)->input_scan_number > mostStages) Fail(reader);
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&info); }
  JpegReader(const JpegReader&) = delete;
  JpegReader& operator=(const JpegReader&) = delete;

  [[noreturn]] static void Fail(j_common_ptr reader) {
    std::longjmp(static_cast<JpegReader*>(reader->client_data)->failed, 1);
  }

  jpeg_decompress_struct info{};
  jpeg_error_mgr errors{};
  jpeg_progress_mgr progress{};
  std::jmp_buf failed{};
};

// False when it is no JPEG, or a damaged one.
bool ReadJpeg(const std::string& file, JpegReader& reader, Pixels& pixels) {
  jpeg_decompress_struct& info = reader.info;
  if (setjmp(reader.failed)) return false;
  jpeg_create_decompress(&info);
  info.client_data = &reader;
  info.progress = &reader.progress;
  info.mem->max_memory_to_use = mostBytesOfStages;
  jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
  jpeg_read_header(&info, TRUE);
  info.out_color_space = JCS_EXT_RGBA;
  info.scale_num = 1;
  const unsigned side = std::min(info.image_width, info.image_height);
  for (info.scale_denom = 8; info.scale_denom > 1 && side / info.scale_denom < leastSide;) info.scale_denom /= 2;
  jpeg_start_decompress(&info);
  const std::size_t row = std::size_t{info.output_width} * 4;
  pixels.width = static_cast<int>(info.output_width);
  pixels.height = static_cast<int>(info.output_height);
  pixels.bytes.resize(row * info.output_height);
  while (info.output_scanline < info.output_height) {
    unsigned char* line = pixels.bytes.data() + row * info.output_scanline;
    jpeg_read_scanlines(&info, &line, 1);
  }
  return true;
}

bool ReadPng(const std::string& file, Pixels& pixels) {
  const auto* const data = reinterpret_cast<const unsigned char*>(file.data());
  const int length = static_cast<int>(file.size());
  const bool isPng = file.starts_with("\x89PNG");  // what else this library knows, damaged files would crash
  if (!isPng || !stbi_info_from_memory(data, length, &pixels.width, &pixels.height, nullptr)) {
    base::LogWarning("A picture is no PNG or JPEG, or damaged");
    return false;
  }
  if (static_cast<long long>(pixels.width) * pixels.height > mostPixels) {
    base::LogWarning("A picture of {} x {} pixels is too large", pixels.width, pixels.height);
    return false;
  }
  unsigned char* const read = stbi_load_from_memory(data, length, &pixels.width, &pixels.height, nullptr, 4);
  if (!read) {
    base::LogWarning("A picture is damaged: {}", stbi_failure_reason());
    return false;
  }
  pixels.bytes.assign(read, read + std::ptrdiff_t{pixels.width} * pixels.height * 4);
  stbi_image_free(read);
  return true;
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

std::optional<Photo> Photo::Read(const std::string& file) {
  Pixels pixels;
  JpegReader reader;
  if (!ReadJpeg(file, reader, pixels) && !ReadPng(file, pixels)) return {};
  const auto& [width, height, bytes] = pixels;
  const int orientation = Orientation(file);
  const auto isOneOf = [orientation](const char* these) { return std::strchr(these, '0' + orientation) != nullptr; };
  const bool lies = orientation >= 5, mirroredX = isOneOf("2378"), mirroredY = isOneOf("3467");
  Photo photo;
  photo.width_ = lies ? height : width;
  photo.height_ = lies ? width : height;
  photo.bytes_.reserve(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
  for (int y = 0; y < photo.height_; ++y) {
    for (int x = 0; x < photo.width_; ++x) {
      const int column = lies ? y : x, row = lies ? x : y;
      const std::ptrdiff_t from = static_cast<std::ptrdiff_t>(mirroredY ? height - 1 - row : row) * width +
                                  (mirroredX ? width - 1 - column : column);
      photo.bytes_.append(reinterpret_cast<const char*>(bytes.data()) + from * 4, 4);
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

std::string Photo::ToPng() const { return gl::ToPng(bytes_, width_, height_, 4); }

void Photo::ShowAs(const std::string& sprite) const {
  gl::Pixels pixels{width_, height_, bytes_};
  for (std::size_t i = 0; i < pixels.bytes.size(); ++i) {
    if (i % 4 != 3) pixels.bytes[i] = static_cast<char>(Byte(bytes_, i) * Byte(bytes_, i | 3) / 255);
  }
  SpriteAtlas::Shared().AddDrawn(sprite, width_, [pixels = std::move(pixels)] { return pixels; });
}

}  // namespace engine
