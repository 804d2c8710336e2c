#pragma once
#include <GLES3/gl3.h>

#include <string>

#include "base/Maths.h"

// Small helpers for the few files that call OpenGL. Nobody else includes this.
namespace engine::gl {

// A shader program from two files in assets/shaders; "#include "x.glsl"" works at the start of a line. A program that
// does not compile is logged with the compiler's words and draws nothing.
class Program {
 public:
  Program() = default;
  Program(const std::string& vertexFile, const std::string& fragmentFile, const std::string& firstLine = "");
  void Use() const;
  void Bind(const char* block, unsigned place) const;  // nothing happens when the program has none
  int Place(const char* uniform) const;                // -1 when the program has none; ask once and keep it

 private:
  GLuint id_ = 0;
};

struct Pixels {  // premultiplied RGBA, the top row first
  int width = 0, height = 0;
  std::string bytes;
};
// A PNG; logs and gives a small grey square when it cannot be read. `raw`: as it is in the file, not premultiplied.
Pixels ReadPicture(const std::string& asset, bool raw = false);
void WritePicture(const std::string& path, const Pixels& pixels);
GLuint MakeTexture(const Pixels& pixels, bool repeats = false);

void Count(int drawCalls, int triangles);  // every draw call is reported here

}  // namespace engine::gl
