#include "engine/ui/Brush.h"

#include <cstddef>
#include <unordered_map>
#include <utility>

#include "base/Text.h"
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Graphics.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/ShapeBrush.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
using base::Vec2;

namespace {
// The shader's data for an element: four numbers per texel.
struct Place {
  Plane plane;
  float alpha = 1, unused = 0;
  Vec2 maskFrom, maskTo;
  bool operator==(const Place&) const = default;
};
static_assert(sizeof(Place) == 3 * 4 * sizeof(float));
}  // namespace

static bool IsGround(const Shape& shape) { return shape.kind == Shape::Blur; }

// Without a graphics card, each kind of shape has two shader programs. The second one is faster, for plain shapes.
static std::size_t ProgramOf(const Shape& shape) {
  const bool isWhole = shape.kind == Shape::Glyph || shape.fadeTo >= 1;
  const bool isPlain = isWhole && shape.shade <= 0 && (shape.light <= 0 || shape.kind == Shape::Picture);
  return 2 * shape.kind + (isPlain ? 1 : 0);
}

static void SetUp(const gl::Program& program) {
  int unit = 0;
  for (const char* texture : {"pictures", "glyphs", "places", "behind"}) glUniform1i(program.Place(texture), unit++);
}

struct ShapeList::State {
  std::unordered_map<int, ShapeBrush> brushes;

  // Which shapes are in the buffer, and for which element.
  struct Span {
    int element = 0;
    std::size_t first = 0, count = 0;
    bool operator==(const Span&) const = default;
  };
  std::vector<Span> spans, newSpans;
  std::vector<Shape> shapes;
  std::vector<int> sprites;
  int arrangement = 0;  // the atlas's Arrangement() when these shapes were made
  std::vector<Place> places, newPlaces;

  int context = 0;  // owns the following objects
  // A graphics card uses one program for all kinds of shapes, to draw them in one call. A processor would compute all
  // kinds for each pixel, so each kind has its own.
  std::vector<gl::Program> programs;
  gl::Program cover;
  GLuint array = 0, buffer = 0, placeTexture = 0;
  std::size_t room = 0;       // number of shapes that fit into the buffer
  std::size_t placeRoom = 0;  // in the texture

  // The topmost popup background, and the size of the blurred picture.
  struct Ground {
    int element = -1;
    GLint width = 0, height = 0;
    bool operator==(const Ground&) const = default;
  } ground;
  std::size_t groundShape = 0;  // equals the number of shapes if there is no background
  GLuint behind = 0;

  std::size_t firstSeen = 0;  // in the latest picture; earlier shapes were covered
  Vec2 canvasSize;            // in the latest picture
  bool isCovered = false;     // the frame buffer has the depth of opaque shapes

  void Prepare();
  void PointTo(std::size_t first) const;
  void Gather(const Placed* elements, int count);
  void UploadShapes();
  void UploadPlaces();
  Ground FindGround() const;
  std::size_t EndOfKind(std::size_t from, std::size_t end) const;
  void Use(const gl::Program& program, std::size_t first, Vec2 canvas) const;
  bool Cover(Vec2 canvas);
  void Paint(std::size_t first, std::size_t end, Vec2 canvas);
};

void ShapeList::State::Prepare() {
  if (context == Window::Context()) return;
  context = Window::Context();
  spans.clear();
  places.clear();
  room = placeRoom = 0;

  programs.clear();
  if (gl::IsSoftware()) {
    for (int kind = Shape::Box; kind <= Shape::Blur; ++kind) {
      programs.emplace_back("ui.vert", "ui.frag", SetUp, base::Format("#define ONLY {}u\n", kind));
      programs.emplace_back("ui.vert", "ui.frag", SetUp, base::Format("#define ONLY {}u\n#define PLAIN\n", kind));
    }
  } else {
    programs.emplace_back("ui.vert", "ui.frag", SetUp);
  }
  cover = gl::Program("cover.vert", "cover.frag", SetUp);
  ground = {};

  glGenVertexArrays(1, &array);
  glGenBuffers(1, &buffer);
  glGenTextures(1, &placeTexture);
}

