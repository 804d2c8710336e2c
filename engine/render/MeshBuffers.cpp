#include "engine/render/MeshBuffers.h"

#include "engine/render/Gl.h"

namespace engine {

const MeshBuffers& MeshBuffers::Of(Mesh& mesh) {
  if (!mesh.buffers_ || mesh.buffers_->context != Window::Context())
    mesh.buffers_ = std::make_unique<MeshBuffers>(mesh);
  return *mesh.buffers_;
}

MeshBuffers::MeshBuffers(const Mesh& mesh) : isSmall(mesh.vertices.size() <= UINT16_MAX) {
  if (!mesh.picture.empty()) picture = std::make_unique<LatePicture>(mesh.picture);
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
  const auto fill = [](const auto& numbers) {
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(numbers.size() * sizeof numbers[0]), numbers.data(),
                 GL_STATIC_DRAW);
  };
  if (isSmall) {
    fill(std::vector<std::uint16_t>(corners.begin(), corners.end()));
  } else {
    fill(corners);
  }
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

void MeshBuffers::Draw(int index, int objects) const {
  const Part& part = parts[static_cast<std::size_t>(index)];
  glBindVertexArray(layout);
  const std::size_t size = isSmall ? sizeof(std::uint16_t) : sizeof(int);
  glDrawElementsInstanced(GL_TRIANGLES, part.count, isSmall ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                          reinterpret_cast<const void*>(static_cast<std::size_t>(part.first) * size), objects);
  gl::Count(1, part.count / 3 * objects);
}

MeshBuffers::~MeshBuffers() {
  if (!Window::IsOpen() || context != Window::Context()) return;  // the buffers were deleted with their context
  glDeleteVertexArrays(1, &layout);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &triangles);
  if (picture) picture->Free();
}

}  // namespace engine
