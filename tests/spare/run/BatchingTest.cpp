/*
 * Checks how the meshes of several renderers are merged into one mesh per material, first with
 * RuntimeDynamicBatchingController and its CombineModel, then with the static controller and
 * manager. The tests build a small scene, trigger the merge and compare vertex counts, positions
 * and normals with those of the source meshes. Each test adopts the main thread first and ends
 * with Loop::Quit. The flag RuntimeStaticBatchingManager::accessed is static and outlives a test,
 * so tests that need a fresh search for the manager clear it first.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/physics/Body.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "spare/run/RuntimeDynamicBatchingController.h"
#include "spare/run/RuntimeStaticBatchingManager.h"

namespace game {

TEST(Batching, MergesObjectsWithTheSameMaterial) {
  MainThread::Adopt();
  Scene& scene = Scenes::Active();
  auto& batches = scene.AddObject("Batches").Add<RuntimeDynamicBatchingController>();
  GameObject& group = scene.AddObject("Group");
  const auto add = [&](float x, const char* material) {
    Renderer& look = group.AddChild("Cube", {.position = {x, 0, 0}}).Add<Renderer>();
    look.SetMesh(Mesh::Named("cube"));
    look.SetMaterial(Material::Named(material));
  };
  add(-5, "gold");
  add(5, "gold");
  add(0, "solid");
  batches.AddRecursive(group, false);
  batches.ApplyPendingChanges();

  const std::size_t one = Mesh::Named("cube").vertices.size();
  // Finds a merged mesh through the name of its top-level object. It throws instead of returning
  // null, so a missing batch ends the test with a clear error, and the check after Clear can
  // expect that exception.
  const auto merged = [&](const char* material) -> Mesh& {
    for (GameObject* object : scene.TopObjects()) {
      if (object->Name() == std::string("Combined mesh for material ") + material) {
        return *object->Get<Renderer>()->ShownMesh();
      }
    }
    throw std::logic_error("nothing was merged");
  };
  EXPECT_EQ(merged("gold").vertices.size(), 2 * one);
  EXPECT_EQ(merged("solid").vertices.size(), one);
  // The gold cubes stand at x = -5 and x = 5. The first vertex must come from the first cube added
  // and the last vertex from the second, so the positions have to be baked into the shared mesh in
  // the order of adding.
  EXPECT_LT(merged("gold").vertices.front().position.x, -4);
  EXPECT_GT(merged("gold").vertices.back().position.x, 4);

  batches.Clear();
  EXPECT_THROW(merged("gold"), std::logic_error);
  Loop::Quit();
}

TEST(Batching, ACombineModelKeepsOnlyTheLatestMesh) {
  MainThread::Adopt();
  RuntimeDynamicBatchingController::CombineModel model(Material::Named("gold"));
  for (const char* mesh : {"cube", "quad"}) {
    Renderer& look = Scenes::Active().AddObject(mesh).Add<Renderer>();
    look.SetMesh(Mesh::Named(mesh));
    model.Add(look);
  }
  // If Add appended to the earlier mesh, the count would be that of cube and quad together.
  EXPECT_EQ(model.combinedMesh->vertices.size(), Mesh::Named("quad").vertices.size());
  model.Destroy();
  EXPECT_FALSE(model.gameObject);
  Loop::Quit();
}

// A normal must be scaled by the inverse of the object's scale. With y halved, (1, 1, 0) becomes
// (1, 2, 0) before it is normalized, so y is twice x. Scaling it like a position would give (1,
// 0.5, 0) and tilt the light on the slope.
TEST(Batching, NormalsOfSquashedObjectsStayCorrect) {
  MainThread::Adopt();
  Mesh& slope = Mesh::Create("slope");
  slope.vertices.resize(1);
  slope.vertices[0].normal = Vec3{1, 1, 0}.Normalized();
  GameObject& object = Scenes::Active().AddObject("Slope");
  object.Place().SetScale({1, 0.5f, 1});
  Renderer& look = object.Add<Renderer>();
  look.SetMesh(slope);
  RuntimeDynamicBatchingController::CombineModel model(Material::Named("gold"));
  model.Add(look);
  const Vec3 normal = model.combinedMesh->vertices.at(0).normal;
  EXPECT_NEAR(normal.y, 2 * normal.x, 1e-4f);
  EXPECT_NEAR(normal.Length(), 1, 1e-4f);
  model.Destroy();
  Loop::Quit();
}

TEST(Batching, ANewMaterialSharesNoBatchWithADestroyedOne) {
  MainThread::Adopt();
  Scene& scene = Scenes::Active();
  auto& batches = scene.AddObject("Batches").Add<RuntimeDynamicBatchingController>();
  for (int i = 0; i < 10; ++i) {
    Renderer& look = scene.AddObject("Cube").Add<Renderer>();
    look.SetMesh(Mesh::Named("cube"));
    look.SetMaterial(Material::Named("gold"));
    look.OwnMaterial();
    batches.Add(look.Object());
    // The newest top-level object must be a batch, which shows that this cube's material got one
    // of its own. Had the cube joined the batch of an earlier, destroyed material, the last object
    // would be the cube itself.
    EXPECT_TRUE(scene.TopObjects().back()->Name().starts_with("Combined mesh")) << i;
    look.Object().Destroy();
    Loop::RunFrame(0.01);
  }
  Loop::Quit();
}

TEST(Batching, DrawsStillObjectsTogetherWhileTheyAreVisible) {
  MainThread::Adopt();
  Scene& scene = Scenes::Active();
  auto& manager = scene.AddObject("Manager").Add<RuntimeStaticBatchingManager>();
  GameObject& group = scene.AddObject("Group", {.position = {0, 3, 0}});
  std::vector<Ref<Renderer>> looks;
  for (const float x : {-5.0f, 5.0f}) {
    Renderer& look = group.AddChild("Cube", {.position = {x, 0, 0}}).Add<Renderer>();
    look.SetMesh(Mesh::Named("cube"));
    look.SetMaterial(Material::Named("gold"));
    looks.push_back(look);
  }
  auto& controller = group.Add<RuntimeStaticBatchingController>();
  controller.Add(group);
  EXPECT_EQ(controller.Meshes().size(), 1u);
  // A search made by an earlier test would otherwise still count, and the manager of this scene
  // might not be found.
  RuntimeStaticBatchingManager::accessed = false;
  manager.Register(controller);
  manager.ExecuteAllPending();

  const std::size_t one = Mesh::Named("cube").vertices.size();
  // Runs a frame first, because changes to the renderers are expected to show in the combined mesh
  // only after one. The merged renderer is looked up again on each call, since it may have been
  // replaced or destroyed; without it or its mesh the count is 0.
  const auto drawn = [&] {
    Loop::RunFrame(0.01);
    const Ref<Renderer> merged = manager.FindBelow<Renderer>();
    return merged && merged->ShownMesh() ? merged->ShownMesh()->vertices.size() : 0;
  };
  EXPECT_EQ(drawn(), 2 * one);
  // The group stands at y = 3, so its height must be part of the combined vertices.
  EXPECT_GT(manager.FindBelow<Renderer>()->ShownMesh()->vertices.front().position.y, 2);
  EXPECT_FALSE(looks[0]->ShownMesh()) << "a combined object must not be drawn twice";

  looks[0]->SetEnabled(false);
  EXPECT_EQ(drawn(), one);
  EXPECT_TRUE(looks[0]->ShownMesh()) << "a disabled object must get its mesh back";
  looks[0]->SetEnabled(true);
  EXPECT_EQ(drawn(), 2 * one);
  // The override belongs to one renderer, while the combined mesh is drawn with one look for all
  // its objects. The cube therefore has to leave the batch until the override is removed.
  looks[0]->overrides.SetColor("_MidColor", Color::White);
  EXPECT_EQ(drawn(), one);
  EXPECT_TRUE(looks[0]->ShownMesh()) << "an object with its own colour must not be combined";
  looks[0]->overrides.Remove("_MidColor");
  EXPECT_EQ(drawn(), 2 * one);
  looks[0]->SetMesh(Mesh::Named("column"));
  EXPECT_EQ(drawn(), one);
  EXPECT_EQ(looks[0]->ShownMesh(), Ref<Mesh>(Mesh::Named("column"))) << "the object must show its new mesh";
  looks[0]->SetMesh(Mesh::Named("cube"));
  EXPECT_EQ(drawn(), 2 * one);
  // No frame runs between switching the manager off and the check, so the meshes must be given
  // back at once.
  manager.Object().SetActive(false);
  EXPECT_TRUE(looks[0]->ShownMesh()) << "the object must stay visible without the manager";
  // Both cubes are disabled while the manager is inactive. It has to notice this when it returns,
  // instead of drawing the batch it had before.
  looks[0]->SetEnabled(false);
  looks[1]->SetEnabled(false);
  manager.Object().SetActive(true);
  EXPECT_EQ(drawn(), 0u);
  looks[0]->SetEnabled(true);
  looks[1]->SetEnabled(true);
  EXPECT_EQ(drawn(), 2 * one);
  EXPECT_FALSE(looks[0]->ShownMesh()) << "a combined object must not be drawn twice";
  looks[1]->Object().Destroy();
  EXPECT_EQ(drawn(), one);
  // Here the combined object is destroyed directly, not through the manager, and the cube must
  // still get its mesh back without waiting for a frame.
  manager.FindBelow<Renderer>()->Object().Destroy();
  EXPECT_EQ(looks[0]->ShownMesh(), Ref<Mesh>(Mesh::Named("cube")))
      << "without the combined mesh, the object must show its own mesh";

  manager.Register(controller);
  manager.ExecuteAllPending();
  group.Destroy();
  // The first call only lets a frame pass after the group is gone; its result is not checked.
  drawn();
  EXPECT_EQ(drawn(), 0u);
  Loop::Quit();
}

TEST(Batching, StillObjectsMoveWithTheirGroup) {
  MainThread::Adopt();
  Scene& scene = Scenes::Active();
  RuntimeStaticBatchingManager::accessed = false;
  scene.AddObject("Manager").Add<RuntimeStaticBatchingManager>().executeOnStart = true;
  GameObject& group = scene.AddObject("Group", {.position = {0, 3, 0}, .scale = {1, 2, 1}});
  // The group stays inactive until the list of static objects is full, so the controller does not
  // start with an empty or partial list.
  group.SetActive(false);
  auto& controller = group.Add<RuntimeStaticBatchingController>();
  for (const float x : {-5.0f, 5.0f}) {
    Renderer& look = group.AddChild("Cube", {.position = {x, 0, 0}}).Add<Renderer>();
    look.SetMesh(Mesh::Named("cube"));
    look.SetMaterial(Material::Named("gold"));
    controller.staticObjects.push_back(look.Object());
  }
  const auto addOther = [&](Mesh& mesh, const char* material) -> Renderer& {
    Renderer& look = group.AddChild("Other").Add<Renderer>();
    look.SetMesh(mesh);
    look.SetMaterial(Material::Named(material));
    controller.staticObjects.push_back(look.Object());
    return look;
  };
  Mesh& arc = Mesh::Create("arc");
  arc.arc.angle = 30;
  const Renderer &post = addOther(Mesh::Named("column"), "gold"), &piece = addOther(arc, "ring"),
                 &ball = addOther(Mesh::Named("sphere"), "ball");
  group.SetActive(true);
  EXPECT_TRUE(post.ShownMesh()) << "an object that turns to the camera must not be combined";
  EXPECT_TRUE(piece.ShownMesh()) << "a ring piece must not be combined, since it would lose its inlay";
  EXPECT_TRUE(ball.ShownMesh()) << "a ball must not be combined, since it would lose its shape";
  // Returns the greatest world height of the combined mesh, which is expected to be the last child
  // of the group. Going through ToWorld makes the result depend on where the group stands now.
  const auto top = [&] {
    Loop::RunFrame(0.01);
    const Transform& merged = *group.Place().Children().back();
    float highest = -100;
    for (const Mesh::Vertex& vertex : merged.Get<Renderer>()->ShownMesh()->vertices) {
      highest = std::max(highest, merged.ToWorld(vertex.position).y);
    }
    return highest;
  };
  // The group's height is 3, and half a cube is 0.5, doubled by the group's scale: 3 + 0.5 * 2 =
  // 4. After the move to y = 10 the same sum gives 11.
  EXPECT_NEAR(top(), 4, 0.001);
  group.Place().SetPosition({0, 10, 0});
  EXPECT_NEAR(top(), 11, 0.001);
  // Hiding one cube changes the batch after the group has moved. The new vertices must be relative
  // to the group's present place, or the remaining cube would jump.
  controller.staticObjects[0]->SetActive(false);
  EXPECT_NEAR(top(), 11, 0.001) << "the other objects must stay in place when one of them is hidden";
  Loop::Quit();
}

TEST(Batching, TheManagerIsSearchedOnlyOnce) {
  MainThread::Adopt();
  RuntimeStaticBatchingManager::accessed = false;
  EXPECT_FALSE(RuntimeStaticBatchingManager::Instance());
  Scenes::Active().AddObject("Manager").Add<RuntimeStaticBatchingManager>().SetEnabled(false);
  // A manager exists by now, but the failed search above is remembered, so the answer stays empty
  // until the flag is cleared.
  EXPECT_FALSE(RuntimeStaticBatchingManager::Instance());
  RuntimeStaticBatchingManager::accessed = false;
  EXPECT_TRUE(RuntimeStaticBatchingManager::Instance()) << "a disabled manager must also be found";
  Loop::Quit();
}

TEST(Batching, ObjectsMovedByPhysicsAreNotCombined) {
  MainThread::Adopt();
  GameObject& top = Scenes::Active().AddObject("Top");
  GameObject& held = top.AddChild("Held");
  GameObject& thing = held.AddChild("Thing");
  // A kinematic body is not moved by forces, so it does not prevent combining.
  held.Add<Body>().SetKinematic(true);
  EXPECT_TRUE(RuntimeStaticBatchingController::CanCombine(thing));
  // The nearest body above the thing is still the kinematic one, so the search must not stop there
  // but go on to the top.
  Body& falling = top.Add<Body>();
  EXPECT_FALSE(RuntimeStaticBatchingController::CanCombine(thing))
      << "an object below a moving body must not be combined";
  // Makes the upper body harmless again, so that the next refusal can only come from the inactive
  // object.
  falling.SetKinematic(true);
  thing.SetActive(false);
  EXPECT_FALSE(RuntimeStaticBatchingController::CanCombine(thing));
  EXPECT_FALSE(RuntimeStaticBatchingController::CanCombine(nullptr));
  Loop::Quit();
}

}  // namespace game
