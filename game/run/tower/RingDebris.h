#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Additional debris of a breaking ring: wedges that replace longer pieces, and small cubes. All of them are created
// with the scene and reused.
class RingDebris : public Component {
 public:
  static Ref<RingDebris> Instance() { return instance_; }

  // How the ring's own pieces fly, in addition to PlatformDestructConfig.
  struct Style {
    float passedFactor = 1;  // scales speed and time for rings that the ball only passes
    float smashUpSpeed = 0;  // smashed pieces first rise at this speed
    // Keeps pieces away from the camera and the ball: they shrink, and turn on the spot instead of around the tower's
    // axis. `RingBreak::Way::ToBothSides` then means the same as `Outward`. When the ball passes an unbreakable ring,
    // the ring shrinks into the trunk.
    bool clearsView = false;
  };
  Style style;
  static Style CurrentStyle();  // the default style if the scene has no RingDebris

  Ref<Particles> sparks;  // shown for smashed rings; set in the scene

  int WedgesLeft() const { return static_cast<int>(wedges_.size()); }
  // Call it only if WedgesLeft is above 0. Returns a visible free wedge. The caller sets its place, mesh,
  // material and Renderer::overrides.
  Renderer& TakeWedge();
  void Return(Renderer& wedge);
  void Sparkle(Vec3 ring);
  // Gives the cubes the colours of the piece.
  void ThrowCubes(const Renderer& piece, Vec3 from, Vec3 outward, int count);

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Cube {
    Ref<Renderer> look;
    Vec3 velocity, axis;
    float size = 0, spin = 0;
    float seconds = 0;  // seconds left
  };
  Renderer& AddHidden(const char* name);

  inline static Ref<RingDebris> instance_;
  std::vector<Ref<Renderer>> wedges_;  // free ones
  std::vector<Cube> cubes_;
  std::size_t next_ = 0;  // index of the oldest cube
  float secondsLeft_ = 0;
};

}  // namespace game
