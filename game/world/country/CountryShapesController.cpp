/*
 * Turns the outline of a country, or a disc if there is none, into a square tile picture, and
 * makes the sprites that show it on the country's screens. RebuildCountryShape and ShowShape lead
 * to GenerateTexture, which replaces the tile, its sprites and its two edge models, tints the
 * scene's pictures and raises Rebuild last. The silhouette is drawn only when CountryShapeTexture
 * asks for it, from the tile that is current then. AddSprite builds a tile of its own and leaves
 * this state alone.
 */
#include "game/world/country/CountryShapesController.h"

#include <cmath>
#include <numbers>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {

namespace {
constexpr int pixels = 680;
constexpr float widest = 0.88f, highest = 0.68f;  // fractions of the picture; gifts are above, the tile's side below
constexpr Vec2 middle = {0.5f, 0.5f};

// Rounds the corners of small countries, which have few points.
TilePicture::Ring Rounded(const TilePicture::Ring& land) {
  // Each pass replaces an edge by its points at a quarter and at three quarters, which cuts the
  // corners and doubles the number of points. A ring of 10 grows to 20, 40 and 80 and stops there.
  constexpr std::size_t enough = 60;
  if (land.size() >= enough) return land;
  TilePicture::Ring round;
  for (std::size_t i = 0; i < land.size(); ++i) {
    // The modulo joins the last point to the first, as the ring is closed.
    const Vec2 a = land[i], b = land[(i + 1) % land.size()];
    round.push_back(a * 0.75f + b * 0.25f);
    round.push_back(a * 0.25f + b * 0.75f);
  }
  return Rounded(round);
}

// Scales the lands together and centres their common box, so they keep their places relative to
// each other. The tighter limit decides: a box 4 wide and 2 high gets 680 * min(0.22, 0.34) =
// 149.6 pixels per unit and becomes 598.4 by 299.2.
void Fit(std::vector<TilePicture::Ring>& lands) {
  WorldV3Outlines::Box all;
  for (const TilePicture::Ring& land : lands) all.Add(land);
  const Vec2 size = all.Size();
  // The lower bounds prevent a division by zero for a box without width or height.
  const float scale = pixels * std::min(widest / std::max(size.x, 1e-6f), highest / std::max(size.y, 1e-6f));
  for (TilePicture::Ring& land : lands) {
    for (Vec2& point : land) point = middle * pixels + (point - (all.from + all.to) * 0.5f) * scale;
  }
}

// The radius of 1 does not matter, since Fit scales the ring. With 90 corners, it is above the
// limit in Rounded and stays as it is.
TilePicture::Ring Circle() {
  constexpr int corners = 90;
  TilePicture::Ring circle;
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / corners;
    circle.push_back({std::cos(angle), std::sin(angle)});
  }
  return circle;
}

// Returns a disc for null, and for a country without an outline.
std::vector<TilePicture::Ring> ShapeOf(const WorldV3CountryModel* country) {
  std::vector<TilePicture::Ring> shape = {Circle()};
  if (country) {
    const WorldV3Outlines::Outline* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).Find(*country);
    if (outline && !outline->lands.empty()) {
      shape = outline->MainLands();
    } else {
      LogError("{} has no outline", country->code);
    }
  }
  // Cutting corners can shrink the box, so Fit has to measure the rounded rings.
  for (TilePicture::Ring& land : shape) land = Rounded(land);
  Fit(shape);
  return shape;
}

// The shaded parts lose more blue than green and more green than red, so they get warmer as well
// as darker. The usual colour 255, 214, 77 gives about 255, 158, 26 on the right.
TilePicture::Colors FullIn(Color color) {
  const auto shade = [color](float r, float g, float b) { return Color{color.r * r, color.g * g, color.b * b, 1}; };
  return {.left = color,
          .right = shade(1, 0.74f, 0.34f),
          .dots = Mix(color, Color::White, 0.23f),
          .side = shade(0.9f, 0.55f, 0.2f),
          .foot = shade(0.7f, 0.33f, 0.17f)};
}
}  // namespace

