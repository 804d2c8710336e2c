#include "engine/render/Jpeg.h"

#include <jpeglib.h>  // needs <cstdio> before it

#include <algorithm>
#include <csetjmp>
#include <cstdio>

namespace engine {
namespace {

// The library leaves by a jump, past which nothing with a destructor may be made.
struct Errors {
  jpeg_error_mgr base;
  std::jmp_buf leave;
};
[[noreturn]] void Leave(j_common_ptr picture) { std::longjmp(reinterpret_cast<Errors*>(picture->err)->leave, 1); }
void KeepQuiet(j_common_ptr, int) {}

// A progressive picture is held as a whole until its end.
constexpr double mostProgressivePixels = 40e6;

bool Decode(const std::string& file, int longestSide, Jpeg& jpeg, jpeg_decompress_struct& picture) {
  jpeg_mem_src(&picture, reinterpret_cast<const unsigned char*>(file.data()), file.size());
  if (jpeg_read_header(&picture, TRUE) != JPEG_HEADER_OK) return false;
  if (picture.progressive_mode && 1.0 * picture.image_width * picture.image_height > mostProgressivePixels)
    return false;
  picture.out_color_space = JCS_EXT_RGBA;
  picture.scale_denom = 1;
  const auto longest = static_cast<int>(std::max(picture.image_width, picture.image_height));
  while (picture.scale_denom < 8 && longest > longestSide * static_cast<int>(picture.scale_denom)) {
    picture.scale_denom *= 2;
  }
  picture.scale_num = 1;
  jpeg_start_decompress(&picture);
  jpeg.width = static_cast<int>(picture.output_width);
  jpeg.height = static_cast<int>(picture.output_height);
  const std::size_t row = std::size_t{4} * picture.output_width;
  jpeg.bytes.resize(row * picture.output_height);
  while (picture.output_scanline < picture.output_height) {
    auto* to = reinterpret_cast<unsigned char*>(jpeg.bytes.data() + row * picture.output_scanline);
    jpeg_read_scanlines(&picture, &to, 1);
  }
  jpeg_finish_decompress(&picture);
  return true;
}

}  // namespace

std::optional<Jpeg> Jpeg::Read(const std::string& file, int longestSide) {
  if (!file.starts_with("\xFF\xD8")) return std::nullopt;
  Jpeg jpeg;
  Errors errors{};
  jpeg_decompress_struct picture{};
  picture.err = jpeg_std_error(&errors.base);
  errors.base.error_exit = Leave;
  errors.base.emit_message = KeepQuiet;
  bool isRead = false;
  if (setjmp(errors.leave) == 0) {
    jpeg_create_decompress(&picture);
    isRead = Decode(file, longestSide, jpeg, picture);
  }
  jpeg_destroy_decompress(&picture);
  return isRead ? std::optional(std::move(jpeg)) : std::nullopt;
}

}  // namespace engine
