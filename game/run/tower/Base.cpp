#include "game/run/tower/Base.h"

#include <algorithm>
#include <span>
#include <stdexcept>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PerlinNoise.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/TowerConfig.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/finish/BonusEndControllerBase.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/LevelCelebrationController.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/RNG.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
using Keys = PlayerPrefsKeys;

namespace {
constexpr float ringSpacing = 15;
constexpr int lastCountedLevel = 90;
constexpr int rewardRings = 10;
constexpr float rareRing = 5;  // in percent

// Callbacks of one object may destroy others.
void RemoveAll(std::span<const Ref<GameObject>> objects) {
  for (const Ref<GameObject>& object : objects) {
    if (object) object->SetActive(false);
  }
  Tweens::StopBelow(objects);
  for (const Ref<GameObject>& object : objects) {
    if (object) object->Destroy();
  }
}
void Remove(const Ref<GameObject>& object) { RemoveAll({&object, 1}); }
}  // namespace

// The original state of one object of the start platform.
struct Base::StartingPlatformPart {
  explicit StartingPlatformPart(Transform& part)
      : place(part),
        parent(part.Parent()),
        pose{part.LocalPosition(), part.LocalRotation(), part.Scale()},
        active(part.Object().IsActive()),
        tag(part.Object().Tag()),
        collider(part.Get<Collider>()),
        renderer(part.Get<Renderer>()),
        animator(part.Get<Animator>()) {
    colliderEnabled = collider && collider->IsEnabled();
    rendererEnabled = renderer && renderer->IsEnabled();
    animatorEnabled = animator && animator->IsEnabled();
    for (int i = 0; renderer && i < renderer->MaterialCount(); ++i) materials.push_back(renderer->SharedMaterial(i));
  }

  void Restore() const {
    StopTweens(place->Object());
    place->SetParent(parent, Transform::Keep::Local);
    place->SetLocalPosition(pose.position);
    place->SetLocalRotation(pose.rotation);
    place->SetScale(pose.scale);
    place->Object().SetTag(tag);
    if (collider) collider->SetEnabled(colliderEnabled);
    if (renderer) {
      renderer->SetEnabled(rendererEnabled);
      for (std::size_t i = 0; i < materials.size(); ++i) renderer->SetMaterial(materials[i], static_cast<int>(i));
    }
    if (animator) {
      animator->SetEnabled(animatorEnabled);
      if (animatorEnabled) animator->Rebind();
    }
    place->Object().SetActive(active);
  }

  Ref<Transform> place, parent;
  Pose pose;
  bool active;
  std::string tag;
  Ref<Collider> collider;
  Ref<Renderer> renderer;
  Ref<Animator> animator;
  std::vector<Ref<Material>> materials;  // one for each part of the mesh
  bool colliderEnabled = false, rendererEnabled = false, animatorEnabled = false;
};

Base::Base() : level_(LevelChoice::Index()) {}
Base::~Base() = default;

int Base::currentLevel() {
  const Ref<EndlessGenerator> endless = EndlessGenerator::IsActive() ? EndlessGenerator::Instance() : nullptr;
  if (endless) return endless->level - 1;
  const Ref<Base> tower = Instance();
  return tower && !tower->transitionSuspended ? tower->level_ : LevelChoice::Index();
}
void Base::SetCurrentLevel(int index) {
  if (EndlessGenerator::IsActive()) return;
  const Ref<Base> tower = Instance();
  if (tower) tower->level_ = std::max(index, 0);
  if (!tower || tower->transitionSuspended) Keys::VORTEL_CURRENT_LEVEL.Set(index);
}
int Base::analyticsLevel() { return EndlessGenerator::IsActive() ? -1 : levelNumber(); }
int Base::PlatformCount() {
  const Ref<Base> tower = Instance();
  return tower ? static_cast<int>(tower->platforms.size()) : 0;
}

void Base::AddUnique(std::vector<Template>& target, const std::vector<Template>& additions) {
  for (const Template& one : additions) {
    if (std::ranges::find(target, one) == target.end()) target.push_back(one);
  }
}

