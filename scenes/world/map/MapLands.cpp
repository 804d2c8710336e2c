#include "scenes/world/map/MapLands.h"

#include <map>

#include "base/SharedTask.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/world/state/WorldV3StateModel.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/map/MapLandmarks.h"

namespace scenes {
using namespace game;

namespace {
constexpr float nearby = 600;  // distance from the map, in units; beyond it less detail is enough

using Outlines = std::vector<const LandMesh::Outline*>;

Outlines ActiveOnes(WorldV3Outlines::Detail detail) {
  Outlines active;
  for (const LandMesh::Outline& outline : WorldV3Outlines::Of(detail).All()) {
    if (outline.country->IsActive()) active.push_back(&outline);
  }
  return active;
}
LandBorders BordersOf(const Outlines& outlines) {
  LandBorders borders;
  for (const LandMesh::Outline* outline : outlines)
    std::ranges::for_each(outline->lands, [&](const auto& land) { borders.Add(land); });
  return borders;
}

// Made once and never destroyed: only the colours of the world change.
struct Meshes {
  std::vector<LandMesh> far, near;

  Meshes() {
    const Outlines seenFromFar = ActiveOnes(WorldV3Outlines::Detail::Far),
                   seenFromNear = ActiveOnes(WorldV3Outlines::Detail::Near);
    far.emplace_back("world", seenFromFar, BordersOf(seenFromFar));
    std::map<const WorldV3ContinentModel*, Outlines> parts;
    for (const LandMesh::Outline* outline : seenFromNear) parts[outline->country->Continent].push_back(outline);
    const LandBorders borders = BordersOf(seenFromNear);
    for (const auto& [continent, outlines] : parts) {
      near.emplace_back(continent ? continent->id : "islands", outlines, borders);
    }
  }
};
Meshes& World() {
  if (!Config<WorldV3Config>().isUsaDividedInStates) {
    static Meshes& countries = *new Meshes;
    return countries;
  }
  static Meshes& states = *new Meshes;  // includes the states of the USA
  return states;
}

MapLandmarks& Landmarks() {
  static MapLandmarks& landmarks = *new MapLandmarks;
  return landmarks;
}

Mesh& SeaMesh() {
  static Mesh* const sea = [] {
    Mesh& mesh = Mesh::Create("sea");
    constexpr float reach = 9000;
    for (const Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
      mesh.vertices.push_back(
          {.position = {side.x * reach, side.y * reach, 0}, .normal = {}, .uv = {1, 0}, .color = {}});
    }
    mesh.parts = {{0, 1, 2, 0, 2, 3}};
    mesh.Upload();
    return &mesh;
  }();
  return *sea;
}
}  // namespace

void MapLands::Prepare() {
  Launch("cannot build the map of the world", []() -> SharedTask<> {
    co_await OnWorker();
    World();
  }());
}

Color ColorOf(const WorldV3PlayerModel& rival) {
  static const Color colors[] = {Color::Hex("9B6BFF"), Color::Hex("2FCFC0"), Color::Hex("FF6F91"),
                                 Color::Hex("63CF63"), Color::Hex("E07BEA"), Color::Hex("E8665A")};
  return colors[static_cast<std::size_t>(rival.id) % std::size(colors)];
}

GameObject& MapLands::AddMesh(LandMesh& mesh) {
  GameObject& object = Object().AddChild("Land");
  Renderer& renderer = object.Add<Renderer>();
  renderer.SetMesh(mesh.Shown());
  renderer.SetMaterial(Material::Named("country"));
  renderer.SetMaterial(Material::Named("sea"), 1);
  return object;
}

void MapLands::OnCreated() {
  Renderer& sea = Object().AddChild("Sea").Add<Renderer>();
  sea.SetMesh(SeaMesh());
  sea.SetMaterial(Material::Named("sea"));
  far_ = AddMesh(World().far.front());
  near_ = Object().AddChild("Near");
  for (LandMesh& mesh : World().near) AddMesh(mesh).Place().SetParent(near_->Place(), Transform::Keep::Local);
  Renderer& landmarks = Object().AddChild("Landmarks").Add<Renderer>();
  landmarks.SetMesh(Landmarks().Shown());
  landmarks.SetMaterial(Material::Named("country"));
  filling_ = Object().AddChild("Filling").Add<Renderer>();
  outline_ = Object().AddChild("Outline").Add<Renderer>();
  outline_->SetMaterial(Material::Named("plain fading"));
  outline_->Object().SetActive(false);
}

void MapLands::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const bool isNear = -camera->Place().Position().z < nearby;
  if (near_->IsActive() != isNear) near_->SetActive(isNear);
  if (far_->IsActive() == isNear) far_->SetActive(!isNear);
}