void CountryShapesController::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  for (const RepositionElements& element : elementsToReposition) {
    if (element.target) element.target->SetLocalPosition(element.offset);
  }
  // An object in both lists ends up inactive, as deactivation comes second.
  SetActiveAll(elementsToEnable, true);
  SetActiveAll(elementsToDisable, false);
}

// ---- shape ----

void CountryShapesController::AddSprite(const WorldV3CountryModel& country, const std::string& name) const {
  TilePicture(ShapeOf(&country), pixels).AddSprite(name, FullIn(CountryColor()));
}

// Draws again even if the country is the same, unlike ShowShape, so the sprites also take on a
// changed colour.
void CountryShapesController::RebuildCountryShape() {
  const auto world = WorldV3Controller::Instance();
  GenerateTexture(world && !world->IsFirstTimeUserExperience() ? world->CurrentPlayerPlayingCountry() : nullptr);
}
void CountryShapesController::ShowShape(const WorldV3CountryModel* country) {
  // An unset shown_ differs from null, so a first call with null still draws the disc.
  if (shown_ != country) GenerateTexture(country);
}

void CountryShapesController::GenerateTexture(const WorldV3CountryModel* country) {
  Initialize();
  shown_ = country;
  const TilePicture& tile = tile_.emplace(ShapeOf(country), pixels);
  // Has to be reset before CountryShapeTexture is called below, or no silhouette of the new tile
  // would be made.
  hasSilhouette_ = false;
  tile.AddSprite(emptySprite, {.left = Color::Hex("ECE2FF"),
                               .right = Color::Hex("ECE2FF"),
                               .dots = Color::Hex("DDCFFF"),
                               .side = Color::Hex("BDA8F2"),
                               .foot = Color::Hex("8C73D6"),
                               .throwsShadow = true});
  tile.AddSprite(fullSprite, FullIn(CountryColor()));
  const Color cream = Color::Hex("FFFADB");
  tile.AddSprite(
      frontSprite,
      {.left = cream, .right = cream, .dots = cream, .side = Color::Hex("F2A54A"), .foot = Color::Hex("CC6A22")});
  tile.AddGlow(glowSprite, Color::Hex("FFF6B0"));
  for (const Ref<Picture>& picture : countryFloor) {
    if (picture) picture->SetSprite(CountryShapeTexture());
  }

  using Model = WorldV3CountryTextureModel;
  const std::vector<float> alpha = tile.Alpha();
  top_.emplace(pixels, pixels, alpha, Model::Direction::Up);
  bottom_.emplace(pixels, pixels, alpha, Model::Direction::Down);
  SetCountryColor();
  // Raised last, so that listeners find the new sprites and edges.
  Rebuild.Raise();
}

// Creates the silhouette only on demand: few screens show it, and each sprite uses texture space.
std::string CountryShapesController::CountryShapeTexture() {
  if (!tile_) return "";
  if (!std::exchange(hasSilhouette_, true)) tile_->AddSilhouette(silhouetteSprite);
  return silhouetteSprite;
}

// ---- colour ----

std::pair<Color, Color> CountryShapesController::GetCountryColors() const {
  constexpr float shade = 0.7f;
  const Color color = CountryColor();
  return {color, {color.r * shade, color.g * shade, color.b * shade, 1}};
}
// `picture` is null if its screen was closed.
static void Tint(const Ref<Picture>& picture, Color color) {
  if (picture) picture->SetTint(color);
}
void CountryShapesController::SetCountryColor() {
  const auto [color, shade] = GetCountryColors();
  for (const Ref<Picture>& picture : countryFloorColor) Tint(picture, color);
  for (const Ref<Picture>& picture : countryFloorShadow) Tint(picture, shade);
  Tint(line, color);
}
void CountryShapesController::OnStartGame() {
  if (line) line->Object().SetActive(true);
  SetCountryColor();
}

void CountryShapesController::OnReturnHome() {
  if (const auto home = Expected<WorldV3HomeController>()) home->UpdateHome();
  RebuildCountryShape();  // a quest may be played for another country than that of the home screen
}

}  // namespace game
