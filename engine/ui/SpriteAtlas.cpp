#include "engine/ui/SpriteAtlas.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <stdexcept>
#include <utility>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Stickers.h"

namespace engine {
using base::Vec2;

namespace {
constexpr int WIDTH = 2048, HEIGHT = 3072;
constexpr int SIZES = 4;               // each picture is stored in full, half, quarter and eighth size
constexpr int GAP = 1 << (SIZES - 1);  // around each picture, so that the smaller sizes stay apart, too
constexpr int CELL = 3 * GAP;          // places are measured in cells of this size
constexpr int COLUMNS = (WIDTH - GAP) / CELL, ROWS = (HEIGHT - GAP) / CELL;
constexpr int MARGIN = paperEdge + 2;  // around stickers

constexpr float LARGEST = WIDTH - 2 * MARGIN - 2 * GAP;

// Reads width and height from the file's header.
Vec2 SizeOf(const std::string& png) {
  if (png.size() < 24 || !png.starts_with("\x89PNG")) throw std::runtime_error("the file's content is not a PNG");
  const auto number = [&](std::size_t at) {
    unsigned result = 0;
    for (std::size_t i = at; i < at + 4; ++i) result = result << 8 | static_cast<unsigned char>(png[i]);
    return static_cast<float>(result);
  };
  const Vec2 size = {number(16), number(20)};
  if (std::max(size.x, size.y) <= LARGEST) return size;
  throw std::runtime_error(
      base::Format("the picture has {} x {} pixels, and the longer side may have at most {}", size.x, size.y, LARGEST));
}

int FinestOnScreen() { return gl::IsSmallScreen() ? 1 : 0; }

// Adds an empty frame, which clears former pictures.
gl::Pixels Framed(const gl::Pixels& picture, int gap, int width, int height) {
  gl::Pixels framed{width, height, std::string(static_cast<std::size_t>(width * height * 4), '\0')};
  for (int y = 0; y < picture.height; ++y) {
    picture.bytes.copy(framed.bytes.data() + ((y + gap) * width + gap) * 4, static_cast<std::size_t>(picture.width * 4),
                       static_cast<std::size_t>(y * picture.width * 4));
  }
  return framed;
}
}  // namespace

struct SpriteAtlas::Reading {
  std::string file;
  bool hasEdge;
  int width, height;  // size of its place, including the gaps
  int first;          // the largest size that has the whole picture
  Draw paint;         // used instead of a file
  std::array<gl::Pixels, SIZES> sizes = {};
  std::atomic<bool> isDone = false;

