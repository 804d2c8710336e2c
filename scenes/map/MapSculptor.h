#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/render/Mesh.h"

namespace scenes {

// Shapes the things of the map: round, thick, each with its paint, all in one mesh.
class MapSculptor {
 public:
  explicit MapSculptor(float detail = 1) : detail_(detail) {}  // less: for what is far away

  // Which colour of the island's material comes on top. Levels turn golden once the player has passed them. Tokens are
  // painted by their objects, in three colours.
  enum class Tint { None, Grass, Leaves, Blossoms, Level, First = Grass, Second, Third };
  struct Paint {
    base::Color color;
    float gloss = 0.1f;
    Tint tint = Tint::None;
  };
  Paint paint;

  void Stand(const base::Pose& place);  // where the next pieces go

  // A turned piece: its outline as radius and height, from the bottom to the top.
  void AddTurned(std::span<const base::Vec2> outline, int sides);
  void AddDisk(float radius, float height, int sides);  // level, seen from above
  void AddPuck(float radius, float height, float bevel, int sides, int steps = 3);
  struct Ball {
    base::Vec3 middle;
    float radius;
    int rows;
  };
  void AddBalls(std::span<const Ball> balls);  // without what lies inside another one
  void AddBall(const Ball& ball) { AddBalls({&ball, 1}); }
  void AddBox(base::Vec3 middle, base::Vec3 half, float bevel);
  void AddStone(base::Vec3 middle, float radius, int seed);
  // A piece of a ring round the upright axis, with the angles in degrees.
  void AddArc(float inner, float outer, float bottom, float height, float from, float to, float bevel);
  // Lines of equally many points, joined by a smooth surface. `closed`: each line ends where it began.
  struct Line {
    std::vector<base::Vec3> points;
    Paint paint;
    bool isInlay = false;  // paler
  };
  void AddSurface(std::span<const Line> lines, bool closed);

  // What lies level inside a closed line, which turns from +X to +Z.
  void AddField(std::span<const base::Vec3> edge, bool isInlay);

  // Builds pieces for the sun alone: they throw the shadows and lead the water to the shore. They can be much plainer.
  template <class Build>
  void ForSun(Build build) {
    viewer_ = Viewer::Sun;
    build();
    viewer_ = Viewer::Camera;
  }
  void AddShore(const std::vector<base::Vec3>& coast, const std::vector<base::Vec3>& outward);

  void LeaveOutBacks();  // of things that never turn: what the camera of the map and the sun can never see
  engine::Mesh& Finish(const std::string& name);

 private:
  int Add(base::Vec3 position, base::Vec3 normal, float inlay = 0);
  void AddTriangle(int a, int b, int c);  // turned so that it faces outward
  int Fewer(int count, int least) const;  // of the sides of something
  enum class Viewer { Camera, Sun };
  void LeaveOutBacks(Viewer viewer, std::span<const base::Vec3> views);
  void NearFirst();
  void AddGrid(int first, int columns, int rows);

  std::vector<engine::Mesh::Vertex> vertices_;
  std::vector<int> triangles_[2];  // for each viewer
  Viewer viewer_ = Viewer::Camera;
  float detail_;
  base::Vec3 x_ = base::Vec3::Right, y_ = base::Vec3::Up, z_ = base::Vec3::Forward, origin_;
};

}  // namespace scenes
