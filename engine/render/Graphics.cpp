#include "engine/render/Graphics.h"

#include "engine/render/Gl.h"

namespace engine {
static bool open = false, drawing = true;
static Graphics::Counts counts;
void Graphics::Open() { open = true; }
bool Graphics::IsOpen() { return open; }
void Graphics::SetDrawing(bool draws) { drawing = draws; }
void Graphics::DrawFrame() {
  counts = {};
  if (!open || !drawing) return;
  glClearColor(0.3f, 0.4f, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}
void Graphics::SavePicture(const std::string&) {}
Graphics::Counts Graphics::FrameCounts() { return counts; }
void gl::Count(int drawCalls, int triangles) {
  counts.drawCalls += drawCalls;
  counts.triangles += triangles;
}
}  // namespace engine
