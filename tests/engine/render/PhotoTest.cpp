#include <gtest/gtest.h>
#include <jpeglib.h>
#include <png.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#include <sys/resource.h>
#include <zlib.h>

#include <cstdlib>
#include <vector>

#include "base/Log.h"
#include "engine/render/Photo.h"

using engine::Photo;

namespace {
void Append(void* to, void* bytes, int length) {
  static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), static_cast<std::size_t>(length));
}

// A picture with a red left half and a blue right half.
std::string TwoColors(int width, int height) {
  std::string pixels;
  for (int i = 0; i < width * height; ++i) {
    pixels += i % width < width / 2 ? std::string("\xFF\0\0", 3) : std::string("\0\0\xFF", 3);
  }
  std::string file;
  stbi_write_jpg_to_func(Append, &file, width, height, 3, pixels.data(), 95);
  return file;
}

// Adds the phone's orientation.
std::string Turned(const std::string& jpeg, char orientation) {
  std::string exif("Exif\0\0MM\0\x2A\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0", 25);
  exif += orientation;
  exif += std::string(6, '\0');
  const std::string segment = std::string("\xFF\xE1\0", 3) + static_cast<char>(exif.size() + 2) + exif;
  return jpeg.substr(0, 2) + segment + jpeg.substr(2);
}

// The same colours as another kind of JPEG: for print, or progressive.
std::string OtherJpeg(int width, int height, bool isPrinted, bool isProgressive) {
  jpeg_compress_struct info{};
  jpeg_error_mgr errors{};
  info.err = jpeg_std_error(&errors);
  jpeg_create_compress(&info);
  unsigned char* bytes = nullptr;
  unsigned long length = 0;
  jpeg_mem_dest(&info, &bytes, &length);
  info.image_width = static_cast<JDIMENSION>(width);
  info.image_height = static_cast<JDIMENSION>(height);
  info.input_components = isPrinted ? 4 : 3;
  info.in_color_space = isPrinted ? JCS_CMYK : JCS_RGB;
  jpeg_set_defaults(&info);
  info.write_Adobe_marker = isPrinted;
  info.comp_info[0].h_samp_factor = info.comp_info[0].v_samp_factor = 1;  // full colour resolution
  if (isProgressive) jpeg_simple_progression(&info);
  jpeg_start_compress(&info, TRUE);
  std::string row;
  for (int x = 0; x < width; ++x) {  // Adobe stores ink inverted
    const bool isRed = x < width / 2;
    row += isRed ? std::string("\xFF\0\0", 3) : std::string("\0\0\xFF", 3);
    if (isPrinted) row += '\xFF';
  }
  for (auto* line = reinterpret_cast<unsigned char*>(row.data()); info.next_scanline < info.image_height;) {
    jpeg_write_scanlines(&info, &line, 1);
  }
  jpeg_finish_compress(&info);
  jpeg_destroy_compress(&info);
  std::string file(reinterpret_cast<const char*>(bytes), length);
  std::free(bytes);
  return file;
}

// A PNG of one colour, which compresses well.
std::string PlainPng(int width, int height) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = PNG_FORMAT_GRAY;
  const std::vector<unsigned char> pixels(PNG_IMAGE_SIZE(image), 200);
  png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(length, '\0');
  png_image_write_to_memory(&image, file.data(), &length, 0, pixels.data(), 0, nullptr);
  file.resize(length);
  return file;
}

// A PNG with `bytes` of data instead of those that its pixels need.
std::string PngWithTooMuchData(unsigned char side, std::size_t bytes) {
  std::string packed;
  z_stream stream{};
  deflateInit(&stream, 1);
  std::vector<unsigned char> zeros(1'000'000), out(1'000'000);
  for (std::size_t done = 0; done < bytes; done += zeros.size()) {
    stream.next_in = zeros.data();
    stream.avail_in = static_cast<uInt>(zeros.size());
    stream.next_out = out.data();
    stream.avail_out = static_cast<uInt>(out.size());
    deflate(&stream, done + zeros.size() < bytes ? Z_NO_FLUSH : Z_FINISH);
    packed.append(reinterpret_cast<const char*>(out.data()), out.size() - stream.avail_out);
  }
  deflateEnd(&stream);
  const auto number = [](std::size_t value) {
    std::string text;
    for (int shift = 24; shift >= 0; shift -= 8) text += static_cast<char>(value >> shift);
    return text;
  };
  const auto chunk = [&](const std::string& kindAndData) {
    const auto* const data = reinterpret_cast<const Bytef*>(kindAndData.data());
    return number(kindAndData.size() - 4) + kindAndData + number(crc32(0, data, static_cast<uInt>(kindAndData.size())));
  };
  const std::string size = number(side) + number(side);
  return "\x89PNG\r\n\x1A\n" + chunk("IHDR" + size + std::string("\x08\x06\0\0\0", 5)) + chunk("IDAT" + packed) +
         chunk("IEND");
}

long MostKilobytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss;
}

struct Seen {
  explicit Seen(const Photo& photo) {
    const std::string png = photo.ToPng();
    pixels = stbi_load_from_memory(reinterpret_cast<const unsigned char*>(png.data()), static_cast<int>(png.size()),
                                   &width, &height, nullptr, 4);
  }
  ~Seen() { stbi_image_free(pixels); }
  char At(int x, int y) const {
    const unsigned char* const pixel = pixels + (y * width + x) * 4;
    return pixel[0] > 200 && pixel[2] < 60 ? 'r' : pixel[2] > 200 && pixel[0] < 60 ? 'b' : '?';
  }
  int width = 0, height = 0;
  unsigned char* pixels = nullptr;
};
}  // namespace

