#pragma once
#include "engine/platform/Window.h"
#include "engine/render/Gl.h"
#include "engine/render/Target.h"
#include "engine/ui/Brush.h"

// An off-screen picture to draw lists of shapes into.
class Screen {
 public:
  explicit Screen(int width = 1080, int height = 1920);
  ~Screen();
  void Clear(base::Color color) const;
  void Draw(engine::ShapeList& list, const std::vector<engine::ShapeList::Placed>& elements) const;
  // Also saves the picture in /tmp for people to look at.
  engine::gl::Pixels Save(const std::string& name) const;

 private:
  struct Window {
    Window(int width, int height) { engine::Window::Open("test", width, height, true); }
    ~Window() { engine::Window::Close(); }
  } window_;
  engine::Target target_;
};