const TowerConfig& Base::Authored() const {
  static const TowerConfig none;
  return config ? *config : none;
}
const Template& Base::reviveBlock() const { return Authored().reviveBlockPrefab; }
const Template& Base::finish() const { return Authored().finishPrefab; }
const std::vector<Template>& Base::begin() const { return Authored().begin; }
const std::vector<Template>& Base::easy() const { return Authored().easy; }
const std::vector<Template>& Base::mid() const { return Authored().mid; }
const std::vector<Template>& Base::hard() const { return Authored().hard; }
const std::vector<Template>& Base::beginAddnew() const { return Authored().beginAddnew; }
const std::vector<Template>& Base::easyAddnew() const { return Authored().easyAddnew; }
const std::vector<Template>& Base::midAddnew() const { return Authored().midAddnew; }
const std::vector<Template>& Base::hardAddnew() const { return Authored().hardAddnew; }
const std::vector<int>& Base::beginCount() const { return Authored().beginCount; }
const std::vector<int>& Base::easyCount() const { return Authored().easyCount; }
const std::vector<int>& Base::midCount() const { return Authored().midCount; }
const std::vector<int>& Base::hardCount() const { return Authored().hardCount; }
float Base::gameStartOnMovementMargin() const { return Authored().gameStartOnMovementMargin; }

// ---- start ----

void Base::OnCreated() {
  initialPose_ = {Place().LocalPosition(), Place().LocalRotation(), Place().Scale()};
  for (Transform* child : Place().Children()) authoredChildren_.push_back(*child);
  EndlessGenerator::ResetSession();
  ReadSelectedLevel();
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (Config<KWZMissionConfig>().Mission && missions && missions->featureActivated) missions->UpdateMissionStatus();
  ResolveTrunkGraphic();
}

void Base::OnStart() {
  if (!platforms.empty()) startPlatform = platforms.front();
  if (startPlatform) {
    for (const Ref<Transform>& part : startPlatform->FindAllBelow<Transform>())
      startingPlatformParts_.emplace_back(*part);
  }
  GenerateSelectedLevel();
}

void Base::ReadSelectedLevel() {
  LevelChoice::DropSwitchedOff();  // may choose a normal level in place of another type
  level_ = LevelChoice::Index();
  isRewardLevel = currentLevel() % 5 % 2 == 1;
  if (currentLevel() > 1) AddAdditionalPlatforms();
}

void Base::AddAdditionalPlatforms() {
  if (!config) return;
  AddUnique(config->easy, config->easyAddnew);
  AddUnique(config->begin, config->beginAddnew);
  AddUnique(config->mid, config->midAddnew);
  AddUnique(config->hard, config->hardAddnew);
}

void Base::ResolveTrunkGraphic() {
  const bool improved = Config<ImprovedGraphicsConfig>().HasImprovedGameplayGraphics() && improvedBranchGraphic;
  if (improved) {
    mainBranch = improvedBranchGraphic;
  } else if (mainBranch == improvedBranchGraphic) {  // left over from the last level
    mainBranch = defaultBranchGraphic;
  }
  if (defaultBranchGraphic) defaultBranchGraphic->SetActive(!improved);
  if (improvedBranchGraphic) improvedBranchGraphic->SetActive(improved);
  if (!mainBranch) return;

  const TrunkStyle& style = Config<TrunkStyle>();
  Transform& trunk = mainBranch->Place();
  trunk.SetScale({trunkScale * style.Scale, trunk.Scale().y, trunkScale * style.Scale});
  const Ref<Renderer> look = mainBranch->FindBelow<Renderer>();
  if (!look || !trunkTransparentMaterial) return;
  // Changes the shared material, not a copy, since the colour scheme changes the same material.
  trunkTransparentMaterial->SetNumber("_Transparency", style.Transparency);
  if (style.Transparency < 1) look->SetMaterial(trunkTransparentMaterial);
}

// ---- building ----

void Base::GenerateSelectedLevel() {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (!missions || !missions->GeneratePreparedMissionLevel()) GenerateOtherLevel();
  StretchTrunk();
  constexpr std::size_t piecesInRing = 12;
  detachedLevelObjects_.reserve(platforms.size() * piecesInRing);
  LevelChoice::Begin();
  CreateBonusEnd();
  OnBaseInitialized.Raise();
}

void Base::GenerateOtherLevel() {
  const Ref<LevelManager> levels = LevelManager::Instance();
  const int group = Config<KWZRemoteConfig>().SagaMapLevelGroupIndex;
  const LevelType type = LevelChoice::Type();
  if (levels && type == LevelType::BOSS) {
    levels->CreateBossLevelFromScriptableObject(LevelChoice::Number(type), false);
  } else if (levels && type == LevelType::ASRM) {
    levels->CreateAsmrLevelFromScriptableObject(LevelChoice::Number(type), false);
  } else if (group == -1 || !levels) {
    CreateLevel(currentLevel());
  } else if (group >= 0 && LevelChoice::Specific) {
    levels->CreateLevelFromScriptableObject(**LevelChoice::Specific, false);
  } else if (group >= 0) {
    levels->CreateLevelByLevelIndex(currentLevel(), false);
  } else if (!LevelGenerator::Instance() || !LevelGenerator::Instance()->useLevelMaker) {
    CreateLevel(currentLevel());
  }
}