// Must be the first test, since it measures the highest memory use of the program.
TEST(PhotoTest, ASmallFileThatUnpacksToTooMuchDataIsRefused) {
  const std::string png = PngWithTooMuchData(64, 200'000'000);
  const long before = MostKilobytes();
  const base::LogCapture log;
  EXPECT_FALSE(Photo::Read(png));
  EXPECT_TRUE(log.Has("Too much image data")) << log.text;
  EXPECT_LT(MostKilobytes() - before, 20'000);
}

TEST(PhotoTest, IsTurnedUprightByItsOrientationTag) {
  const struct {
    char orientation, begins;  // the colour at the left; for a picture that lay on its side, at the top
  } cases[] = {{1, 'r'}, {2, 'b'}, {3, 'b'}, {4, 'r'}, {5, 'r'}, {6, 'r'}, {7, 'b'}, {8, 'b'}};
  for (const auto& [orientation, begins] : cases) {
    const std::optional<Photo> photo = Photo::Read(Turned(TwoColors(64, 32), orientation));
    ASSERT_TRUE(photo);
    const bool lies = orientation >= 5;
    const Seen seen(*photo);
    ASSERT_EQ(seen.width, lies ? 32 : 64);
    ASSERT_EQ(seen.height, lies ? 64 : 32);
    EXPECT_EQ(seen.At(2, 2), begins) << int{orientation};
    EXPECT_EQ(seen.At(seen.width - 3, seen.height - 3), begins == 'r' ? 'b' : 'r') << int{orientation};
  }
}

TEST(PhotoTest, SquareTakesTheMiddle) {
  for (const int width : {128, 32, 300}) {  // smaller and larger sizes
    const Photo square = Photo::Read(TwoColors(400, 200))->Square(width);
    const Seen seen(square);
    ASSERT_EQ(seen.width, width);
    ASSERT_EQ(seen.height, width);
    EXPECT_EQ(seen.At(width / 2 - width / 8, 0), 'r');
    EXPECT_EQ(seen.At(width / 2 + width / 8, width - 1), 'b');
  }
}

TEST(PhotoTest, ALargePhotoIsScaledDownWhileItIsRead) {
  const std::optional<Photo> photo = Photo::Read(Turned(TwoColors(4000, 2500), 6));
  ASSERT_TRUE(photo);
  EXPECT_EQ(photo->Width(), 313);
  EXPECT_EQ(photo->Height(), 500);
  EXPECT_EQ(Seen(*photo).At(10, 490), 'b');
}

TEST(PhotoTest, ReadingADamagedFileDoesNotCrash) {
  const std::string jpeg = Turned(TwoColors(640, 480), 3), png = Photo::Read(TwoColors(64, 48))->ToPng();
  const base::LogCapture quiet;
  std::size_t place = 1;
  for (int i = 0; i < 1000; ++i) {
    std::string file = i % 2 ? jpeg : png;
    for (int j = 0; j < 4; ++j) {
      place = place * 48271 % 2147483647;
      file[8 + place % (i % 4 < 2 ? 100 : file.size() - 8)] = static_cast<char>(place >> 8);  // the tables, or anything
    }
    Photo::Read(i % 5 ? file : file.substr(0, place % file.size()));
  }
}

TEST(PhotoTest, ReadsPrintAndProgressiveJpegsAndLongScreenshots) {
  const struct {
    const char* what;
    std::string file;
    int width, height;
  } cases[] = {
      {"for print", OtherJpeg(64, 32, true, false), 64, 32},
      {"progressive, large", OtherJpeg(5000, 3600, false, true), 625, 450},
  };
  for (const auto& [what, file, width, height] : cases) {
    const std::optional<Photo> photo = Photo::Read(file);
    ASSERT_TRUE(photo) << what;
    const Seen seen(*photo);
    EXPECT_EQ(seen.width, width) << what;
    EXPECT_EQ(seen.height, height) << what;
    EXPECT_EQ(seen.At(2, 2), 'r') << what;
    EXPECT_EQ(seen.At(seen.width - 3, 2), 'b') << what;
  }
  EXPECT_TRUE(Photo::Read(PlainPng(1440, 12000))) << "long screenshots are allowed";
}

TEST(PhotoTest, LogsWhyAFileIsRefused) {
  const std::string photo = TwoColors(64, 32), progressive = OtherJpeg(64, 32, false, true);
  std::string huge = progressive;
  huge.replace(huge.find("\xFF\xC2") + 5, 4, "\x7F\xFF\x7F\xFF");  // the height and width
  const struct {
    std::string file;
    const char* reason;
  } cases[] = {
      {"", "neither PNG nor JPEG"},
      {"hello", "neither PNG nor JPEG"},
      {photo.substr(0, 20), "JPEG of 0 x 0 pixels is refused"},
      {photo.substr(0, photo.size() * 9 / 10), "JPEG of 64 x 32 pixels is refused: the picture ends too early"},
      {progressive.substr(0, progressive.find("\xFF\xDA") + 20), "the picture ends too early"},  // in the first scan
      {PlainPng(64, 64).substr(0, 60), "PNG of 64 x 64 pixels is refused"},
      {PlainPng(7100, 7100), "PNG of 7100 x 7100 pixels is refused: too large"},
      {huge, "JPEG of 32767 x 32767 pixels is refused: too large for a progressive JPEG"},
  };
  for (const auto& [file, reason] : cases) {
    const base::LogCapture log;
    EXPECT_FALSE(Photo::Read(file)) << reason;
    EXPECT_TRUE(log.Has(reason)) << reason;
  }
}
