#include "engine/render/MeshBuffers.h"

#include "engine/platform/Window.h"

namespace engine {

MeshBuffers::MeshBuffers(const Mesh& mesh) {
  std::vector<int> corners;
  for (const std::vector<int>& part : mesh.parts) {
    parts.push_back({static_cast<int>(corners.size()), static_cast<int>(part.size())});
    corners.insert(corners.end(), part.begin(), part.end());
  }
  glGenVertexArrays(1, &layout);
  glBindVertexArray(layout);
  glGenBuffers(1, &vertices);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(Mesh::Vertex)),
               mesh.vertices.data(), GL_STATIC_DRAW);
  glGenBuffers(1, &triangles);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangles);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(int)), corners.data(),
               GL_STATIC_DRAW);
  const struct {
    int size;
    std::size_t offset;
  } fields[] = {{3, offsetof(Mesh::Vertex, position)},
                {3, offsetof(Mesh::Vertex, normal)},
                {2, offsetof(Mesh::Vertex, uv)},
                {4, offsetof(Mesh::Vertex, color)}};
  GLuint place = 0;
  for (const auto& field : fields) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place++, field.size, GL_FLOAT, GL_FALSE, sizeof(Mesh::Vertex),
                          reinterpret_cast<const void*>(field.offset));
  }
}

MeshBuffers::~MeshBuffers() {
  if (!Window::IsOpen() || window != currentWindow) return;  // they went with it
  glDeleteVertexArrays(1, &layout);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &triangles);
}

}  // namespace engine
