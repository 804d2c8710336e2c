/*
 * Turns the outline of a country into sprites and into models of its upper and lower edge. ShapeOf
 * picks the main lands, rounds them and fits them into a square picture. RebuildCountryShape draws
 * all its sprites from one tile, so that they match, and raises Rebuild last, when sprites and
 * models are both new.
 */
#include "game/meta/worldmap/CountryShapesController.h"

#include <utility>

#include "base/Log.h"
#include "engine/render/TilePicture.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"
#include "game/meta/worldmap/WorldV3Outlines.h"

namespace game {

namespace {
constexpr int pixels = 680;
constexpr float widest = 0.88f, highest = 0.68f;  // parts of the picture; gifts hang above, the tile's side lies below
constexpr Vec2 middle = {0.5f, 0.5f};

// Small countries have few points: cuts their corners.
TilePicture::Ring Rounded(const TilePicture::Ring& land) {
  constexpr std::size_t enough = 60;
  // Each pass doubles the points, so 20 become 40, then 80, which is enough.
  if (land.size() >= enough) return land;
  TilePicture::Ring round;
  for (std::size_t i = 0; i < land.size(); ++i) {
    const Vec2 a = land[i], b = land[(i + 1) % land.size()];
    // Replaces each corner by points at a quarter and three quarters of its edges: (0, 0) to (4,
    // 0) gives (1, 0) and (3, 0).
    round.push_back(a * 0.75f + b * 0.25f);
    round.push_back(a * 0.25f + b * 0.75f);
  }
  return Rounded(round);
}

void Fit(std::vector<TilePicture::Ring>& lands) {
  WorldV3Outlines::Box all;
  // One box around all lands, so that islands keep their size and distance to each other.
  for (const TilePicture::Ring& land : lands) all.Add(land);
  const Vec2 size = all.Size();
  // The tighter side decides, which keeps the proportions. A country of 2 by 1 gets min(0.44,
  // 0.68) * 680 = 299.2 pixels per unit and is about 598 wide. The tiny lower bound avoids a
  // division by zero.
  const float scale = pixels * std::min(widest / std::max(size.x, 1e-6f), highest / std::max(size.y, 1e-6f));
  for (TilePicture::Ring& land : lands) {
    for (Vec2& point : land) point = middle * pixels + (point - (all.from + all.to) * 0.5f) * scale;
  }
}

// Empty without an outline.
std::vector<TilePicture::Ring> ShapeOf(const WorldV3CountryModel& country) {
  const WorldV3Outlines::Outline* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Near).Find(country);
  // The callers take the empty result as a sign to draw nothing.
  if (!outline || outline->lands.empty()) {
    LogError("{} has no outline", country.code);
    return {};
  }
  std::vector<TilePicture::Ring> shape = outline->MainLands();
  for (TilePicture::Ring& land : shape) land = Rounded(land);
  Fit(shape);
  return shape;
}

const TilePicture::Colors full = {.left = Color::Hex("FFD64D"),
                                  .right = Color::Hex("FF9E1A"),
                                  .dots = Color::Hex("FFE673"),
                                  .side = Color::Hex("E6750F"),
                                  .foot = Color::Hex("B3470D")};
}  // namespace

void CountryShapesController::AddSprite(const WorldV3CountryModel& country, const std::string& name) {
  if (const auto shape = ShapeOf(country); !shape.empty()) TilePicture(shape, pixels).AddSprite(name, full);
}

void CountryShapesController::RebuildCountryShape(const WorldV3CountryModel& country) {
  // Compares addresses, not contents. The country is remembered even if it turns out to have no
  // outline, so repeated calls don't log the error again; the earlier sprites and models then
  // stay.
  if (std::exchange(shown_, &country) == &country) return;
  const std::vector<TilePicture::Ring> shape = ShapeOf(country);
  if (shape.empty()) return;
  const TilePicture tile(shape, pixels);
  tile.AddSprite(emptySprite, {.left = Color::Hex("ECE2FF"),
                               .right = Color::Hex("ECE2FF"),
                               .dots = Color::Hex("DDCFFF"),
                               .side = Color::Hex("BDA8F2"),
                               .foot = Color::Hex("8C73D6"),
                               .throwsShadow = true});
  tile.AddSprite(fullSprite, full);
  const Color cream = Color::Hex("FFFADB");
  tile.AddSprite(
      frontSprite,
      {.left = cream, .right = cream, .dots = cream, .side = Color::Hex("F2A54A"), .foot = Color::Hex("CC6A22")});
  tile.AddGlow(glowSprite, Color::Hex("FFF6B0"));

  using Model = WorldV3CountryTextureModel;
  // Both models read the same alpha as the sprites' tile and differ only in the direction of the
  // edge.
  const std::vector<float> alpha = tile.Alpha();
  top_.emplace(pixels, pixels, alpha, Model::Direction::Up);
  bottom_.emplace(pixels, pixels, alpha, Model::Direction::Down);
  Rebuild.Raise();
}

}  // namespace game