// Binds the shapes from `first` on.
void ShapeList::State::PointTo(std::size_t first) const {
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  const auto add = [first](GLuint index, int parts, GLenum type, std::size_t offset) {
    const auto* start = reinterpret_cast<const void*>(first * sizeof(Shape) + offset);
    glEnableVertexAttribArray(index);
    glVertexAttribDivisor(index, 1);
    if (type == GL_UNSIGNED_INT) {
      glVertexAttribIPointer(index, parts, type, sizeof(Shape), start);
    } else {
      glVertexAttribPointer(index, parts, type, type == GL_UNSIGNED_BYTE, sizeof(Shape), start);
    }
  };
  add(0, 4, GL_FLOAT, offsetof(Shape, centre));
  add(1, 4, GL_FLOAT, offsetof(Shape, from));
  add(2, 4, GL_UNSIGNED_BYTE, offsetof(Shape, top));
  add(3, 4, GL_UNSIGNED_BYTE, offsetof(Shape, bottom));
  add(4, 4, GL_UNSIGNED_BYTE, offsetof(Shape, edgeColor));
  add(5, 4, GL_FLOAT, offsetof(Shape, rounding));
  add(6, 4, GL_FLOAT, offsetof(Shape, light));
  add(7, 2, GL_UNSIGNED_INT, offsetof(Shape, kind));
}

void ShapeList::State::Gather(const Placed* elements, int count) {
  newSpans.clear();
  newPlaces.clear();
  std::size_t first = 0;
  for (int i = 0; i < count; ++i) {
    const Placed& placed = elements[i];
    const auto found = brushes.find(placed.element);
    const std::size_t length = found == brushes.end() ? 0 : found->second.shapes.size();
    newSpans.push_back({placed.element, first, length});
    newPlaces.push_back({placed.plane, placed.alpha, 0, placed.maskFrom, placed.maskTo});
    first += length;
  }
}

// Copies changed shapes, and uploads the part of the buffer that contains them.
void ShapeList::State::UploadShapes() {
  const SpriteAtlas& atlas = SpriteAtlas::Shared();
  const bool isSame = std::exchange(arrangement, atlas.Arrangement()) == atlas.Arrangement() && newSpans == spans;
  std::swap(spans, newSpans);
  if (!isSame) shapes.clear();
  std::size_t from = shapes.size(), to = 0;
  for (std::size_t i = 0; i < spans.size(); ++i) {
    const auto& [element, first, count] = spans[i];
    if (count == 0) continue;
    ShapeBrush& brush = brushes.find(element)->second;
    if (isSame && !brush.changed) continue;
    brush.changed = false;
    for (Shape& shape : brush.shapes) shape.place = static_cast<std::uint32_t>(i);
    if (shapes.size() < first + count) shapes.resize(first + count);
    std::copy(brush.shapes.begin(), brush.shapes.end(), shapes.begin() + static_cast<std::ptrdiff_t>(first));
    for (std::size_t shape = first; shape < first + count && !brush.sprites.empty(); ++shape) {
      if (shapes[shape].kind != Shape::Picture) continue;
      const int sprite = shapes[shape].sprite;
      shapes[shape].from = atlas.InTexture(sprite, shapes[shape].from);
      shapes[shape].to = atlas.InTexture(sprite, shapes[shape].to);
    }
    from = std::min(from, first);
    to = std::max(to, first + count);
  }
  if (isSame && from >= to) return;
  const auto found = std::find_if(shapes.rbegin(), shapes.rend(), IsGround);
  groundShape = found == shapes.rend() ? shapes.size() : static_cast<std::size_t>(shapes.rend() - found) - 1;

  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  if (shapes.size() > room) {
    room = shapes.capacity();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(room * sizeof(Shape)), nullptr, GL_DYNAMIC_DRAW);
    from = 0;
    to = shapes.size();
  }
  if (from >= to) return;
  glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(from * sizeof(Shape)),
                  static_cast<GLsizeiptr>((to - from) * sizeof(Shape)), shapes.data() + from);
}

void ShapeList::State::UploadPlaces() {
  if (newPlaces == places) return;
  std::swap(places, newPlaces);
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, placeTexture);
  if (places.size() > placeRoom) {
    placeRoom = std::max<std::size_t>(places.size() * 2, 64);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, 3, static_cast<GLsizei>(placeRoom), 0, GL_RGBA, GL_FLOAT, nullptr);
    gl::SetFilter(GL_NEAREST);
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 3, static_cast<GLsizei>(places.size()), GL_RGBA, GL_FLOAT, places.data());
}

