#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/tower/spare/RuntimeDynamicBatchingController.h"
#include "game/tower/spare/RuntimeStaticBatchingManager.h"

namespace game {

TEST(Batching, MergesWhatHasTheSameMaterial) {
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
  EXPECT_LT(merged("gold").vertices.front().position.x, -4);
  EXPECT_GT(merged("gold").vertices.back().position.x, 4);

  batches.Clear();
  EXPECT_THROW(merged("gold"), std::logic_error);
  Loop::Quit();
}

TEST(Batching, DrawsStillThingsAsOne) {
  MainThread::Adopt();
  Scene& scene = Scenes::Active();
  auto& manager = scene.AddObject("Manager").Add<RuntimeStaticBatchingManager>();
  GameObject& group = scene.AddObject("Group", {.position = {0, 3, 0}});
  for (const float x : {-5.0f, 5.0f}) {
    Renderer& look = group.AddChild("Cube", {.position = {x, 0, 0}}).Add<Renderer>();
    look.SetMesh(Mesh::Named("cube"));
    look.SetMaterial(Material::Named("gold"));
  }
  group.Add<RuntimeStaticBatchingController>().Add(group);
  manager.ExecuteAllPending();
  const Ref<Renderer> merged = manager.FindBelow<Renderer>();
  ASSERT_TRUE(merged);
  EXPECT_EQ(merged->ShownMesh()->vertices.size(), 2 * Mesh::Named("cube").vertices.size());
  EXPECT_GT(merged->ShownMesh()->vertices.front().position.y, 2);
  EXPECT_FALSE(group.FindBelow<Renderer>()->IsEnabled());
  Loop::Quit();
}

}  // namespace game
