#include "engine/render/Painter.h"

#include <utility>

#include "engine/platform/Window.h"
#include "engine/render/MeshBuffers.h"
#include "engine/render/Splats.h"
#include "engine/render/Stickers.h"

namespace engine {

namespace {
// The texture units and their names in shaders.
constexpr struct {
  const char* name;
  GLenum kind;
} textures[] = {{"sky", GL_TEXTURE_2D},
                {"solid", GL_TEXTURE_2D},
                {"splats", GL_TEXTURE_2D_ARRAY},
                {"pictures", GL_TEXTURE_2D_ARRAY},
                {"patterns", GL_TEXTURE_2D_ARRAY},
                {"ground", GL_TEXTURE_2D},
                {"stickers", GL_TEXTURE_2D_ARRAY},
                {"cutout", GL_TEXTURE_2D}};

void SetUp(const gl::Program& program) {
  int unit = 0;
  for (const auto& texture : textures) glUniform1i(program.Place(texture.name), unit++);
  program.Bind("Skins", 1);
}

GLuint MakeBuffer() {
  GLuint buffer = 0;
  glGenBuffers(1, &buffer);
  return buffer;
}

void Fill(GLuint buffer, const void* from, std::size_t size) {
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), from, GL_STREAM_DRAW);
}

// Describes one field of the data that a buffer holds for each vertex or object.
void SetField(GLuint place, int size, std::size_t stride, std::size_t offset, bool perObject) {
  glEnableVertexAttribArray(place);
  glVertexAttribPointer(place, size, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
  glVertexAttribDivisor(place, perObject ? 1 : 0);
}

GLuint MakeRingTexture() {
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  gl::SetFilter(GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return texture;
}

gl::Pixels MakeSplat(int index) {
  gl::Pixels pixels{Splats::Size, Splats::Size, {}};
  for (const char distance : Splats::Make(index)) pixels.bytes.append(4, distance);
  return pixels;
}

// Draws a small ball of paint. Green takes the particle's colour; where red exceeds blue, the sprite shines white.
gl::Pixels DrawDrop(int size) {
  gl::Pixels pixels{size, size, {}};
  const auto ease = [](float from, float to, float at) {
    const float part = std::clamp((at - from) / (to - from), 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
  };
  for (int i = 0; i < size * size; ++i) {
    const auto toUnit = [&](int pixel) {
      return (static_cast<float>(pixel) + 0.5f) * 2.1f / static_cast<float>(size) - 1.05f;
    };
    const float x = toUnit(i % size), y = toUnit(i / size), radius = std::hypot(x, y);
    const float alpha = ease(1.02f, 0.98f, radius);
    const float shade = (1 - 0.35f * ease(0.6f, 1.7f, std::hypot(x + 0.35f, y + 0.45f))) * alpha;
    const float glint = ease(0.22f, 0.16f, std::hypot(x + 0.33f, y + 0.42f));
    for (const float part :
         {std::min(shade + glint, 1.0f), shade * (1 - glint), std::min(shade + glint, 1.0f) - glint, alpha}) {
      pixels.bytes += static_cast<char>(static_cast<unsigned char>(std::clamp(part * 255, 0.0f, 255.0f)));
    }
  }
  return pixels;
}

constexpr int spriteSize = 256;
constexpr int mostPatterns = 8;  // patterns in memory at the same time; pictures of other balls are drawn one by one

// Drivers finish compiling a program when it first draws. To keep the first fever smooth, the programs for fever,
// flames, fire and glow draw once before it, one in each picture, without a visible effect. They wait until the start
// of the game is over.
constexpr int untilSettled = 60;  // pictures

gl::Pixels ReadSprite(int index) {
  const std::string name = Effects::SpriteNames()[static_cast<std::size_t>(index)];
  return name == "drop" ? DrawDrop(spriteSize) : gl::ReadSquare("sprites/" + name + ".png", spriteSize);
}

gl::Pixels ReadPattern(int skin) {
  const auto index = static_cast<std::size_t>(skin);
  return (index < Skin::All().size() ? Skin::All()[index] : Skin()).ReadPattern();
}

GLuint LoadSkins() {
  std::array<Skin::Numbers, Skin::most> all{};
  std::transform(Skin::All().begin(), Skin::All().end(), all.begin(),
                 [](const Skin& skin) { return skin.ToNumbers(); });
  const GLuint buffer = MakeBuffer();
  glBindBuffer(GL_UNIFORM_BUFFER, buffer);
  glBufferData(GL_UNIFORM_BUFFER, sizeof all, all.data(), GL_STATIC_DRAW);
  return buffer;
}

// Returns the frame buffer that the window shows: 0, except on iPhones. It is bound before the first picture.
GLuint FindWindow() {
  GLint bound = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &bound);
  return static_cast<GLuint>(bound);
}
}  // namespace

Painter::Painter()
    : windowFrame_(FindWindow()),
      copy_("screen.vert", "copy.frag"),
      ribbon_("trail.vert", "trail.frag", SetUp),
      sprite_("sprite.vert", "sprite.frag", SetUp),
      fire_("fire.vert", "fire.frag"),
      splats_(Splats::Count, Splats::Size, MakeSplat),
      pictures_(static_cast<int>(Effects::SpriteNames().size()), spriteSize, ReadSprite),
      patterns_(Skin::most, Skin::patternSize, ReadPattern, mostPatterns),
      stickers_(Stickers::Count(), Stickers::Size, Stickers::Read, Album::Load::WhenNeeded),
      frame_(MakeBuffer()),
      objects_(MakeBuffer()),
      skins_(LoadSkins()),
      solid_(MakeRingTexture()),
      ribbons_(MakeBuffer()),
      sprites_(MakeBuffer()) {
  for (const Shader& shader : Shader::All()) {
    const bool isDrawnElsewhere = shader.layer == Shader::Layer::Sky || shader.layer == Shader::Layer::Ground;
    // only surfaces that fever lights have a calm version
    const char* const calm = shader.Find("_Gloss") ? "#define CALM\n" : "";
    for (const auto& [programs, firstLine] : {std::pair(&programs_, ""), std::pair(&calm_, calm)}) {
      programs->push_back(isDrawnElsewhere ? gl::Program()
                                           : gl::Program(shader.vertexFile, shader.fragmentFile, SetUp, firstLine));
    }
  }
  tried_.resize(programs_.size());
  glGenVertexArrays(1, &emptyLayout_);

  glGenVertexArrays(1, &ribbonLayout_);
  glBindVertexArray(ribbonLayout_);
  glBindBuffer(GL_ARRAY_BUFFER, ribbons_);
  SetField(0, 3, sizeof(Effects::Corner), offsetof(Effects::Corner, position), false);
  SetField(1, 2, sizeof(Effects::Corner), offsetof(Effects::Corner, at), false);
  SetField(2, 4, sizeof(Effects::Corner), offsetof(Effects::Corner, color), false);

  glGenVertexArrays(1, &spriteLayout_);
  glBindVertexArray(spriteLayout_);
  glBindBuffer(GL_ARRAY_BUFFER, sprites_);
  SetField(0, 3, sizeof(Effects::Sprite), offsetof(Effects::Sprite, center), true);
  SetField(1, 1, sizeof(Effects::Sprite), offsetof(Effects::Sprite, picture), true);
  SetField(2, 4, sizeof(Effects::Sprite), offsetof(Effects::Sprite, color), true);
  SetField(3, 3, sizeof(Effects::Sprite), offsetof(Effects::Sprite, across), true);
  SetField(4, 2, sizeof(Effects::Sprite), offsetof(Effects::Sprite, adds), true);
}

void Painter::TakeRings(const RingShadows& rings) {
  if (rings.Solid() == knownRings_) return;
  knownRings_ = rings.Solid();
  // Stores each value together with the next, so that shaders need one texture read for the range between them.
  std::array<std::array<std::uint8_t, 2>, RingShadows::Steps * RingShadows::MaxRings> pairs{};
  auto pair = pairs.begin();
  for (const RingShadows::Row& row : knownRings_) {
    for (std::size_t step = 0; step < row.size(); ++step) *pair++ = {row[step], row[(step + 1) % row.size()]};
  }
  glBindTexture(GL_TEXTURE_2D, solid_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RG8, RingShadows::Steps, RingShadows::MaxRings, 0, GL_RG, GL_UNSIGNED_BYTE,
               pairs.data());
}

void Painter::LoadPictures(const DrawList& list, const Effects& effects) {
  for (const DrawList::Batch& batch : list.Batches()) {
    Album* const album = batch.shader->Find("_Skin")      ? &patterns_
                         : batch.shader->Find("_Shape")   ? &splats_
                         : batch.shader->Find("_Picture") ? &stickers_
                                                          : nullptr;
    for (int i = 0; i < batch.count && album; ++i) {
      const int page = base::RoundToInt(list.Objects()[static_cast<std::size_t>(batch.first + i)].values[12]);
      const int layer = album->Need(page);
      if (album == &patterns_) TellPattern(page, layer);
    }
  }
  for (const Effects::Sprite& sprite : effects.sprites) pictures_.Need(base::RoundToInt(sprite.picture));
}

void Painter::TellPattern(int skin, int layer) {
  if (skin < 0 || skin >= Skin::most) return;
  const auto number = static_cast<std::size_t>(skin);
  if (std::exchange(patternLayers_[number], layer) == layer) return;
  const std::size_t place = number * sizeof(Skin::Numbers) + Skin::patternRow * sizeof(Skin::Numbers::value_type);
  const auto told = static_cast<float>(layer);
  glBindBuffer(GL_UNIFORM_BUFFER, skins_);
  glBufferSubData(GL_UNIFORM_BUFFER, static_cast<GLintptr>(place), sizeof told, &told);
}

void Painter::TakeFrame(const DrawList& list, const Frame& frame) {
  isCalm_ = frame.fever <= 0;
  triesNext_ = pictureCount_ > untilSettled;
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frame_);
  glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 1, skins_);
  if (!list.OnGround().empty()) ground_.Paint(list.OnGround());
  Fill(objects_, list.Objects().data(), list.Objects().size() * sizeof(DrawList::Object));
  GLenum unit = GL_TEXTURE0;
  for (const GLuint texture : {sky_.Texture(), solid_, splats_.Texture(), pictures_.Texture(), patterns_.Texture(),
                               ground_.Texture(), stickers_.Texture()}) {
    glActiveTexture(unit);
    glBindTexture(textures[unit - GL_TEXTURE0].kind, texture);
    ++unit;
  }
}

