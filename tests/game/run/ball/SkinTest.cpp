// Changes that a skin makes to the ball's looks and sounds.
#include "BallTest.h"
#include "base/SharedTask.h"
#include "engine/audio/Sound.h"
#include "engine/render/Particles.h"
#include "engine/render/Trail.h"
#include "engine/tween/Animator.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PoolManager.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformShape.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/effects/BallFeverVFXVariants.h"
#include "game/run/effects/FeverMaterialAnimationController.h"
#include "game/run/effects/MCParticleValuesData.h"
#include "game/run/effects/PlayerDecalController.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/effects/PlayerRotateSound.h"
#include "game/run/effects/VFXIncreaseTrailLengthOverTime.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/colorSchemen.h"

namespace game {
namespace {
using Profile = PlayerEffectsProfile;
using Mode = Profile::OverrideMode;
using Effect = Profile::Effect;
using Cue = SagaMapSoundEffectType;

TEST(PlayerEffectsProfileTest, PrefersTheSkinToTheDefaultProfile) {
  Profile standard, skin;
  standard.effects = {{Effect::Splash, Mode::Disabled}, {Effect::Trail, Mode::Inherit}, {Effect::Trail, Mode::Replace}};
  skin.effects = {{Effect::Splash, Mode::Inherit}, {Effect::Shield, Mode::Disabled}};
  standard.sounds = {{Cue::Death, Mode::Disabled}};
  skin.sounds = {{Cue::Death, Mode::Replace, "PASS"}};
  standard.decalMode = Mode::Disabled;
  const PlayerEffectsProfiles both{&standard, &skin}, alone{nullptr, &skin};
  EXPECT_EQ(both.Find(Effect::Splash), &standard.effects[0]);
  EXPECT_EQ(both.Find(Effect::Trail), &standard.effects[1]) << "the first entry of a kind must be used";
  EXPECT_EQ(both.Find(Effect::Shield), &skin.effects[1]);
  EXPECT_EQ(both.Find(Effect::Burn), nullptr);
  EXPECT_EQ(both.Find(Cue::Death), &skin.sounds[0]);
  EXPECT_EQ(alone.Find(Effect::Splash), nullptr);
  EXPECT_EQ(both.Deciding(&Profile::decalMode), &standard);
  skin.decalMode = Mode::Replace;
  EXPECT_EQ(both.Deciding(&Profile::decalMode), &skin);
}

class SkinTest : public BallTest {
 protected:
  SkinTest() {
    skin_.meshSkinData.effectsProfile = &profile_;
    Run(0.01);  // starts the ball
  }
  static Particles& AddParticles(GameObject& parent, const char* name) {
    Particles& particles = parent.AddChild(name).Add<Particles>();
    particles.SetStyle({.burst = 3});
    return particles;
  }
  PoolManager& pools_ = AddObject("Pools").Add<PoolManager>();
  mc& ball_ = AddBall([](mc& built) {
    built.ballSquashStretch.root = built.Object().AddChild("Root").Place();
    built.psSplashOrigin = AddParticles(built.Object(), "Splash");
    built.Trail = built.Object().AddChild("Trail");
    built.boosterShield = built.Object().AddChild("Shield");
    built.boosterShield->SetActive(false);
    Animator& animator = built.Object().AddChild("Visual").Add<Animator>();
    AnimatorStates states;
    states.Add("Base Layer.Idle", [](Animator& it) { return it.Place().ScaleTo(1, 0); });
    states.Add("Base Layer.Splash", [](Animator& it) { return it.Place().ScaleTo(2, 0.1f); });
    animator.SetStates(states);
    built.anim = animator;
  });
  PlayerPresentation& looks_ = ball_.PlayerPresentationSystem();
  Profile profile_;
  SkinData skin_;
};

TEST_F(SkinTest, SkinEffectsReplaceTheBallsAndAreRemovedAgain) {
  static const bool added = [] {
    Templates().Add("Skin splash", [](GameObject& object) { AddParticles(object, "Drops"); });
    return true;
  }();
  ASSERT_TRUE(added);
  EXPECT_EQ(looks_.ResolveSplash(), ball_.psSplashOrigin);
  profile_.effects = {{Effect::Splash, Mode::Replace, Template::Named("Skin splash")}, {Effect::Trail, Mode::Disabled}};
  looks_.BindSkin(&skin_);
  looks_.PlaySplash();
  const Ref<Particles> drops = looks_.ResolveSplash();
  ASSERT_TRUE(drops);
  EXPECT_NE(drops, ball_.psSplashOrigin);
  EXPECT_TRUE(drops->IsAlive());
  EXPECT_FALSE(ball_.psSplashOrigin->IsAlive());
  Run(0.01);
  EXPECT_FALSE(ball_.Trail->IsActive());

  looks_.BindSkin(nullptr);
  EXPECT_FALSE(drops);
  EXPECT_EQ(looks_.ResolveSplash(), ball_.psSplashOrigin);
  Run(0.01);
  EXPECT_TRUE(ball_.Trail->IsActive());
}

TEST_F(SkinTest, TheDefaultProfileAppliesWhereTheSkinInherits) {
  Profile standard;
  standard.effects = {{Effect::Splash, Mode::Disabled}};
  ball_.defaultEffectsProfile = &standard;
  looks_.BindSkin(&skin_);
  EXPECT_FALSE(looks_.ResolveSplash());
  looks_.PlaySplash();
  EXPECT_FALSE(ball_.psSplashOrigin->IsAlive());
  ball_.defaultEffectsProfile = nullptr;
  EXPECT_EQ(looks_.ResolveSplash(), ball_.psSplashOrigin) << "a removed default profile must have no effect any more";
}

TEST_F(SkinTest, TheShieldIsShownWhileItIsActive) {
  ball_.isInShield = true;
  Run(0.01);
  EXPECT_TRUE(ball_.boosterShield->IsActive());
  ball_.PlayerRunFlowSystem().SetProgress({.stage = RunProgress::Stage::BelowFinish});
  Run(0.01);
  EXPECT_FALSE(ball_.isInShield);
  EXPECT_FALSE(ball_.boosterShield->IsActive());
}

// The player must see that the protection has ended.
TEST_F(SkinTest, TheEffectOfATimedFeverEndsDuringACombo) {
  ball_.psFever = ball_.Object().AddChild("Timed fever");
  ball_.scoreInRow = 50;
  for (const bool lasts : {true, false}) {
    ball_.isInFever = lasts;
    Run(0.01);
    EXPECT_EQ(ball_.psFever->IsActive(), lasts);
  }
}

TEST_F(SkinTest, ABoostEffectIsShownDuringAFever) {
  static const bool added = [] {
    Templates().Add("Boost look", [](GameObject&) {});
    return true;
  }();
  ASSERT_TRUE(added);
  profile_.effects = {{Effect::Boost, Mode::Replace, Template::Named("Boost look")}};
  looks_.BindSkin(&skin_);
  const auto isShown = [this] {
    Run(0.01);
    const std::vector<Transform*>& parts = ball_.Place().Children();
    return std::ranges::any_of(parts, [](const Transform* part) {
      return part->Object().Name() == "Boost look" && part->Object().IsActive();
    });
  };
  ball_.scoreInRow = 50;
  EXPECT_FALSE(isShown());
  ball_.isInBoost = true;
  EXPECT_TRUE(isShown());
  ball_.isInBoost = false;
  EXPECT_FALSE(isShown());
}

TEST_F(SkinTest, FeverBurstsEndByThemselvesOrWithTheLevel) {
  static const bool added = [] {
    Templates().Add("Burst", [](GameObject&) {});
    return true;
  }();
  ASSERT_TRUE(added);
  const auto count = [this] {
    Run(0.01);
    return std::ranges::count_if(ball_.Place().Children(),
                                 [](const Transform* part) { return part->Object().Name() == "Burst"; });
  };
  profile_.effects = {{Effect::FeverStart, Mode::Replace, Template::Named("Burst")}};
  looks_.BindSkin(&skin_);
  looks_.PlayFeverStartBurst();
  Run(2);
  looks_.PlayFeverStartBurst();
  EXPECT_EQ(count(), 2);
  Run(1.5);
  EXPECT_EQ(count(), 1);
  looks_.SuspendForLevelTransition();
  EXPECT_EQ(count(), 0);
  profile_.effects.front().mode = Mode::Disabled;
  looks_.PlayFeverStartBurst();
  EXPECT_EQ(count(), 0);
}

TEST_F(SkinTest, SoundsOfASkinEndWithTheLevel) {
  const auto loudest = [] {
    base::StepTasks(0);  // reads the file
    std::vector<float> samples(960);
    float most = 0;
    for (int i = 0; i < 20; ++i) {
      std::ranges::fill(samples, 0.0f);
      Mixer::Fill(samples.data(), 480);
      for (const float sample : samples) most = std::max(most, std::abs(sample));
    }
    return most;
  };
  base::StepTasks(0);  // from now on, files are only read in calls of StepTasks
  profile_.shieldBreakSound = {.mode = Mode::Replace, .clip = "JACKPOT"};
  looks_.BindSkin(&skin_);
  looks_.PlayLocalSound(nullptr, false);
  EXPECT_GT(loudest(), 0.01f);
  looks_.SuspendForLevelTransition();
  loudest();  // the sound fades out
  EXPECT_EQ(loudest(), 0);
}

TEST_F(SkinTest, SplashSoundsKeepAMinimumInterval) {
  SagaMapSoundManager& sounds = AddObject("Sounds").Add<SagaMapSoundManager>();
  Sound& splash = sounds.Object().AddChild("Splash").Add<Sound>();
  sounds.soundsList0 = {{.soundEffectType = Cue::Splash, .soundAudioSource = splash}};
  const auto pitchAfter = [&](float pitch) {
    looks_.PlaySound(Cue::Splash, pitch);
    return splash.Pitch();
  };
  EXPECT_EQ(pitchAfter(1.5f), 1.5f);
  Run(0.1);
  EXPECT_EQ(pitchAfter(2), 1.5f) << "the second sound came too early, so it must not be played";
  Run(0.1);
  EXPECT_EQ(pitchAfter(2), 2);
  profile_.sounds = {{Cue::Splash, Mode::Disabled}};
  looks_.BindSkin(&skin_);
  Run(0.2);
  EXPECT_EQ(pitchAfter(3), 2) << "a sound that the skin disables must not be played";
}

TEST_F(SkinTest, EachLevelStartsWithTheBallsOriginalPose) {
  const Transform& visual = ball_.anim->Place();
  looks_.DoSplashAnim();
  Run(0.2);
  EXPECT_EQ(visual.Scale().x, 2);
  ball_.anim->Place().SetLocalPosition({3, 0, 0});
  looks_.ResetForNewLevel();
  EXPECT_EQ(visual.Scale().x, 1);
  EXPECT_EQ(visual.LocalPosition(), Vec3());
  EXPECT_FALSE(ball_.anim->IsEnabled());
  profile_.animationMode = Mode::Disabled;
  looks_.BindSkin(&skin_);  // while the ball is suspended
  looks_.ResumeAfterLevelTransition();
  EXPECT_FALSE(ball_.anim->IsEnabled());
  looks_.BindSkin(nullptr);
  EXPECT_TRUE(ball_.anim->IsEnabled());
}

TEST_F(BallTest, TheAnimatorIsDisabledOnlyWhileTheBallIsSuspended) {
  Ref<Animator> animator;
  mc& ball = AddBall([&](mc& built) { animator = built.anim = built.Object().AddChild("Visual").Add<Animator>(); });
  ball.ResumeAfterLevelTransition();
  EXPECT_TRUE(animator->IsEnabled()) << "the ball was not suspended, so its animator must stay enabled";
  ball.SuspendForLevelTransition();
  Run(0.02);  // the ball starts in this frame and gets its skin
  EXPECT_FALSE(animator->IsEnabled());
  ball.ResumeAfterLevelTransition();
  EXPECT_TRUE(animator->IsEnabled());
}

TEST_F(SkinTest, ABallSuspendedDuringASplashIsRoundAgain) {
  looks_.DoSplashAnim();
  Run(0.05);
  EXPECT_GT(ball_.anim->Place().Scale().x, 1.1f);
  ball_.SuspendForLevelTransition();
  ball_.ResumeAfterLevelTransition();
  Run(0.02);
  EXPECT_EQ(ball_.anim->Place().Scale().x, 1);
}

// The ball must not stay flat in later levels.
TEST_F(SkinTest, ASkinChangedDuringASplashLeavesTheBallRound) {
  profile_.animatorController.emplace().Add("Base Layer.Idle", [](Animator&) { return Sequence(); });
  for (const Mode mode : {Mode::Disabled, Mode::Replace}) {
    for (const bool isAway : {false, true}) {
      looks_.BindSkin(nullptr);
      looks_.DoSplashAnim();
      Run(0.05);
      EXPECT_GT(ball_.anim->Place().Scale().x, 1.1f);
      if (isAway) ball_.SuspendForLevelTransition();
      profile_.animationMode = mode;
      looks_.BindSkin(&skin_);
      if (isAway) ball_.ResumeAfterLevelTransition();
      Run(0.2);
      EXPECT_EQ(ball_.anim->Place().Scale().x, 1);
    }
  }
}

// ---- turning ----

// A ball that gets no spin from bounces still turns while it falls.
TEST_F(SkinTest, TheBallTurnsDuringFallsAndBounces) {
  const ConfigOverride falls(VTL_BallRotationRotation{.rotateBallOnFalling = true, .spinEulerXMin = 1.5f});
  const Transform& visual = ball_.anim->Place();
  ball_.disableBounceRotation = true;
  looks_.RandomRotationDirection();
  EXPECT_EQ(ball_.rotDirection, Vec3());
  ball_.m_rigidbody().SetVelocity({0, -60, 0});
  Run(1);
  EXPECT_LT(visual.Forward().z, 0.99f) << "the ball must turn during a fall, even with a slow spin";
  looks_.ResetForNewLevel();
  looks_.ResumeAfterLevelTransition();
  ball_.m_rigidbody().SetKinematic(true);
  ball_.disableBounceRotation = false;
  const Vec3 before = visual.Forward();
  looks_.RandomRotationDirection();
  EXPECT_NE(ball_.rotDirection, Vec3());
  Run(0.1);
  EXPECT_LT(Dot(visual.Forward(), before), 0.9999f);
}

TEST_F(BallTest, TheSwooshIsHeardWhenTheViewTurnsBack) {
  const ConfigOverride on(SoundsList{.RotatingSound = true});
  SagaMapSoundManager& sounds = AddObject("Sounds").Add<SagaMapSoundManager>();
  Sound& swoosh = sounds.Object().AddChild("Swoosh").Add<Sound>();
  sounds.soundsList0 = {{.soundEffectType = Cue::Swoosh, .soundAudioSource = swoosh}};
  float drag = 0;
  PlayerRotateSound& turns = AddObject("Ball").Add<PlayerRotateSound>();
  turns.drag = [&] { return drag; };
  const auto isHeard = [&](float way, double seconds) {
    swoosh.SetPitch(3);
    drag = way;
    Run(seconds);
    return swoosh.Pitch() == 1;
  };
  EXPECT_FALSE(isHeard(0.01f, 1)) << "the view turns too slowly for the sound";
  EXPECT_TRUE(isHeard(0.1f, 0.02));
  EXPECT_FALSE(isHeard(-0.1f, 0.15)) << "the last sound was too recent";
  EXPECT_TRUE(isHeard(-0.1f, 0.1)) << "the view has turned back, so the sound must be played";
  EXPECT_FALSE(isHeard(-0.1f, 0.4));
  EXPECT_TRUE(isHeard(-0.1f, 0.2)) << "the view still turns, so the sound must be played again";
  turns.dragThreshold = 0;
  EXPECT_TRUE(isHeard(0.001f, 1));
  EXPECT_FALSE(isHeard(0, 1)) << "the view does not turn";
}

// ---- splats ----

class SplatTest : public SkinTest {
 protected:
  SplatTest() {
    static const bool added = [] {
      Templates().Add("Test splat",
                      [](GameObject& object) { object.Add<Renderer>().SetMaterial(Material::Named("splat")); });
      return true;
    }();
    EXPECT_TRUE(added);
    ball_.Object().Add<BallDresser>();
    AddObject("Skins").Add<SkinDatabase>().loadAssets = [this] {
      SkinDatabase::Assets skins;
      worn_ = skins.emplace_back(std::make_unique<SkinData>()).get();
      return skins;
    };
    pools_.CreatePool(Constants::ABTests::Splash::c_SPLASH_ID(), Template::Named("Test splat"), 3, false);
    ball_.m_rigidbody().SetKinematic(true);
    ball_.currentPlatform = platform_.Place();
    Run(0.01);  // the ball loses its splats when it gets its skin
  }
  void Leave(int count = 1) {
    for (int i = 0; i < count; ++i) {
      ball_.PlayerDecalControllerSystem().CheckDecals();
      ball_.PlayerDecalControllerSystem().CreateDecals();
    }
  }
  std::size_t Count() const { return platform_.Place().Children().size(); }