void MapLands::OnDisabled() {
  for (LandMesh& mesh : World().far) mesh.Hide();
  for (LandMesh& mesh : World().near) mesh.Hide();
}

// On closed continents the rivals' colours are still faintly visible.
void MapLands::Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) {
  static const Color own = Color::Hex("FFB21E"), free = Color::Hex("FFF1DC"), locked = Color::Hex("B9B2EC");
  const bool isRival = owner && !owner->isLocalPlayer;
  const Color color = land == Land::Own      ? own
                      : land == Land::Locked ? Mix(locked, isRival ? ColorOf(*owner) : locked, 0.6f)
                      : isRival              ? ColorOf(*owner)
                                             : free;
  for (LandMesh& mesh : World().far) mesh.Paint(country, color);
  for (LandMesh& mesh : World().near) mesh.Paint(country, color);
  Landmarks().Paint(country, land, color);
}
void MapLands::FinishPainting() {
  for (LandMesh& mesh : World().far) mesh.Finish();
  for (LandMesh& mesh : World().near) mesh.Finish();
  Landmarks().Finish();
}

// ---- highlighted countries ----

static std::map<const WorldV3CountryModel*, LandMesh>& Lifted() {
  static auto& known = *new std::map<const WorldV3CountryModel*, LandMesh>;
  return known;
}
static LandMesh MakeLifted(const LandMesh::Outline& outline) {
  return {"chosen " + outline.country->code, {&outline}, LandBorders()};
}
static SharedTask<> PrepareLifted(const LandMesh::Outline* outline) {  // on a worker, since a long coast takes time
  co_await OnWorker();
  LandMesh mesh = MakeLifted(*outline);
  co_await OnMainThread();
  Lifted().try_emplace(outline->country, std::move(mesh));
}

static void ShowLifted(Renderer& renderer, const LandMesh::Outline& outline, Color color) {
  const WorldV3CountryModel& country = *outline.country;
  if (!Lifted().contains(&country)) Lifted().try_emplace(&country, MakeLifted(outline));
  LandMesh& mesh = Lifted().at(&country);
  mesh.Paint(country, color);
  mesh.Finish();
  renderer.SetMesh(mesh.Shown());
  renderer.SetMaterial(Material::Named("chosen country"));
  renderer.SetMaterial(Material::Named("sea"), 1);
  const WorldV3Outlines::Box box = outline.MainBox();
  renderer.overrides.SetColor("_FillStartPos", {box.from.x, box.Middle().y, 0, 0});
  renderer.overrides.SetColor("_FillEndPos", {box.to.x, box.Middle().y, 0, 0});
}

void MapLands::ShowFilling(const WorldV3CountryModel* country, float filled) {
  const auto* const outline = country ? WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).Find(*country) : nullptr;
  filling_->Object().SetActive(outline != nullptr);
  if (!outline) return;
  const Color unpainted = Color::Hex("F7E3FF");
  ShowLifted(*filling_, *outline, unpainted);
  Landmarks().StandOn(*country, unpainted);
  Landmarks().Finish();
  SetFilling(filled, 0);
}
void MapLands::SetFilling(float filled, float flash) {
  filling_->overrides.SetNumber("_FillAmount", filled);
  filling_->overrides.SetNumber("_BlendLerp", flash * 0.8f);
}

void MapLands::AddChoice(const WorldV3CountryModel& country, const WorldV3PlayerModel* owner) {
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).Find(country);
  if (!outline) return;
  EndChoice(country);
  Renderer& land = Object().AddChild("Choice").Add<Renderer>();
  choices_[&country] = land;
  StartRoutine(ShowChoice(land, outline, owner ? ColorOf(*owner) : Color::Hex("FFF7E8")));
}
Routine MapLands::ShowChoice(Ref<Renderer> land, const LandMesh::Outline* outline, Color color) {
  if (!Lifted().contains(outline->country)) co_await PrepareLifted(outline);
  if (!land) co_return;
  ShowLifted(*land, *outline, color);
  const auto shine = [land](double now) { land->overrides.SetNumber("_BlendLerp", static_cast<float>(now)); };
  Change(0, 0.4, 0.6f, shine).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(land);
}
void MapLands::EndChoice(const WorldV3CountryModel& country) {
  const auto choice = choices_.extract(&country);
  if (choice) choice.mapped()->Object().Destroy();
}

void MapLands::ShowOutline(const WorldV3ContinentModel& continent) {
  if (const Ref<Mesh> last = outline_->ShownMesh()) last->Destroy();
  outline_->SetMesh(MakeContinentGlow(continent));
  SetOutlineGlow(1);
}
void MapLands::SetOutlineGlow(float glow) {
  outline_->Object().SetActive(glow > 0);
  outline_->overrides.SetColor("_Color", Color::Hex("FFF3B0").WithAlpha(glow));
}

}  // namespace scenes