static void Fit(Target& target, int width, int height) {
  if (target.Width() != width || target.Height() != height) target = Target(width, height);
}

void Painter::Begin(bool isRead) {
  const base::Vec2 size = Window::Size();
  const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
  window_ = Target::OfWindow(windowFrame_, width, height);
  isInWindow_ = !isRead && size == Window::Room();
  scenery_ = {};
  if (!isInWindow_) Fit(target_, width, height);
}

void Painter::Paint(const DrawList& list, const Effects& effects, const Frame& frame, const Sky::Look& sky,
                    Quality quality, float hiddenFoot) {
  ++pictureCount_;
  const bool isSmooth = quality == Quality::Best || !isSoftware_;
  const int width = static_cast<int>(frame.screen.x), height = static_cast<int>(frame.screen.y);
  if (world_.Width() != width || world_.Height() != height || isSmooth != isSmooth_) {
    isSmooth_ = isSmooth;
    world_ = Target(width, height, isSmooth ? 4 : 1);
  }
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(emptyLayout_);
  glActiveTexture(GL_TEXTURE0);
  const bool showsSky = !list.HidesSky(), hasSides = Window::Room().x > frame.screen.x;
  if (showsSky || hasSides) sky_.Paint(sky, width, height);
  TakeRings(list.Rings());
  LoadPictures(list, effects);

  if (list.OnGround().empty()) ground_.Forget();
  TakeFrame(list, frame);
  constexpr int margin = 4;  // pixels that smoothing reads beyond an edge
  const int from = static_cast<int>(hiddenFoot * frame.screen.y) - margin;
  DrawWorld(list, effects, width, height, showsSky ? &sky_ : nullptr, from);
  world_.Finish();
  scenery_ = {.hasWorld = true, .hasClouds = frame.clouds > 0, .glow = {}};
  if (frame.fever > 0 || pictureCount_ == untilSettled) scenery_.glow = 0.3f * frame.fever;
  if (scenery_.glow && std::exchange(isInWindow_, false)) Fit(target_, width, height);
  ShowWorld(Picture());
}

