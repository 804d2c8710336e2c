#pragma once
#include <GLES3/gl3.h>

#include <functional>
#include <string>

#include "base/Maths.h"

// Small helpers for the few files that call OpenGL. Nobody else includes this.
namespace engine::gl {

// The game on a screen: programs and pictures are loaded before they are needed, so that no frame waits for them.
// Others load only what they draw.
inline bool loadsAll = false;
void LoadLater(std::function<void()> load);
void LoadNext();  // one in each frame
void LoadNoMore();

bool IsSmallScreen();             // pictures are made for twice as many pixels: half their size is sharp enough
bool IsSoftware();                // there is no graphics card: the processor draws
inline bool assumesCard = false;  // for tests: one is there

// A shader program from two files in assets/shaders; "#include "x.glsl"" works at the start of a line. A program that
// does not compile is logged with the compiler's words and draws nothing.
class Program {
 public:
  using SetUp = void (*)(const Program&);
  Program() = default;
  // `setUp` gives uniforms their first values; `firstLine` stands before the fragment shader.
  Program(std::string vertexFile, std::string fragmentFile, SetUp setUp = nullptr, std::string firstLine = "");
  void Use() const;
  void Bind(const char* block, unsigned place) const;  // nothing happens when the program has none
  int Place(const char* uniform) const;                // -1 when the program has none

 private:
  GLuint Id() const;

  std::string vertexFile_, fragmentFile_, firstLine_;
  mutable SetUp setUp_ = nullptr;  // until it was called
  mutable GLuint id_ = 0;
};

struct Pixels {  // premultiplied RGBA, the top row first
  int width = 0, height = 0;
  std::string bytes;
};
// A PNG; logs and gives a small grey square when it cannot be read. `raw`: as it is in the file, not premultiplied.
Pixels ReadPicture(const std::string& asset, bool raw = false);
// One of this width and height; logs and gives an empty one when there is none.
Pixels ReadSquare(const std::string& asset, int size, bool raw = false);
Pixels Halve(const Pixels& pixels);                                // the next smaller size
bool WritePicture(const std::string& path, const Pixels& pixels);  // without alpha; logs and gives false on a full disk
std::string ToPng(const std::string& bytes, int width, int height, int channels);
GLuint MakeTexture(const Pixels& pixels, bool repeats = false);
void SetFilter(GLint filter);  // of the bound texture, in both directions: GL_NEAREST or GL_LINEAR

void LayOver();                            // what follows, with premultiplied colours, over all that is there
void Count(int drawCalls, int triangles);  // every draw call is reported here

}  // namespace engine::gl