void Base::CreateLevel(int index) {
  SetCurrentLevel(index);
  LogInfo("Creating level {0}", currentLevel());
  for (std::size_t i = 1; i < platforms.size(); ++i) Remove(platforms[i]);
  platforms.resize(std::min<std::size_t>(platforms.size(), 1));
  if (!config) return LogError("The tower has no configuration to build level {} from.", index);

  const auto level = static_cast<std::size_t>(std::clamp(currentLevel(), 0, lastCountedLevel));
  const auto count = [level](const std::vector<int>& counts) { return level < counts.size() ? counts[level] / 3 : 0; };
  constructAngle = -20;
  for (int i = count(config->beginCount); i > 0; --i) AddRing(PlatformType::Begin, 20, 60, ringSpacing);
  for (int i = count(config->easyCount); i > 0; --i) AddRing(PlatformType::Easy, 60, 80, ringSpacing);
  for (int i = count(config->midCount); i > 0; --i) AddRing(PlatformType::Mid, 80, 120, 17.5f);
  for (int i = count(config->hardCount); i > 0; --i) AddRing(PlatformType::Hard, 90, 180, 18);
  if (isRewardLevel) CreateRewardLevel(rewardRings);
  constructAngle += RNG::RangeRandomSign(90, 180);
  const Ref<GameObject> finish = GeneratePlatform(config->finishPrefab, PlatformType::Special);
  finishCoordY = finish ? finish->Place().Position().y : currentYOffset;
  StretchTrunk();
}

// Adds a ring of this band, and sometimes of an easier band. In the two easier bands, the turn comes after the ring, in
// the other bands before it.
void Base::AddRing(PlatformType band, float leastTurn, float mostTurn, float drop) {
  const bool turnsFirst = band == PlatformType::Mid || band == PlatformType::Hard;
  if (turnsFirst) constructAngle += RNG::RangeRandomSign(leastTurn, mostTurn);
  PlatformType chosen = band;
  if (band == PlatformType::Easy && RNG::Chance(rareRing)) chosen = PlatformType::Begin;
  if (band == PlatformType::Mid) {
    chosen = RNG::Chance(rareRing) ? PlatformType::Begin : RNG::Chance(rareRing) ? PlatformType::Easy : band;
  }
  if (band == PlatformType::Hard) {
    chosen = RNG::Chance(rareRing) ? PlatformType::Mid : RNG::Chance(rareRing) ? PlatformType::Easy : band;
  }
  const std::vector<Template>* bands[] = {&config->begin, &config->easy, &config->mid, &config->hard};
  const std::vector<Template>& rings = *bands[static_cast<int>(chosen)];
  if (rings.empty()) {
    LogError("The tower has no rings of type {}.", NameOf(chosen));
  } else {
    GeneratePlatform(GetRandomElement(rings), chosen);
  }
  if (!turnsFirst) constructAngle += RNG::RangeRandomSign(leastTurn, mostTurn);
  currentYOffset -= drop;
}

Ref<GameObject> Base::PlaceRing(const Template& ring, float yaw) {
  if (!ring) {
    LogError("A ring is missing in the tower: its template is empty.");
    return nullptr;
  }
  GameObject& copy = ring.Copy(Place());
  copy.Place().SetPosition({0, currentYOffset, 0});
  copy.Place().SetRotation(Rotation::Yaw(yaw));
  platforms.push_back(copy);
  return copy;
}

Ref<GameObject> Base::GeneratePlatform(const Template& ring, PlatformType type) {
  const Ref<GameObject> object = PlaceRing(ring, constructAngle);
  if (!object) return nullptr;
  if (const auto view = object->Get<GamePlatformView>()) view->platformType = type;
  return object;
}

void Base::CreateRewardLevel(int length) {
  const float seed = Random::Shared().Between(1.0f, 500.0f);
  const Ref<GameObject> first = platforms.empty() ? nullptr : platforms.front();
  for (int i = 0; i < length && first; ++i) {
    const float noise = PerlinNoise(static_cast<float>(i) * 0.25f, seed);
    if (!PlaceRing(first->MadeFrom(), (noise - 0.5f) * 180)) break;
    currentYOffset -= ringSpacing;
  }
  if (const Ref<GameObject> last = PlaceRing(finish(), 0)) finishCoordY = last->Place().Position().y;
}

