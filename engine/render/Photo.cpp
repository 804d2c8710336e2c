#include "engine/render/Photo.h"

// These need <cstdio> before them:
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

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
// A JPEG is scaled down while it is read, whatever its size. A progressive JPEG is kept in memory until its last scan,
// with up to 6 bytes per pixel. A PNG is kept with 4 bytes per pixel.
constexpr long mostBytesOfScans = 256'000'000;
constexpr int mostScans = 100;
constexpr std::size_t mostPixelsOfPng = 50'000'000;  // more than 20 screenshots
constexpr unsigned leastSide = 256;  // smallest length of a JPEG's shorter side after scaling, in pixels

unsigned char Byte(const std::string& bytes, std::size_t at) { return static_cast<unsigned char>(bytes[at]); }

// How the phone was held: 1 to 8 from the JPEG's "Exif" data, 1 if it has none.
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
  std::string bytes;  // red, green, blue and alpha
};

// Libjpeg reports errors by a callback that must not return, so it jumps to `failed`.
struct JpegReader {
  JpegReader() {
    info.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr reader) {
      char reason[JMSG_LENGTH_MAX];
      reader->err->format_message(reader, reason);
      Fail(reader, reader->err->msg_code == JERR_NO_BACKING_STORE ? "too large for a progressive JPEG" : reason);
    };
    // Libjpeg only warns if a picture ends too early, and paints the rest grey.
    errors.emit_message = [](j_common_ptr reader, int) {
      if (reader->err->msg_code == JWRN_HIT_MARKER) Fail(reader, "the picture ends too early");
    };
    progress.progress_monitor = [](j_common_ptr reader) {
      if (reinterpret_cast<j_decompress_ptr>(reader)->input_scan_number > mostScans) Fail(reader, "too many scans");
    };
  }
  ~JpegReader() { jpeg_destroy_decompress(&info); }
  JpegReader(const JpegReader&) = delete;
  JpegReader& operator=(const JpegReader&) = delete;

  [[noreturn]] static void Fail(j_common_ptr reader, const char* reason) {
    JpegReader& self = *static_cast<JpegReader*>(reader->client_data);
    base::LogWarning("A JPEG of {} x {} pixels is refused: {}", self.info.image_width, self.info.image_height, reason);
    std::longjmp(self.failed, 1);
  }

  jpeg_decompress_struct info{};
  jpeg_error_mgr errors{};
  jpeg_progress_mgr progress{};
  std::jmp_buf failed{};
};

// Converts CMYK to RGB. Adobe's programs, which write nearly all such files, store it inverted.
void ToLight(unsigned char* row, unsigned width, bool isInverted) {
  for (unsigned char* pixel = row; pixel < row + std::size_t{width} * 4; pixel += 4) {
    const auto light = [&](int i) { return isInverted ? pixel[i] : 255 - pixel[i]; };
    for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(light(i) * light(3) / 255);
    pixel[3] = 255;
  }
}

bool ReadJpeg(const std::string& file, JpegReader& reader, Pixels& pixels) {
  jpeg_decompress_struct& info = reader.info;
  if (setjmp(reader.failed)) return false;
  info.client_data = &reader;
  jpeg_create_decompress(&info);
  info.progress = &reader.progress;
  info.mem->max_memory_to_use = mostBytesOfScans;
  jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
  jpeg_read_header(&info, TRUE);
  const bool isPrinted = info.jpeg_color_space == JCS_CMYK || info.jpeg_color_space == JCS_YCCK;
  info.out_color_space = isPrinted ? JCS_CMYK : JCS_EXT_RGBA;
  info.scale_num = 1;
  const unsigned side = std::min(info.image_width, info.image_height);
  for (info.scale_denom = 8; info.scale_denom > 1 && side / info.scale_denom < leastSide;) info.scale_denom /= 2;
  jpeg_start_decompress(&info);
  const std::size_t row = std::size_t{info.output_width} * 4;
  pixels.width = static_cast<int>(info.output_width);
  pixels.height = static_cast<int>(info.output_height);
  pixels.bytes.resize(row * info.output_height);
  while (info.output_scanline < info.output_height) {
    auto* line = reinterpret_cast<unsigned char*>(pixels.bytes.data()) + row * info.output_scanline;
    jpeg_read_scanlines(&info, &line, 1);
    if (isPrinted) ToLight(line, info.output_width, info.saw_Adobe_marker != 0);
  }
  return true;
}

