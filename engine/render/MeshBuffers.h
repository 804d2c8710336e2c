#pragma once
#include <GLES3/gl3.h>

#include <vector>

#include "engine/platform/Window.h"
#include "engine/render/LatePicture.h"
#include "engine/render/Mesh.h"

namespace engine {

// A mesh on the graphics card. Only this folder uses it.
struct MeshBuffers {
  static const MeshBuffers& Of(Mesh& mesh);  // creates the buffers if the current OpenGL context has none
  explicit MeshBuffers(const Mesh& mesh);
  ~MeshBuffers();
  MeshBuffers(const MeshBuffers&) = delete;
  MeshBuffers& operator=(const MeshBuffers&) = delete;

  const int context = Window::Context();  // the context that owns the buffers

  struct Part {
    int first = 0, count = 0;  // range in the list of triangle corners
  };
  const bool isSmall;  // vertex numbers fit into two bytes
  GLuint layout = 0, vertices = 0, triangles = 0;
  std::vector<Part> parts;
  std::unique_ptr<LatePicture> picture;  // the texture of the file Mesh::picture; null if that is empty
  void Draw(int part, int objects) const;
};

}  // namespace engine
