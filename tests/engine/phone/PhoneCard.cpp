#include "PhoneCard.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>

#include <cstring>
#include <map>
#include <set>
#include <string>

namespace {
// The colour or depth of a frame buffer.
struct Part {
  int pixels = 0;
  GLuint texture = 0;
  bool isNeeded = true;  // false from a clear or an invalidation to the next drawing
};
struct FrameBuffer {
  Part color, depth;
  bool isDrawn = false;  // since it was bound
};
std::map<GLuint, FrameBuffer> frames;
std::map<GLuint, int> texturePixels, bufferPixels;
std::set<GLuint> drawnTextures;  // in this frame
GLuint drawFrame = 0, readFrame = 0, boundTexture = 0, boundBuffer = 0;
int screenPixels = 1 << 30, moves = 0;

void Move(const Part& part) {
  if (part.isNeeded && part.pixels >= screenPixels) ++moves;
}

void BeginDrawing() {
  FrameBuffer& frame = frames[drawFrame];
  if (boundTexture != 0 && drawnTextures.erase(boundTexture) > 0) ++moves;  // reads the texture
  if (frame.isDrawn) return;
  Move(frame.color);
  Move(frame.depth);
  frame.isDrawn = frame.color.isNeeded = frame.depth.isNeeded = true;
}

void EndDrawing() {
  FrameBuffer& frame = frames[drawFrame];
  if (!frame.isDrawn) return;
  Move(frame.color);
  Move(frame.depth);
  frame.isDrawn = false;
  if (frame.color.pixels >= screenPixels && frame.color.texture != 0) drawnTextures.insert(frame.color.texture);
}

template <class Function>
Function* Real(const char* name) {
  return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
}  // namespace

void PhoneCard::Begin(int screenWidth, int screenHeight) {
  EndDrawing();
  screenPixels = screenWidth * screenHeight;
  frames[0].color = frames[0].depth = {screenPixels, 0, false};  // the window, after its picture was shown
  drawnTextures.clear();
  moves = 0;
}

int PhoneCard::CountMoves() {
  EndDrawing();
  return moves;
}

#define PASS_ON(function, ...) Real<decltype(function)>(#function)(__VA_ARGS__)

extern "C" {
void glBindFramebuffer(GLenum target, GLuint frame) {
  if (target != GL_READ_FRAMEBUFFER && frame != drawFrame) {
    EndDrawing();
    drawFrame = frame;
  }
  if (target != GL_DRAW_FRAMEBUFFER) readFrame = frame;
  PASS_ON(glBindFramebuffer, target, frame);
}

void glBindTexture(GLenum target, GLuint texture) {
  if (target == GL_TEXTURE_2D) boundTexture = texture;
  PASS_ON(glBindTexture, target, texture);
}

void glTexStorage2D(GLenum target, GLsizei levels, GLenum format, GLsizei width, GLsizei height) {
  texturePixels[boundTexture] = width * height;
  PASS_ON(glTexStorage2D, target, levels, format, width, height);
}

void glFramebufferTexture2D(GLenum target, GLenum part, GLenum kind, GLuint texture, GLint level) {
  frames[target == GL_READ_FRAMEBUFFER ? readFrame : drawFrame].color = {texturePixels[texture], texture, true};
  PASS_ON(glFramebufferTexture2D, target, part, kind, texture, level);
}

void glBindRenderbuffer(GLenum target, GLuint buffer) {
  boundBuffer = buffer;
  PASS_ON(glBindRenderbuffer, target, buffer);
}

void glRenderbufferStorage(GLenum target, GLenum format, GLsizei width, GLsizei height) {
  bufferPixels[boundBuffer] = width * height;
  PASS_ON(glRenderbufferStorage, target, format, width, height);
}

void glRenderbufferStorageMultisample(GLenum target, GLsizei samples, GLenum format, GLsizei width, GLsizei height) {
  if (PhoneCard::refusesSamples) return;
  bufferPixels[boundBuffer] = samples * width * height;
  PASS_ON(glRenderbufferStorageMultisample, target, samples, format, width, height);
}

void glFramebufferRenderbuffer(GLenum target, GLenum place, GLenum kind, GLuint buffer) {
  FrameBuffer& frame = frames[drawFrame];
  (place == GL_DEPTH_ATTACHMENT ? frame.depth : frame.color) = {bufferPixels[buffer], 0, true};
  PASS_ON(glFramebufferRenderbuffer, target, place, kind, buffer);
}

void glInvalidateFramebuffer(GLenum target, GLsizei count, const GLenum* parts) {
  FrameBuffer& frame = frames[target == GL_READ_FRAMEBUFFER ? readFrame : drawFrame];
  for (int i = 0; i < count; ++i) {
    const bool isDepth = parts[i] == GL_DEPTH_ATTACHMENT || parts[i] == GL_DEPTH;
    (isDepth ? frame.depth : frame.color).isNeeded = false;
  }
  PASS_ON(glInvalidateFramebuffer, target, count, parts);
}

void glClear(GLbitfield parts) {
  FrameBuffer& frame = frames[drawFrame];
  if (!frame.isDrawn && (parts & GL_COLOR_BUFFER_BIT)) frame.color.isNeeded = false;
  if (!frame.isDrawn && (parts & GL_DEPTH_BUFFER_BIT)) frame.depth.isNeeded = false;
  BeginDrawing();
  PASS_ON(glClear, parts);
}

void glBlitFramebuffer(GLint left, GLint low, GLint right, GLint high, GLint toLeft, GLint toLow, GLint toRight,
                       GLint toHigh, GLbitfield parts, GLenum filter) {
  EndDrawing();
  if ((right - left) * (high - low) >= screenPixels) moves += 2;  // reads and stores
  PASS_ON(glBlitFramebuffer, left, low, right, high, toLeft, toLow, toRight, toHigh, parts, filter);
}

void glDrawArrays(GLenum kind, GLint first, GLsizei count) {
  BeginDrawing();
  PASS_ON(glDrawArrays, kind, first, count);
}

void glDrawArraysInstanced(GLenum kind, GLint first, GLsizei count, GLsizei instances) {
  BeginDrawing();
  PASS_ON(glDrawArraysInstanced, kind, first, count, instances);
}

void glDrawElementsInstanced(GLenum kind, GLsizei count, GLenum type, const void* indices, GLsizei instances) {
  BeginDrawing();
  PASS_ON(glDrawElementsInstanced, kind, count, type, indices, instances);
}

const GLubyte* glGetString(GLenum name) {
  const GLubyte* const real = PASS_ON(glGetString, name);
  if (name != GL_EXTENSIONS || !PhoneCard::smoothsInTiles) return real;
  static std::string extensions;
  extensions = std::string(reinterpret_cast<const char*>(real)) + " GL_EXT_multisampled_render_to_texture";
  return reinterpret_cast<const GLubyte*>(extensions.c_str());
}

// Ignores the samples, which are not visible from outside.
static void AttachSmooth(GLenum target, GLenum part, GLenum kind, GLuint texture, GLint level, GLsizei) {
  glFramebufferTexture2D(target, part, kind, texture, level);
}
static void StoreSmooth(GLenum target, GLsizei, GLenum format, GLsizei width, GLsizei height) {
  glRenderbufferStorage(target, format, width, height);
}

void* SDL_GL_GetProcAddress(const char* name) {
  if (std::strcmp(name, "glFramebufferTexture2DMultisampleEXT") == 0) return reinterpret_cast<void*>(AttachSmooth);
  if (std::strcmp(name, "glRenderbufferStorageMultisampleEXT") == 0) return reinterpret_cast<void*>(StoreSmooth);
  return Real<void*(const char*)>("SDL_GL_GetProcAddress")(name);
}
}