  void Run() {
    gl::Pixels picture = paint ? paint() : gl::ReadPicture(file);
    Take(hasEdge ? OnPaper(picture, MARGIN) : std::move(picture));
  }
  void Take(gl::Pixels picture) {
    for (int i = first; i < SIZES; ++i) {
      sizes[static_cast<std::size_t>(i)] = Framed(picture, GAP >> i, width >> i, height >> i);
      picture = gl::Halve(picture);
    }
    isDone = true;
  }
  static base::SharedTask<> Start(std::shared_ptr<Reading> reading) {
    co_await base::OnWorker();
    reading->Run();
  }
};

const Sprite* Sprite::Named(const std::string& name) {
  return name.empty() ? nullptr : SpriteAtlas::Shared().Find(name);
}

SpriteAtlas::SpriteAtlas() : cells_(COLUMNS * ROWS) {}

SpriteAtlas& SpriteAtlas::Shared() {
  static SpriteAtlas& atlas = *new SpriteAtlas;
  return atlas;
}

const Sprite* SpriteAtlas::Find(const std::string& name) {
  auto found = names_.find(name);
  if (found == names_.end()) found = names_.emplace(name, Open(name)).first;
  Entry* const entry = found->second;
  if (!entry) return nullptr;
  Want(*entry);
  return &entry->sprite;
}

std::string SpriteAtlas::NameOf(const Sprite& sprite) const {
  const auto isIt = [&](const auto& named) { return named.second && &named.second->sprite == &sprite; };
  const auto found = std::ranges::find_if(names_, isIt);
  return found == names_.end() ? "" : found->first;
}

SpriteAtlas::Entry* SpriteAtlas::Open(const std::string& name) {
  const bool hasEdge = name.ends_with('!');
  const std::string file = name.substr(0, name.size() - (hasEdge ? 1 : 0)) + ".png";
  Vec2 size;
  try {
    size = SizeOf(Files::ReadAsset(file));
  } catch (const std::exception& error) {
    base::LogError("cannot load the picture {}: {}", file, error.what());
    return nullptr;
  }
  Entry& entry = Add(size, hasEdge ? MARGIN : 0);
  entry.file = file;
  return &entry;
}

SpriteAtlas::Entry& SpriteAtlas::Add(Vec2 size, float edge) {
  Entry& entry = *entries_.emplace_back(std::make_unique<Entry>());
  entry.sprite = {size, edge, static_cast<int>(entries_.size()) - 1};
  Measure(entry);
  return entry;
}

float SpriteAtlas::Scale(const Entry& entry) const { return entry.isLarge && finest_ > 0 ? 2 : 1; }

void SpriteAtlas::Measure(Entry& entry) const {
  const auto cells = [&](float length) {
    return (static_cast<int>((length + 2 * entry.sprite.edge) * Scale(entry)) + GAP + CELL - 1) / CELL;
  };
  entry.columns = cells(entry.sprite.size.x);
  entry.rows = cells(entry.sprite.size.y);
}

void SpriteAtlas::Resize(Entry& entry, Vec2 size) {
  if (entry.isPlaced) {
    Forget(entry);
    ++arrangement_;
  }
  entry.sprite.size = size;
  Measure(entry);
}

void SpriteAtlas::ShowLarge(int sprite) {
  Entry& entry = *entries_[static_cast<std::size_t>(sprite)];
  if (!entry.mayBeLarge || std::exchange(entry.isLarge, true)) return;
  if (entry.isPlaced) {
    Forget(entry);
    ++arrangement_;
  }
  Measure(entry);
}

void SpriteAtlas::AddDrawn(const std::string& name, int width, Draw draw) {
  AddMade(name, width, std::move(draw), nullptr);
}
void SpriteAtlas::AddPainted(const std::string& name, int width, Draw paint) {
  AddMade(name, width, nullptr, std::move(paint));
}

void SpriteAtlas::AddMade(const std::string& name, int width, Draw draw, Draw paint) {
  const Vec2 size = {static_cast<float>(width), static_cast<float>(width)};
  Entry*& entry = names_[name];
  if (!entry) entry = &Add(size, 0);
  if (entry->sprite.size != size) Resize(*entry, size);
  entry->file = name;
  entry->draw = std::move(draw);
  entry->paint = std::move(paint);
  Want(*entry);
  if (entry->isPlaced) Read(*entry);
}

// ---- places ----

void SpriteAtlas::Want(Entry& entry) {
  entry.seen = frame_;
  if (!entry.isPlaced && !std::exchange(entry.isWanted, true)) wanted_.push_back(&entry);
}

Vec2 SpriteAtlas::InTexture(int sprite, Vec2 at) const {
  const Entry& entry = *entries_[static_cast<std::size_t>(sprite)];
  if (!entry.isThere) return Vec2{GAP, GAP} * 0.5f;  // an empty spot; its own place may show another picture
  const Vec2 corner = {static_cast<float>(entry.cell % COLUMNS * CELL),
                       static_cast<float>(entry.cell / COLUMNS * CELL)};
  return corner + Vec2{GAP, GAP} + (at + Vec2{entry.sprite.edge, entry.sprite.edge}) * Scale(entry);
}

void SpriteAtlas::Show(const std::vector<int>& sprites) {
  if (finest_ != FinestOnScreen()) ChangeSize();
  if (context_ != Window::Context()) {
    for (const auto& entry : entries_) {  // other pictures are read again when they become visible
      if (entry->isPlaced && entry->seen < frame_) Forget(*entry);
    }
    MakeTexture();
  }
  ++frame_;
  for (const int sprite : sprites) Want(*entries_[static_cast<std::size_t>(sprite)]);
  if (wanted_.empty()) return;
  bool fits = true;
  std::ranges::sort(wanted_, std::greater(), &Entry::rows);  // large pictures first
  for (Entry* entry : std::exchange(wanted_, {})) {
    entry->isWanted = false;
    fits &= Place(*entry) || entry->seen < frame_;
  }
  if (!fits) Rearrange();
}

// Call it if small visible pictures lie so scattered that a large one does not fit. Moves all visible pictures to a new
// texture. The pictures are read again. Until that is done, they show their old copy, so that nothing flickers.
void SpriteAtlas::Rearrange() {
  std::vector<Entry*> inSight;
  std::vector<Former> former;
  for (const auto& entry : entries_) {
    if (entry->seen == frame_) inSight.push_back(entry.get());
    if (entry->seen == frame_ && entry->isThere) former.push_back({entry.get(), entry->cell, Scale(*entry)});
    if (entry->isPlaced) Forget(*entry);
  }
  ++arrangement_;
  const unsigned formerTexture = texture_;
  MakeTexture();
  PlaceInSight(inSight);
  CopyFrom(formerTexture, former);
  glDeleteTextures(1, &formerTexture);
}

void SpriteAtlas::PlaceInSight(std::vector<Entry*>& inSight) {
  if (PlaceAll(inSight)) return;
  for (Entry* entry : inSight) {  // tries again with smaller sizes
    if (entry->isPlaced) Forget(*entry);
    entry->isLarge = entry->mayBeLarge = false;
    Measure(*entry);
  }
  if (!PlaceAll(inSight)) base::LogError("too many pictures of the interface are visible at once: {}", inSight.size());
}

bool SpriteAtlas::PlaceAll(std::vector<Entry*>& entries) {
  std::ranges::sort(entries, std::greater(), &Entry::rows);
  return std::ranges::count_if(entries, [this](Entry* entry) { return !Place(*entry); }) == 0;
}

// Uses free cells, or those of the pictures not visible for longest. Returns false if all are as recent as this one.
bool SpriteAtlas::Place(Entry& entry) {
  std::vector<int> seen(cells_.size());  // a value for each cell; later for each possible place that begins at the cell
  std::ranges::transform(cells_, seen.begin(), [](const Entry* there) { return there ? there->seen : 0; });
  const auto widen = [&seen](int length, std::size_t step) {
    for (int reach = 1, more = 0; reach < length; reach += more) {  // doubles the distance each time
      more = std::min(reach, length - reach);
      const std::size_t away = static_cast<std::size_t>(more) * step;
      for (std::size_t i = 0; i + away < seen.size(); ++i) seen[i] = std::max(seen[i], seen[i + away]);
    }
  };
  widen(entry.columns, 1);
  widen(entry.rows, COLUMNS);
  std::size_t best = 0;
  for (int y = 0; y <= ROWS - entry.rows; ++y) {
    const auto row = seen.begin() + y * COLUMNS;
    const auto least = std::min_element(row, row + COLUMNS - entry.columns + 1);
    if (*least < seen[best]) best = static_cast<std::size_t>(least - seen.begin());
  }
  if (seen[best] >= entry.seen) return false;
  entry.cell = static_cast<int>(best);
  entry.isPlaced = true;
  ForCells(entry, [&](Entry*& there) {
    if (there) Forget(*there);
    there = &entry;
  });
  Read(entry);
  return true;
}

void SpriteAtlas::Forget(Entry& entry) {
  ForCells(entry, [](Entry*& there) { there = nullptr; });
  entry.isPlaced = entry.isThere = false;
  if (std::exchange(entry.reading, nullptr)) std::erase(waiting_, &entry);
}

template <class Action>
void SpriteAtlas::ForCells(const Entry& entry, Action action) {
  for (int y = 0; y < entry.rows; ++y) {
    for (int x = 0; x < entry.columns; ++x) action(cells_[static_cast<std::size_t>(entry.cell + y * COLUMNS + x)]);
  }
}

// ---- pictures ----

void SpriteAtlas::ChangeSize() {
  finest_ = FinestOnScreen();
  for (const auto& entry : entries_) {
    if (entry->isPlaced) Forget(*entry);
    Measure(*entry);
  }
  ++arrangement_;
  if (context_ == Window::Context()) glDeleteTextures(1, &texture_);
  context_ = 0;
}

void SpriteAtlas::MakeTexture() {
  context_ = Window::Context();
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  glTexStorage2D(GL_TEXTURE_2D, SIZES - finest_, GL_RGBA8, WIDTH >> finest_, HEIGHT >> finest_);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  const std::string nothing(GAP * GAP * 4, '\0');
  for (int i = finest_; i < SIZES; ++i) {  // an empty spot for pictures that are still loading
    glTexSubImage2D(GL_TEXTURE_2D, i - finest_, 0, 0, GAP >> i, GAP >> i, GL_RGBA, GL_UNSIGNED_BYTE, nothing.data());
  }
  for (const auto& entry : entries_) {
    entry->isThere = false;
    if (entry->isPlaced) Read(*entry);
  }
}

void SpriteAtlas::CopyFrom(unsigned texture, const std::vector<Former>& pictures) {
  unsigned frame = 0;
  int former = 0;  // bound again afterwards, since the window is not frame buffer 0 on iPhones
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &former);
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  glBindTexture(GL_TEXTURE_2D, texture_);
  for (int i = finest_; i < SIZES; ++i) {
    const int level = i - finest_;
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, level);
    for (const auto& [entry, cell, scale] : pictures) {
      if (!entry->isPlaced || Scale(*entry) != scale) continue;
      const auto across = [i](int at) { return at % COLUMNS * CELL >> i; };
      const auto down = [i](int at) { return at / COLUMNS * CELL >> i; };
      glCopyTexSubImage2D(GL_TEXTURE_2D, level, across(entry->cell), down(entry->cell), across(cell), down(cell),
                          (entry->columns * CELL + GAP) >> i, (entry->rows * CELL + GAP) >> i);
      entry->isThere = true;
    }
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(former));
  glDeleteFramebuffers(1, &frame);
}

