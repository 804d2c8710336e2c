#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "engine/render/TilePicture.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/fill/WorldV3CountryTextureModel.h"

namespace game {
struct WorldV3CountryModel;

struct RepositionElements {
  Ref<Transform> target;
  Vec3 offset;  // its new local position
};

// The shape of the country that the player fills: sprites for whatever shows it, its edges for what stands on it, and
// its colour.
class CountryShapesController : public KnownFromStart<CountryShapesController> {
 public:
  // They lie exactly over each other.
  static constexpr const char *emptySprite = "country empty", *fullSprite = "country full",
                              *frontSprite = "country front", *glowSprite = "country glow",
                              *silhouetteSprite = "country silhouette";

  inline static const Color usualColor = Color::Hex("FFD64D");

  // ---- placed by the author; all may be empty ----
  std::vector<Ref<GameObject>> elementsToEnable, elementsToDisable;  // when a world with countries begins
  std::vector<RepositionElements> elementsToReposition;              // the same
  std::vector<Ref<Picture>> countryFloor;                            // show its silhouette
  std::vector<Ref<Picture>> countryFloorColor, countryFloorShadow;   // take the country's colour and its shade
  Ref<Picture> line;                                                 // the same colour, from OnStartGame on
  std::vector<Color> cubeCountryColors = {usualColor};               // the first one is the country's

  void Initialize();  // once; the first shape does it, too

  // ---- the shape ----
  void RebuildCountryShape();                          // of the country for which the player plays
  void ShowShape(const WorldV3CountryModel* country);  // of this one; null: a round island, for the first levels
  Event<> Rebuild;                                     // there is a new shape
  // Its white silhouette, a sprite for SetTint. Ask anew after each Rebuild; empty before the first shape.
  std::string CountryShapeTexture();
  // In the player's colour, for anything else that shows a country.
  void AddSprite(const WorldV3CountryModel& country, const std::string& name) const;
  // None before the first shape.
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelTop() const { return top_; }
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelBottom() const { return bottom_; }

  // ---- its colour ----
  Color CountryColor() const { return cubeCountryColors.empty() ? Color::White : cubeCountryColors.front(); }
  std::pair<Color, Color> GetCountryColors() const;  // with its shade
  bool HasUsualColor() const { return CountryColor() == usualColor; }
  void SetCountryColor();  // paints what the author has named
  void OnStartGame();

  void OnReturnHome();  // everything anew, with the home screen
  void OnPlaygroundInitialized() { OnReturnHome(); }
  template <class T = Transform>  // `includeChildren`: also whatever has one of these below it
  static void SetLayer(GameObject& object, Layer layer, bool includeChildren) {
    object.SetLayer(layer);
    if (!includeChildren) return;
    for (const Ref<T>& below : object.FindAllBelow<T>()) below->Object().SetLayer(layer);
  }

 private:
  void OnStart() override {
    KnownFromStart::OnStart();
    Initialize();
  }
  void GenerateTexture(const WorldV3CountryModel* country);

  std::optional<const WorldV3CountryModel*> shown_;
  std::optional<engine::TilePicture> tile_;
  bool hasSilhouette_ = false;  // of this shape
  std::optional<WorldV3CountryTextureModel> top_, bottom_;
  bool isInitialized_ = false;
};

}  // namespace game
