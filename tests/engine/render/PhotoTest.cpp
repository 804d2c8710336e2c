#include <gtest/gtest.h>
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include "base/Log.h"
#include "engine/render/Photo.h"

using engine::Photo;

namespace {
void Append(void* to, void* bytes, int length) {
  static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), static_cast<std::size_t>(length));
}

// The left half is red, the right one blue.
std::string TwoColors(int width, int height) {
  std::string pixels;
  for (int i = 0; i < width * height; ++i) {
    pixels += i % width < width / 2 ? std::string("\xFF\0\0", 3) : std::string("\0\0\xFF", 3);
  }
  std::string file;
  stbi_write_jpg_to_func(Append, &file, width, height, 3, pixels.data(), 95);
  return file;
}

// As a phone notes how it was held.
std::string Turned(const std::string& jpeg, char orientation) {
  std::string exif("Exif\0\0MM\0\x2A\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0", 25);
  exif += orientation;
  exif += std::string(6, '\0');
  const std::string segment = std::string("\xFF\xE1\0", 3) + static_cast<char>(exif.size() + 2) + exif;
  return jpeg.substr(0, 2) + segment + jpeg.substr(2);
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

TEST(PhotoTest, StandsUpright) {
  const struct {
    char orientation, begins;  // with this colour, at the left or, of a picture that lay on its side, at the top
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

TEST(PhotoTest, ASquareIsItsMiddle) {
  for (const int width : {128, 32, 300}) {  // smaller, larger
    const Photo square = Photo::Read(TwoColors(400, 200))->Square(width);
    const Seen seen(square);
    ASSERT_EQ(seen.width, width);
    ASSERT_EQ(seen.height, width);
    EXPECT_EQ(seen.At(width / 2 - width / 8, 0), 'r');
    EXPECT_EQ(seen.At(width / 2 + width / 8, width - 1), 'b');
  }
}

TEST(PhotoTest, ALargeOneIsScaledWhileItIsRead) {
  const std::optional<Photo> photo = Photo::Read(Turned(TwoColors(4000, 2500), 6));
  ASSERT_TRUE(photo);
  EXPECT_EQ(photo->Width(), 313);
  EXPECT_EQ(photo->Height(), 500);
  EXPECT_EQ(Seen(*photo).At(10, 490), 'b');
}

TEST(PhotoTest, ADamagedOneDoesNoHarm) {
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

TEST(PhotoTest, WhatIsNoPictureGivesNone) {
  const std::string photo = TwoColors(64, 32);
  for (const std::string& file : {std::string(), std::string("hello"), photo.substr(0, 20)}) {
    EXPECT_FALSE(Photo::Read(file));
  }
  const std::string huge("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\xFF\xFF\0\0\xFF\xFF\x08\x06\0\0\0\0\0\0\0", 33);
  EXPECT_FALSE(Photo::Read(huge));
}