// True if the shape has sharp edges and is as opaque as its colours.
static bool IsSheet(const ShapeList::Placed& placed, const Shape& shape) {
  const bool isUpright = placed.plane.x.y == 0 && placed.plane.y.x == 0 && shape.turn == 0;
  return isUpright && placed.alpha >= 1 && shape.softness <= 0;
}

static bool Covers(const ShapeList::Placed& placed, const Shape& shape, Vec2 canvas) {
  const auto& [element, plane, alpha, maskFrom, maskTo] = placed;
  if (!IsSheet(placed, shape) || shape.rounding > 0) return false;
  constexpr float near = 0.01f;
  const Vec2 from = plane * (shape.centre - shape.half), to = plane * (shape.centre + shape.half);
  return std::max(from.x, maskFrom.x) <= near && std::max(from.y, maskFrom.y) <= near &&
         std::min(to.x, maskTo.x) >= canvas.x - near && std::min(to.y, maskTo.y) >= canvas.y - near;
}

// The height up to which a shape covers the canvas from side to side. Its corners may lie outside.
static float FootOf(const ShapeList::Placed& placed, const Shape& shape, Vec2 canvas) {
  const auto& [element, plane, alpha, maskFrom, maskTo] = placed;
  constexpr std::uint32_t opaque = 0xff000000;
  const bool isOpaque = (shape.top & shape.bottom & shape.edgeColor) >= opaque && shape.fadeTo >= 1;
  if (shape.kind != Shape::Box || !isOpaque || !IsSheet(placed, shape)) return 0;
  const float corner = shape.rounding;
  const Vec2 from = plane * (shape.centre - shape.half + Vec2{corner, corner});
  const Vec2 to = plane * (shape.centre + shape.half - Vec2{corner, 0});
  const bool isThere =
      std::max(from.x, maskFrom.x) <= 0 && std::max(from.y, maskFrom.y) <= 0 && std::min(to.x, maskTo.x) >= canvas.x;
  return isThere ? std::clamp(std::min(to.y, maskTo.y), 0.0f, canvas.y) : 0;
}

ShapeList::ShapeList() : state_(new State) {}
ShapeList::~ShapeList() { delete state_; }

Brush& ShapeList::Begin(int element) {
  ShapeBrush& brush = state_->brushes[element];
  brush.shapes.clear();
  brush.sprites.clear();
  brush.changed = true;
  return brush;
}

void ShapeList::Forget(int element) { state_->brushes.erase(element); }

ShapeList::State::Ground ShapeList::State::FindGround() const {
  if (groundShape == shapes.size()) return {};
  const std::uint32_t place = shapes[groundShape].place;
  if (places[place].alpha <= 0) return {};
  GLint view[4] = {};
  glGetIntegerv(GL_VIEWPORT, view);
  return {spans[place].element, view[2], view[3]};
}

std::size_t ShapeList::State::EndOfKind(std::size_t from, std::size_t end) const {
  std::size_t to = from + 1;
  while (to < end && ProgramOf(shapes[to]) == ProgramOf(shapes[from])) ++to;
  return to;
}

// Prepares the program to draw the shapes from `first` on.
void ShapeList::State::Use(const gl::Program& program, std::size_t first, Vec2 canvas) const {
  GLint view[4] = {};
  glGetIntegerv(GL_VIEWPORT, view);
  program.Use();
  glUniform2f(program.Place("canvas"), canvas.x, canvas.y);
  glUniform2f(program.Place("atlas"), SpriteAtlas::Size().x, SpriteAtlas::Size().y);
  glUniform2f(program.Place("view"), static_cast<float>(view[2]), static_cast<float>(view[3]));
  glUniform1f(program.Place("first"), static_cast<float>(first));
  PointTo(first);
}

// Pages and popups consist of many layers. Stores the depth of all opaque shapes, so that nothing is drawn below them.
// Returns false if the frame buffer has no depth.
bool ShapeList::State::Cover(Vec2 canvas) {
  GLint bits = 0;
  glGetIntegerv(GL_DEPTH_BITS, &bits);
  if (bits == 0 || firstSeen == shapes.size()) return false;
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, placeTexture);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  glDisable(GL_CULL_FACE);
  Use(cover, firstSeen, canvas);
  const std::size_t count = shapes.size() - firstSeen;
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(count));
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  gl::Count(1, 2 * static_cast<int>(count));
  return true;
}