void Painter::PaintNothing() {
  glDisable(GL_SCISSOR_TEST);
  ShowWorld(Picture());
}

// Draws the world with its clouds and its glow.
void Painter::ShowWorld(const Target& on) {
  on.DrawAnew();
  if (!scenery_.hasWorld) return;
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  Lay(world_, 1);
  if (!isSmooth_) edges_.Smoothen(world_, on);
  if (scenery_.hasClouds) sky_.ShowClouds(on);
  if (scenery_.glow) bloom_.AddBloom(on, *scenery_.glow);
}

void Painter::Lay(const Target& picture, float strength) {
  copy_.Use();
  glUniform1f(copy_.Place("strength"), strength);
  glBindVertexArray(emptyLayout_);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, picture.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

// Without a sky, the background is transparent. Rows below `from` stay empty.
void Painter::DrawWorld(const DrawList& list, const Effects& effects, int width, int height, const Sky* sky, int from) {
  world_.Draw();
  glViewport(0, 0, width, height);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  if (from > 0) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, from, width, height - from);
  }
  glDisable(GL_BLEND);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glFrontFace(GL_CW);
  glEnable(GL_CULL_FACE);
  DrawLayer(list, Shader::Layer::Solid);

  glDisable(GL_CULL_FACE);
  glBindVertexArray(emptyLayout_);
  if (sky) sky->Show();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDepthMask(GL_FALSE);
  DrawLayer(list, Shader::Layer::Fire);
  if (pictureCount_ == untilSettled - 2) TryFlames();
  glDepthMask(GL_TRUE);
  glEnable(GL_CULL_FACE);
  DrawLayer(list, Shader::Layer::Ball);
  DrawLayer(list, Shader::Layer::Fading);
  glDepthMask(GL_FALSE);
  DrawLayer(list, Shader::Layer::Flat);
  DrawLayer(list, Shader::Layer::Cutout);
  glDisable(GL_CULL_FACE);
  DrawEffects(effects);
  if (!isCalm_ || pictureCount_ == untilSettled - 1) DrawFire();
  glDepthMask(GL_TRUE);
  glDisable(GL_SCISSOR_TEST);
}

