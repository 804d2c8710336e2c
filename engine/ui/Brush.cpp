#include "engine/ui/Brush.h"

#include <cstddef>
#include <unordered_map>

#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/ShapeBrush.h"
#include "engine/ui/SpriteAtlas.h"

namespace engine {
using base::Vec2;

namespace {
// What the shader knows of an element, four numbers to a texel.
struct Place {
  Plane plane;
  float alpha = 1, unused = 0;
  Vec2 maskFrom, maskTo;
  bool operator==(const Place&) const = default;
};
static_assert(sizeof(Place) == 3 * 4 * sizeof(float));
}  // namespace

struct ShapeList::State {
  std::unordered_map<int, ShapeBrush> brushes;

  // What the buffers hold.
  struct Span {
    int element = 0;
    std::size_t first = 0, count = 0;
    bool operator==(const Span&) const = default;
  };
  std::vector<Span> spans, newSpans;
  std::vector<Shape> shapes;
  std::vector<Place> places, newPlaces;

  int context = 0;  // of what follows
  gl::Program program;
  int canvasPlace = -1, pixelsPlace = -1;
  GLuint array = 0, buffer = 0, placeTexture = 0;
  std::size_t room = 0;       // for shapes in the buffer
  std::size_t placeRoom = 0;  // in the texture

  void Prepare();
  void Gather(const Placed* elements, int count);
  void UploadShapes();
  void UploadPlaces();
};

void ShapeList::State::Prepare() {
  if (context == Window::Context()) return;
  context = Window::Context();
  spans.clear();
  places.clear();
  room = placeRoom = 0;

  program = gl::Program("ui.vert", "ui.frag");
  program.Use();
  glUniform1i(program.Place("pictures"), 0);
  glUniform1i(program.Place("glyphs"), 1);
  glUniform1i(program.Place("places"), 2);
  canvasPlace = program.Place("canvas");
  pixelsPlace = program.Place("pixels");

  glGenVertexArrays(1, &array);
  glBindVertexArray(array);
  glGenBuffers(1, &buffer);
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  const auto add = [](GLuint index, int parts, GLenum type, std::size_t offset) {
    const auto* start = reinterpret_cast<const void*>(offset);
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

  glGenTextures(1, &placeTexture);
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

void ShapeList::State::UploadShapes() {
  const bool isSame = newSpans == spans;
  std::swap(spans, newSpans);
  if (!isSame) shapes.clear();
  std::size_t changedFrom = shapes.size(), changedTo = 0;
  for (std::size_t i = 0; i < spans.size(); ++i) {
    const Span& span = spans[i];
    if (span.count == 0) continue;
    ShapeBrush& brush = brushes.find(span.element)->second;
    if (isSame && !brush.changed) continue;
    shapes.resize(std::max(shapes.size(), span.first + span.count));
    std::copy(brush.shapes.begin(), brush.shapes.end(), shapes.begin() + static_cast<std::ptrdiff_t>(span.first));
    for (std::size_t j = span.first; j < span.first + span.count; ++j) shapes[j].place = static_cast<std::uint32_t>(i);
    changedFrom = std::min(changedFrom, span.first);
    changedTo = std::max(changedTo, span.first + span.count);
  }
  for (const Span& span : spans) {
    if (span.count > 0) brushes.find(span.element)->second.changed = false;
  }
  if (changedFrom >= changedTo) return;
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  if (shapes.size() > room) {
    room = shapes.capacity();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(room * sizeof(Shape)), nullptr, GL_DYNAMIC_DRAW);
    changedFrom = 0;
    changedTo = shapes.size();
  }
  glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(changedFrom * sizeof(Shape)),
                  static_cast<GLsizeiptr>((changedTo - changedFrom) * sizeof(Shape)), shapes.data() + changedFrom);
}

void ShapeList::State::UploadPlaces() {
  if (newPlaces == places) return;
  std::swap(places, newPlaces);
  if (places.size() > placeRoom) {
    placeRoom = std::max<std::size_t>(places.size() * 2, 64);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, 3, static_cast<GLsizei>(placeRoom), 0, GL_RGBA, GL_FLOAT, nullptr);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
      glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    }
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 3, static_cast<GLsizei>(places.size()), GL_RGBA, GL_FLOAT, places.data());
}

ShapeList::ShapeList() : state_(new State) {}
ShapeList::~ShapeList() { delete state_; }

Brush& ShapeList::Begin(int element) {
  ShapeBrush& brush = state_->brushes[element];
  brush.shapes.clear();
  brush.changed = true;
  return brush;
}

void ShapeList::Forget(int element) { state_->brushes.erase(element); }

void ShapeList::Draw(const Placed* elements, int count, Vec2 canvasSize) {
  State& state = *state_;
  state.Prepare();
  state.Gather(elements, count);
  glActiveTexture(GL_TEXTURE0);
  SpriteAtlas::Shared().Bind();
  glActiveTexture(GL_TEXTURE1);
  GlyphAtlas::Shared().Bind();
  glActiveTexture(GL_TEXTURE2);
  glBindTexture(GL_TEXTURE_2D, state.placeTexture);
  state.UploadPlaces();
  state.UploadShapes();
  glActiveTexture(GL_TEXTURE0);
  if (state.shapes.empty()) return;

  GLint view[4] = {};
  glGetIntegerv(GL_VIEWPORT, view);
  state.program.Use();
  glUniform2f(state.canvasPlace, canvasSize.x, canvasSize.y);
  glUniform1f(state.pixelsPlace, static_cast<float>(view[2]) / canvasSize.x);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glBindVertexArray(state.array);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(state.shapes.size()));
  glBindVertexArray(0);
  gl::Count(1, 2 * static_cast<int>(state.shapes.size()));
}

}  // namespace engine