// Libpng reports errors in the same way.
struct PngReader {
  explicit PngReader(std::string_view file) : rest(file) { png_set_read_fn(png, this, Take); }
  ~PngReader() { png_destroy_read_struct(&png, &info, nullptr); }
  PngReader(const PngReader&) = delete;
  PngReader& operator=(const PngReader&) = delete;

  static void Take(png_structp png, png_bytep bytes, std::size_t count) {
    std::string_view& rest = static_cast<PngReader*>(png_get_io_ptr(png))->rest;
    if (count > rest.size()) png_error(png, "the file ends too early");
    std::memcpy(bytes, rest.data(), count);
    rest.remove_prefix(count);
  }
  [[noreturn]] static void Fail(png_structp png, png_const_charp reason) {
    PngReader& self = *static_cast<PngReader*>(png_get_error_ptr(png));
    base::LogWarning("A PNG of {} x {} pixels is refused: {}", png_get_image_width(png, self.info),
                     png_get_image_height(png, self.info), reason);
    std::longjmp(self.failed, 1);
  }

  png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, [](png_structp, png_const_charp) {});
  png_infop info = png_create_info_struct(png);
  std::string_view rest;  // unread part of the file
  std::jmp_buf failed{};
};

bool ReadPng(PngReader& reader, Pixels& pixels) {
  png_structp png = reader.png;
  if (setjmp(reader.failed)) return false;
  png_read_info(png, reader.info);
  const std::size_t width = png_get_image_width(png, reader.info), height = png_get_image_height(png, reader.info);
  if (width * height > mostPixelsOfPng) png_error(png, "too large");
  png_set_benign_errors(png, 0);  // refuses a file with more data than its pixels need
  png_set_expand(png);
  png_set_scale_16(png);
  png_set_gray_to_rgb(png);
  png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
  const int passes = png_set_interlace_handling(png);
  png_read_update_info(png, reader.info);
  pixels.width = static_cast<int>(width);
  pixels.height = static_cast<int>(height);
  pixels.bytes.resize(width * height * 4);
  for (int pass = 0; pass < passes; ++pass) {
    for (std::size_t y = 0; y < height; ++y) {
      png_read_row(png, reinterpret_cast<png_bytep>(pixels.bytes.data() + y * width * 4), nullptr);
    }
  }
  return true;
}

bool ReadPixels(const std::string& file, Pixels& pixels) {
  if (file.starts_with("\xFF\xD8")) {
    JpegReader reader;
    return ReadJpeg(file, reader, pixels);
  }
  if (file.starts_with("\x89PNG")) {
    PngReader reader(file);
    return ReadPng(reader, pixels);
  }
  base::LogWarning("A picture is refused: neither PNG nor JPEG");
  return false;
}

struct Share {
  int pixel = 0;
  float part = 0;
};
// For each pixel of the smaller picture: which source pixels from `first` on it covers, and their shares.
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
  if (!ReadPixels(file, pixels)) return {};
  auto& [width, height, bytes] = pixels;
  const int orientation = Orientation(file);
  const auto isOneOf = [orientation](const char* these) { return std::strchr(these, '0' + orientation) != nullptr; };
  const bool lies = orientation >= 5, mirroredX = isOneOf("2378"), mirroredY = isOneOf("3467");
  Photo photo;
  photo.width_ = lies ? height : width;
  photo.height_ = lies ? width : height;
  if (orientation == 1) {
    photo.bytes_ = std::move(bytes);
    return photo;
  }
  photo.bytes_.reserve(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
  for (int y = 0; y < photo.height_; ++y) {
    for (int x = 0; x < photo.width_; ++x) {
      const int column = lies ? y : x, row = lies ? x : y;
      const std::ptrdiff_t from = static_cast<std::ptrdiff_t>(mirroredY ? height - 1 - row : row) * width +
                                  (mirroredX ? width - 1 - column : column);
      photo.bytes_.append(bytes.data() + from * 4, 4);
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
