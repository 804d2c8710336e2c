#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <numbers>

#include "engine/Loop.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"

// Records the contacts of its object, such as "begin Ring" and "end none". Makes a body bounce when it lands.
class Toucher : public engine::Component {
 public:
  std::vector<std::string> calls;
  float bounce = 0;
  std::function<void(const std::string& call)> then;

 private:
  void Say(const char* what, const engine::Collider* other) {
    const std::string call = std::string(what) + " " + (other ? other->Object().Name() : "none");
    calls.push_back(call);
    if (then) then(call);
  }
  void OnPhysicsStep() override {
    if (landed_) Get<engine::Body>()->SetVelocity({0, bounce, 0});
    landed_ = false;
  }
  void OnContactBegin(const engine::Contact& contact) override {
    landed_ = bounce != 0;
    Say("begin", contact.other.Get());
  }
  void OnContactEnd(const engine::Contact& contact) override { Say("end", contact.other.Get()); }
  void OnTriggerEnter(engine::Collider& other) override { Say("enter", &other); }

  bool landed_ = false;
};

// An empty world with gravity, and functions to build a tower: rings round the Y axis from radius 5 to 13.4, and a ball
// of radius 0.92 at the distance 8.6.
class Stage : public testing::Test {
 protected:
  static constexpr float radius = 0.92f;
  static constexpr float fromAxis = 8.6f;

  Stage() { engine::Body::SetGravity({0, -120, 0}); }
  ~Stage() override {
    for (const base::Ref<engine::Mesh>& mesh : std::exchange(meshes, {})) mesh->Destroy();
    engine::Loop::Quit();
  }

  static void Step(int count = 1) {
    for (int i = 0; i < count; ++i) {
      engine::World::RunStepCallbacks();
      engine::Physics::Step();
    }
  }

  static engine::GameObject& AddObject(const std::string& name, base::Vec3 position = {}, float yaw = 0) {
    return engine::Scenes::Active().AddObject(name, {.position = position, .rotation = base::Rotation::Yaw(yaw)});
  }

  static engine::Body& AddBall(base::Vec3 position) {
    engine::GameObject& ball = AddObject("Ball", position);
    engine::Body& body = ball.Add<engine::Body>();
    ball.Add<engine::SphereCollider>().SetRadius(radius);
    ball.Add<Toucher>();
    return body;
  }
  static std::vector<std::string> TakeCalls(const engine::Component& of) {
    return std::exchange(of.Get<Toucher>()->calls, {});
  }

  // Adds a piece of a ring that begins at `yaw`, with its top at `height`. With a thickness, it is closed on all sides.
  static engine::GameObject& AddRing(const std::string& name, float height, float yaw, float angle,
                                     float thickness = 0) {
    engine::GameObject& ring = AddObject(name, {0, height, 0}, yaw);
    ring.Add<engine::MeshCollider>().SetMesh(RingMesh(angle, thickness));
    ring.Add<Toucher>();
    return ring;
  }
  static engine::Mesh& RingMesh(float angle, float thickness) {
    engine::Mesh& mesh = engine::Mesh::Create("ring");
    meshes.emplace_back(mesh);
    std::vector<int>& indices = mesh.parts.emplace_back();
    const int pieces = static_cast<int>(std::ceil(angle / 15));
    for (int i = 0; i <= pieces; ++i) {
      const float at = angle * static_cast<float>(i) / static_cast<float>(pieces) * std::numbers::pi_v<float> / 180;
      for (const float y : {0.0f, -thickness}) {
        for (const float r : {5.0f, 13.4f}) {
          mesh.vertices.push_back({{r * std::cos(at), y, -r * std::sin(at)}, {}, {}, {}});
        }
      }
    }
    const auto face = [&](int a, int b, int c, int d) { indices.insert(indices.end(), {a, b, c, a, c, d}); };
    for (int i = 0; i < pieces; ++i) {  // for each angle: the inner and outer corner of the top, then of the bottom
      const int j = 4 * i;
      face(j, j + 1, j + 5, j + 4);
      if (thickness == 0) continue;
      face(j + 2, j + 6, j + 7, j + 3);
      face(j + 1, j + 3, j + 7, j + 5);
      face(j, j + 4, j + 6, j + 2);
    }
    if (thickness != 0) {
      const int last = 4 * pieces;
      face(0, 2, 3, 1);
      face(last, last + 1, last + 3, last + 2);
    }
    return mesh;
  }

 private:
  inline static std::vector<base::Ref<engine::Mesh>> meshes;  // of this test
};