void Painter::DrawLayer(const DrawList& list, Shader::Layer layer) {
  for (const DrawList::Batch& batch : list.Batches()) {
    if (batch.shader->layer == layer) DrawBatch(batch);
  }
}

// Without fever, the usual program and its calm version draw the same.
const gl::Program& Painter::ProgramOf(std::size_t shader) {
  if (!isCalm_) return programs_[shader];
  if (!triesNext_ || tried_[shader]) return calm_[shader];
  tried_[shader] = true;
  // without _Gloss, both are one program, and nothing was tried
  triesNext_ = Shader::All()[shader].Find("_Gloss") == nullptr;
  return programs_[shader];
}

void Painter::DrawBatch(const DrawList::Batch& batch) {
  const MeshBuffers& buffers = MeshBuffers::Of(*batch.mesh);
  if (buffers.picture && !buffers.picture->Bind(GL_TEXTURE0 + std::size(textures) - 1)) return;
  const auto shader = static_cast<std::size_t>(batch.shader - Shader::All().data());
  const gl::Program& program = ProgramOf(shader);
  program.Use();
  constexpr float degree = 3.14159265f / 180;
  if (const int place = program.Place("arc"); place >= 0) {
    const Mesh::Arc& arc = batch.mesh->arc;
    glUniform4f(place, arc.angle * degree, arc.innerRadius, arc.outerRadius, arc.top);
    glUniform1f(program.Place("arcEnds"), arc.ends);
    glUniform3f(program.Place("arcPosition"), arc.position.x, arc.position.y, arc.position.z);
  }

  glBindVertexArray(buffers.layout);
  glBindBuffer(GL_ARRAY_BUFFER, objects_);
  constexpr std::size_t stride = sizeof(DrawList::Object);
  std::size_t offset = static_cast<std::size_t>(batch.first) * stride;
  for (GLuint place = 4; place < 12; ++place) {  // four axes, four groups of material values
    const int size = place < 8 ? 3 : 4;
    SetField(place, size, stride, offset, true);
    offset += static_cast<std::size_t>(size) * sizeof(float);
  }
  buffers.Draw(batch.part, batch.count);
}

