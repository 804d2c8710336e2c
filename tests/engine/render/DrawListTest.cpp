// The content of a frame, tested without a window.
#include <gtest/gtest.h>

#include "Tower.h"
#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

using namespace engine;
using base::Color;
using base::Vec3;

namespace {
class DrawListTest : public testing::Test {
 protected:
  ~DrawListTest() override { Loop::Quit(); }

  static Renderer& AddCube(const char* material, Vec3 at = {0, 0, 10}) {
    Renderer& renderer = Scenes::Active().AddObject("Cube", {.position = at}).Add<Renderer>();
    renderer.SetMesh(Mesh::Named("cube"));
    renderer.SetMaterial(Material::Named(material));
    return renderer;
  }
  void Gather(const RunLight* run = nullptr) {
    const base::Ref<Camera> camera = Camera::Main();
    list.Gather(camera ? camera->Seen() : CameraView({}, {}, 60, 0.5f), run);
  }
  std::vector<float> Reds() {  // of the lit colours
    std::vector<float> reds;
    for (const DrawList::Object& object : list.Objects()) reds.push_back(object.values[0]);
    std::sort(reds.begin(), reds.end());
    return reds;
  }
  DrawList list;
};

TEST_F(DrawListTest, ALongTowerNeedsFewDrawCalls) {
  tower::AddCamera(1.7f);
  for (int ring = 0; ring < 40; ++ring) {
    tower::AddRing(-15.0f * static_cast<float>(ring), {{0, 60}, {75, 45, true}, {120, 90}, {210, 60}, {270, 45}});
  }
  tower::AddTrunk();
  tower::AddBall(1.7f);
  const RunLight run{.ballRadius = 1.7f};
  Gather(&run);
  EXPECT_EQ(list.Batches().size(), 6u) << "one batch each for four kinds of pieces, the trunk and the ball";
  EXPECT_LE(list.Objects().size(), 7u * 5 + 2) << "rings deep in the fog must not be drawn";
  EXPECT_GE(list.Objects().size(), 5u * 5 + 2);
}

TEST_F(DrawListTest, ContainsOnlyActiveAndVisibleObjects) {
  AddCube("solid", {0, 0, -10});
  AddCube("solid", {8, 0, 10});
  AddCube("solid", {3.2f, 0, 10});  // only its edge is visible
  Renderer& hidden = AddCube("solid");
  Gather();
  EXPECT_EQ(list.Objects().size(), 2u);
  hidden.Object().SetActive(false);
  Gather();
  EXPECT_EQ(list.Objects().size(), 1u);
  hidden.Object().SetActive(true);
  hidden.SetMesh(nullptr);
  Gather();
  EXPECT_EQ(list.Objects().size(), 1u);
}

TEST_F(DrawListTest, FrontOfAColumnFacesTheCamera) {
  Renderer& column = AddCube("trunk", {3, -5, 4});
  column.SetMesh(Mesh::Named("column"));
  column.Place().SetScale({2, 9, 2});
  for (const float yaw : {0.0f, 70.0f, 200.0f}) {
    column.Place().SetRotation(base::Rotation::Yaw(yaw));
    Gather();
    ASSERT_EQ(list.Objects().size(), 1u);
    const Matrix& place = list.Objects()[0].place;
    EXPECT_LT((place.z - Vec3{-0.6f, 0, -0.8f} * 2).Length(), 1e-4f)
        << "the column must face the camera and stay upright";
    EXPECT_LT((Cross(place.y, place.z) - place.x * 9).Length(), 1e-3f) << "the column must not be mirrored";
    EXPECT_EQ(place.origin, Vec3(3, -5, 4));
  }
}

TEST_F(DrawListTest, UsesSharedOwnAndOverriddenColors) {
  Material& shared = Material::Named("solid").Copy("shared");
  Renderer* cubes[3];
  for (Renderer*& cube : cubes) (cube = &AddCube("solid"))->SetMaterial(shared);
  const base::Ref<Material> own = cubes[1]->OwnMaterial();
  own->SetColor("_MidColor", {0.2f, 0, 0, 1});
  cubes[2]->overrides.SetColor("_MidColor", {0.3f, 0, 0, 1});
  cubes[2]->overrides.SetColor("_Unknown", Color::White);
  shared.SetColor("_MidColor", {0.1f, 0, 0, 1});
  Gather();
  EXPECT_EQ(Reds(), (std::vector{0.1f, 0.2f, 0.3f}));
  EXPECT_EQ(list.Batches().size(), 1u) << "objects of different colours must share one batch";
  cubes[2]->overrides.Remove("_MidColor");
  cubes[1]->SetMaterial(shared);
  EXPECT_FALSE(own) << "a material of one renderer must be deleted when the renderer gets another material";
  Gather();
  EXPECT_EQ(Reds(), (std::vector{0.1f, 0.1f, 0.1f}));
  shared.Destroy();
  Gather();
  EXPECT_TRUE(list.Objects().empty());
}

TEST_F(DrawListTest, AnObjectWithASkyMaterialSetsTheSky) {
  Material& evening = Material::Named("sky").Copy("evening");
  AddCube("solid").SetMaterial(evening);
  Gather();
  EXPECT_EQ(list.Sky(), &evening);
  EXPECT_TRUE(list.Objects().empty());
  evening.Destroy();
}

TEST_F(DrawListTest, FlatMeshesAreDrawnInTheOrderOfTheirCreation) {
  std::vector<base::Ref<Mesh>> meshes(20);
  for (const bool isAgain : {false, true}) {  // new meshes reuse the addresses of freed ones, in any order
    for (base::Ref<Mesh>& mesh : meshes) {
      mesh = Mesh::Create("cloud");
      mesh->vertices = Mesh::Named("quad").vertices;
      mesh->parts = Mesh::Named("quad").parts;
      mesh->Upload();
    }
    if (isAgain) break;
    for (const base::Ref<Mesh>& mesh : meshes) mesh->Destroy();
    Loop::RunFrame(0.1);
  }
  for (const base::Ref<Mesh>& mesh : meshes) {
    Renderer& cloud = AddCube("cloud");
    cloud.SetMesh(mesh);
  }
  Gather();
  std::vector<base::Ref<Mesh>> drawn;
  for (const DrawList::Batch& batch : list.Batches()) drawn.emplace_back(batch.mesh);
  EXPECT_EQ(drawn, meshes) << "meshes must be drawn in the order in which they were created";
  for (const base::Ref<Mesh>& mesh : meshes) mesh->Destroy();
}

TEST_F(DrawListTest, RingShadowsLeaveTheGapsOfARingOpen) {
  tower::AddRing(0, {{90, 180}, {345, 30}});
  tower::AddRing(-15, {{0, 90}});
  const RunLight run;
  Gather(&run);
  ASSERT_EQ(list.Rings().Count(), 2);
  const auto solid = [&](float degrees) {
    const int step = static_cast<int>(degrees / 360 * RingShadows::Steps);
    return static_cast<int>(list.Rings().Solid()[0][static_cast<std::size_t>(step)]);
  };
  for (const float degrees : {100.0f, 180.0f, 260.0f, 0.0f, 350.0f}) EXPECT_GT(solid(degrees), 200) << degrees;
  for (const float degrees : {45.0f, 75.0f, 285.0f, 330.0f}) EXPECT_LT(solid(degrees), 50) << degrees;
  const auto& heights = list.Rings().Heights();
  EXPECT_EQ(list.Rings().Above(heights[1]), 0);
  EXPECT_EQ(list.Rings().Above(heights[0]), -1) << "the highest ring must not be in shadow";
  list.Gather(CameraView({0, 50, 0}, {}, 60, 0.5f), &run, 40);
  EXPECT_EQ(list.Rings().Count(), 0) << "rings too far away must throw no shadows";
}

// Where objects appear on the screen in a run, as a share of its height from the top.
TEST_F(DrawListTest, TheCameraOfARunShowsPointsAtTheExpectedHeight) {
  tower::AddCamera(1.7f);
  const struct {
    Vec3 point;
    float height;
  } cases[] = {
      {{0, 1.7f, -8.6f}, 0.423f}, {{0, 11.2f, -8.6f}, 0.264f}, {{0, 0, 13.4f}, 0.24f}, {{0, -60, -13.4f}, 0.93f}};
  for (const auto& [point, height] : cases) {
    const Vec3 pixel = Camera::Main()->ToScreen(point);
    EXPECT_NEAR(pixel.x, 540, 0.1f);
    EXPECT_NEAR(1 - pixel.y / 1920, height, 0.005f);
    EXPECT_GT(pixel.z, 0);
  }
  EXPECT_GT(Camera::Main()->ToScreen({1, 0, 0}).x, 540);
  EXPECT_LT(Camera::Main()->ToScreen({0, 0, -80}).z, 0);
}

TEST(Material, StoresPropertiesByNameAndReplacesUnknownMaterials) {
  Material& material = Material::Named("trunk").Copy("mine");
  material.SetColor("_MidColor", {2, 0.5f, 0, 0.25f});  // neither clamped nor premultiplied
  EXPECT_EQ(material.Color("_MidColor"), (Color{2, 0.5f, 0, 0.25f}));
  EXPECT_FALSE(material.Has("_TopColor"));
  material.SetNumber("_TopColor", 1);
  EXPECT_EQ(material.Number("_TopColor"), 0);
  material.SetNumber("_Transparency", 0.4f);
  material.TakeShader(Material::Named("trunk fading"));
  EXPECT_EQ(material.ShaderName(), "Trunk fading");
  EXPECT_EQ(material.Number("_Transparency"), 0.4f);
  EXPECT_EQ(material.Color("_MidColor").r, 2);
  material.Destroy();

  const base::LogCapture log;
  EXPECT_TRUE(Material::Named("no such").Has("_Color"));
  EXPECT_EQ(&Mesh::Named("no such"), &Mesh::Named("cube"));
  EXPECT_TRUE(log.Has("no material named 'no such'") && log.Has("no mesh named 'no such'")) << log.text;
}

TEST(Mesh, BasicMeshesFaceOutward) {
  std::vector<const Mesh*> meshes = {&tower::MakeArc(60, true)};
  for (const char* name : {"cube", "sphere", "cylinder", "quad"}) meshes.push_back(&Mesh::Named(name));
  for (const Mesh* mesh : meshes) {
    for (std::size_t i = 0; i < mesh->parts[0].size(); i += 3) {
      const auto corner = [&](std::size_t k) {
        return mesh->vertices[static_cast<std::size_t>(mesh->parts[0][i + k])];
      };
      const Vec3 face = Cross(corner(1).position - corner(0).position, corner(2).position - corner(0).position);
      const Vec3 normal = corner(0).normal + corner(1).normal + corner(2).normal;
      ASSERT_GE(Dot(face, normal), -1e-6f) << mesh->LogName() << ", triangle " << i / 3;
    }
  }
}
}  // namespace