// Stretches the trunk from above the first visible part of the tower to the finish, or further.
void Base::StretchTrunk() {
  if (!mainBranch) return;
  constexpr float above = 90;
  const float end = finishCoordY - trunkBelow;
  Transform& trunk = mainBranch->Place();
  const float width = trunk.Scale().x;
  trunk.SetPosition({0, (above + end) / 2, 0});
  trunk.SetScale({width, (above - end) / 2, width});
}

// ---- the end of the level ----

bool Base::HasMultipliers() {
  const BonusEndConfig& config = Config<BonusEndConfig>();
  return config.IsEnabled && levelNumber() >= config.FirstTimeAppearLevel;
}

Template Base::GetBonusEndPrefab() const {
  const TowerConfig& authored = Authored();
  if (!HasMultipliers()) return authored.BonusEndRaceWithoutMults;
  return Config<BonusEndRace>().IsEnabled ? authored.BonusEndRace : authored.BonusEnd30Platforms;
}
Ref<BonusEndControllerBase> Base::BonusEnd() const { return bonusEnd; }

void Base::CreateBonusEnd() {
  if (LevelChoice::Mission() != MissionChoice::None || EndlessGenerator::IsActive()) return;
  const Template bonusEndTemplate = GetBonusEndPrefab();
  if (!bonusEndTemplate || platforms.empty()) return;  // the level ends at its finish
  for (const Ref<GameObject>& ring : platforms) {      // reward levels have two finish rings at the same place
    const bool isFinish = ring && ring != startPlatform && ring->Place().Position().y <= finishCoordY;
    if (isFinish) ring->SetActive(false);
  }
  bonusEnd = bonusEndTemplate.Copy(Place()).Get<BonusEndControllerBase>();
  const Vec3 tower = Place().Position();
  if (bonusEnd) bonusEndPlatforms = bonusEnd->Create({tower.x, finishCoordY, tower.z});
}

void Base::StartBonusEnd(bool inFever) {
  if (!bonusEnd || platforms.empty()) return;
  Remove(platforms.back());
  platforms.pop_back();
  for (const Ref<BonusEndPlatformView>& platform : bonusEndPlatforms) {
    if (platform && platform->Active) platforms.push_back(platform->Object());
  }
  if (!platforms.empty() && platforms.back()) finishCoordY = platforms.back()->Place().Position().y;
  bonusEnd->StartSequence();
  if (Config<EndPlatformBreakConfig>().IsEnabled) bonusEnd->BreakInitialPlatform(inFever);
}

void Base::BreakInitialEndPlatform(bool inFever) {
  if (bonusEnd) bonusEnd->BreakInitialPlatform(inFever);
}

Ref<LevelCelebrationController> Base::Celebrations() {
  if (!celebrations_) celebrations_ = Get<LevelCelebrationController>();
  return celebrations_;
}

// ---- during the run ----

void Base::Revive(int index) {
  if (!config || index < 0 || index >= static_cast<int>(platforms.size())) return;
  const Ref<GameObject> ring = platforms[static_cast<std::size_t>(index)];
  if (!ring) return;
  ring->SetActive(false);
  if (!config->reviveBlockPrefab) return;
  GameObject& block = config->reviveBlockPrefab.Copy(Place());
  // Places the block below the ball, even if the rings are far apart, and turns its gap away from the ball.
  constexpr float room = 8;
  const float height = ring->Place().Position().y;
  const Ref<mc> ball = mc::Instance();
  const Vec3 above = ball ? ball->Place().Position() : Vec3{0, height + room, 0};
  block.Place().SetPosition({0, std::min(height, above.y - room), 0});
  const Vec3 inwards = Place().Position() - above;
  block.Place().SetRotation(Rotation::Looking({inwards.x, 0, inwards.z}) * Rotation::Yaw(50));
  replacedRings_.push_back(ring);
  platforms.insert(platforms.begin() + index, block);
}

bool Base::IsReplaced(int index) const {
  return std::ranges::find(replacedRings_, platforms[static_cast<std::size_t>(index)]) != replacedRings_.end();
}

void Base::PlayStart() {
  if (EndlessGenerator::IsSelected()) {
    if (const auto endless = Expected<EndlessGenerator>()) endless->Run();
    return;
  }
  if (Config<StartPlatformDestroyableConfig>().IsEnabled && startPlatform && !CountsStart()) {
    platforms.insert(platforms.begin(), startPlatform);
  }
}

