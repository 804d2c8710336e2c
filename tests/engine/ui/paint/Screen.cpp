#include "Screen.h"

#include <gtest/gtest.h>

#include "base/SharedTask.h"

using namespace engine;

Screen::Screen(int width, int height) : window_(width, height), target_(width, height) { gl::loadsAll = true; }
Screen::~Screen() = default;

void Screen::Clear(base::Color color) const {
  target_.Draw();
  glViewport(0, 0, target_.Width(), target_.Height());
  glClearColor(color.r, color.g, color.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Screen::Draw(ShapeList& list, const std::vector<ShapeList::Placed>& elements) const {
  target_.Draw();
  glViewport(0, 0, target_.Width(), target_.Height());
  base::StepTasks(0);  // finishes reading pictures
  const float height = 1080.0f * static_cast<float>(target_.Height()) / static_cast<float>(target_.Width());
  list.AskForPictures(elements.data(), static_cast<int>(elements.size()));
  list.Draw(elements.data(), static_cast<int>(elements.size()), {1080, height});
}

gl::Pixels Screen::Save(const std::string& name) const {
  gl::Pixels picture{target_.Width(), target_.Height(), {}};
  const auto row = static_cast<std::size_t>(picture.width) * 4, rows = static_cast<std::size_t>(picture.height);
  picture.bytes.resize(row * rows);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target_.Readable());
  for (std::size_t y = 0; y < rows; ++y) {
    glReadPixels(0, static_cast<int>(rows - 1 - y), picture.width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.bytes.data() + y * row);
  }
  gl::WritePicture(testing::TempDir() + "paint-" + name + ".png", picture);
  return picture;
}
