#pragma once
#include <GLES3/gl3.h>

#include <vector>

#include "engine/platform/Window.h"
#include "engine/render/LatePicture.h"
#include "engine/render/Mesh.h"

namespace engine {

// A mesh on the graphics card. Only this folder uses it.
struct MeshBuffers {
  static const MeshBuffers& Of(Mesh& mesh);  // made by the first call in each OpenGL context
  explicit MeshBuffers(const Mesh& mesh);
  ~MeshBuffers();
  MeshBuffers(const MeshBuffers&) = delete;
  MeshBuffers& operator=(const MeshBuffers&) = delete;

  const int context = Window::Context();  // which has the buffers

  struct Part {
    int first = 0, count = 0;  // in the list of triangles' corners
  };
  const bool isSmall;  // two bytes are enough for the number of a vertex
  GLuint layout = 0, vertices = 0, triangles = 0;
  std::vector<Part> parts;
  std::unique_ptr<LatePicture> picture;  // when the mesh has one
  void Draw(int part, int objects) const;
};

}  // namespace engine
