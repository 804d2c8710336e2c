/*
 * Turns the tables of looks and unlock ways into balls that can be worn. LoadSkins joins each row
 * of the unlock table with the look of the same ID and refers to templates by name;
 * AddSkinTemplates registers the builders under those names, so both must compose the names alike.
 * A skin takes its colours from the level's theme, from the level's rings, or from fixed values,
 * as the first entry of its `splat` says. The materials for shown, played and splat colours are
 * made once and shared, so a change to one reaches whatever uses it.
 */
#include "scenes/run/ball/BallSkins.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "base/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Skins.h"
#include "engine/render/Trail.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/common/helpers/Table.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/TrailEmitSpaceController.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/effects/PlayerEffectAnchors.h"
#include "game/run/effects/PlayerEffectsProfile.h"
#include "game/run/tower/colorSchemen.h"

namespace scenes {
using namespace game;

namespace {

// ---- files ----

struct Way {
  int m_ID = 0;
  std::string m_SkinName;
  ESkinType m_SkinType = ESkinType::NONE;
  int m_RVUnlockCount = 1, m_AchievementID = 0, m_Price = 0;  // each is only used by some types of balls
  std::string look;                                           // a description for artists
  static const Record& Fields();
};
RECORD_FIELDS(Way, m_ID, m_SkinName, m_SkinType, m_RVUnlockCount, m_AchievementID, m_Price, look)

struct Ways {
  std::vector<Way> skins;
  static const Record& Fields();
};
RECORD_FIELDS(Ways, skins)

struct TrailKind : ParticleStyle {
  std::string name;
  float width = 1, seconds = 0.2f;
  // BuildTrail adds particles just for kinds with a picture, so a kind whose entry names none must
  // start with an empty one.
  TrailKind() { picture.clear(); }
  static const Record& Fields();
};
RECORD_FIELDS(TrailKind, name, width, seconds, picture, size, endSize, rate, speed, spread, radius, gravity, lifetime,
              streak, shines, turns, flips)

struct TrailKinds {
  std::vector<TrailKind> trails;
  static const Record& Fields();
};
RECORD_FIELDS(TrailKinds, trails)

const TrailKind* TrailOf(const Skin& skin) {
  // Both the table and the reference to it outlive the call, so AddSkinTemplates may keep the
  // returned pointer in a builder that runs much later.
  static const TrailKinds& kinds = ReadTable<TrailKinds>("skins/looks.json");
  const auto found = std::ranges::find(kinds.trails, skin.trail, &TrailKind::name);
  return found == kinds.trails.end() ? nullptr : &*found;
}

// ---- the body ----

// The changes that a skin makes to the ball that wears it.
class Manners : public Component {
 public:
  // BuildBody sets both values right after adding the component. They have to be in place before
  // OnEnabled, which copies them to the wearer.
  bool isUpright = false;
  float squash = 1;

 private:
  void OnEnabled() override {
    // Without an mc above it the skin changes nothing, and OnLateFrame checks for that too.
    ball_ = FindAbove<mc>();
    if (!ball_) return;
    ball_->disableBounceRotation = isUpright;
    ball_->ballSquashStretch.strength = squash;
    // The ball's own object moves in physics steps: a trail on it would tremble.
    if (const auto motion = ball_->Get<BallVisualMotion>()) Get<PlayerEffectAnchors>()->trail = motion->visualRoot;
  }
  void OnLateFrame() override {  // a ball with a face must not roll, not even while falling
    // Clears the turn of the wearer's animated part. The skin's own pose is on the child "Body"
    // and is kept.
    if (isUpright && ball_ && ball_->anim) ball_->anim->Place().SetLocalRotation({});
  }

  Ref<mc> ball_;  // the wearer
};

Ref<Material> ShownMaterial() {  // the colour themes of levels do not change it
  static Material& material = Material::Named("ball").Copy("shown ball");
  return material;
}

// A copy of its own, because BallAsPlayed recolours it: the balls that wear ShownMaterial must not
// change with it.
Material& PlayedMaterial() {
  static Material& material = Material::Named("ball").Copy("played ball");
  return material;
}

// Passes the colour of fresh paint on the level's rings to `paint`, now and after each change. This colour is deeper
// than that of the rings: splats would hardly be visible on them otherwise.
class RingPaint : public Component {
 public:
  std::function<void(Color)> paint;

