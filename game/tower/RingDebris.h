#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// What flies about when a ring breaks, beside its own pieces: wedges that longer pieces fall into, and small cubes. All
// of them are made with the scene and used again.
class RingDebris : public Component {
 public:
  static inline Ref<RingDebris> Instance;

  // How the ring's own pieces fly, beside what PlatformDestructConfig says.
  struct Style {
    float passedFactor = 1;  // of the speed and the time, for rings that the ball only passes
    float smashUpSpeed = 0;  // what is smashed rises first
    // No piece flies at the camera or hides the ball: pieces shrink, and turn on the spot instead of about the axis of
    // the tower. The pieces of ring stacks fly outward like all others, not to both sides. Unbreakable rings go into
    // the trunk.
    bool clearsView = false;
  };
  Style style;
  static Style CurrentStyle();  // the usual one where a scene has no debris

  Ref<Particles> sparks;  // placed by the author, for rings that are smashed

  int WedgesLeft() const { return static_cast<int>(wedges_.size()); }
  Renderer& TakeWedge();  // one that is left: shown, to be given a mesh and moved
  void Return(Renderer& wedge);
  void Sparkle(Vec3 ring);
  void ThrowCubes(const Renderer& piece, Vec3 from, Vec3 outward, int count);  // in the colours of the piece

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Cube {
    Ref<Renderer> look;
    Vec3 velocity, axis;
    float size = 0, spin = 0;
    float seconds = 0;  // left
  };
  Renderer& AddHidden(const char* name);

  std::vector<Ref<Renderer>> wedges_;  // at rest
  std::vector<Cube> cubes_;
  std::size_t next_ = 0;  // of the cubes: the oldest
  float secondsLeft_ = 0;
};

}  // namespace game
