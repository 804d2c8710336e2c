#include "engine/ui/SpriteAtlas.h"

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/ui/DistanceField.h"

namespace engine {
using base::Vec2;

namespace {
constexpr int SMALLER = 3;                  // how many halved copies each picture has
constexpr int GRID = 1 << SMALLER;          // pictures begin at multiples of this, so that halving never mixes them
constexpr int EDGE = 7, MARGIN = EDGE + 2;  // of stickers

int ReadNumber(const std::string& png, std::size_t at) {
  int number = 0;
  for (std::size_t i = at; i < at + 4; ++i) number = number << 8 | static_cast<unsigned char>(png[i]);
  return number;
}

// Puts white paper behind a picture that reaches a bit further.
gl::Pixels AddEdge(const gl::Pixels& picture) {
  const auto* bytes = reinterpret_cast<const unsigned char*>(picture.bytes.data());
  const std::vector<float> distances =
      DistancesTo({bytes + 3, picture.width, picture.height, 4, picture.width * 4}, MARGIN);
  gl::Pixels wider{picture.width + 2 * MARGIN, picture.height + 2 * MARGIN, {}};
  wider.bytes.resize(distances.size() * 4);
  for (std::size_t i = 0; i < distances.size(); ++i) {
    const int x = static_cast<int>(i) % wider.width - MARGIN, y = static_cast<int>(i) / wider.width - MARGIN;
    const bool isInside = x >= 0 && y >= 0 && x < picture.width && y < picture.height;
    const unsigned char* pixel = isInside ? bytes + (y * picture.width + x) * 4 : nullptr;
    const float paper =
        std::clamp(EDGE - distances[i] + 0.5f, 0.0f, 1.0f) * static_cast<float>(pixel ? 255 - pixel[3] : 255);
    for (std::size_t part = 0; part < 4; ++part) {
      wider.bytes[i * 4 + part] = static_cast<char>((pixel ? pixel[part] : 0) + static_cast<int>(paper));
    }
  }
  return wider;
}

gl::Pixels Halve(const gl::Pixels& picture) {
  gl::Pixels half{(picture.width + 1) / 2, (picture.height + 1) / 2, {}};
  half.bytes.reserve(static_cast<std::size_t>(half.width * half.height * 4));
  const auto part = [&](int x, int y, int i) {
    if (x >= picture.width || y >= picture.height) return 0;
    return static_cast<int>(
        static_cast<unsigned char>(picture.bytes[static_cast<std::size_t>((y * picture.width + x) * 4 + i)]));
  };
  for (int y = 0; y < picture.height; y += 2) {
    for (int x = 0; x < picture.width; x += 2) {
      for (int i = 0; i < 4; ++i) {
        half.bytes +=
            static_cast<char>((part(x, y, i) + part(x + 1, y, i) + part(x, y + 1, i) + part(x + 1, y + 1, i) + 2) / 4);
      }
    }
  }
  return half;
}
}  // namespace

const Sprite* Sprite::Named(const std::string& name) { return SpriteAtlas::Shared().Find(name); }

SpriteAtlas& SpriteAtlas::Shared() {
  static SpriteAtlas& atlas = *new SpriteAtlas;
  return atlas;
}

const Sprite* SpriteAtlas::Find(const std::string& name) {
  auto found = entries_.find(name);
  if (found == entries_.end()) found = entries_.emplace(name, Add(name)).first;
  return found->second ? &found->second->sprite : nullptr;
}

std::unique_ptr<SpriteAtlas::Entry> SpriteAtlas::Add(const std::string& name) {
  auto entry = std::make_unique<Entry>();
  entry->hasEdge = name.ends_with('!');
  entry->file = name.substr(0, name.size() - (entry->hasEdge ? 1 : 0)) + ".png";
  std::string png;
  try {
    png = Files::ReadAsset(entry->file);
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
    return nullptr;
  }
  if (png.size() < 24) {
    base::LogError("no picture in {}", entry->file);
    return nullptr;
  }
  const int width = ReadNumber(png, 16), height = ReadNumber(png, 20), margin = entry->hasEdge ? MARGIN : 0;
  const auto onGrid = [&](int length) { return (length + 2 * margin + 2 * GRID - 1) / GRID * GRID; };
  const Shelves::Spot spot = shelves_.Place(onGrid(width), onGrid(height));
  Sprite& sprite = entry->sprite;
  sprite.size = {static_cast<float>(width), static_cast<float>(height)};
  sprite.edge = static_cast<float>(margin);
  sprite.from = {static_cast<float>(spot.x + margin), static_cast<float>(spot.y + margin)};
  sprite.to = sprite.from + sprite.size;
  complete_ = false;
  return entry;
}

void SpriteAtlas::Upload(const Entry& entry) {
  gl::Pixels picture = gl::ReadPicture(entry.file);
  if (entry.hasEdge) picture = AddEdge(picture);
  const int x = static_cast<int>(entry.sprite.from.x - entry.sprite.edge);
  const int y = static_cast<int>(entry.sprite.from.y - entry.sprite.edge);
  for (int level = 0; level <= SMALLER; ++level) {
    if (level > 0) picture = Halve(picture);
    glTexSubImage2D(GL_TEXTURE_2D, level, x >> level, y >> level, picture.width, picture.height, GL_RGBA,
                    GL_UNSIGNED_BYTE, picture.bytes.data());
  }
}

void SpriteAtlas::Bind() {
  if (context_ != Window::Context()) {
    context_ = Window::Context();
    texture_ = 0;
    height_ = 0;
  }
  if (texture_ == 0) glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  if (height_ == 0 || height_ < shelves_.Height()) {
    height_ = WIDTH;
    while (height_ < shelves_.Height()) height_ *= 2;
    for (int level = 0; level <= SMALLER; ++level) {
      glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, WIDTH >> level, height_ >> level, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   nullptr);
    }
    for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
      glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, SMALLER);
    for (auto& [name, entry] : entries_) {
      if (entry) entry->uploaded = false;
    }
    complete_ = false;
  }
  if (complete_) return;
  complete_ = true;
  for (auto& [name, entry] : entries_) {
    if (!entry || entry->uploaded) continue;
    Upload(*entry);
    entry->uploaded = true;
  }
}

}  // namespace engine
