#pragma once
#include <limits>
#include <vector>

#include "engine/render/Ground.h"
#include "engine/render/RingShadows.h"
#include "engine/render/RunLight.h"
#include "engine/render/Shader.h"
#include "engine/render/View.h"
#include "engine/scene/Transform.h"

namespace engine {
class Material;
class Renderer;

// What a frame draws: everything that is seen, in order, with all that share a mesh and a shader together. Knows
// nothing of OpenGL. Only this folder uses it.
class DrawList {
 public:
  static void Join(Renderer& renderer);  // while it is awake
  static void Leave(Renderer& renderer);

  struct Object {  // as the graphics card gets it
    Matrix place;
    Shader::Values values;
  };
  struct Batch {  // one call
    Mesh* mesh;
    int part;
    const Shader* shader;
    int first, count;  // of the objects
    float depth;       // of the nearest one, negative when the far ones come first; 0 where the order does not matter
  };

  void Gather(const View& view, const RunLight* run, float shadowDistance = std::numeric_limits<float>::max());
  void GatherOnly(const GameObject& thing, const View& view);  // awake or not

  const std::vector<Batch>& Batches() const { return batches_; }
  const std::vector<Object>& Objects() const { return objects_; }
  const Material* Sky() const { return sky_; }  // null: the usual one
  bool HidesSky() const;                        // nothing of it is seen
  bool HasFire() const;
  const RingShadows& Rings() const { return rings_; }
  const Ground::Things& OnGround() const { return onGround_; }  // seen or not

 private:
  struct Seen {
    const Shader* shader;
    Mesh* mesh;
    int part;
    const Renderer* renderer;
    const Material* material;
    float depth;  // from the camera
    float arc;    // of a piece of a ring: its own angle
    bool SameBatch(const Seen& other) const {
      return shader == other.shader && mesh == other.mesh && part == other.part;
    }
  };
  void Clear();
  void ShareMeshes();
  void MakeBatches();
  void Look(const Renderer& renderer, const View& view, const RunLight* run);
  void AddObject(const Seen& seen);

  std::vector<Seen> seen_;
  std::vector<Mesh*> arcs_;  // kinds of pieces
  std::vector<Batch> batches_;
  std::vector<Object> objects_;
  const Material* sky_ = nullptr;
  RingShadows rings_;
  base::Vec3 eye_;
  float shadowDistance_ = 0;  // from the camera; rings further off throw none
  Ground::Things onGround_;
};

}  // namespace engine
