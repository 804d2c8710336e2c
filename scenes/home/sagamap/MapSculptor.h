#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/render/Mesh.h"

namespace scenes {

// Builds the objects of the map: round and thick shapes, each with its own paint, all in one mesh.
class MapSculptor {
 public:
  explicit MapSculptor(float detail = 1) : detail_(detail) {}  // less detail for distant objects

  // Tints the paint with one of the three colours of the object's material. Islands call these colours Grass, Leaves
  // and Blossoms; the tokens on the levels call them First, Second and Third. `Level`: golden once the player has
  // reached the island.
  enum class Tint { None, Grass, Leaves, Blossoms, Level, First = Grass, Second, Third };
  struct Paint {
    base::Color color;
    float gloss = 0.1f;
    Tint tint = Tint::None;
  };
  Paint paint;

  void Stand(const base::Pose& place);  // sets the place of the next pieces

  // A turned piece: its outline as radius and height, from bottom to top.
  void AddTurned(std::span<const base::Vec2> outline, int sides);
  void AddDisk(float radius, float height, int sides);  // a horizontal disk, visible from above
  void AddPuck(float radius, float height, float bevel, int sides, int steps = 3);
  struct Ball {
    base::Vec3 middle;
    float radius;
    int rows;
  };
  void AddBalls(std::span<const Ball> balls);  // leaves out the parts inside other balls
  void AddBall(const Ball& ball) { AddBalls({&ball, 1}); }
  void AddBox(base::Vec3 middle, base::Vec3 half, float bevel);
  void AddStone(base::Vec3 middle, float radius, int seed);
  // A piece of a ring round the vertical axis; angles in degrees.
  void AddArc(float inner, float outer, float bottom, float height, float from, float to, float bevel);
  // Lines with the same number of points, joined by a smooth surface. `closed`: each line ends where it began.
  struct Line {
    std::vector<base::Vec3> points;
    Paint paint;
    bool isInlay = false;  // paints it paler
  };
  void AddSurface(std::span<const Line> lines, bool closed);

  // A horizontal area inside a closed line, which turns from +X to +Z.
  void AddField(std::span<const base::Vec3> edge, bool isInlay);

  // Calls `build`, whose pieces are invisible: they only cast shadows and tell the water where the shore is. They need
  // much less detail than visible pieces.
  template <class Build>
  void ForSun(Build build) {
    viewer_ = Viewer::Sun;
    build();
    viewer_ = Viewer::Camera;
  }
  // Marks the water along a coast. Call it inside ForSun.
  void AddShore(const std::vector<base::Vec3>& coast, const std::vector<base::Vec3>& outward);

  // For objects that never turn: removes the faces that the map's camera never sees, and pieces of ForSun that face
  // away from the sun. Call it before Finish.
  void LeaveOutBacks();
  engine::Mesh& Finish(const std::string& name);

 private:
  int Add(base::Vec3 position, base::Vec3 normal, float inlay = 0);
  void AddTriangle(int a, int b, int c);  // turns it to face outward
  int Fewer(int count, int least) const;  // reduces a number of sides by the detail
  enum class Viewer { Camera, Sun };
  void LeaveOutBacks(Viewer viewer, std::span<const base::Vec3> views);
  void NearFirst();
  void AddGrid(int first, int columns, int rows);

  std::vector<engine::Mesh::Vertex> vertices_;
  std::vector<int> triangles_[2];  // one list for each viewer
  Viewer viewer_ = Viewer::Camera;
  float detail_;
  base::Vec3 x_ = base::Vec3::Right, y_ = base::Vec3::Up, z_ = base::Vec3::Forward, origin_;
};

}  // namespace scenes