bool Base::CountsStart() const { return !platforms.empty() && platforms.front() == startPlatform; }

void Base::OnFrame() {
  const Ref<mc> ball = mc::Instance();
  if (transitionSuspended || startedByMovement_ || !ball || !ball->isActive) return;
  const float margin = gameStartOnMovementMargin();
  const float turned = Place().LocalRotation().ToEuler().y;
  if (turned <= margin || turned >= 360 - margin) return;
  startedByMovement_ = true;
  if (const Ref<GameManager> game = Expected<GameManager>()) game->OnPlayClicked();
}

void Base::RegisterDetachedLevelObject(GameObject& item) {
  const Ref<Transform> place = item.Place();
  const auto isPart = [&](const StartingPlatformPart& part) { return part.place == place; };
  if (std::any_of(startingPlatformParts_.begin(), startingPlatformParts_.end(), isPart)) return;
  detachedLevelObjects_.push_back(item);
}

Color Base::GetPlatformSpecularColor() const {
  const Ref<GameObject> ring = platforms.empty() ? nullptr : platforms.front();
  const Ref<Renderer> look = ring ? ring->FindBelow<Renderer>() : nullptr;
  return look && look->SharedMaterial() ? look->SharedMaterial()->Color("_SpecColor") : Color::White;
}

// ---- level change within the same scene ----

void Base::SuspendForLevelTransition() {
  transitionSuspended = true;
  StopRoutines();
  StopTweens(Object());
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) themes->SuspendForLevelTransition();
  if (const auto effects = Celebrations()) effects->ClearEffects();
}

void Base::ClearGeneratedObjects() {
  std::vector<Ref<GameObject>> old = detachedLevelObjects_;
  std::ranges::copy_if(platforms, std::back_inserter(old), [this](const auto& ring) { return ring != startPlatform; });
  for (Transform* child : Place().Children()) {
    if (std::ranges::find(authoredChildren_, Ref<Transform>(child)) == authoredChildren_.end())
      old.emplace_back(child->Object());
  }
  if (bonusEnd) old.emplace_back(bonusEnd->Object());
  old.push_back(coinSetInstance);
  old.insert(old.end(), boosters.begin(), boosters.end());
  RemoveAll(old);
  detachedLevelObjects_.clear();
  replacedRings_.clear();
  platforms.clear();
  boosters.clear();
  bonusEndPlatforms.clear();
  bonusEnd = nullptr;
  coinSetInstance = nullptr;
}

void Base::ClearGeneratedLevel() {
  SuspendForLevelTransition();
  ClearGeneratedObjects();
}

void Base::ClearLevel() {
  ClearGeneratedObjects();
  if (startPlatform) platforms.push_back(startPlatform);
}

void Base::ClearBrokenPieces() {
  const Ref<mc> ball = mc::Instance();
  std::erase_if(detachedLevelObjects_, [&](const Ref<GameObject>& piece) {
    if (piece && piece->IsActive()) return false;
    if (piece && ball) ball->PlayerDecalControllerSystem().RemoveDecalsOn(piece->Place());
    Remove(piece);
    return true;
  });
}

void Base::PrepareForNewLevel() {
  const auto gone = [](const StartingPlatformPart& part) { return !part.place; };
  if (!startPlatform || std::any_of(startingPlatformParts_.begin(), startingPlatformParts_.end(), gone)) {
    throw std::logic_error("The starting platform cannot be restored.");
  }
  Place().SetLocalPosition(initialPose_.position);
  Place().SetLocalRotation(initialPose_.rotation);
  Place().SetScale(initialPose_.scale);
  for (const StartingPlatformPart& part : startingPlatformParts_) part.Restore();
  if (const Ref<GamePlatformView> start = startPlatform->Get<GamePlatformView>()) start->isBroken = false;
  platforms = {startPlatform};
  ReadSelectedLevel();
  currentYOffset = finishCoordY = constructAngle = 0;
  boostCount = bonusCoinCounter = 0;
  startedByMovement_ = false;
  ResolveTrunkGraphic();
  if (const Ref<ThemeManager> themes = Expected<ThemeManager>()) themes->PrepareForNewLevel();
  if (const auto colours = Expected<colorSchemen>()) colours->ResetForNewLevel();
  if (const auto lives = Expected<LifeSystemManager>()) lives->ResetForNewLevel();
  GenerateSelectedLevel();
}

}  // namespace game
