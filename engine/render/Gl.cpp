#include "engine/render/Gl.h"

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

#include <regex>

#include "base/Log.h"
#include "engine/platform/Files.h"

namespace engine::gl {
namespace {

std::string ReadShader(const std::string& file) {
  static const std::regex include("^#include \"(.*)\"", std::regex::multiline);
  std::string text = Files::ReadAsset("shaders/" + file);
  std::smatch found;
  while (std::regex_search(text, found, include)) {
    text = found.prefix().str() + ReadShader(found[1]) + found.suffix().str();
  }
  return text;
}

GLuint Compile(GLenum kind, const std::string& file, const std::string& firstLine) {
  const std::string text =
      "#version 300 es\nprecision highp float;\nprecision highp int;\n" + firstLine + ReadShader(file);
  const char* start = text.c_str();
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (!fine) {
    char words[2000] = "";
    glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    base::LogError("shader {}: {}", file, words);
  }
  return shader;
}

}  // namespace

Program::Program(const std::string& vertexFile, const std::string& fragmentFile, const std::string& firstLine)
    : id_(glCreateProgram()) {
  for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertexFile, ""), Compile(GL_FRAGMENT_SHADER, fragmentFile, firstLine)}) {
    glAttachShader(id_, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(id_);
  GLint fine = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &fine);
  if (fine) return;
  char words[2000] = "";
  glGetProgramInfoLog(id_, sizeof words, nullptr, words);
  base::LogError("shaders {} and {}: {}", vertexFile, fragmentFile, words);
}

void Program::Use() const { glUseProgram(id_); }
void Program::Bind(const char* block, unsigned place) const {
  const GLuint index = glGetUniformBlockIndex(id_, block);
  if (index != GL_INVALID_INDEX) glUniformBlockBinding(id_, index, place);
}
int Program::Place(const char* uniform) const { return glGetUniformLocation(id_, uniform); }

Pixels ReadPicture(const std::string& asset, bool raw) {
  Pixels pixels;
  std::string file;
  try {
    file = Files::ReadAsset(asset);
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
  }
  unsigned char* data = stbi_load_from_memory(reinterpret_cast<const unsigned char*>(file.data()),
                                              static_cast<int>(file.size()), &pixels.width, &pixels.height, nullptr, 4);
  if (!data) {
    base::LogError("no picture in {}", asset);
    return {4, 4, std::string(64, '\x80')};
  }
  pixels.bytes.assign(reinterpret_cast<char*>(data), static_cast<std::size_t>(pixels.width) * pixels.height * 4);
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

void WritePicture(const std::string& path, const Pixels& pixels) {
  if (!stbi_write_png(path.c_str(), pixels.width, pixels.height, 4, pixels.bytes.data(), pixels.width * 4)) {
    base::LogError("cannot write {}", path);
  }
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

}  // namespace engine::gl
