#include "engine/ui/SpriteAtlas.h"

#include <array>
#include <atomic>

#include "base/Log.h"
#include "base/Task.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Stickers.h"

namespace engine {
using base::Vec2;

namespace {
constexpr int WIDTH = 2048;
constexpr int SIZES = 4;                // each picture is there in full, half, quarter and eighth size
constexpr int GRID = 1 << (SIZES - 1);  // pictures begin at multiples of this, so that these stay apart
constexpr int MARGIN = paperEdge + 2;   // of stickers

// Width and height, without reading the picture itself. None when it is no PNG, or too large for the texture.
Vec2 SizeOf(const std::string& png) {
  if (png.size() < 24 || !png.starts_with("\x89PNG")) return {};
  const auto number = [&](std::size_t at) {
    unsigned result = 0;
    for (std::size_t i = at; i < at + 4; ++i) result = result << 8 | static_cast<unsigned char>(png[i]);
    return static_cast<float>(result);
  };
  const Vec2 size = {number(16), number(20)};
  return std::max(size.x, size.y) > WIDTH - 2 * MARGIN - GRID ? Vec2{} : size;
}
}  // namespace

struct SpriteAtlas::Reading {
  std::array<gl::Pixels, SIZES> sizes;
  std::atomic<bool> isDone = false;

  void Run(const std::string& file, bool hasEdge) {
    gl::Pixels picture = gl::ReadPicture(file);
    Take(hasEdge ? OnPaper(picture, MARGIN) : std::move(picture));
  }
  void Take(gl::Pixels picture) {
    sizes[0] = std::move(picture);
    for (std::size_t i = 1; i < SIZES; ++i) sizes[i] = gl::Halve(sizes[i - 1]);
    isDone = true;
  }
  static base::Task<> Start(std::shared_ptr<Reading> reading, std::string file, bool hasEdge) {
    co_await base::OnWorker();
    reading->Run(file, hasEdge);
  }
};

const Sprite* Sprite::Named(const std::string& name) { return SpriteAtlas::Shared().Find(name); }

SpriteAtlas::SpriteAtlas() : shelves_(WIDTH) {}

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
  const bool hasEdge = name.ends_with('!');
  entry->file = name.substr(0, name.size() - (hasEdge ? 1 : 0)) + ".png";
  Sprite& sprite = entry->sprite;
  try {
    sprite.size = SizeOf(Files::ReadAsset(entry->file));
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
    return nullptr;
  }
  if (sprite.size == Vec2{}) {
    base::LogError("no picture in {}", entry->file);
    return nullptr;
  }
  sprite.edge = hasEdge ? MARGIN : 0;
  Place(sprite);
  Read(name, *entry);
  return entry;
}

void SpriteAtlas::Place(Sprite& sprite) {
  const int margin = static_cast<int>(sprite.edge);
  const auto onGrid = [&](float length) {
    return (static_cast<int>(length) + 2 * margin + 2 * GRID - 1) / GRID * GRID;
  };
  const Shelves::Spot spot = shelves_.Place(onGrid(sprite.size.x), onGrid(sprite.size.y));
  sprite.from = {static_cast<float>(spot.x + margin), static_cast<float>(spot.y + margin)};
  sprite.to = sprite.from + sprite.size;
}

void SpriteAtlas::AddDrawn(const std::string& name, int width, Draw draw) {
  std::unique_ptr<Entry>& entry = entries_[name];
  if (!entry) {
    entry = std::make_unique<Entry>();
    entry->sprite.size = {static_cast<float>(width), static_cast<float>(width)};
    Place(entry->sprite);
  }
  entry->draw = std::move(draw);
  if (!entry->reading) Read(name, *entry);
  entry->reading->isDone = false;
}

void SpriteAtlas::DrawWaiting() {
  if (waiting_ == 0) return;
  for (auto& [name, entry] : entries_) {
    if (!entry || !entry->draw || !entry->reading || entry->reading->isDone) continue;
    entry->reading->Take(entry->draw());
    if (gl::loadsAll) return;
  }
}

void SpriteAtlas::Read(const std::string& name, Entry& entry) {
  entry.reading = std::make_shared<Reading>();
  ++waiting_;
  const bool hasEdge = entry.sprite.edge > 0;
  if (gl::loadsAll && !entry.draw) base::Launch(name, Reading::Start(entry.reading, entry.file, hasEdge));
}

// A larger one takes over what the smaller one has.
void SpriteAtlas::MakeTexture() {
  const unsigned former = texture_;
  const int formerHeight = height_;
  height_ = std::max(height_, WIDTH);
  while (height_ < shelves_.Height()) height_ *= 2;
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  glTexStorage2D(GL_TEXTURE_2D, SIZES, GL_RGBA8, WIDTH, height_);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  GLint target = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  for (int i = 0; i < SIZES; ++i) {
    constexpr float clear[4] = {};
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, i);
    glClearBufferfv(GL_COLOR, 0, clear);
    if (former == 0) continue;
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, former, i);
    glCopyTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, 0, 0, WIDTH >> i, formerHeight >> i);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(target));
  glDeleteFramebuffers(1, &frame);
  if (former != 0) glDeleteTextures(1, &former);
}

void SpriteAtlas::Bind() {
  if (context_ != Window::Context()) {
    context_ = Window::Context();
    texture_ = 0;
    height_ = 0;
    for (auto& [name, entry] : entries_) {
      if (entry && !entry->reading) Read(name, *entry);
    }
  }
  if (texture_ == 0 || height_ < shelves_.Height()) MakeTexture();
  glBindTexture(GL_TEXTURE_2D, texture_);
  if (waiting_ == 0) return;
  for (auto& [name, entry] : entries_) {
    if (!entry || !entry->reading) continue;
    if (!gl::loadsAll && !entry->draw) entry->reading->Run(entry->file, entry->sprite.edge > 0);
    if (!entry->reading->isDone) continue;
    const int x = static_cast<int>(entry->sprite.from.x - entry->sprite.edge);
    const int y = static_cast<int>(entry->sprite.from.y - entry->sprite.edge);
    for (int i = 0; i < SIZES; ++i) {
      const gl::Pixels& picture = entry->reading->sizes[static_cast<std::size_t>(i)];
      glTexSubImage2D(GL_TEXTURE_2D, i, x >> i, y >> i, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                      picture.bytes.data());
    }
    entry->reading = nullptr;
    --waiting_;
  }
}

}  // namespace engine