void ShapeList::State::Paint(std::size_t first, std::size_t end, Vec2 canvas) {
  if (first == end) return;
  glActiveTexture(GL_TEXTURE3);
  glBindTexture(GL_TEXTURE_2D, behind);
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, placeTexture);
  glActiveTexture(GL_TEXTURE1);
  GlyphAtlas::Shared().Bind();
  glActiveTexture(GL_TEXTURE0);
  SpriteAtlas::Shared().Bind();
  gl::LayOver();
  if (isCovered) glEnable(GL_DEPTH_TEST);
  glDepthMask(GL_FALSE);
  for (std::size_t from = first, to = 0; from < end; from = to) {
    to = programs.size() == 1 ? end : EndOfKind(from, end);
    Use(programs.size() == 1 ? programs[0] : programs[ProgramOf(shapes[from])], from, canvas);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(to - from));
  }
  glDepthMask(GL_TRUE);
  glDisable(GL_DEPTH_TEST);
  glBindVertexArray(0);
  gl::Count(1, 2 * static_cast<int>(end - first));  // the number for a graphics card
}

void ShapeList::AskForPictures(const Placed* elements, int count) {
  std::vector<int>& sprites = state_->sprites;
  sprites.clear();
  for (int i = 0; i < count; ++i) {
    const auto found = state_->brushes.find(elements[i].element);
    if (found == state_->brushes.end()) continue;
    sprites.insert(sprites.end(), found->second.sprites.begin(), found->second.sprites.end());
  }
  SpriteAtlas::Shared().Show(sprites);
}

bool ShapeList::HidesWorld(const Placed* elements, int count, Vec2 canvasSize) const {
  const State::Ground& known = state_->ground;
  const Vec2 size = Window::Size();
  const bool fits = known.width == static_cast<int>(size.x) && known.height == static_cast<int>(size.y);
  if (known.element < 0 || !fits || state_->context != Window::Context()) return false;
  for (int i = count; i-- > 0;) {
    const auto found = state_->brushes.find(elements[i].element);
    if (found == state_->brushes.end()) continue;
    const std::vector<Shape>& shapes = found->second.shapes;
    const auto ground = std::find_if(shapes.rbegin(), shapes.rend(), IsGround);
    if (ground == shapes.rend()) continue;
    return elements[i].element == known.element && Covers(elements[i], *ground, canvasSize);
  }
  return false;
}

float ShapeList::HiddenFoot(const Placed* elements, int count, Vec2 canvasSize) const {
  float foot = 0;
  for (int i = 0; i < count; ++i) {
    const auto found = state_->brushes.find(elements[i].element);
    if (found == state_->brushes.end()) continue;
    for (const Shape& shape : found->second.shapes) {
      if (IsGround(shape)) return foot;  // shows what was drawn before
      foot = std::max(foot, FootOf(elements[i], shape, canvasSize));
    }
  }
  return foot;
}

void ShapeList::Draw(const Placed* elements, int count, Vec2 canvasSize) {
  State& state = *state_;
  state.Prepare();
  state.Gather(elements, count);
  glActiveTexture(GL_TEXTURE0);
  SpriteAtlas::Shared().Bind();  // first, so that all loaded pictures have their place
  state.UploadPlaces();
  state.UploadShapes();
  const State::Ground ground = state.FindGround();
  const bool hasGround = HidesWorld(elements, count, canvasSize);
  state.firstSeen = hasGround ? state.groundShape : 0;
  state.canvasSize = canvasSize;
  std::size_t drawn = state.firstSeen;
  const bool isNewGround = ground != std::exchange(state.ground, ground) && ground.element >= 0 && Graphics::IsOpen();
  const bool isPage = hasGround || HiddenFoot(elements, count, canvasSize) >= canvasSize.y;
  state.isCovered = !isNewGround && isPage && state.Cover(canvasSize);
  if (isNewGround) {
    for (std::size_t shape = 0; shape <= state.groundShape; ++shape) {  // backgrounds below the topmost may be new, too
      if (state.shapes[shape].kind != Shape::Blur) continue;
      state.Paint(drawn, shape, canvasSize);
      drawn = shape;
      state.behind = Graphics::BlurFrame();
    }
    if (Graphics::IsWorldHidden()) state.ground = {};  // blurs again when the world has been drawn
  }
  state.Paint(drawn, state.shapes.size(), canvasSize);
  state.isCovered = false;
}

void ShapeList::DrawAgain() {
  State& state = *state_;
  if (state.context == Window::Context()) state.Paint(state.firstSeen, state.shapes.size(), state.canvasSize);
}

}  // namespace engine
