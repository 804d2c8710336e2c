#pragma once
#include <limits>
#include <vector>

#include "engine/render/CameraView.h"
#include "engine/render/Ground.h"
#include "engine/render/RingShadows.h"
#include "engine/render/RunLight.h"
#include "engine/render/Shader.h"
#include "engine/scene/Transform.h"

namespace engine {
class Material;
class Renderer;

// Everything visible in a frame, grouped by mesh and shader. The batches of each layer are in drawing order. Makes no
// OpenGL calls. Only this folder uses the class.
class DrawList {
 public:
  static void Join(Renderer& renderer);  // call it when the renderer wakes up
  static void Leave(Renderer& renderer);

  struct Object {  // the data sent to the graphics card
    Matrix place;
    Shader::Values values;
  };
  struct Batch {  // one draw call
    Mesh* mesh;
    int part;
    const Shader* shader;
    int first, count;  // range in Objects()
    float depth;       // of the nearest object; negative to draw far objects first; 0 if the order does not matter
  };

  void Gather(const CameraView& view, const RunLight* run, float shadowDistance = std::numeric_limits<float>::max());
  void GatherOnly(const GameObject& thing, const CameraView& view);  // also draws a sleeping object

  const std::vector<Batch>& Batches() const { return batches_; }
  const std::vector<Object>& Objects() const { return objects_; }
  const Material* Sky() const { return sky_; }  // null: the default sky
  bool HidesSky() const;                        // true if the sky is completely covered
  bool HasFire() const;
  const RingShadows& Rings() const { return rings_; }
  // All meshes with the shader "Ground", also those outside the view.
  const Ground::Things& OnGround() const { return onGround_; }

 private:
  struct Seen {
    const Shader* shader;
    Mesh* mesh;
    int part;
    const Renderer* renderer;
    const Material* material;
    float depth;  // from the camera
    float arc;    // the angle that a piece of a ring covers, in degrees; 0 for other objects
    bool SameBatch(const Seen& other) const {
      return shader == other.shader && mesh == other.mesh && part == other.part;
    }
  };
  void Clear();
  void ShareMeshes();
  void MakeBatches();
  void Look(const Renderer& renderer, const CameraView& view, const RunLight* run);
  void AddObject(const Seen& seen);

  std::vector<Seen> seen_;
  std::vector<Mesh*> arcs_;
  std::vector<Batch> batches_;
  std::vector<Object> objects_;
  const Material* sky_ = nullptr;
  RingShadows rings_;
  base::Vec3 eye_;
  float shadowDistance_ = 0;  // from the camera; rings further away cast no shadow
  Ground::Things onGround_;
};

}  // namespace engine
