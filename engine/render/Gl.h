#pragma once
#include <GLES3/gl3.h>

#include <functional>
#include <string>

#include "base/Maths.h"

// Small helpers for the few files that call OpenGL. Do not include this elsewhere.
namespace engine::gl {

// True if the game runs on a screen: it then loads shader programs and pictures before they are needed, so that no
// frame waits. False in driven runs and tests: only what is drawn is loaded.
inline bool loadsAll = false;
void LoadLater(std::function<void()> load);  // keeps `load` for LoadNext
void LoadNext();                             // calls the next waiting function; call it once per frame
void LoadNoMore();  // drops all waiting functions; call it before the objects that they use are destroyed

bool IsSmallScreen();             // true if pictures are sharp enough at half their size
bool IsSoftware();                // true without a graphics card: the processor draws
inline bool assumesCard = false;  // for tests: pretends that there is a graphics card

// A shader program from two files in assets/shaders. Lines that begin with #include "x.glsl" include a file. If a
// program does not compile, the compiler's message is logged, and it draws nothing.
class Program {
 public:
  using SetUp = void (*)(const Program&);
  Program() = default;
  // `setUp` sets the first values of uniforms. `firstLine` is inserted before the fragment shader.
  Program(std::string vertexFile, std::string fragmentFile, SetUp setUp = nullptr, std::string firstLine = "");
  void Use() const;
  void Bind(const char* block, unsigned place) const;  // does nothing if the program has no such block
  int Place(const char* uniform) const;                // -1 if the program has no such uniform

 private:
  GLuint Id() const;

  std::string vertexFile_, fragmentFile_, firstLine_;
  mutable SetUp setUp_ = nullptr;  // null after its call
  mutable GLuint id_ = 0;
};

struct Pixels {  // premultiplied RGBA, the top row first
  int width = 0, height = 0;
  std::string bytes;
};
// Reads a PNG. Logs and returns a small grey square if that fails. `raw`: not premultiplied, as in the file.
Pixels ReadPicture(const std::string& asset, bool raw = false);
// Reads a PNG of this width and height. Logs and returns a transparent picture of this size if that fails.
Pixels ReadSquare(const std::string& asset, int size, bool raw = false);
Pixels Halve(const Pixels& pixels);  // scales to half the width and height
// Writes a PNG without alpha. Logs and returns false if the file cannot be written.
bool WritePicture(const std::string& path, const Pixels& pixels);
std::string ToPng(const std::string& bytes, int width, int height, int channels);
GLuint MakeTexture(const Pixels& pixels, bool repeats = false);
void SetFilter(GLint filter);  // GL_NEAREST or GL_LINEAR; for the bound texture, both when enlarged and when reduced

void LayOver();                            // blends what follows, with premultiplied colours, over the present content
void Count(int drawCalls, int triangles);  // call it for every draw call

}  // namespace engine::gl
