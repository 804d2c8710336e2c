#include "engine/render/Gl.h"

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_JPEG  // unused: all pictures in assets/ are PNGs, and Photo reads the player's JPEGs without stb
#define STBI_ONLY_PNG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

#include <deque>
#include <optional>
#include <span>
#include <sstream>
#include <string_view>
#include <utility>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Window.h"

namespace engine::gl {
namespace {

// Changes frame.glsl for drawing without a graphics card. A processor reads uniforms again for each pixel, which takes
// as long as a dozen multiplications. So the vertex shaders pass the values on to the fragment shaders. The linker
// removes the values that are not needed.
std::string HandOn(std::string frame, GLenum kind) {
  const std::size_t begin = frame.find('{') + 1, end = frame.find("};", begin);
  std::istringstream members(frame.substr(begin, end - begin));
  std::string handed, taken;
  for (std::string type, name, comment; members >> type >> name && std::getline(members, comment);) {
    handed += (kind == GL_VERTEX_SHADER ? "flat out " : "flat in ") + type + " " + name + "\n";
    taken += name.substr(0, name.find(';')) + " = frame." + name + " ";
  }
  if (kind == GL_FRAGMENT_SHADER) return handed;
  return frame.insert(end + 1, " frame") + handed + "#define main() Main(); void main() { " + taken +
         "Main(); } void Main()\n";
}

std::string ReadShader(const std::string& file, GLenum kind) {
  constexpr std::string_view include = "#include \"";
  std::string text = Files::ReadAsset("shaders/" + file);
  if (file == "frame.glsl" && IsSoftware()) text = HandOn(std::move(text), kind);
  std::string all;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = std::min(text.find('\n', at), text.size() - 1) + 1;
    const std::string_view line(text.data() + at, end - at);
    const std::size_t name = include.size();
    all += line.starts_with(include) ? ReadShader(std::string(line.substr(name, line.find('"', name) - name)), kind)
                                     : line;
    at = end;
  }
  return all;
}

std::string FirstLines() {
  const std::string lines = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  // Lower precision is slower on a processor, which has to convert the numbers.
  return IsSoftware() ? lines + "precision highp sampler2D;\n#define mediump highp\n" : lines;
}

GLuint Compile(GLenum kind, const std::string& file, const std::string& firstLine) {
  const std::string text = FirstLines() + firstLine + ReadShader(file, kind);
  const char* start = text.c_str();
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  return shader;
}

// Graphics cards continue in the background until the result is queried.
GLuint Link(const std::string& vertexFile, const std::string& fragmentFile, const std::string& firstLine) {
  const GLuint id = glCreateProgram();
  for (const GLuint shader :
       {Compile(GL_VERTEX_SHADER, vertexFile, ""), Compile(GL_FRAGMENT_SHADER, fragmentFile, firstLine)}) {
    glAttachShader(id, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(id);
  return id;
}

// Logs errors. Detaches the shaders, which a linked program does not need.
void FinishLinking(GLuint program, const std::string& files) {
  GLint fine = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &fine);
  char words[2000] = "";
  GLuint shaders[2] = {};
  GLsizei count = 0;
  glGetAttachedShaders(program, 2, &count, shaders);
  for (const GLuint shader : std::span(shaders, static_cast<std::size_t>(count))) {
    if (!fine) glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    if (*words) base::LogError("shaders {}: {}", files, words);
    glDetachShader(program, shader);
  }
  if (fine) return;
  glGetProgramInfoLog(program, sizeof words, nullptr, words);
  base::LogError("shaders {}: {}", files, words);
}

int calmFrames = 0;  // frames since the last new program

// Returns the same program for the same files and first line.
GLuint Shared(const std::string& vertexFile, const std::string& fragmentFile, const std::string& firstLine) {
  static std::map<std::string, GLuint> known;
  static int context = 0;
  if (std::exchange(context, Window::Context()) != Window::Context()) known.clear();
  GLuint& shared = known[vertexFile + fragmentFile + firstLine];
  if (shared != 0) return shared;
  calmFrames = 0;
  return shared = Link(vertexFile, fragmentFile, firstLine);
}

std::deque<std::function<void()>> later;
}  // namespace

void LoadLater(std::function<void()> load) { later.push_back(std::move(load)); }
void LoadNext() {
  constexpr int longCalm = 100;
  if (++calmFrames == longCalm) glReleaseShaderCompiler();  // frees some megabytes
  if (later.empty()) return;
  const std::function<void()> load = std::move(later.front());
  later.pop_front();
  load();
}
void LoadNoMore() { later.clear(); }

bool IsSmallScreen() { return Window::Size().x <= 540; }

bool IsSoftware() {
  if (assumesCard) return false;
  const auto* const name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  const std::string renderer = name ? name : "";
  return renderer.find("llvmpipe") != std::string::npos || renderer.find("softpipe") != std::string::npos ||
         renderer.find("SwiftShader") != std::string::npos;
}

Program::Program(std::string vertexFile, std::string fragmentFile, SetUp setUp, std::string firstLine)
    : vertexFile_(std::move(vertexFile)),
      fragmentFile_(std::move(fragmentFile)),
      firstLine_(std::move(firstLine)),
      setUp_(setUp) {
  if (loadsAll) {
    LoadLater([vertex = vertexFile_, fragment = fragmentFile_, line = firstLine_] { Shared(vertex, fragment, line); });
  }
}

GLuint Program::Id() const {
  if (id_ == 0) {
    id_ = Shared(vertexFile_, fragmentFile_, firstLine_);
    FinishLinking(id_, vertexFile_ + " and " + fragmentFile_);
  }
  return id_;
}

void Program::Use() const {
  glUseProgram(Id());
  if (setUp_) std::exchange(setUp_, nullptr)(*this);
}
void Program::Bind(const char* block, unsigned place) const {
  const GLuint index = glGetUniformBlockIndex(Id(), block);
  if (index != GL_INVALID_INDEX) glUniformBlockBinding(id_, index, place);
}
int Program::Place(const char* uniform) const { return glGetUniformLocation(Id(), uniform); }

// Returns null and logs the reason if the file cannot be read.
static std::optional<Pixels> TryRead(const std::string& asset, bool raw) {
  std::string file;
  try {
    file = Files::ReadAsset(asset);
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
    return std::nullopt;
  }
  Pixels pixels;
  unsigned char* data = stbi_load_from_memory(reinterpret_cast<const unsigned char*>(file.data()),
                                              static_cast<int>(file.size()), &pixels.width, &pixels.height, nullptr, 4);
  if (!data) {
    base::LogError("{} is not a readable picture: {}", asset, stbi_failure_reason());
    return std::nullopt;
  }
  pixels.bytes.assign(reinterpret_cast<char*>(data), static_cast<std::size_t>(pixels.width * pixels.height * 4));
  stbi_image_free(data);
  if (raw) return pixels;
  for (std::size_t i = 0; i < pixels.bytes.size(); i += 4) {
    const int alpha = static_cast<unsigned char>(pixels.bytes[i + 3]);
    for (std::size_t part = i; part < i + 3; ++part) {
      pixels.bytes[part] = static_cast<char>(static_cast<unsigned char>(pixels.bytes[part]) * alpha / 255);
    }
  }
  return pixels;
}

Pixels ReadPicture(const std::string& asset, bool raw) {
  return TryRead(asset, raw).value_or(Pixels{4, 4, std::string(64, '\x80')});
}

Pixels ReadSquare(const std::string& asset, int size, bool raw) {
  std::optional<Pixels> pixels = TryRead(asset, raw);
  if (pixels && pixels->width == size && pixels->height == size) return *std::move(pixels);
  if (pixels) {
    base::LogError("{} is ignored: the picture has {} x {} pixels, but must have {} x {}", asset, pixels->width,
                   pixels->height, size, size);
  }
  return {size, size, std::string(static_cast<std::size_t>(4 * size * size), '\0')};
}

Pixels Halve(const Pixels& pixels) {
  Pixels half{(pixels.width + 1) / 2, (pixels.height + 1) / 2, {}};
  half.bytes.resize(static_cast<std::size_t>(half.width * half.height * 4));
  const auto* const bytes = reinterpret_cast<const unsigned char*>(pixels.bytes.data());
  char* to = half.bytes.data();
  for (int y = 0; y < pixels.height; y += 2) {
    for (int x = 0; x < pixels.width; x += 2) {
      const int right = x + 1 < pixels.width ? 4 : 0, below = y + 1 < pixels.height ? pixels.width * 4 : 0;
      const unsigned char* pixel = bytes + (y * pixels.width + x) * 4;
      for (int part = 0; part < 4; ++part, ++pixel) {
        *to++ = static_cast<char>((pixel[0] + pixel[right] + pixel[below] + pixel[right + below] + 2) / 4);
      }
    }
  }
  return half;
}

bool WritePicture(const std::string& path, const Pixels& pixels) {
  std::string colours;  // app stores refuse alpha
  for (std::size_t i = 0; i < pixels.bytes.size(); i += 4) colours.append(pixels.bytes, i, 3);
  try {
    Files::Write(path, ToPng(colours, pixels.width, pixels.height, 3));
    return true;
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
    return false;
  }
}

std::string ToPng(const std::string& bytes, int width, int height, int channels) {
  std::string png;
  const auto add = [](void* to, void* part, int length) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(part), static_cast<std::size_t>(length));
  };
  stbi_write_png_to_func(add, &png, width, height, channels, bytes.data(), width * channels);
  return png;
}

GLuint MakeTexture(const Pixels& pixels, bool repeats) {
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               pixels.bytes.data());
  glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  const GLint edge = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
  return texture;
}

void SetFilter(GLint filter) {
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

void LayOver() {
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

}  // namespace engine::gl