void Painter::DrawEffects(const Effects& effects) {
  if (!effects.ribbons.empty()) {
    Fill(ribbons_, effects.ribbons.data(), effects.ribbons.size() * sizeof(Effects::Corner));
    ribbon_.Use();
    glBindVertexArray(ribbonLayout_);
    const int corners = static_cast<int>(effects.ribbons.size());
    glDrawArrays(GL_TRIANGLES, 0, corners);
    gl::Count(1, corners / 3);
  }
  if (!effects.sprites.empty()) {
    Fill(sprites_, effects.sprites.data(), effects.sprites.size() * sizeof(Effects::Sprite));
    sprite_.Use();
    glBindVertexArray(spriteLayout_);
    const int count = static_cast<int>(effects.sprites.size());
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, count);
    gl::Count(1, count * 2);
  }
}

// Draws nothing visible: without a mesh all corners are at the same place.
void Painter::TryFlames() {
  for (std::size_t i = 0; i < programs_.size(); ++i) {
    if (Shader::All()[i].layer != Shader::Layer::Fire) continue;
    programs_[i].Use();
    glBindVertexArray(emptyLayout_);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    gl::Count(1, 1);
  }
}

void Painter::DrawFire() {
  fire_.Use();
  glBindVertexArray(emptyLayout_);
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  gl::Count(1, 2);
}

void Painter::KeepPicture(void (*drawInterface)()) {
  if (window_.Width() == 0) return;  // no picture yet
  Fit(kept_, window_.Width(), window_.Height());
  if (isInWindow_) {
    glDisable(GL_SCISSOR_TEST);
    ShowWorld(kept_);
    drawInterface();
  } else {
    target_.CopyInto(kept_);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, windowFrame_);
}

void Painter::ShowKept(float alpha) {
  if (kept_.Width() == 0) return;
  gl::LayOver();
  Lay(kept_, alpha);
}

void Painter::ForgetKept() {
  if (kept_.Width() > 0) kept_ = {};
}

GLuint Painter::BlurFrame() {
  if (isInWindow_) {  // the window has no texture to blur
    Fit(target_, window_.Width(), window_.Height());
    window_.CopyInto(target_);
  }
  glBindVertexArray(emptyLayout_);
  const GLuint blurred = backdrop_.Take(target_);
  Picture().Draw();
  return blurred;
}

void Painter::Finish() {
  gl::LoadNext();
  portrait_ = {};
  if (isInWindow_) {
    window_.Finish();
    target_ = {};
  } else {
    const int width = target_.Width(), height = target_.Height();
    const base::Vec2 room = Window::Room();
    const int left = (static_cast<int>(room.x) - width) / 2, low = (static_cast<int>(room.y) - height) / 2;
    if (left > 0) {
      glBindVertexArray(emptyLayout_);
      sky_.ShowBeside(left, windowFrame_);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target_.Readable());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, windowFrame_);
    glBlitFramebuffer(0, 0, width, height, left, low, left + width, low + height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, windowFrame_);
}

void Painter::Wait() const { glFinish(); }

// Reads the frame buffer that is bound for reading. OpenGL returns the lowest row first.
static gl::Pixels ReadPixels(int width, int height) {
  const auto line = static_cast<std::size_t>(width) * 4;
  std::string upsideDown(line * static_cast<std::size_t>(height), '\0');
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
  gl::Pixels pixels{width, height, {}};
  pixels.bytes.reserve(upsideDown.size());
  for (std::size_t end = upsideDown.size(); end > 0; end -= line) pixels.bytes.append(upsideDown, end - line, line);
  return pixels;
}

gl::Pixels Painter::Read() const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target_.Readable());
  gl::Pixels pixels = ReadPixels(target_.Width(), target_.Height());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, windowFrame_);
  for (std::size_t alpha = 3; alpha < pixels.bytes.size(); alpha += 4) pixels.bytes[alpha] = '\xff';
  return pixels;
}

gl::Pixels Painter::Portray(const DrawList& list, const Frame& frame) {
  const int width = static_cast<int>(frame.screen.x), height = static_cast<int>(frame.screen.y);
  const bool fits = isSmooth_ && world_.Width() >= width && world_.Height() >= height;
  if (!fits && portrait_.Width() != width) portrait_ = Target(width, height, 4);
  if (!fits) std::swap(world_, portrait_);
  glDisable(GL_SCISSOR_TEST);
  LoadPictures(list, {});
  TakeFrame(list, frame);
  DrawWorld(list, {}, width, height, nullptr);
  world_.Finish();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, world_.Readable());
  gl::Pixels pixels = ReadPixels(width, height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, windowFrame_);
  if (!fits) std::swap(world_, portrait_);
  return pixels;
}

}  // namespace engine