void SpriteAtlas::Read(Entry& entry) {
  if (!entry.reading) waiting_.push_back(&entry);
  entry.reading = std::make_shared<Reading>(entry.file, entry.sprite.edge > 0, entry.columns * CELL + GAP,
                                            entry.rows * CELL + GAP, Scale(entry) > 1 ? 1 : 0, entry.paint);
  if (gl::loadsAll && !entry.draw) base::Launch(entry.file, Reading::Start(entry.reading));
}

void SpriteAtlas::DrawWaiting() {
  for (std::size_t i = 0; i < waiting_.size(); ++i) {  // drawing a picture may request other pictures
    const Entry* const entry = waiting_[i];
    const std::shared_ptr<Reading> reading = entry->reading;
    if (!entry->draw || reading->paint) continue;
    reading->paint = [picture = entry->draw()] { return picture; };
    if (gl::loadsAll) return static_cast<void>(base::Launch(entry->file, Reading::Start(reading)));
    reading->Run();
  }
}

Vec2 SpriteAtlas::Size() { return {WIDTH, HEIGHT}; }

void SpriteAtlas::Bind() {
  glBindTexture(GL_TEXTURE_2D, texture_);
  std::erase_if(waiting_, [this](Entry* entry) { return Upload(*entry); });
}

// Returns false while the picture is still loading.
bool SpriteAtlas::Upload(Entry& entry) {
  if (!gl::loadsAll && !entry.draw) entry.reading->Run();
  if (!entry.reading->isDone) return false;
  const int x = entry.cell % COLUMNS * CELL, y = entry.cell / COLUMNS * CELL;
  for (int i = finest_; i < SIZES; ++i) {
    const gl::Pixels& picture = entry.reading->sizes[static_cast<std::size_t>(i)];
    glTexSubImage2D(GL_TEXTURE_2D, i - finest_, x >> i, y >> i, picture.width, picture.height, GL_RGBA,
                    GL_UNSIGNED_BYTE, picture.bytes.data());
  }
  entry.reading = nullptr;
  if (!std::exchange(entry.isThere, true)) ++arrangement_;
  return true;
}

}  // namespace engine