 private:
  void OnLateFrame() override {
    const Color ring = rings_.Color("_MidColor");
    // Stores the new colour and compares the old one, so `paint` runs after a change and not in
    // each frame.
    if (ring == std::exchange(shown_, ring)) return;
    // Squaring lowers each channel between 0 and 1 and leaves those limits as they are: 0.5
    // becomes 0.25, while 1 stays 1. Strong channels thus stand out more.
    paint({ring.r * ring.r, ring.g * ring.g, ring.b * ring.b});
  }
  const Material& rings_ = Material::Named("ring");
  Color shown_ = Color::Clear;
};

// The first entry of `splat` is "ring", "theme" or a hex colour, so the list must not be empty. It
// is read as a hex colour only where both words are ruled out.
bool HasRingColour(const Skin& skin) { return skin.splat[0] == "ring"; }

void Colour(Material& paint, Color splat, Color highlight) {
  paint.SetColor("_MidColor", splat);
  paint.SetColor("_ColorMain", InShade(splat, Color::Hex("7466D6")));
  paint.SetColor("_SpecColor", highlight);
}

// Returns the material from which splats and drops take their colour.
Material& PaintOf(const Skin& skin) {
  // One material per skin ID, made at the first request. The body's RingPaint and the effects
  // profile get the same one, which is how new ring colours reach the splats.
  static std::map<int, Ref<Material>> paints;
  Ref<Material>& paint = paints[skin.id];
  if (paint) return *paint;
  paint = Material::Named("ball").Copy("ball " + skin.name);
  // With a single entry, `back()` is also the first, and the highlight has the colour of the
  // splat. A skin with the colour of the rings keeps the copied colours until its RingPaint first
  // runs.
  if (!HasRingColour(skin)) Colour(*paint, Color::Hex(skin.splat[0]), Color::Hex(skin.splat.back()));
  return *paint;
}

// Builds both the "Skin" and the "Played" templates, which differ just in `material`.
void BuildBody(GameObject& object, const Skin& skin, const Ref<Material>& material) {
  constexpr float radius = 3;
  const Rotation pose = Rotation::Euler(skin.pose[0], skin.pose[1], skin.pose[2]);
  GameObject& body = object.AddChild("Body", {.rotation = pose, .scale = {radius, radius, radius}});
  Renderer& renderer = body.Add<Renderer>();
  renderer.SetMesh(Mesh::OfSkin(skin.mesh));
  renderer.SetMaterial(material);
  // The index of the skin in Skin::All(), for example 2 for the third. This works only if `skin`
  // refers to the element in that list: the address of a copy would give a meaningless number. It
  // is an override of this renderer because the material is shared between skins.
  renderer.overrides.SetNumber("_Skin", static_cast<float>(&skin - Skin::All().data()));
  SkinVisual& visual = object.Add<SkinVisual>();
  visual.visuals = {renderer};
  visual.baseMaterial = material;
  object.Add<PlayerEffectAnchors>();
  Manners& manners = object.Add<Manners>();
  manners.isUpright = skin.turns == "upright";
  manners.squash = skin.squash;
  if (!HasRingColour(skin)) return;
  // Repaints the material of PaintOf, not the body, which keeps `material`.
  object.Add<RingPaint>().paint = [&skin](Color fresh) { Colour(PaintOf(skin), fresh, fresh); };
}

// ---- trails and splats ----

// False: splats and trail are those of the first skin, which follow the colours of the level.
bool HasOwnColours(const Skin& skin) { return skin.splat[0] != "theme"; }

// Needs a Trail on the object. Particles may be missing, as for kinds without a picture.
void Colour(GameObject& trail, Color first, Color second) {
  trail.Get<Trail>()->SetColor(first);
  const Ref<Particles> particles = trail.Get<Particles>();
  if (!particles) return;
  ParticleStyle style = particles->Style();
  style.colors = {first, second};
  // The particles fade out in the second colour instead of turning to another one on the way.
  style.endColor = second.WithAlpha(0);
  particles->SetStyle(std::move(style));
}

void BuildTrail(GameObject& object, const Skin& skin, const TrailKind& kind) {
  constexpr float ballRadius = 1.7f;
  Trail& trail = object.Add<Trail>();
  // The table gives widths in radii of the ball: 1 becomes 1.7 units.
  trail.SetWidth(kind.width * ballRadius);
  trail.SetSeconds(kind.seconds);
  TrailEmitSpaceController& shape = object.Add<TrailEmitSpaceController>();
  shape.trail = shape.curve = trail;
  // The limit grows with the duration: the default 0.2 seconds allow a length of 11.
  shape.maxTrailLength = 55 * kind.seconds;
  if (!kind.picture.empty()) {
    // Copies just the ParticleStyle part of the kind; its name, width and seconds are used
    // elsewhere.
    ParticleStyle style = kind;
    style.loops = true;
    object.Add<Particles>().SetStyle(std::move(style));
  }
  if (HasRingColour(skin)) {
    // The component sits on the object that its function refers to, so the reference holds for as
    // long as the component does.
    object.Add<RingPaint>().paint = [&object](Color fresh) { Colour(object, fresh, fresh); };
  } else {
    // Comes after the particles are added, since Colour changes the style that they have by then.
    Colour(object, Color::Hex(skin.splat[0]), Color::Hex(skin.splat.back()));
  }
}

const PlayerEffectsProfile* ProfileOf(const Skin& skin) {
  using Profile = PlayerEffectsProfile;
  static std::map<int, Profile> profiles;
  if (!HasOwnColours(skin)) return nullptr;
  // Elements of a std::map stay where they are when others are added, so the pointers returned for
  // earlier skins remain valid.
  const auto [found, isNew] = profiles.try_emplace(skin.id);
  Profile& profile = found->second;
  if (!isNew) return &profile;
  profile.materialMode = Profile::OverrideMode::Replace;
  profile.ballMaterial = PaintOf(skin);
  // AddSkinTemplates adds no trail template for a skin whose trail is unknown. The same test here
  // keeps the profile from naming one.
  if (TrailOf(skin)) {
    profile.effects = {{.slot = Profile::Effect::Trail,
                        .mode = Profile::OverrideMode::Replace,
                        .prefab = Template::Named("Trail of " + skin.name),
                        .anchor = Profile::Anchor::Trail}};
  }
  return &profile;
}

// Chooses the class by the way of unlocking and copies just the value which that way needs.
// LoadSkins fills in what the classes have in common, including the type, which still tells the
// two kinds of currency apart.
std::unique_ptr<SkinData> MakeSkin(const Way& way) {
  if (way.m_SkinType == ESkinType::RV) {
    auto skin = std::make_unique<RVSkinData>();
    skin->m_RVUnlockCount = way.m_RVUnlockCount;
    return skin;
  }
  if (way.m_SkinType == ESkinType::ACHIEVEMENT) {
    auto skin = std::make_unique<AchievementSkinData>();
    skin->achievementId = way.m_AchievementID;
    return skin;
  }
  if (way.m_SkinType == ESkinType::CURRENCY || way.m_SkinType == ESkinType::CURRENCY_NEW) {
    auto skin = std::make_unique<CurrencySkinData>();
    skin->price = way.m_Price;
    return skin;
  }
  return std::make_unique<SkinData>();
}

}  // namespace

SkinDatabase::Assets LoadSkins() {
  SkinDatabase::Assets skins;
  const Ways& ways = ReadTable<Ways>("tables/skins.json");
  for (const Way& way : ways.skins) {
    // A row without a look is skipped, since it would have no template to show. A look without a
    // row still gets its templates but cannot be won.
    const auto look = std::ranges::find(Skin::All(), way.m_ID, &Skin::id);
    if (look == Skin::All().end()) {
      LogError("the ball {} is ignored: skins/looks.json does not describe its look", way.m_ID);
      continue;
    }
    SkinData& skin = *skins.emplace_back(MakeSkin(way));
    skin.m_ID = way.m_ID;
    skin.m_SkinName = way.m_SkinName;
    skin.skinSprite = "skin " + way.m_SkinName;
    skin.m_SkinType = way.m_SkinType;
    skin.meshSkinData = {.meshSkinPrefab = Template::Named("Skin " + look->name), .effectsProfile = ProfileOf(*look)};
    skin.meshSkinData.colorsSplats = true;
    // Two shapes that lie half the list apart, so they differ for each ball: with six shapes, ID 8
    // gets 2 and 5. IDs must not be negative, or the remainder could be negative too.
    skin.meshSkinData.meshSplashSprite = way.m_ID % splatShapes;
    skin.meshSkinData.MeshSplashSpriteNew = (way.m_ID + splatShapes / 2) % splatShapes;
  }
  return skins;
}

void AddSkinTemplates(Templates& list) {
  // The builders keep references to these elements and run later, so the list must not be moved or
  // changed after this.
  for (const Skin& skin : Skin::All()) {
    list.Add("Skin " + skin.name, [&skin](GameObject& object) { BuildBody(object, skin, ShownMaterial()); });
    if (!HasOwnColours(skin)) {
      // Just the skins in the level's colours need this second body; BallAsPlayed asks for it
      // under this name. They have no trail template, as ProfileOf gives them no profile.
      list.Add("Played " + skin.name, [&skin](GameObject& object) { BuildBody(object, skin, PlayedMaterial()); });
      continue;
    }
    const TrailKind* const trail = TrailOf(skin);
    if (!trail) {
      LogError("the ball '{}' has no trail: skins/looks.json has no trail named '{}'", skin.name, skin.trail);
      continue;
    }
    list.Add("Trail of " + skin.name, [&skin, trail](GameObject& object) { BuildTrail(object, skin, *trail); });
  }
}

Template BallAsPlayed(const SkinData& skin) {
  const Ref<colorSchemen> colours = colorSchemen::Instance();
  const auto look = std::ranges::find(Skin::All(), skin.m_ID, &Skin::id);
  // Falls back to the usual body when there is no colour scheme, when the look is unknown, or when
  // the skin has its own colours and thus no "Played" template.
  if (!colours || look == Skin::All().end() || HasOwnColours(*look)) return skin.meshSkinData.meshSkinPrefab;
  const ColorSchemeAsset::ColorPreset worn = colours->BallColors();
  // The material is shared, so this also recolours the "Played" balls that were handed out before.
  PlayedMaterial().SetColor("_ColorMain", worn.Main);
  PlayedMaterial().SetColor("_MidColor", worn.Mid);
  PlayedMaterial().SetColor("_SpecColor", worn.Specular);
  return Template::Named("Played " + look->name);
}

}  // namespace scenes