  GameObject& platform_ = AddObject("Platform", {.position = {0, -5, 0}});
  SkinData* worn_ = nullptr;
};

TEST_F(SplatTest, LieOnThePlatformAndFade) {
  ball_.Place().SetPosition({2, 0, 1});
  Leave();
  ASSERT_EQ(Count(), 1);
  const Transform& splat = *platform_.Place().Children().front();
  EXPECT_EQ(splat.Position(), Vec3(2, -5 + 1.55f, 1));
  EXPECT_NEAR(splat.Forward().y, -1, 0.001f);
  Run(6.2);
  EXPECT_EQ(Count(), 1);
  EXPECT_LT(splat.Get<Renderer>()->overrides.Number("_Transparency"), 1);
  Run(2.4);
  EXPECT_EQ(Count(), 0) << "the splat must return to its pool";
}

TEST_F(SplatTest, TheOldestIsRemovedBeyondTheLimit) {
  const ConfigOverride few(SplashParticleConfig{.MaxDecals = 2});
  Leave(3);
  EXPECT_EQ(Count(), 3);
  Run(0.3);
  EXPECT_EQ(Count(), 2);
  ball_.RemoveDecals();
  EXPECT_EQ(Count(), 0);
}

TEST_F(SplatTest, APooledSplatIsReusedAtFullOpacity) {
  pools_.ReleaseAllPools();
  pools_.CreatePool(Constants::ABTests::Splash::c_SPLASH_ID(), Template::Named("Test splat"), 1, true);
  Leave();
  Run(8);  // the splat has nearly faded
  Leave();
  Run(2);
  ASSERT_EQ(Count(), 1);
  EXPECT_EQ(platform_.Place().Children().front()->Get<Renderer>()->overrides.Number("_Transparency"), 1);
}

// The pieces of a broken ring shrink while they fly, and the splats on them with them.
TEST_F(SplatTest, AShrinkingPlatformDoesNotShrinkLaterSplats) {
  Leave();
  platform_.Place().SetScale(0.1f);
  ball_.RemoveDecals();
  platform_.Place().SetScale(1);
  Leave();
  ASSERT_EQ(Count(), 1);
  EXPECT_NEAR(platform_.Place().Children().front()->Scale().x, 1, 0.001f);
}

TEST_F(SplatTest, ReturnToADisabledPool) {
  Leave(2);
  pools_.SetEnabled(false);
  ball_.RemoveDecals();
  EXPECT_EQ(Count(), 0);
}

// In the endless tower, the pieces of broken rings are destroyed during the run.
TEST_F(SplatTest, SurviveTheDestructionOfTheirPlatform) {
  Leave();
  ASSERT_EQ(Count(), 1);
  const Ref<Transform> splat = platform_.Place().Children().front();
  Base& tower = AddObject("Tower").Add<Base>();
  tower.RegisterDetachedLevelObject(platform_);
  platform_.SetActive(false);
  tower.ClearBrokenPieces();
  ASSERT_TRUE(splat);
  EXPECT_EQ(splat->Parent().Get(), &pools_.Place());
}

TEST_F(SplatTest, EndAtTheEdgesOfANarrowPiece) {
  PlatformShape slim;
  slim.depth = 4;
  slim.circleRadius = 9;
  PlatformMesh& piece = platform_.Add<PlatformMesh>();
  piece.shape = &slim;
  Leave();
  ASSERT_EQ(Count(), 1);
  const Overrides& look = platform_.Place().Children().front()->Get<Renderer>()->overrides;
  EXPECT_EQ(look.Number("_InnerRadius"), 7);
  EXPECT_EQ(look.Number("_OuterRadius"), 11);
  ball_.RemoveDecals();
  piece.shape = nullptr;
  Leave();
  ASSERT_EQ(Count(), 1);
  EXPECT_EQ(look.Number("_OuterRadius"), 0) << "a reused splat must not keep the radius of the former piece";
}

TEST_F(SplatTest, HaveTheColourOfTheSkinOrOfTheLevel) {
  Material& ball = Material::Named("ball").Copy("ball of the level");
  ball.SetColor("_MidColor", {0.2f, 0.4f, 0.6f, 1});
  ball_.colorSchemen = AddObject("Colours").Add<colorSchemen>();
  ball_.colorSchemen->mcRef = ball;
  profile_.materialMode = Mode::Replace;
  const auto colorWith = [this](Material& skin) {
    profile_.ballMaterial = skin;
    looks_.BindSkin(&skin_);
    Leave();
    return platform_.Place().Children().front()->Get<Renderer>()->overrides.Color("_Color");
  };
  ASSERT_EQ(BallDresser::Instance()->GetSkinData(), worn_) << "GetSkinData must load the skins";
  EXPECT_EQ(colorWith(Material::Named("gold")), ball.Color("_MidColor"))
      << "a splat must have the ball's colour, unless the skin sets colorsSplats";
  worn_->meshSkinData.colorsSplats = true;
  EXPECT_EQ(colorWith(Material::Named("gold")), Material::Named("gold").Color("_MidColor"));
  EXPECT_EQ(colorWith(Material::Named("splat")), ball.Color("_MidColor"))
      << "this material has no such colour, so the ball's colour must be used";
  ball.Destroy();
}

// Splats of the older kind are white unless the colour scheme colours them. The material of the ball has no effect.
TEST_F(SplatTest, PlainSplatsAreWhiteOrHaveTheSchemesColour) {
  const ConfigOverride plain(NewSplatterVisualsConfig{.IsEnabled = false});
  ASSERT_EQ(BallDresser::Instance()->GetSkinData(), worn_) << "GetSkinData must load the skins";
  worn_->meshSkinData.OverrideColor = false;
  worn_->meshSkinData.meshSplashSprite = 4;
  profile_.materialMode = Mode::Replace;
  profile_.ballMaterial = Material::Named("gold");
  looks_.BindSkin(&skin_);
  Leave();
  ASSERT_EQ(Count(), 1);
  const Overrides& look = platform_.Place().Children().front()->Get<Renderer>()->overrides;
  EXPECT_EQ(look.Color("_Color"), Color::White);
  EXPECT_EQ(look.Number("_Shape"), 4);
  EXPECT_TRUE(platform_.Place().Children().front()->Get<Renderer>()->SharedMaterial())
      << "without a material for splats, the ball must use the usual one";

  ColorSchemeAsset tried;  // a scheme that a debug control shows; the level has another one
  tried.mc.Mid = {0.2f, 0.4f, 0.6f, 0.5f};
  ball_.colorSchemen = AddObject("Colours").Add<colorSchemen>();
  ball_.colorSchemen->ApplyColorScheme(tried, false, 0);
  worn_->meshSkinData.OverrideColor = true;
  ball_.RemoveDecals();
  Leave();
  EXPECT_EQ(look.Color("_Color"), tried.mc.Mid.WithAlpha(1));
}

TEST_F(SplatTest, ASkinCanDisableThem) {
  profile_.decalMode = Mode::Disabled;
  looks_.BindSkin(&skin_);
  Leave();
  EXPECT_EQ(Count(), 0);
}

// ---- the colours of the fever ----

TEST_F(BallTest, FeverColoursTheSkinAndRestoresIt) {
  GameObject& object = AddObject("Ball");
  Renderer& look = object.Add<Renderer>();
  look.SetMaterial(Material::Named("ball"));
  look.overrides.SetNumber("_Gloss", 0.7f);
  object.Add<SkinVisual>().visuals = {look};
  FeverMaterialAnimationController& fever = object.Add<FeverMaterialAnimationController>();
  fever.BindSkin(object);
  fever.UpdateState(true, false);
  Run(0.1);
  fever.UpdateState(false, true);
  EXPECT_EQ(look.overrides.Color("_MidColor"), fever.feverColor.mid);
  Run(0.4);
  fever.UpdateState(false, false);
  Run(0.1);
  EXPECT_TRUE(look.overrides.Has("_MidColor"));
  Run(0.2);
  EXPECT_FALSE(look.overrides.Has("_MidColor"));
  EXPECT_EQ(look.overrides.Number("_Gloss"), 0.7f);
  fever.PlayColors({Color::Black, Color::Black, Color::Black}, 0.1f, Curve::EaseInOut());
  Run(1);
  EXPECT_EQ(look.overrides.Color("_MidColor"), Color::Black) << "the last colours must stay after the animation";
  fever.SetEnabled(false);
  EXPECT_FALSE(look.overrides.Has("_MidColor"));

  fever.SetEnabled(true);
  fever.charging.intensityCurve = Curve({{0, 0}, {0.5f, 2}, {1, 1}});
  fever.PlayCharging();
  Run(0.15);
  EXPECT_GT(look.overrides.Number("_GlobalLightIntensity"), 1.3f)
      << "the intensity must follow the curve, even above its last value";
}

TEST_F(BallTest, AColourPropertyAddedDuringAFadeIsUsedInTheNextFade) {
  Renderer& look = AddObject("Ball").Add<Renderer>();
  look.SetMaterial(Material::Named("ball"));
  FeverMaterialAnimationController& fever = look.Object().Add<FeverMaterialAnimationController>();
  fever.ballRenderers = {look};
  fever.colorProperties = {"_ColorMain"};
  for (const bool isNamed : {false, true}) {
    fever.PlayColors({Color::Black, Color::Black}, 0.1f, Curve::EaseInOut());
    fever.colorProperties = {"_ColorMain", "_MidColor"};
    Run(0.2);
    EXPECT_EQ(look.overrides.Color("_ColorMain"), Color::Black);
    EXPECT_EQ(look.overrides.Has("_MidColor"), isNamed);
  }
}

TEST_F(BallTest, TheConfigurationChoosesTheFeverEffects) {
  for (const int variant : {0, 1, 2}) {  // variant 2 does not exist
    const ConfigOverride look(VTL_BallVFX{.vfxVariant = variant});
    const ParticleStyle sparks = {.lifetime = 0.1f, .rate = 100, .loops = true};
    Ref<Particles> charging, full;
    Ref<engine::Trail> tail;
    mc& ball = AddBall([&](mc& built) {
      charging = built.Object().AddChild("Charging").Add<Particles>();
      full = built.Object().AddChild("Full").Add<Particles>();
      tail = built.Object().AddChild("Comet").Add<engine::Trail>();
      for (const Ref<Particles>& particles : {charging, full}) particles->SetStyle(sparks);
      tail->Object().Add<VFXIncreaseTrailLengthOverTime>().trailRenderer = tail;
      tail->Object().SetActive(false);
      built.feverVFXVariants = built.Object().Add<BallFeverVFXVariants>();
      built.feverVFXVariants->variants = {{}, {"Comet", charging, full, {nullptr, tail->Object()}}};
    });
    const bool other = variant == 1;
    EXPECT_EQ(ball.UsesOriginalFeverVFX, !other);
    ball.scoreInRow = 2;
    Run(0.1);
    EXPECT_EQ(charging->IsAlive(), other);
    EXPECT_FALSE(full->IsAlive() || tail->Object().IsActive());
    ball.scoreInRow = 4;
    Run(0.02);
    EXPECT_EQ(tail->Object().IsActive(), other);
    EXPECT_LT(tail->Seconds(), other ? 0.1f : 1.0f);
    Run(1);
    EXPECT_EQ(tail->Seconds(), 0.5f);
    EXPECT_EQ(full->IsAlive(), other);
    EXPECT_FALSE(charging->IsAlive());
    ball.Object().Destroy();
  }
}

TEST(MCParticleValuesDataTest, ChargingUsesTheColoursOfTheBall) {
  const auto expectNear = [](Color color, Color wanted) {
    EXPECT_NEAR(color.r, wanted.r, 1e-5f);
    EXPECT_NEAR(color.g, wanted.g, 1e-5f);
    EXPECT_NEAR(color.b, wanted.b, 1e-5f);
    EXPECT_EQ(color.a, wanted.a);
  };
  const Color mid{0.8f, 0.6f, 0.4f, 0.3f};
  MCParticleValuesData colors{.chargingStartColorLighten = 51};
  expectNear(colors.GetChargingStartColor({0.9f, 0.5f, 0, 0.3f}), {1, 0.7f, 0.2f, 0.3f});
  expectNear(colors.GetChargingEndColor(mid), mid);
  colors.psFeverChargingStartColorDarkenEndValue = 51;
  colors.psFeverChargingStartColorSaturateEndValue = 50;
  expectNear(colors.GetChargingEndColor(mid), {0.6f, 0.3f, 0, 0.3f});
  expectNear(colors.GetChargingEndColor({0.6f, 0.6f, 0.6f, 1}), {0.4f, 0.2f, 0.2f, 1});
}
}  // namespace
}  // namespace game
